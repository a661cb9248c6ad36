/*
 * Draws a laid-out text as textured quads, one for each glyph picture, which comes from the
 * painter's cache or is rasterised on first use. The items are walked in order; the ink is renewed
 * when the style changes and the raster size when the font size does. Small upright text is placed
 * pixel for pixel, other text is scaled through the projection. Quads gather until the texture
 * changes, and underlines wait until the glyphs are out.
 */
#include "engine/text/text_drawing.h"

#include "engine/graphics/shapes.h"
#include "engine/graphics/texture_cache.h"

namespace {

// Glyph sizes, shifts and borders come in quarters of a pixel.
constexpr float kSteps = 4;

// In pixels. Up to the first size upright glyphs are made to measure. Turned and larger ones come in a few sizes
// and are reduced a little, so that an animation does not fill the cache.
constexpr float kLargestExact = 48;
constexpr float kLargestGlyph = 512;
constexpr float kSizesPerDoubling = 4;
// In steps of a quarter this is 252, which fits the 8 bits for the border in Lookup's key.
constexpr float kWidestBorder = 63;

// In ems.
constexpr float kUnderlineDrop = 0.15f;
constexpr float kUnderlineThickness = 0.06f;

float Quantised(float pixels, float steps = kSteps)
{
	return std::round(pixels * steps) / steps;
}

// The larger a glyph, the more room each variant of it takes and the less a fraction of a pixel shows.
float StepsFor(float pixels)
{
	// Sizes of 13.3, 20.3 and 30.4 pixels thus become 13.25, 20.5 and 30.
	constexpr float kLargestFine = 16, kLargestMedium = 24;
	return pixels <= kLargestFine ? kSteps : pixels <= kLargestMedium ? kSteps / 2 : 1;
}

class TextPainter {
public:
	TextPainter(Painter& painter, const TextLayout& layout, const TextCoat& coat) : painter(painter), layout(layout), coat(coat)
	{
		const Vector2 scales = painter.projection.PixelsPerUnit(layout.box.rect.Center());
		pixelsPerUnit = std::max(scales.x, scales.y);
		upright = painter.projection.IsUpright() && std::abs(scales.x - scales.y) < pixelsPerUnit / 1000;
	}

	void Draw()
	{
		const auto shown = std::span(layout.items).first(std::min(coat.characters, layout.items.size()));
		// Also stops a font size of 0, by which ChooseCut would divide.
		if (pixelsPerUnit * layout.fontSize < 1)
			return;
		for (const TextLayout::Item& item : shown)
			DrawCluster(item);
		painter.Fill(brush);
		for (const TextLayout::Item& item : underlined)
			DrawUnderline(item);
	}

private:
	// How glyphs of one size are rasterised.
	struct Cut {
		float fontSize = 0;
		float pixels = 0;
		float border = 0;
		bool exact = false;
	};

	void ChooseCut(float fontSize)
	{
		const float wanted = fontSize * pixelsPerUnit;
		const bool exact = upright && wanted <= kLargestExact;
		// Rounds up to the next quarter of a doubling, so that the picture is reduced and not
		// enlarged: 100 pixels give about 107.6, then 107.75. Only past the largest glyph is it
		// enlarged.
		const float nextSize = std::exp2(std::ceil(std::log2(wanted) * kSizesPerDoubling) / kSizesPerDoubling);
		const float pixels = std::clamp(exact ? Quantised(wanted, StepsFor(wanted)) : Quantised(nextSize), 1.f, kLargestGlyph);
		cut = {fontSize, pixels, std::min(Quantised(coat.border * pixels / fontSize), kWidestBorder), exact};
	}

	Color ColorOf(const TextStyle& style) const
	{
		// The coat's alpha is left out here, or it would count twice: a coat of 0.5 with a tag of
		// 0.8 gives 0.4. A plain coat ignores a tag's colour but not its alpha.
		const Color tagged = style.color.value_or(coat.color.WithAlpha(1));
		return (coat.plain ? coat.color : tagged).WithAlpha(coat.color.a * tagged.a * style.alpha);
	}

	void DrawCluster(const TextLayout::Item& item)
	{
		const ShapedText::Cluster& cluster = layout.shaped.clusters[item.cluster];
		// Compared by address, which is enough because neighbours under the same tags share one
		// entry; the ink is then worked out once for the stretch.
		if (const TextStyle& next = layout.shaped.StyleOf(cluster); &next != style) {
			style = &next;
			ink = painter.Ink(ColorOf(next));
		}
		const Vector2 pen = Vector2{item.x, layout.lines[item.line].baseline} + coat.offset;
		if (ink.a == 0 || !painter.projection.IsInFront(WithZ(pen)))
			return;
		// Comes before the test for spaces, so that the line runs on under them.
		if (style->underline)
			underlined.push_back(item);
		if (cluster.isSpace)
			return;
		if (cut.fontSize != layout.fontSize * cluster.scale)
			ChooseCut(layout.fontSize * cluster.scale);
		for (const ShapedText::Glyph& glyph : layout.shaped.GlyphsOf(cluster))
			DrawGlyph(cluster.face, glyph.id, pen + Vector2{glyph.x, glyph.y} * layout.fontSize);
	}

	void DrawGlyph(const FontFace& face, uint32_t glyph, Vector2 pen)
	{
		if (!cut.exact)
			return AddGlyph(Lookup(face, glyph, 0), painter.projection, pen, cut.fontSize / cut.pixels);

		// The glyph's pixels fall on the screen's; the rest of its position is in its picture.
		const Vector2 onScreen = painter.projection(pen);
		// Rounding before the floor keeps the shift below 1: for a 12-pixel glyph, 10.3 gives
		// column 10 and shift 0.25, and 10.9 gives column 11 and shift 0.
		const float x = Quantised(onScreen.x, std::max(StepsFor(cut.pixels), 2.f)), wholeX = std::floor(x);
		AddGlyph(Lookup(face, glyph, x - wholeX), Projection{}, {wholeX, std::floor(onScreen.y + 0.5f)}, 1);
	}

	const GlyphCache::Entry& Lookup(const FontFace& face, uint32_t glyph, float shift)
	{
		// The values are multiples of a quarter, so the cast loses nothing. From the low end the
		// key holds 32 bits of glyph, 16 of size, 8 of border, 6 of shift and 1 for thickened;
		// whatever changes the picture must be in it.
		const auto steps = [](float pixels) { return uint64_t(pixels * kSteps); };
		const GlyphCache::Key key = {face.file,
			glyph | steps(cut.pixels) << 32 | steps(cut.border) << 48 | steps(shift) << 56 | uint64_t(face.thickened) << 62};
		if (const GlyphCache::Entry* known = painter.glyphs.Find(key))
			return *known;
		const GlyphBitmap made = face.Rasterise(glyph, cut.pixels, shift, cut.border);
		return painter.glyphs.Add(key, made.bitmap, {float(made.left), float(made.top)});
	}

	void AddGlyph(const GlyphCache::Entry& glyph, const Projection& projection, Vector2 pen, float scale)
	{
		if (!glyph.texture)
			return;
		// The quads added so far belong to the old texture, so they go out before the brush
		// changes.
		if (glyph.texture != brush.texture) {
			painter.Fill(brush);
			brush.texture = glyph.texture;
		}
		const auto corner = [&](float x, float y) {
			return painter.AddVertex(projection(pen + glyph.rect.PointAt({x, y}) * scale), ink, glyph.uv.PointAt({x, 1 - y}));
		};
		const int corners[] = {corner(0, 0), corner(1, 0), corner(1, 1), corner(0, 1)};
		painter.AddQuad(corners[0], corners[1], corners[2], corners[3]);
	}

	void DrawUnderline(const TextLayout::Item& item)
	{
		const TextLayout::Line& line = layout.lines[item.line];
		// Cut to the line's own extent. An item wholly past its end gets a width below zero and
		// fails the test further down.
		const float left = std::max(item.x, line.left), right = std::min(item.x + item.width, line.left + line.width);
		// At font size 20 and border 1 the bar begins 4 below the baseline and is 3.2 high, so the
		// border shows both above and below it.
		const float y = line.baseline - kUnderlineDrop * layout.fontSize - coat.border;
		const Rect rect = {
			left + coat.offset.x, y + coat.offset.y, right - left, kUnderlineThickness * layout.fontSize + 2 * coat.border};
		if (rect.width > layout.fontSize / 100)
			DrawBox(painter, rect, {ColorOf(layout.shaped.StyleOf(layout.shaped.clusters[item.cluster]))});
	}

	Painter& painter;
	const TextLayout& layout;
	const TextCoat& coat;
	float pixelsPerUnit = 0;
	bool upright = false;

	const TextStyle* style = nullptr;
	Pixel ink;
	Cut cut;
	Brush brush;
	std::vector<TextLayout::Item> underlined;
};

} // namespace

void DrawText(Painter& painter, const TextLayout& layout, const TextCoat& coat)
{
	TextPainter(painter, layout, coat).Draw();
}
