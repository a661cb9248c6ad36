#include "engine/graphics/draw_list.h"

#include <tuple>

namespace {

// Comparing every pair of more than these would cost more than it saves.
constexpr size_t kMostGrouped = 1000;

bool Overlap(const DrawList::Batch& a, const DrawList::Batch& b)
{
	return (a.min.x < b.max.x) & (b.min.x < a.max.x) & (a.min.y < b.max.y) & (b.min.y < a.max.y);
}

} // namespace

// Each batch goes on a layer above those that it covers, or on theirs when they share its brush. Within a layer the
// brushes do not touch each other, so their order is free.
void DrawList::GroupByBrush()
{
	if (batches.size() > kMostGrouped)
		return;
	for (auto batch = batches.begin(); batch != batches.end(); ++batch) {
		for (auto below = batches.begin(); below != batch; ++below) {
			if (Overlap(*below, *batch))
				batch->layer = std::max(batch->layer, below->layer + (below->brush != batch->brush));
		}
	}
	std::ranges::stable_sort(batches, {},
		[](const Batch& batch) { return std::tuple(batch.layer, batch.brush.texture, batch.brush.blend, batch.brush.sampling); });
}
