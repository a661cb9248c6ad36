/*
 * Turns PNG or JPEG bytes into RGBA pixels and back into PNG files, and shrinks or recolours them.
 * SDL surfaces live only within a call: a null one becomes a PictureError, another is freed with
 * its owner. Halved and BleedEdges share one average weighted by alpha, so invisible pixels lend
 * it no colour.
 */
#include "engine/graphics/bitmap.h"

#include <SDL_image.h>
#include <algorithm>
#include <memory>

namespace {

using Surface = std::unique_ptr<SDL_Surface, decltype(&SDL_FreeSurface)>;

Surface Checked(SDL_Surface* surface)
{
	if (!surface)
		throw PictureError(SDL_GetError());
	return {surface, SDL_FreeSurface};
}

Bitmap CopyPixels(const Surface& source)
{
	// RGBA32 means the byte order r, g, b, a on any processor, which is how Pixel lies in memory.
	const Surface surface = Checked(SDL_ConvertSurfaceFormat(source.get(), SDL_PIXELFORMAT_RGBA32, 0));
	Bitmap bitmap(surface->w, surface->h);
	for (int y = 0; y < bitmap.height; ++y) {
		// Rows lie pitch bytes apart, which can be more than their pixels fill, so each is copied
		// by itself.
		const char* bytes = static_cast<const char*>(surface->pixels) + size_t(y) * surface->pitch;
		std::copy_n(reinterpret_cast<const Pixel*>(bytes), bitmap.width, &bitmap.At(0, y));
	}
	return bitmap;
}

// The average of some pixels, in which each one's colour counts as much as it is visible.
class PixelMix {
public:
	void Add(Pixel pixel)
	{
		r += pixel.r * pixel.a;
		g += pixel.g * pixel.a;
		b += pixel.b * pixel.a;
		alpha += pixel.a;
		++count;
	}

	Pixel Average() const
	{
		// Opaque red beside an empty pixel gives r = 65025 / 255 = 255 and alpha = 255 / 2 = 127.
		// With nothing visible the divisor would be zero.
		return alpha == 0 ? Pixel{} : Pixel{uint8_t(r / alpha), uint8_t(g / alpha), uint8_t(b / alpha), uint8_t(alpha / count)};
	}

private:
	int r = 0, g = 0, b = 0, alpha = 0, count = 0;
};

Pixel AverageOfSquare(const Bitmap& bitmap, int left, int top, int side)
{
	PixelMix mix;
	for (int y = std::max(top, 0); y < std::min(top + side, bitmap.height); ++y) {
		for (int x = std::max(left, 0); x < std::min(left + side, bitmap.width); ++x)
			mix.Add(bitmap.At(x, y));
	}
	return mix.Average();
}

} // namespace

Bitmap Bitmap::Decode(std::string_view bytes)
{
	// The library knows many more formats; downloaded bytes should not reach their decoders.
	if (!bytes.starts_with("\x89PNG") && !bytes.starts_with("\xFF\xD8\xFF"))
		throw PictureError("neither PNG nor JPEG");
	const Surface surface = Checked(IMG_Load_RW(SDL_RWFromConstMem(bytes.data(), int(bytes.size())), SDL_TRUE));
	return CopyPixels(surface);
}

void Bitmap::SavePng(const std::string& path) const
{
	const Surface surface = Checked(SDL_CreateRGBSurfaceWithFormatFrom(
		const_cast<Pixel*>(pixels.data()), width, height, 32, width * int(sizeof(Pixel)), SDL_PIXELFORMAT_RGBA32));
	if (IMG_SavePNG(surface.get(), path.c_str()) != 0)
		throw PictureError("Cannot write " + path + ": " + SDL_GetError());
}

bool Bitmap::IsOpaque() const
{
	return std::ranges::all_of(pixels, [](Pixel pixel) { return pixel.a == 255; });
}

Bitmap Bitmap::Halved() const
{
	// Rounded up to keep an odd last column: width 5 gives 3, and the last squares average column
	// 4 alone.
	Bitmap half((width + 1) / 2, (height + 1) / 2);
	for (int y = 0; y < half.height; ++y) {
		for (int x = 0; x < half.width; ++x)
			half.At(x, y) = AverageOfSquare(*this, 2 * x, 2 * y, 2);
	}
	return half;
}

void Bitmap::Apply(PictureFinish finish)
{
	if (finish == PictureFinish::Plain)
		return;
	for (Pixel& pixel : pixels) {
		const float grey = BrightnessOf(pixel.r, pixel.g, pixel.b);
		pixel.r = pixel.g = pixel.b = finish == PictureFinish::White ? 255 : uint8_t(grey);
	}
}

void Bitmap::BleedEdges()
{
	for (int y = 0; y < height; ++y) {
		for (int x = 0; x < width; ++x) {
			if (At(x, y).a != 0)
				continue;
			At(x, y) = AverageOfSquare(*this, x - 1, y - 1, 3);
			// Zero again, so that a filled pixel weighs nothing for those after it and colour
			// spreads by one pixel only.
			At(x, y).a = 0;
		}
	}
}
