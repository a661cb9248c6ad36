#include "engine/graphics/draw_list.h"

#include "support/support.h"

namespace {

TEST(DrawList, GroupsBrushesWithoutChangingWhatCoversWhat)
{
	const Brush plate = {.blend = Blend::Replace}, glow = {.blend = Blend::Add};
	DrawList list;
	const auto add = [&](Brush brush, float left, float right) {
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
	EXPECT_EQ(order, (std::vector{0, 2, 1, 3, 4, 5}));
}

} // namespace
