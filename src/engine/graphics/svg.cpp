// The one file that speaks to librsvg.

#include "engine/graphics/bitmap.h"

#include <algorithm>
#include <bit>
#include <librsvg/rsvg.h>
#include <memory>

namespace {

struct Unreference {
	void operator()(void* object) const { g_object_unref(object); }
};

template <class T>
using GlibObject = std::unique_ptr<T, Unreference>;

[[noreturn]] void Throw(GError* error)
{
	const std::string message = error ? error->message : "the drawing cannot be drawn";
	g_clear_error(&error);
	throw PictureError(message);
}

GlibObject<RsvgHandle> Parse(std::string_view svg, const std::string& path)
{
	const GlibObject<GInputStream> stream(g_memory_input_stream_new_from_data(svg.data(), gssize(svg.size()), nullptr));
	const GlibObject<GFile> base(path.empty() ? nullptr : g_file_new_for_path(path.c_str()));
	GError* error = nullptr;
	RsvgHandle* handle = rsvg_handle_new_from_stream_sync(stream.get(), base.get(), RSVG_HANDLE_FLAGS_NONE, nullptr, &error);
	if (!handle)
		Throw(error);
	return GlibObject<RsvgHandle>(handle);
}

// Cairo packs a pixel into one number, with the colour multiplied by the alpha.
Pixel Unpack(uint32_t packed)
{
	const uint32_t alpha = packed >> 24;
	const auto channel = [&](int shift) { return uint8_t(((packed >> shift & 0xFF) * 255 + alpha / 2) / alpha); };
	return alpha == 0 ? Pixel{} : Pixel{channel(16), channel(8), channel(0), uint8_t(alpha)};
}

} // namespace

Bitmap Bitmap::FromSvg(std::string_view svg, const std::string& path, int width, int height)
{
	const GlibObject<RsvgHandle> handle = Parse(svg, path);

	// Cairo's pixels are unpacked in their place, since a backdrop takes several megabytes.
	Bitmap bitmap(width, height);
	static_assert(sizeof(Pixel) == sizeof(uint32_t));
	cairo_surface_t* surface = cairo_image_surface_create_for_data(
		reinterpret_cast<unsigned char*>(bitmap.pixels.data()), CAIRO_FORMAT_ARGB32, width, height, width * int(sizeof(Pixel)));
	cairo_t* context = cairo_create(surface);

	// Whole pixels seldom have the drawing's exact shape, and fitting it in would leave a clear seam along two edges.
	RsvgRectangle viewport = {0, 0, double(width), double(height)};
	if (rsvg_handle_get_intrinsic_size_in_pixels(handle.get(), &viewport.width, &viewport.height))
		cairo_scale(context, width / viewport.width, height / viewport.height);
	else
		viewport = {0, 0, double(width), double(height)};

	GError* error = nullptr;
	const bool drawn = rsvg_handle_render_document(handle.get(), context, &viewport, &error);
	cairo_destroy(context);
	cairo_surface_destroy(surface);
	if (!drawn)
		Throw(error);

	std::ranges::transform(
		bitmap.pixels, bitmap.pixels.begin(), [](Pixel packed) { return Unpack(std::bit_cast<uint32_t>(packed)); });
	return bitmap;
}
