#pragma once

#include "engine/core/ordered_map.h"

#include <cstdint>
#include <string>

namespace Orvel {

// A place on the map, or a step across it. Rows are doubled, so x and y are both even or both odd.
struct HexCoordinates {
	constexpr HexCoordinates operator+(HexCoordinates other) const { return {x + other.x, y + other.y}; }
	constexpr HexCoordinates operator*(int32_t factor) const { return {x * factor, y * factor}; }
	bool operator==(const HexCoordinates&) const = default;

	int32_t x = 0;
	int32_t y = 0;
};

namespace CtMapGenerator {

// Ids hold coordinates up to 999, and rows reach twice the map's size.
constexpr int32_t kLargestMapSize = 499;

int32_t ConvertCoordinatesToId(int32_t x, int32_t y);
HexCoordinates ConvertIdToCoordinates(int32_t id);
int32_t DistanceToCenter(int32_t x, int32_t y);

// 1 / rank, and 1 for ranks below that.
float GetZipfProbability(int32_t rank);

// By id, the three letters by which players know each tile of a map of size 7: the centre first, then in alphabetical order.
const OrderedMap<int32_t, std::string>& TileCodes();

} // namespace CtMapGenerator
} // namespace Orvel
