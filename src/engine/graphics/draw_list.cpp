#include "engine/graphics/draw_list.h"

#include <array>
#include <tuple>

namespace {

// Comparing every pair of more than these would cost more than it saves.
constexpr size_t kMostGrouped = 1000;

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
