/*
 * Checks two rearrangements of a draw list: putting batches with equal brushes side by side, and
 * dividing triangles. Both must leave the visible result alone, so the tests look at the order of
 * overlapping batches and at the texture rows that the corners point to.
 */
#include "engine/graphics/draw_list.h"

#include "support/support.h"

namespace {

TEST(DrawList, GroupsBrushesWithoutChangingWhatCoversWhat)
{
	const Brush plate = {.blend = Blend::Replace}, glow = {.blend = Blend::Add};
	DrawList list;
	const auto add = [&](Brush brush, float left, float right) {
		// firstIndex serves as a label here, the place at which the batch was added.
		list.batches.push_back({.brush = brush, .firstIndex = int(list.batches.size()), .min = {left, 0}, .max = {right, 10}});
	};
	add(plate, 0, 10);
	add(glow, 0, 10);
	add(plate, 20, 30);
	add(glow, 20, 30);
	add(plate, 5, 15);
	add(plate, 12, 18);
	list.GroupByBrush();

	std::vector<int> order;
	for (const DrawList::Batch& batch : list.batches)
		order.push_back(batch.firstIndex);
	// Batch 2 may join batch 0, because it does not touch the glow between them. Batch 4 overlaps
	// the first glow and has to stay after it, and batch 5 overlaps batch 4.
	EXPECT_EQ(order, (std::vector{0, 2, 1, 3, 4, 5}));
}

} // namespace

TEST(DrawList, ARectangleKeepsItsWholePixelsOfATextureWhenFractionsAreCutOff)
{
	constexpr int kHeight = 2560;
	// Most of these fractions have no exact float. If one came out a little low, cutting it off
	// would give the row above, so each row of the texture is tried, and the last must not go
	// beyond 1.
	for (int row = 0; row < kHeight; ++row) {
		const float top = float(row) / kHeight, bottom = top + 1.f / kHeight;
		DrawList list;
		list.vertices = {{{0, 1}, {}, {0, bottom}}, {{0, 0}, {}, {0, top}}, {{9, 0}, {}, {1, top}}, {{9, 1}, {}, {1, bottom}}};
		list.indices = {1, 2, 3, 0, 1, 3};
		list.batches = {{.vertexCount = 4, .indexCount = 6}};
		list.DivideTriangles([](const Brush&) { return 1000.f; });
		ASSERT_EQ(int(list.vertices[1].uv.y * kHeight), row);
		ASSERT_EQ(int(list.vertices[3].uv.y * kHeight), row + 1);
		ASSERT_LE(list.vertices[3].uv.y, 1);
	}
}
