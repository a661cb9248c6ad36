/*
 * Holds a picture either as SVG text or as pixels, and makes rasters of it at the scale and finish
 * that are asked for. Load shares one picture per path for as long as somebody holds it. Rasterise
 * does the work at once, whereas Prepare hands it to a worker and TakePrepared collects it later.
 * AvailableScale decides which scales exist, so a raster may differ in scale from the one wanted.
 */
#include "engine/graphics/picture.h"

#include "engine/core/global_state.h"
#include "engine/core/paths.h"
#include "engine/system/workers.h"

#include <map>
#include <sstream>

namespace {

constexpr float kLongestSide = 4096;
constexpr float kSideForAlpha = 256;

// Weak, so the map keeps no picture alive. The reset below leaves lastId alone, and ids are not
// used twice.
std::map<std::string, std::weak_ptr<const Picture>> loaded;
uint64_t lastId = 0;

const GlobalState reset([] { loaded.clear(); });

// The numbers that an attribute of the tag begins with; none when it is missing or a percentage.
std::vector<float> NumbersOf(std::string tag, const std::string& attribute)
{
	std::ranges::replace_if(tag, [](char c) { return c == ',' || c == '\n' || c == '\t'; }, ' ');
	// The leading space keeps stroke-width from passing for width.
	const size_t start = tag.find(' ' + attribute + '=');
	if (start == tag.npos)
		return {};
	// Skips the space, the name, the equals sign and the quote. The limit matters for a tag that
	// breaks off there, as substr throws beyond the end.
	std::istringstream value(tag.substr(std::min(start + attribute.size() + 3, tag.size())));
	std::vector<float> numbers;
	for (float number; value >> number && value.peek() != '%';)
		numbers.push_back(number);
	return numbers;
}

Vector2 SizeOfSvg(const std::string& svg)
{
	const size_t start = svg.find("<svg");
	const std::string tag = start == svg.npos ? "" : svg.substr(start, svg.find('>', start) - start);
	const auto width = NumbersOf(tag, "width"), height = NumbersOf(tag, "height"), box = NumbersOf(tag, "viewBox");
	Vector2 size;
	// A width and height of 100% give no numbers, so a viewBox of 0 0 24 12 then makes the size 24
	// by 12.
	if (!width.empty() && !height.empty())
		size = {width[0], height[0]};
	else if (box.size() == 4)
		size = {box[2], box[3]};
	if (size.x <= 0 || size.y <= 0)
		throw PictureError("not an SVG drawing with a size");
	return size;
}

} // namespace

Picture::Picture(Vector2 size, std::string svg, std::string file, Bitmap bitmap)
	: id(++lastId), size(size), svg(std::move(svg)), file(std::move(file)), bitmap(std::move(bitmap))
{}

std::shared_ptr<const Picture> Picture::Load(const std::string& path)
{
	if (auto picture = loaded[path].lock())
		return picture;
	const std::string bytes = ReadWholeFile(ContentPath(path));
	try {
		auto picture = path.ends_with(".svg") ? FromSvg(bytes, ContentPath(path)) : FromBytes(bytes);
		loaded[path] = picture;
		return picture;
	} catch (const PictureError& error) {
		throw PictureError(path + ": " + error.what());
	}
}

std::shared_ptr<const Picture> Picture::FromBytes(std::string_view bytes)
{
	return FromBitmap(Bitmap::Decode(bytes));
}

std::shared_ptr<const Picture> Picture::FromSvg(std::string svg, std::string file)
{
	// Has to be read before the text is moved away.
	const Vector2 size = SizeOfSvg(svg);
	return std::shared_ptr<const Picture>(new Picture(size, std::move(svg), std::move(file), {}));
}

std::shared_ptr<const Picture> Picture::FromBitmap(Bitmap bitmap)
{
	if (bitmap.pixels.empty())
		throw PictureError("a picture without pixels");
	const Vector2 size = {float(bitmap.width), float(bitmap.height)};
	return std::shared_ptr<const Picture>(new Picture(size, {}, {}, std::move(bitmap)));
}

float Picture::AvailableScale(float wanted) const
{
	const float longest = std::max(size.x, size.y);
	const float largest = kLongestSide / longest;
	if (!svg.empty())
		return std::clamp(wanted, 1 / longest, largest);

	// Pixels are only ever halved, and not below what is wanted: a side of 1000 at 0.3 stops at
	// 0.5, since 0.25 would be too coarse. A side of 8192 starts with one halving to get down to
	// 4096.
	float scale = 1;
	while (scale > largest || (scale / 2 >= wanted && longest * scale > 1))
		scale /= 2;
	return scale;
}

Bitmap Picture::Rasterise(float scale, PictureFinish finish) const
{
	scale = AvailableScale(scale);
	const auto pixelsFor = [scale](float length) { return std::max(1, int(std::lround(length * scale))); };
	// The text decides, not the bitmap, because AlphaAt leaves a small raster in the bitmap of a
	// drawing.
	Bitmap result = svg.empty() ? bitmap : Bitmap::FromSvg(svg, file, pixelsFor(size.x), pixelsFor(size.y));
	for (float reached = 1; svg.empty() && reached > scale; reached /= 2)
		result = result.Halved();
	result.BleedEdges();
	result.Apply(finish);
	return result;
}

Task<> Picture::Prepare(float scale, PictureFinish finish) const
{
	// One task at a time: while it is there, a call gets it back even if it asks for another scale
	// or finish. The raster says which ones it was made with.
	if (!prepared) {
		// The worker gets a twin, because it may be the last to let go, and a task belongs to the main thread.
		const std::shared_ptr<const Picture> twin(new Picture(size, svg, file, svg.empty() ? bitmap : Bitmap()));
		prepared = Workers().Run([twin, scale = AvailableScale(scale), finish] {
			return std::make_shared<const Raster>(Raster{scale, finish, twin->Rasterise(scale, finish)});
		});
		prepared->IgnoreFailure();
	}
	return *prepared;
}

std::shared_ptr<const Picture::Raster> Picture::TakePrepared() const
{
	if (!prepared || !prepared->IsDone())
		return nullptr;

	// A failure stays, so that a broken drawing is not tried again in every frame.
	auto raster = prepared->Result();
	// Makes room for the next Prepare.
	prepared.reset();
	return raster;
}

float Picture::AlphaAt(Vector2 fraction) const
{
	// A drawing is rasterised at the first question, with 256 pixels along its longer side, and
	// the result is kept.
	if (bitmap.pixels.empty())
		bitmap = Rasterise(kSideForAlpha / std::max(size.x, size.y));
	// A fraction of 1 would land one past the end: of 256 pixels it gives 256, held to 255.
	const auto index = [](float along, int count) { return std::min(int(Clamp01(along) * float(count)), count - 1); };
	return bitmap.At(index(fraction.x, bitmap.width), index(fraction.y, bitmap.height)).a / 255.0f;
}
