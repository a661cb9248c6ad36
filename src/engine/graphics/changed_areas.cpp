#include "engine/graphics/changed_areas.h"

#include "engine/graphics/screen.h"

#include <array>
#include <utility>

namespace {

// For each of them the device passes over the triangles again.
constexpr size_t kMostAreas = 12;

// In pixels: the side of the squares in which two pictures are compared.
constexpr int kSquare = 16;

// Multiplied with it, a sum of numbers tells their order too.
constexpr uint64_t kOddNumber = 0x9e3779b97f4a7c15;

// In pixels. Smooth edges reach a little beyond their corners.
constexpr Vector2 kMargin = {2, 2};

// Where more of the screen has changed, keeping a picture of it costs more than it spares.
constexpr float kMostRetouched = 0.4f;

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
		min = {std::min(min.x, position.x), std::min(min.y, position.y)};
		max = {std::max(max.x, position.x), std::max(max.y, position.y)};
	}
	return Rect::Between({std::floor(min.x), std::floor(min.y)}, {std::ceil(max.x), std::ceil(max.y)});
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

bool AreWorthIt(const std::vector<Rect>& areas)
{
	float changed = 0;
	for (const Rect& area : areas)
		changed += SizeOf(area);
	return changed <= kMostRetouched * float(Screen::Width() * Screen::Height());
}

template <class Callback>
void ForEachTriangle(const DrawList& list, Callback callback)
{
	for (const DrawList::Batch& batch : list.batches) {
		for (int index = 0; index < batch.indexCount; index += 3)
			callback(batch, &list.indices[batch.firstIndex + index]);
	}
}

// For each square of the screen, row by row, a number that stands for what is drawn there, and in which order.
std::vector<uint64_t> SquaresOf(const DrawList& list, int columns, int rows)
{
	std::vector<uint64_t> squares(size_t(columns) * rows);
	ForEachTriangle(list, [&](const DrawList::Batch& batch, const int* triangle) {
		const Vertex* vertices = &list.vertices[batch.firstVertex];
		const std::array corners = {vertices[triangle[0]], vertices[triangle[1]], vertices[triangle[2]]};
		const uint64_t drawn = std::hash<std::string_view>()({reinterpret_cast<const char*>(&corners), sizeof(corners)}) +
			uint64_t(batch.brush.texture) + uint64_t(batch.brush.blend) * 2 + uint64_t(batch.brush.sampling);
		const Rect bounds = BoundsOf(list, batch.firstVertex, triangle);
		const Vector2 first = (bounds.Min() - kMargin) / kSquare, last = (bounds.Max() + kMargin) / kSquare;
		for (int row = std::max(int(first.y), 0); row <= std::min(int(last.y), rows - 1); ++row) {
			for (int column = std::max(int(first.x), 0); column <= std::min(int(last.x), columns - 1); ++column) {
				uint64_t& square = squares[row * columns + column];
				square = square * kOddNumber + drawn;
			}
		}
	});
	return squares;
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

	// Several may have taken in the same one.
	for (const Rect& area : std::exchange(areas, {}))
		Add(areas, area);
	return hasGrown;
}

} // namespace

std::vector<Rect> ChangedAreas(const DrawList& before, DrawList& now, bool keepsPicturesWhole)
{
	const int columns = Screen::Width() / kSquare + 1, rows = Screen::Height() / kSquare + 1;
	now.squares = SquaresOf(now, columns, rows);
	std::vector<Rect> areas;
	if (before.textureChanges != now.textureChanges || before.squares.size() != now.squares.size())
		return areas;

	for (int i = 0; i < columns * rows; ++i) {
		if (now.squares[i] != before.squares[i])
			Add(areas, {float(i % columns * kSquare), float(i / columns * kSquare), kSquare, kSquare});
	}

	while (keepsPicturesWhole && AreWorthIt(areas) && TakeInWholePictures(areas, now))
		;
	return AreWorthIt(areas) ? areas : std::vector<Rect>();
}
