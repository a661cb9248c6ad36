/*
 * Meshes are cut to a list of screen edges and then added to the draw list. KeepInside and
 * KeepBeyond turn their limits into screen edges at once, through the projection set at that
 * moment, so the projection has to be in place before they are called. Fill tests the mesh against
 * those edges, has CutAlong trim it where needed, clears the list if the result hides the whole
 * screen, and passes what is left to Append, which joins it to a batch. Until Append flips it, y
 * runs upwards.
 */
#include "engine/graphics/painter.h"

namespace {

// In pixels. What rounding pushes over an edge is not worth cutting.
constexpr float kEdgeTolerance = 0.01f;

// In square pixels.
constexpr double kAreaTolerance = 0.9;

// The distance to it is -1 at any point, so Fill drops whatever mesh meets it.
constexpr Vector3 kKeepNothing = {0, 0, -1};

// In pixels and negative outside, because KeepBeyond scales an edge until its x and y have length
// 1.
float DistanceInside(Vector3 edge, Vector2 point)
{
	return Dot(edge, WithZ(point, 1));
}

Vertex Between(const Vertex& a, const Vertex& b, float fraction)
{
	const auto mix = [fraction](float from, float to) { return uint8_t(Lerp(from, to, fraction) + 0.5f); };
	// Exact along an upright side, or the software device would not know a rectangle.
	return {a.position + (b.position - a.position) * fraction,
		{mix(a.color.r, b.color.r), mix(a.color.g, b.color.g), mix(a.color.b, b.color.b), mix(a.color.a, b.color.a)},
		Lerp(a.uv, b.uv, fraction)};
}

// Starts from the first vertex, so there must be one.
Rect BoundsOf(const std::vector<Vertex>& vertices)
{
	Vector2 min = vertices.front().position, max = min;
	for (const Vertex& vertex : vertices) {
		min = {std::min(min.x, vertex.position.x), std::min(min.y, vertex.position.y)};
		max = {std::max(max.x, vertex.position.x), std::max(max.y, vertex.position.y)};
	}
	return Rect::Between(min, max);
}

// Replace overwrites what lies behind whatever the alpha. Otherwise the brush must be the plain
// one, since a texture may have holes that the vertices do not show.
bool IsOpaque(const std::vector<Vertex>& vertices, Brush brush)
{
	if (brush.blend == Blend::Replace)
		return true;
	return brush == Brush{} && std::ranges::all_of(vertices, [](const Vertex& vertex) { return vertex.color.a == 255; });
}

// Of triangles that do not overlap.
double AreaOf(const std::vector<Vertex>& vertices, const std::vector<int>& indices)
{
	double area = 0;
	for (size_t first = 0; first < indices.size(); first += 3) {
		const Vector2 corner = vertices[indices[first]].position;
		const Vector2 a = vertices[indices[first + 1]].position - corner, b = vertices[indices[first + 2]].position - corner;
		area += std::abs(double(a.x) * b.y - double(a.y) * b.x) / 2;
	}
	return area;
}

} // namespace

Painter::Painter(DrawList& list, PictureCache& pictures, GlyphCache& glyphs, Vector2 screenSize)
	: pictures(pictures), glyphs(glyphs), list(list), screenHeight(screenSize.y), screenArea(double(screenSize.x) * screenSize.y)
{
	// These edges come first, and a ClipScope cuts the list back only to the length it found, so
	// they outlast every scope.
	KeepInside(Rect::Between({}, screenSize));
}

void Painter::KeepInside(const Rect& rect)
{
	if (rect.IsEmpty())
		return edges.push_back(kKeepNothing);
	KeepBeyond(rect.Min(), {1, 0});
	KeepBeyond(rect.Min(), {0, 1});
	KeepBeyond(rect.Max(), {-1, 0});
	KeepBeyond(rect.Max(), {0, -1});
}

void Painter::KeepBeyond(Vector2 pointOnLine, Vector2 normal)
{
	// A line through two homogeneous points is their cross product; a direction is such a point too.
	const Affine& mapping = projection.mapping;
	const Vector3 line = Cross(mapping.Point(WithZ(pointOnLine)), mapping.Direction({-normal.y, normal.x, 0}));
	// The sign tells on which side of the line the normal ends up on the screen. Say the point
	// maps to (10, 0, 1) and the normal (1, 0) stays as it is: the line is (-1, 0, 10), the side
	// -1, and the edge becomes (1, 0, -10), which puts x = 15 five pixels inside. A side of zero
	// means that the plane is seen edge-on, with nothing to show.
	const float side = Dot(line, mapping.Direction(WithZ(normal)));
	edges.push_back(side == 0 ? kKeepNothing : line / std::copysign(line.XY().Length(), side));
}

Pixel Painter::Ink(Color color) const
{
	const auto byte = [](float channel) { return uint8_t(Clamp01(channel) * 255 + 0.5f); };
	const float brightness = BrightnessOf(color.r, color.g, color.b);
	// Grey comes first, then the tint, then the flash, so a full flash is white whatever the tint.
	// A channel of 0.5 with a tint of 0.5 and a flash of 0.5 goes to 0.25, then 0.625, and is
	// stored as 159. The tint's own alpha plays no part.
	const auto shaded = [&](float channel, float tint) {
		return byte(Lerp(Lerp(channel, brightness, shading.grey) * tint, 1.f, shading.flash));
	};
	const Color& tint = shading.tint;
	return {shaded(color.r, tint.r), shaded(color.g, tint.g), shaded(color.b, tint.b), byte(color.a * alpha)};
}

void Painter::Fill(Brush brush)
{
	// Asked before the cuts, which may add vertices to a quad.
	const bool isOpaqueQuad = vertices.size() == 4 && IsOpaque(vertices, brush);
	if (!indices.empty()) {
		// Cuts only take away, so these bounds still enclose the mesh at the later edges.
		const Rect bounds = BoundsOf(vertices);
		for (const Vector3 edge : edges) {
			// Picks the corner of the bounds that lies farthest inside; the opposite one lies
			// farthest outside. For the edge (1, 0, -10) and bounds from x = 0 to 30 they are at
			// 20 and -10, so the mesh is cut. Were the first not above zero, nothing would be
			// left.
			const Vector2 inwards = {edge.x > 0 ? 1.f : 0.f, edge.y > 0 ? 1.f : 0.f};
			if (DistanceInside(edge, bounds.PointAt(inwards)) <= 0)
				indices.clear();
			else if (DistanceInside(edge, bounds.PointAt(Vector2{1, 1} - inwards)) < -kEdgeTolerance)
				CutAlong(edge);
		}
	}

	// What an opaque backdrop hides, such as the screens below its own, never reaches the device.
	if (isOpaqueQuad && AreaOf(vertices, indices) > screenArea - kAreaTolerance)
		list.Clear();
	if (!indices.empty())
		Append(brush);
	Discard();
}

void Painter::Fill(const PictureCache::Entry& picture, Blend blend, Sampling sampling)
{
	// From fractions of the picture to its place in the texture, which may hold other pictures
	// too.
	for (Vertex& vertex : vertices)
		vertex.uv = picture.place.PointAt(vertex.uv);

	// One kind of brush serves all that share a texture.
	if (picture.own)
		Fill({picture.texture, blend, sampling});
	else
		Fill({picture.texture, blend == Blend::Replace ? Blend::Mix : blend});
}

void Painter::Discard()
{
	vertices.clear();
	indices.clear();
}

bool Painter::CutQuad(Vector3 edge)
{
	// Recognises the index order that AddQuad writes: b, c, d, a, b, d.
	if (vertices.size() != 4 || indices.size() != 6 || indices[4] != indices[0] || indices[5] != indices[2])
		return false;
	const std::array corners = {indices[3], indices[0], indices[1], indices[2]};
	std::array<float, 4> distance;
	std::ranges::transform(
		corners, distance.begin(), [&](int corner) { return DistanceInside(edge, vertices[corner].position); });
	const auto areLevel = [&](int a, int b) { return std::abs(distance[a] - distance[b]) < kEdgeTolerance; };
	const bool alongFirst = areLevel(0, 1) && areLevel(2, 3);
	if (!alongFirst && !(areLevel(1, 2) && areLevel(3, 0)))
		return false;

	// For each corner, the one at the other end of the side that crosses the edge.
	const std::array across = alongFirst ? std::array{3, 2, 1, 0} : std::array{1, 0, 3, 2};
	const std::array uncut = {vertices[corners[0]], vertices[corners[1]], vertices[corners[2]], vertices[corners[3]]};
	for (int i = 0; i < 4; ++i) {
		const float inside = distance[across[i]];
		// An outer corner slides along its side to the edge. At -2, with its partner at 8, it
		// moves by -2 / -10, a fifth of the way.
		if (distance[i] < 0 && inside > 0)
			vertices[corners[i]] = Between(uncut[i], uncut[across[i]], distance[i] / (distance[i] - inside));
	}
	return true;
}

void Painter::CutAlong(Vector3 edge)
{
	if (CutQuad(edge))
		return;

	std::vector<int> uncut;
	uncut.swap(indices);
	indices.reserve(uncut.size() * 2);
	for (size_t first = 0; first < uncut.size(); first += 3) {
		const auto isInside = [&](size_t corner) { return DistanceInside(edge, vertices[uncut[first + corner]].position) >= 0; };
		if (const int inside = isInside(0) + isInside(1) + isInside(2); inside == 0 || inside == 3) {
			// Copies three indices or none, as the count itself says.
			indices.insert(indices.end(), &uncut[first], &uncut[first] + inside);
			continue;
		}
		// One corner inside leaves a triangle, two leave four points. With distances 6, -2 and 6
		// the points are the first corner, a cut at 0.75 of the first side, a cut at 0.25 of the
		// second, and the third corner. They keep the order of the triangle, so a fan from the
		// first fills the shape.
		int kept[4];
		int count = 0;
		for (size_t corner = 0; corner < 3; ++corner) {
			const int from = uncut[first + corner], to = uncut[first + (corner + 1) % 3];
			const float fromDistance = DistanceInside(edge, vertices[from].position);
			const float toDistance = DistanceInside(edge, vertices[to].position);
			if (fromDistance >= 0)
				kept[count++] = from;
			if ((fromDistance >= 0) != (toDistance >= 0)) {
				const Vertex cut = Between(vertices[from], vertices[to], fromDistance / (fromDistance - toDistance));
				kept[count++] = AddVertex(cut.position, cut.color, {InsideTexture(cut.uv.x), InsideTexture(cut.uv.y)});
			}
		}
		for (int corner = 2; corner < count; ++corner)
			AddTriangle(kept[0], kept[corner - 1], kept[corner]);
	}
}

void Painter::Append(Brush brush)
{
	if (list.batches.empty() || list.batches.back().brush != brush)
		list.batches.push_back({.brush = brush,
			.firstVertex = int(list.vertices.size()),
			.firstIndex = int(list.indices.size()),
			.min = {INFINITY, INFINITY},
			.max = {-INFINITY, -INFINITY}});
	DrawList::Batch& batch = list.batches.back();
	// Indices count from the batch's first vertex, so this has to come before vertexCount grows.
	for (int& index : indices)
		index += batch.vertexCount;
	// The draw list has y running down from the top. The bounds below are taken after the flip,
	// and they include vertices that cuts have left without a triangle.
	for (Vertex& vertex : vertices)
		vertex.position.y = screenHeight - vertex.position.y;
	const Rect bounds = BoundsOf(vertices);
	batch.min = {std::min(batch.min.x, bounds.Min().x), std::min(batch.min.y, bounds.Min().y)};
	batch.max = {std::max(batch.max.x, bounds.Max().x), std::max(batch.max.y, bounds.Max().y)};
	list.indices.insert(list.indices.end(), indices.begin(), indices.end());
	list.vertices.insert(list.vertices.end(), vertices.begin(), vertices.end());
	batch.indexCount += int(indices.size());
	batch.vertexCount += int(vertices.size());
}
