#include "engine/graphics/texture_cache.h"

#include "engine/graphics/screen.h"

#include <SDL.h>

namespace {

// A texture still looks sharp when it is enlarged, or reduced, by this much.
constexpr float kMostEnlarged = 1.02f;
constexpr float kMostReduced = 1.6f;

// A picture that outgrows its texture is probably being animated, and would do so again in the next frame.
constexpr float kRoomToGrow = 1.25f;

// Clear pixels around a glyph, so that filtering neither cuts it nor picks up its neighbour.
constexpr int kGlyphMargin = 1;
constexpr Pixel kNoInk = {255, 255, 255, 0};

// In pixels of a picture: what a clear middle must have to be worth the triangles around it.
constexpr int kSmallestHole = 64 * 64;

Texture Upload(SDL_Renderer* device, const Bitmap& bitmap)
{
	Texture texture(SDL_CreateTexture(device, SDL_PIXELFORMAT_RGBA32, SDL_TEXTUREACCESS_STATIC, bitmap.width, bitmap.height),
		SDL_DestroyTexture);
	if (!texture)
		throw PictureError(std::string("Cannot make a texture: ") + SDL_GetError());
	SDL_SetTextureScaleMode(texture.get(), SDL_ScaleModeLinear);
	SDL_UpdateTexture(texture.get(), nullptr, bitmap.pixels.data(), bitmap.width * int(sizeof(Pixel)));
	return texture;
}

// Columns and rows of pixels, the ends not included.
struct PixelBox {
	bool IsEmpty() const { return left >= right || top >= bottom; }

	// As fractions of the bitmap, with so many pixels more on each side, since filtering reaches over an edge.
	Rect Within(const Bitmap& bitmap, int margin) const
	{
		const float width = float(bitmap.width), height = float(bitmap.height);
		return Rect::Between({float(left - margin) / width, float(top - margin) / height},
			{float(right + margin) / width, float(bottom + margin) / height});
	}

	int left, top, right, bottom;
};

bool IsClear(const Bitmap& bitmap, const PixelBox& box)
{
	for (int y = box.top; y < box.bottom; ++y) {
		const Pixel* row = &bitmap.pixels[size_t(y) * bitmap.width];
		if (!std::all_of(row + box.left, row + box.right, [](Pixel pixel) { return pixel.a == 0; }))
			return false;
	}
	return true;
}

PixelBox VisibleBox(const Bitmap& bitmap)
{
	PixelBox box = {0, 0, bitmap.width, bitmap.height};
	while (box.top < box.bottom && IsClear(bitmap, {0, box.top, bitmap.width, box.top + 1}))
		++box.top;
	while (box.top < box.bottom && IsClear(bitmap, {0, box.bottom - 1, bitmap.width, box.bottom}))
		--box.bottom;
	while (box.left < box.right && IsClear(bitmap, {box.left, box.top, box.left + 1, box.bottom}))
		++box.left;
	while (box.left < box.right && IsClear(bitmap, {box.right - 1, box.top, box.right, box.bottom}))
		--box.right;
	return box;
}

// Grown from the middle, as in a frame; empty when something is there.
PixelBox HoleBox(const Bitmap& bitmap)
{
	const int x = bitmap.width / 2, y = bitmap.height / 2;
	PixelBox box = {x, y, x + 1, y + 1};
	if (!IsClear(bitmap, box))
		return {x, y, x, y};
	for (bool grows = true; grows;) {
		grows = false;
		const auto grow = [&](int& side, int step, bool hasRoom, const PixelBox& added) {
			if (hasRoom && IsClear(bitmap, added)) {
				side += step;
				grows = true;
			}
		};
		grow(box.left, -1, box.left > 0, {box.left - 1, box.top, box.left, box.bottom});
		grow(box.right, 1, box.right < bitmap.width, {box.right, box.top, box.right + 1, box.bottom});
		grow(box.top, -1, box.top > 0, {box.left, box.top - 1, box.right, box.top});
		grow(box.bottom, 1, box.bottom < bitmap.height, {box.left, box.bottom, box.right, box.bottom + 1});
	}
	return box;
}

} // namespace

const PictureCache::Entry& PictureCache::Get(const Picture& picture, float scale, PictureFinish finish)
{
	if (const auto raster = picture.TakePrepared())
		Add(picture, *raster);

	const float wanted = picture.AvailableScale(scale);
	const auto distance = [wanted](const Entry& entry) { return std::abs(std::log(entry.scale / wanted)); };
	Entry *best = nullptr, *nearest = nullptr;
	bool outgrown = false;
	for (auto [at, end] = entries.equal_range(picture.id); at != end; ++at) {
		Entry& entry = at->second;
		if (entry.finish != finish)
			continue;
		if (!nearest || distance(entry) < distance(*nearest))
			nearest = &entry;
		if (entry.scale * kMostEnlarged < wanted)
			outgrown |= entry.lastShown == frame - 1;
		else if (entry.scale <= wanted * kMostReduced && (!best || entry.scale < best->scale))
			best = &entry;
	}

	if (!best) {
		const float roomy = picture.AvailableScale(scale * kRoomToGrow);
		const float chosen = outgrown && roomy <= wanted * kMostReduced ? roomy : wanted;
		if (waits) {
			best = &Add(picture, {chosen, finish, picture.Rasterise(chosen, finish)});
		} else {
			picture.Prepare(chosen, finish);
			best = nearest ? nearest : &Clear();
		}
	}
	best->lastShown = frame;
	return *best;
}

PictureCache::Entry& PictureCache::Add(const Picture& picture, const Picture::Raster& raster)
{
	const Bitmap& bitmap = raster.bitmap;
	const PixelBox visible = VisibleBox(bitmap), hole = HoleBox(bitmap);
	const bool isWorthIt = (hole.right - hole.left) * (hole.bottom - hole.top) > kSmallestHole;
	Entry made = {Upload(device, bitmap), raster.scale, raster.finish, bitmap.IsOpaque(), bitmap.pixels.size() * sizeof(Pixel),
		visible.IsEmpty() ? Rect() : visible.Within(bitmap, 1), isWorthIt ? hole.Within(bitmap, -1) : Rect()};
	bytes += made.bytes;
	++changes;
	return entries.emplace(picture.id, std::move(made))->second;
}

PictureCache::Entry& PictureCache::Clear()
{
	if (!clear)
		clear = Entry{.texture = Upload(device, Bitmap(1, 1)), .scale = 1};
	return *clear;
}

void PictureCache::EndFrame()
{
	const double usualPixels = Screen::kUsualSize.width * Screen::kUsualSize.height;
	const auto limit = size_t(double(budget) * std::max(1.0, Screen::Width() * Screen::Height() / usualPixels));
	while (bytes > limit) {
		const auto oldest = std::ranges::min_element(entries, {}, [](const auto& entry) { return entry.second.lastShown; });
		if (oldest->second.lastShown == frame)
			break;
		bytes -= oldest->second.bytes;
		entries.erase(oldest);
	}
	++frame;
}

const GlyphCache::Entry* GlyphCache::Find(const Key& key) const
{
	const auto found = entries.find(key);
	return found == entries.end() ? nullptr : &found->second;
}

const GlyphCache::Entry& GlyphCache::Add(const Key& key, const Bitmap& bitmap, Vector2 topLeftFromPen)
{
	const int width = bitmap.width + 2 * kGlyphMargin, height = bitmap.height + 2 * kGlyphMargin;
	if (bitmap.pixels.empty())
		return entries[key];

	++changes;
	MakeRoom(width, height);
	const SDL_Rect target = {rowEnd + kGlyphMargin, rowTop + kGlyphMargin, bitmap.width, bitmap.height};
	SDL_UpdateTexture(pages.back().get(), &target, bitmap.pixels.data(), bitmap.width * int(sizeof(Pixel)));

	const Vector2 size = {float(width), float(height)}, corner = {float(rowEnd), float(rowTop)};
	rowEnd += width;
	rowHeight = std::max(rowHeight, height);
	return entries[key] = {.texture = pages.back().get(),
			   .rect = {topLeftFromPen.x - kGlyphMargin, topLeftFromPen.y + kGlyphMargin - size.y, size.x, size.y},
			   .uv = Rect::Between(corner / float(pageSide), (corner + size) / float(pageSide))};
}

void GlyphCache::MakeRoom(int width, int height)
{
	if (rowEnd + width > pageSide) {
		rowTop += rowHeight;
		rowEnd = rowHeight = 0;
	}
	if (width > pageSide || rowTop + height > pageSide) {
		pageSide = std::max({kPageSide, width, height});
		pages.push_back(BlankPage(pageSide));
		rowTop = rowEnd = rowHeight = 0;
	}
}

Texture GlyphCache::BlankPage(int side)
{
	if (side != kPageSide || sparePages.empty())
		return Upload(device, Bitmap(side, side, kNoInk));
	Texture page = std::move(sparePages.back());
	sparePages.pop_back();
	static const Bitmap blank(kPageSide, kPageSide, kNoInk);
	SDL_UpdateTexture(page.get(), nullptr, blank.pixels.data(), kPageSide * int(sizeof(Pixel)));
	return page;
}

void GlyphCache::Reserve()
{
	const Bitmap blank(kPageSide, kPageSide, kNoInk);
	while (pages.size() + sparePages.size() <= kMostPages)
		sparePages.push_back(Upload(device, blank));
}

void GlyphCache::EndFrame()
{
	while (pages.size() > kMostPages) {
		std::erase_if(entries, [this](const auto& entry) { return entry.second.texture == pages.front().get(); });
		int side = 0;
		SDL_QueryTexture(pages.front().get(), nullptr, nullptr, &side, nullptr);
		if (side == kPageSide)
			sparePages.push_back(std::move(pages.front()));
		pages.erase(pages.begin());
	}
}
