#include "engine/graphics/draw_list.h"

#include <array>
#include <span>
#include <tuple>
#include <utility>

namespace {

// Comparing every pair of more than these would cost more than it saves.
constexpr size_t kMostGrouped = 1000;

// Of a texture. SDL copies whole pixels and cuts their fractions off, so it would begin at the one before where rounding has left
// a place short of its own.
constexpr float kNudge = 1e-6f;

// The same from either end, so that two triangles divide the side that they share at the same point.
Vertex Middle(const Vertex& a, const Vertex& b)
{
	const auto mean = [](uint8_t one, uint8_t other) { return uint8_t((one + other) / 2); };
	return {(a.position + b.position) / 2,
		{mean(a.color.r, b.color.r), mean(a.color.g, b.color.g), mean(a.color.b, b.color.b), mean(a.color.a, b.color.a)},
		(a.uv + b.uv) / 2};
}

// Whether the corners are those of Painter::AddQuad for an upright rectangle of one colour, which SDL copies instead.
bool IsRectangle(std::span<const Vertex> vertices, std::span<const int> corners)
{
	if (corners.size() < 6 || corners[4] != corners[0] || corners[5] != corners[2])
		return false;
	const Vertex &b = vertices[corners[0]], &c = vertices[corners[1]], &d = vertices[corners[2]], &a = vertices[corners[3]];
	const Vector2 aboveA = {a.position.x, c.position.y}, besideA = {c.position.x, a.position.y};
	return a.position.x <= c.position.x && a.position.y >= c.position.y && a.color == b.color && a.color == c.color &&
		a.color == d.color &&
		((b.position == aboveA && d.position == besideA) || (b.position == besideA && d.position == aboveA));
}

} // namespace

// Each batch goes on a layer above those that it covers. Within a layer none touches another, so their order is free.
void DrawList::GroupByBrush()
{
	if (batches.size() > kMostGrouped)
		return;

	// Side by side and without branches, so that the processor compares several at once.
	std::array<float, kMostGrouped> left, top, right, bottom;
	std::array<int, kMostGrouped> layerAbove;
	for (size_t i = 0; i < batches.size(); ++i) {
		const Vector2 min = batches[i].min, max = batches[i].max;
		int layer = 0;
		for (size_t below = 0; below < i; ++below) {
			const int overlap =
				int(left[below] < max.x) & int(min.x < right[below]) & int(top[below] < max.y) & int(min.y < bottom[below]);
			layer = std::max(layer, layerAbove[below] * overlap);
		}
		std::tie(left[i], top[i], right[i], bottom[i]) = std::tuple(min.x, min.y, max.x, max.y);
		layerAbove[i] = layer + 1;
		batches[i].layer = layer;
	}
	std::ranges::sort(batches, {},
		[](const Batch& batch) { return std::tuple(batch.layer, batch.brush.texture, batch.brush.blend, batch.firstIndex); });
}

void DrawList::DivideTriangles(float (*longestSide)(const Brush& brush))
{
	std::vector<Vertex> wholeVertices = std::exchange(vertices, {});

	// SDL would read on beyond a texture's end.
	for (Vertex& vertex : wholeVertices)
		vertex.uv = {std::min(vertex.uv.x, 1.f), std::min(vertex.uv.y, 1.f)};
	const std::vector<int> wholeIndices = std::exchange(indices, {});
	for (Batch& batch : batches) {
		const std::span whole(&wholeVertices[batch.firstVertex], batch.vertexCount);
		std::span corners(&wholeIndices[batch.firstIndex], batch.indexCount);
		batch.firstVertex = int(vertices.size());
		batch.firstIndex = int(indices.size());
		vertices.insert(vertices.end(), whole.begin(), whole.end());
		const float longest = batch.brush.texture ? longestSide(batch.brush) : INFINITY;
		while (!corners.empty()) {
			const bool isRectangle = IsRectangle(whole, corners);
			for (const int corner : corners.first(isRectangle ? 4 : 0)) {
				const Vector2 uv = whole[corner].uv;
				vertices[batch.firstVertex + corner].uv = {std::min(uv.x + kNudge, 1.f), std::min(uv.y + kNudge, 1.f)};
			}
			if (isRectangle || longest == INFINITY)
				indices.insert(indices.end(), corners.begin(), corners.begin() + (isRectangle ? 6 : 3));
			else
				AddDivided({whole[corners[0]], whole[corners[1]], whole[corners[2]]}, longest, batch.firstVertex);
			corners = corners.subspan(isRectangle ? 6 : 3);
		}
		batch.vertexCount = int(vertices.size()) - batch.firstVertex;
		batch.indexCount = int(indices.size()) - batch.firstIndex;
	}
}

void DrawList::AddDivided(const std::array<Vertex, 3>& triangle, float longestSide, int firstVertex)
{
	const auto sideFrom = [&](int corner) { return Distance(triangle[corner].position, triangle[(corner + 1) % 3].position); };
	const int longest = std::ranges::max({0, 1, 2}, {}, sideFrom);
	if (sideFrom(longest) <= longestSide) {
		for (const Vertex& corner : triangle) {
			indices.push_back(int(vertices.size()) - firstVertex);
			vertices.push_back(corner);
		}
		return;
	}

	const int next = (longest + 1) % 3;
	std::array<Vertex, 3> half = triangle, otherHalf = triangle;
	half[next] = otherHalf[longest] = Middle(triangle[longest], triangle[next]);
	AddDivided(half, longestSide, firstVertex);
	AddDivided(otherHalf, longestSide, firstVertex);
}
