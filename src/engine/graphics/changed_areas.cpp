#include "engine/graphics/changed_areas.h"

namespace {

// For each of them the device passes over the triangles again.
constexpr size_t kMostAreas = 6;

// In pixels. Smooth edges reach a little beyond their corners.
constexpr Vector2 kMargin = {2, 2};

float SizeOf(const Rect& rect)
{
	return rect.width * rect.height;
}

Rect Around(const Rect& a, const Rect& b)
{
	const Vector2 min = {std::min(a.x, b.x), std::min(a.y, b.y)};
	return Rect::Between(min, {std::max(a.Max().x, b.Max().x), std::max(a.Max().y, b.Max().y)});
}

// The whole pixels that a triangle touches.
Rect BoundsOf(const DrawList& list, int firstVertex, const int* triangle)
{
	Vector2 min = {INFINITY, INFINITY}, max = -min;
	for (int corner = 0; corner < 3; ++corner) {
		const Vector2 position = list.vertices[firstVertex + triangle[corner]].position;
		min = {std::min(min.x, std::floor(position.x)), std::min(min.y, std::floor(position.y))};
		max = {std::max(max.x, std::ceil(position.x)), std::max(max.y, std::ceil(position.y))};
	}
	return Rect::Between(min, max);
}

// Joins it with the area that grows least by that, unless it lies apart and there is room for another.
void Add(std::vector<Rect>& areas, Rect added)
{
	const auto growth = [&](const Rect& area) { return SizeOf(Around(area, added)) - SizeOf(area) - SizeOf(added); };
	const auto nearest = std::ranges::min_element(areas, {}, growth);
	if (nearest == areas.end() || (areas.size() < kMostAreas && growth(*nearest) > 0)) {
		areas.push_back(added);
		return;
	}
	added = Around(*nearest, added);
	areas.erase(nearest);
	Add(areas, added);
}

template <class Callback>
void ForEachTriangle(const DrawList& list, Callback callback)
{
	for (const DrawList::Batch& batch : list.batches) {
		for (int index = 0; index < batch.indexCount; index += 3)
			callback(batch, &list.indices[batch.firstIndex + index]);
	}
}

// Extends the areas that hold only a part of a picture which the device scales. Returns whether there were any.
bool TakeInWholePictures(std::vector<Rect>& areas, const DrawList& list)
{
	bool hasGrown = false;
	ForEachTriangle(list, [&](const DrawList::Batch& batch, const int* triangle) {
		if (!batch.brush.texture || batch.brush.sampling == Sampling::Nearest)
			return;
		const Rect picture = BoundsOf(list, batch.firstVertex, triangle);
		for (Rect& area : areas) {
			const Rect common = area.Intersection(picture);
			if (common.IsEmpty() || common == picture)
				continue;
			area = Around(area, picture);
			hasGrown = true;
		}
	});
	return hasGrown;
}

} // namespace

bool HaveSameBrushes(const DrawList& before, const DrawList& now)
{
	return std::ranges::equal(before.batches, now.batches, [](const DrawList::Batch& a, const DrawList::Batch& b) {
		return a.brush == b.brush && a.firstIndex == b.firstIndex && a.indexCount == b.indexCount;
	});
}

std::vector<Rect> ChangedAreas(const DrawList& before, const DrawList& now, bool keepsPicturesWhole)
{
	std::vector<Rect> areas;
	if (before.textureChanges != now.textureChanges || before.indices != now.indices ||
		before.vertices.size() != now.vertices.size() || !HaveSameBrushes(before, now))
		return areas;

	ForEachTriangle(now, [&](const DrawList::Batch& batch, const int* triangle) {
		const auto isSame = [&](int corner) {
			return before.vertices[batch.firstVertex + corner] == now.vertices[batch.firstVertex + corner];
		};
		if (std::all_of(triangle, triangle + 3, isSame))
			return;
		const Rect bounds = Around(BoundsOf(before, batch.firstVertex, triangle), BoundsOf(now, batch.firstVertex, triangle));
		Add(areas, Rect::Between(bounds.Min() - kMargin, bounds.Max() + kMargin));
	});

	while (keepsPicturesWhole && TakeInWholePictures(areas, now))
		;
	return areas;
}
