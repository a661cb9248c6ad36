#include "engine/graphics/shapes.h"

#include "engine/graphics/texture_cache.h"

#include <array>
#include <numbers>
#include <utility>

namespace {

constexpr int kMostCornerSegments = 24;
constexpr int kSoftEdgeRings = 4;

// In pixels: how far the sides of a corner may lie from its circle. Of a soft edge, a share of its width may be added.
constexpr float kCornerTolerance = 0.2f;
constexpr float kSoftCornerTolerance = 0.05f;

// A quarter circle needs this many sides, times the root of its radius over the tolerance.
constexpr float kSegmentsPerRoot = 0.555f;

constexpr int kMostSubdivisions = 16;

// In pixels: how far the device's flat mapping may move a point of a texture from where perspective wants it.
constexpr float kSkewTolerance = 0.8f;

// A sprite stretched further than this along one axis is blurred there rather than given a huge texture.
constexpr float kMostSharpStretch = 2;

// In the pixels of its mask: the largest corner that gets one, and how wide a soft edge need be to look smooth at any size.
// A long sharp arc looks beaded where the mask's pixels lie askew on those of the screen.
constexpr float kLargestCorner = 128;
constexpr float kLargestTiltedCorner = 32;
constexpr float kSoftEnough = 16;

// In square pixels: the opaque middle of a box that is worth a brush of its own. Without a mask, a driver that draws on the
// processor need not fill what lies below it.
constexpr float kLargeMiddle = 256 * 256;

Color ColorAt(const Tint& tint, const Rect& rect, float y)
{
	return Lerp(tint.bottom, tint.top, InverseLerp(rect.y, rect.y + rect.height, y));
}

std::array<Vector2, 4> CornersOf(const Rect& rect)
{
	return {rect.PointAt({1, 1}), rect.PointAt({0, 1}), rect.PointAt({0, 0}), rect.PointAt({1, 0})};
}

// A rounded rectangle as rings from the outside inwards, each joined to the one before.
class BoxMesh {
public:
	// The texture spans the rectangle; one that fills a box with colour needs none.
	BoxMesh(
		Painter& painter, const Rect& rect, float cornerRadius, float pixelsPerUnit, float tolerance, const Rect& texture = {})
		: painter(painter), rect(rect), texture(texture), halfSide(std::min(rect.width, rect.height) / 2), radius(cornerRadius),
		  segments(
			  std::min(int(std::ceil(std::sqrt(radius * pixelsPerUnit / tolerance) * kSegmentsPerRoot)), kMostCornerSegments))
	{
		for (int step = 0; step <= segments; ++step) {
			const float angle = std::numbers::pi_v<float> / 2 * float(step) / float(std::max(segments, 1));
			arc[step] = {std::cos(angle), std::sin(angle)};
		}
	}

	void AddRing(float inset, const Tint& tint, float opacity = 1)
	{
		inset = std::min(inset, halfSide);
		const float ringRadius = segments > 0 ? std::max(radius - inset, 0.f) : 0;
		const float toCenters = inset + ringRadius;
		const auto centers = CornersOf(rect.Inset({toCenters, toCenters, toCenters, toCenters}));
		const int previous = std::exchange(ring, ring < 0 ? 0 : ring + RingSize());
		const auto inkOf = [&](Color color) { return painter.Ink(color.WithAlpha(color.a * opacity)); };
		const bool isGradient = tint.top != tint.bottom;
		const Pixel plain = inkOf(tint.top);
		for (int corner = 0; corner < 4; ++corner) {
			for (int step = 0; step <= segments; ++step) {
				const Vector2 point = centers[corner] + Turned(arc[step], corner) * ringRadius;
				painter.AddVertex(
					painter.projection(point), isGradient ? inkOf(ColorAt(tint, rect, point.y)) : plain, UvAt(point));
			}
		}
		for (int i = 0; previous >= 0 && i < RingSize(); ++i) {
			const int next = (i + 1) % RingSize();
			painter.AddQuad(previous + i, previous + next, ring + next, ring + i);
		}
	}

	void FillLastRing()
	{
		for (int low = 0, high = RingSize() - 1; low + 1 < high; ++low, --high)
			painter.AddQuad(ring + low, ring + low + 1, ring + high - 1, ring + high);
	}

private:
	static Vector2 Turned(Vector2 vector, int quarters)
	{
		return quarters == 0 ? vector : Turned({-vector.y, vector.x}, quarters - 1);
	}
	int RingSize() const { return 4 * (segments + 1); }
	Vector2 UvAt(Vector2 point) const
	{
		if (texture.IsEmpty())
			return {};
		return {InsideTexture(texture.x + texture.width * (point.x - rect.x) / rect.width),
			InsideTexture(texture.y + texture.height * (rect.Max().y - point.y) / rect.height)};
	}

	Painter& painter;
	const Rect rect;
	const Rect texture;
	const float halfSide;
	const float radius;
	const int segments;
	std::array<Vector2, kMostCornerSegments + 1> arc;
	int ring = -1;
};

// One of the lines that divide a sprite's rectangle into a grid.
struct GridLine {
	float position;
	float uv;
	float opacity = 1;

	// Whether the picture is clear there, so that it needs no smooth edge.
	bool isClear = false;
};

using GridLines = std::vector<GridLine>;

// The edges of the sprite along one axis, and those of its border between them.
GridLines SliceLines(GridLine first, GridLine last, Vector2 border, Vector2 borderInUv)
{
	if (border == Vector2{})
		return {first, last};
	return {first, {first.position + border.x, Clamp01(first.uv + borderInUv.x)},
		{last.position - border.y, Clamp01(last.uv - borderInUv.y)}, last};
}

// The lines around what a picture shows between two of its edges, and around a hole in it, if there is one.
GridLines VisibleLines(GridLine first, GridLine last, Vector2 visible, Vector2 hole)
{
	const auto lineAt = [&](float uv) {
		return GridLine{
			.position = Lerp(first.position, last.position, InverseLerp(first.uv, last.uv, uv)), .uv = uv, .isClear = true};
	};
	const bool isReversed = first.uv > last.uv;
	if (isReversed)
		std::swap(first, last);
	GridLines lines = {visible.x >= first.uv ? lineAt(visible.x) : first};
	for (const float uv : {hole.x, hole.y}) {
		if (hole.x > first.uv && hole.y < last.uv && hole.x < hole.y)
			lines.push_back(lineAt(uv));
	}
	lines.push_back(visible.y <= last.uv ? lineAt(visible.y) : last);
	if (isReversed)
		std::ranges::reverse(lines);
	return lines;
}

// Divides every span into parts, and adds a fringe that fades out beyond each end unless it is clear or the width is zero.
GridLines Refined(const GridLines& lines, int parts, float fringe)
{
	GridLines refined;
	refined.reserve(lines.size() * parts + 2);
	if (fringe > 0 && !lines.front().isClear)
		refined.push_back({lines.front().position - fringe, lines.front().uv, 0});
	for (size_t span = 0; span + 1 < lines.size(); ++span) {
		const GridLine from = lines[span], to = lines[span + 1];
		for (int part = 0; part < parts; ++part) {
			const float fraction = float(part) / float(parts);
			refined.push_back({Lerp(from.position, to.position, fraction), Lerp(from.uv, to.uv, fraction)});
		}
	}
	refined.push_back(lines.back());
	if (fringe > 0 && !lines.back().isClear)
		refined.push_back({lines.back().position + fringe, lines.back().uv, 0});
	for (GridLine& line : refined)
		line.uv = InsideTexture(line.uv);
	return refined;
}

// Has each pixel on the screen show one of the picture, which smoothing then leaves alone.
void AlignPixels(GridLine& first, GridLine& last, float pixelsOnScreen, int pixelsInPicture)
{
	const float count = float(pixelsInPicture);
	first.uv = std::round(first.uv * count) / count;
	last.uv = first.uv + std::round(pixelsOnScreen) / count;
}

// What lies between the inner lines. There is a hole only where both ways have two of them.
Rect HoleOf(const GridLines& columns, const GridLines& rows)
{
	if (columns.size() != 4 || rows.size() != 4)
		return {};
	return Rect::Between({columns[1].position, rows[1].position}, {columns[2].position, rows[2].position});
}

// The device knows no perspective. The error of a cell shrinks with the square of its size.
int SubdivisionsFor(const Projection& projection, const Rect& rect)
{
	const auto corners = CornersOf(rect);
	const auto depthAt = [&](Vector2 corner) { return projection.DepthAt(WithZ(corner)); };
	const auto [nearest, farthest] =
		std::ranges::minmax({depthAt(corners[0]), depthAt(corners[1]), depthAt(corners[2]), depthAt(corners[3])});
	if (nearest < Projection::kNearest)
		return kMostSubdivisions;
	const float error = Distance(projection(corners[0]), projection(corners[2])) * (farthest - nearest) / nearest / 4;
	return int(std::clamp(std::ceil(std::sqrt(error / kSkewTolerance)), 1.f, float(kMostSubdivisions)));
}

// The tint runs over the rectangle. Nothing is drawn in the hole, whose sides are lines of the grid.
void AddGrid(
	Painter& painter, const Rect& rect, const Tint& tint, const GridLines& columns, const GridLines& rows, const Rect& hole = {})
{
	for (const GridLine& row : rows) {
		const Pixel ink = painter.Ink(ColorAt(tint, rect, row.position));
		for (const GridLine& column : columns) {
			painter.AddVertex(painter.projection(Vector2{column.position, row.position}),
				{ink.r, ink.g, ink.b, uint8_t(ink.a * row.opacity * column.opacity)}, {column.uv, row.uv});
		}
	}

	const int stride = int(columns.size());
	const auto inFront = [&](int column, int row) {
		return painter.projection.IsInFront({columns[column].position, rows[row].position, 0});
	};
	for (int row = 0; row + 1 < int(rows.size()); ++row) {
		for (int column = 0; column + 1 < stride; ++column) {
			const Vector2 corner = {columns[column].position, rows[row].position};
			const Vector2 opposite = {columns[column + 1].position, rows[row + 1].position};
			if (hole.Contains((corner + opposite) / 2))
				continue;
			const int first = row * stride + column;
			if (inFront(column, row) && inFront(column + 1, row) && inFront(column, row + 1) && inFront(column + 1, row + 1))
				painter.AddQuad(first, first + 1, first + stride + 1, first + stride);
		}
	}
}

void AddTexturedRect(
	Painter& painter, const Rect& rect, const Tint& tint, const GridLines& columns, const GridLines& rows, const Rect& hole = {})
{
	if (painter.projection.IsUpright())
		return AddGrid(painter, rect, tint, columns, rows, hole);
	const Vector2 scale = painter.projection.PixelsPerUnit(rect.Center());
	const int parts = SubdivisionsFor(painter.projection, rect);
	AddGrid(painter, rect, tint, Refined(columns, parts, 1 / scale.x), Refined(rows, parts, 1 / scale.y), hole);
}

// Snaps the rectangle to the pixels where that is possible. False when nothing of it would show.
bool Prepare(const Projection& projection, Rect& rect)
{
	const Vector2 scale = projection.PixelsPerUnit(rect.Center());
	if (rect.IsEmpty() || !(std::min(scale.x, scale.y) > 1e-4f))
		return false;
	if (projection.IsUpright())
		rect = projection.Snapped(rect);
	return true;
}

Blend BlendForOpaque(const Painter& painter, const Tint& tint)
{
	const bool covers = painter.projection.IsUpright() && std::min({painter.alpha, tint.top.a, tint.bottom.a}) >= 1;
	return covers && tint.blend == Blend::Mix ? Blend::Replace : tint.blend;
}

// So that all four sides of an outline look alike.
float WholePixels(float width, float pixel)
{
	return std::max(std::round(width / pixel), 1.f) * pixel;
}

float Smoothed(float fraction)
{
	return fraction * fraction * (3 - 2 * fraction);
}

// How the opacity of a box grows from the outside inwards around one corner, in pixels of a mask.
struct Corner {
	Bitmap Draw() const
	{
		Bitmap mask(Reach() + int(std::ceil(Depth())) + 1, Reach() + int(std::ceil(Depth())) + 1, {255, 255, 255, 0});
		for (int y = 0; y < mask.height; ++y) {
			for (int x = 0; x < mask.width; ++x) {
				const Vector2 toCenter = {radius + float(Reach() - x) - 0.5f, radius + float(Reach() - y) - 0.5f};
				const Vector2 beyond = {std::max(toCenter.x, 0.f), std::max(toCenter.y, 0.f)};
				const float inside = radius - beyond.Length() - std::min(std::max(toCenter.x, toCenter.y), 0.f);
				const float share = Clamp01(inside / edge + 0.5f);
				mask.At(x, y).a = uint8_t((edge > 1 ? Smoothed(share) : share) * 255 + 0.5f);
			}
		}
		return mask;
	}

	// How far the edge fades outwards, and how far inwards opacity still changes.
	int Reach() const { return int(std::ceil(edge / 2 + 0.5f)); }
	float Depth() const { return std::max(radius, edge / 2 + 0.5f); }

	float radius;
	float edge;
};

// Fills a box from the mask of its corner, which lies among the glyphs so that a plate and its words go to the device
// together. The tint runs over the first rectangle. What is hollow beyond that depth has no middle. False where the
// device or the corner is not made for this; a mesh then shows the same.
bool DrawMasked(Painter& painter, const Rect& tinted, const Rect& rect, const Tint& tint, float radius, float softness,
	float pixelsPerUnit, float hollowBeyond = INFINITY)
{
	const float edge = std::max(softness * pixelsPerUnit, 1.f), halfSide = std::min(rect.width, rect.height) / 2;
	const float reduced = std::min(kSoftEnough / edge, 1.f), wanted = radius * pixelsPerUnit * reduced;
	const float largest = softness > 0 || painter.projection.IsUpright() ? kLargestCorner : kLargestTiltedCorner;
	if (!painter.filters || wanted > largest || softness > halfSide * 2)
		return false;

	// Shapes that grow or shrink share a few masks. Their size is exact all the same.
	const float steps = wanted < kLargestCorner / 4 ? 4 : 1;
	const Corner corner = {std::round(wanted * steps) / steps, std::round(edge * reduced * 4) / 4};
	const float texelsPerUnit = corner.radius > 4 ? corner.radius / radius : pixelsPerUnit * reduced;
	static const char kCorners = 0;
	const GlyphCache::Key key = {&kCorners, uint64_t(corner.radius * 4) << 32 | uint64_t(corner.edge * 4)};
	const GlyphCache::Entry* mask = painter.glyphs.Find(key);
	if (!mask)
		mask = &painter.glyphs.Add(key, corner.Draw(), Vector2{-1, 1} * float(corner.Reach()));

	const float depth = std::min(corner.Depth() / texelsPerUnit, halfSide);
	const auto linesAlong = [&](float from, float to, float uv, float uvSize) {
		const auto uvAt = [&](float inwards) {
			return uv + (inwards * texelsPerUnit - mask->rect.x) / mask->rect.width * uvSize;
		};
		const float reach = float(corner.Reach()) / texelsPerUnit;
		GridLines lines = {{from - reach, uvAt(-reach)}, {from + depth, uvAt(depth)}};
		if (to - from > depth * 2 * 1.0001f)
			lines.push_back({to - depth, uvAt(depth)});
		lines.push_back({to + reach, uvAt(-reach)});
		return lines;
	};
	const GridLines columns = linesAlong(rect.x, rect.Max().x, mask->uv.x, mask->uv.width);
	const GridLines rows = linesAlong(rect.y, rect.Max().y, mask->uv.y, mask->uv.height);
	const Rect middle = HoleOf(columns, rows);
	const Vector2 pixels = middle.Size() * pixelsPerUnit;
	bool isHollow = depth >= hollowBeyond;
	if (!isHollow && pixels.x * pixels.y > kLargeMiddle && BlendForOpaque(painter, tint) == Blend::Replace) {
		AddGrid(painter, tinted, tint, {columns[1], columns[2]}, {rows[1], rows[2]});
		painter.Fill({.blend = Blend::Replace});
		isHollow = true;
	}
	AddGrid(painter, tinted, tint, columns, rows, isHollow ? middle : Rect());
	painter.Fill({mask->texture, tint.blend});
	return true;
}

// An outline lies below what it surrounds, so both have to be opaque.
bool DrawMaskedOutline(Painter& painter, const Rect& rect, const Tint& tint, const BoxStyle& style, float radius, float scale)
{
	if (std::min({painter.alpha, tint.top.a, tint.bottom.a, style.outlineColor.a}) < 1 || tint.blend != Blend::Mix)
		return false;
	const float width = WholePixels(style.outlineWidth, 1 / scale);
	const Rect inner = rect.Inset({width, width, width, width});
	return !inner.IsEmpty() && DrawMasked(painter, rect, rect, {style.outlineColor}, radius, 0, scale, width + 1 / scale) &&
		DrawMasked(painter, rect, inner, tint, std::max(radius - width, 0.f), 0, scale);
}

void AddSoftEdge(BoxMesh& mesh, const Tint& tint, float softness)
{
	for (int ring = 0; ring <= kSoftEdgeRings; ++ring) {
		const float fraction = float(ring) / kSoftEdgeRings;
		mesh.AddRing((fraction - 0.5f) * softness, tint, Smoothed(fraction));
	}
}

void AddSharpEdge(BoxMesh& mesh, const Tint& tint, const BoxStyle& style, float pixel)
{
	const Tint edge = style.outlineWidth > 0 ? Tint{style.outlineColor} : tint;
	mesh.AddRing(-pixel / 2, edge, 0);
	mesh.AddRing(pixel / 2, edge);
	if (style.outlineWidth <= 0)
		return;

	const float width = WholePixels(style.outlineWidth, pixel);
	if (width > pixel)
		mesh.AddRing(width - pixel / 2, edge);
	const bool hollow = tint.top.a == 0 && tint.bottom.a == 0;
	mesh.AddRing(width + pixel / 2, hollow ? Tint{style.outlineColor.WithAlpha(0)} : tint);
}

} // namespace

void DrawBox(Painter& painter, Rect rect, const Tint& tint, const BoxStyle& style)
{
	const Projection& projection = painter.projection;
	if (!Prepare(projection, rect))
		return;

	if (style.cornerRadius <= 0 && style.outlineWidth <= 0 && style.softness <= 0) {
		AddTexturedRect(painter, rect, tint, {{rect.x}, {rect.Max().x}}, {{rect.y}, {rect.Max().y}});
	} else if (std::ranges::all_of(CornersOf(rect), [&](Vector2 corner) { return projection.IsInFront(WithZ(corner)); })) {
		const Vector2 scales = projection.PixelsPerUnit(rect.Center());
		const float scale = std::sqrt(scales.x * scales.y);
		const bool soft = style.softness * scale > 1;
		const float radius =
			std::clamp(std::max(style.cornerRadius, style.softness / 2), 0.f, std::min(rect.width, rect.height) / 2);
		if (soft || style.outlineWidth <= 0 ? DrawMasked(painter, rect, rect, tint, radius, soft ? style.softness : 0, scale)
											: DrawMaskedOutline(painter, rect, tint, style, radius, scale))
			return;
		BoxMesh mesh(painter, rect, radius, scale, kCornerTolerance + style.softness * scale * kSoftCornerTolerance);
		if (soft)
			AddSoftEdge(mesh, tint, style.softness);
		else
			AddSharpEdge(mesh, tint, style, 1 / scale);
		if (tint.top.a > 0 || tint.bottom.a > 0)
			mesh.FillLastRing();
	}
	painter.Fill({.blend = tint.blend});
}

void DrawSprite(Painter& painter, Rect rect, const Tint& tint, const Sprite& sprite, const Insets& border, float cornerRadius)
{
	const Picture* picture = sprite.GetPicture();
	const Rect region = sprite.Region();
	if (!picture || region.IsEmpty() || !Prepare(painter.projection, rect))
		return;

	const bool sliced = border != Insets{};
	const float borderScale = sliced ? std::min({1.f, rect.width / border.Total().x, rect.height / border.Total().y}) : 0;
	const Vector2 stretch =
		sliced ? Vector2{borderScale, borderScale} : Vector2{rect.width / region.width, rect.height / region.height};
	const Vector2 scales = painter.projection.PixelsPerUnit(rect.Center()) * stretch;
	const float scale = std::min(std::max(scales.x, scales.y), std::min(scales.x, scales.y) * kMostSharpStretch);

	// The region counts downwards and the rectangle upwards.
	const Vector2 size = picture->Size(), sides = {border.left, border.right}, ends = {border.bottom, border.top};
	GridLines columns = SliceLines({rect.x, Clamp01(region.x / size.x)}, {rect.Max().x, Clamp01(region.Max().x / size.x)},
		sides * borderScale, sides / size.x);
	GridLines rows = SliceLines({rect.y, Clamp01(region.Max().y / size.y)}, {rect.Max().y, Clamp01(region.y / size.y)},
		ends * borderScale, -ends / size.y);
	const PictureCache::Entry& raster = painter.pictures.Get(*picture, scale, painter.finish);

	if (raster.visible.IsEmpty()) {
		// What shines through hides nothing that would be missed.
		if (std::min(painter.alpha, tint.top.a) >= 1)
			painter.Miss(region.Size() * scales);
		return;
	}
	if (cornerRadius > 0) {
		const float pixel = stretch.x / scales.x;
		BoxMesh mesh(painter, rect, std::min({cornerRadius, rect.width / 2, rect.height / 2}), 1 / pixel, kCornerTolerance,
			{region.x / size.x, region.y / size.y, region.width / size.x, region.height / size.y});
		mesh.AddRing(-pixel / 2, tint, 0);
		mesh.AddRing(pixel / 2, tint);
		mesh.FillLastRing();
		return painter.Fill(raster, tint.blend);
	}

	// One that was made for this place may have a pixel more, since both are rounded.
	const Vector2 spare = Vector2{float(raster.width), float(raster.height)} - scales * size;
	const bool pixelForPixel = !sliced && raster.isOpaque && painter.projection.IsUpright() &&
		std::min(spare.x, spare.y) > -0.5f && std::max(spare.x, spare.y) < 1.5f;

	// What is clear costs the device as much as what shows. The software device rounds the corners of a part differently.
	Rect hole;
	if (pixelForPixel) {
		AlignPixels(columns.front(), columns.back(), region.width * scales.x, raster.width);
		AlignPixels(rows.back(), rows.front(), region.height * scales.y, raster.height);
	} else if (!sliced && painter.filters) {
		const Rect &visible = raster.visible, &clear = raster.hole;
		columns = VisibleLines(columns[0], columns[1], {visible.x, visible.Max().x}, {clear.x, clear.Max().x});
		rows = VisibleLines(rows[0], rows[1], {visible.y, visible.Max().y}, {clear.y, clear.Max().y});
		hole = HoleOf(columns, rows);
	}
	AddTexturedRect(painter, rect, tint, columns, rows, hole);
	painter.Fill(raster, raster.isOpaque ? BlendForOpaque(painter, tint) : tint.blend,
		pixelForPixel ? Sampling::Nearest : Sampling::Smooth);
}
