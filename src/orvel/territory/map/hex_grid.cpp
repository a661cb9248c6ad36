/*
 * Converts between hexagon coordinates and integer ids, measures distance from the centre and
 * names the tiles of a size 7 map. The code table is keyed by the same ids, so a change to the
 * id's layout changes its keys too.
 */
#include "orvel/territory/map/hex_grid.h"

#include <algorithm>
#include <array>
#include <cstdlib>

namespace Orvel::CtMapGenerator {
namespace {

// An id is made of decimal fields, each sign a digit above its three-digit magnitude: (-1, -1)
// becomes 10,011,001.
constexpr int32_t NegativeX = 10'000'000;
constexpr int32_t FactorX = 10'000;
constexpr int32_t NegativeY = 1'000;
constexpr int32_t FactorY = 1;

constexpr int32_t kCodedMapSize = 7;
constexpr int32_t kSectors = 6;

// One step from the centre towards the sector's corner.
HexCoordinates Outward(int32_t sector)
{
	constexpr std::array<HexCoordinates, kSectors> kSteps = {{{0, -2}, {1, -1}, {1, 1}, {0, 2}, {-1, 1}, {-1, -1}}};
	return kSteps[sector % kSectors];
}

// Row 0 runs from the corner towards the centre; the other rows lie to either side of it by turns.
HexCoordinates PlaceOfCode(int32_t sector, int32_t row, int32_t index)
{
	// Sector 0, row 1, index 0 is (0, -14) plus (1, 1), so ABA lies at (1, -13).
	const HexCoordinates sideways = Outward(sector + (row % 2 == 1 ? 2 : 4));
	return Outward(sector) * (kCodedMapSize - index) + sideways * ((row + 1) / 2);
}

OrderedMap<int32_t, std::string> MakeTileCodes()
{
	const auto letter = [](int32_t number) { return static_cast<char>('A' + number); };
	OrderedMap<int32_t, std::string> codes = {{0, "MRX"}};
	for (int32_t sector = 0; sector < kSectors; ++sector) {
		for (int32_t row = 0; row < kCodedMapSize; ++row) {
			// Rows shrink from 7 tiles to 1, so six sectors of 28 and the centre make 169 codes.
			// The last letter stops at G, which keeps FAH free.
			for (int32_t index = 0; index < kCodedMapSize - row; ++index) {
				const auto [x, y] = PlaceOfCode(sector, row, index);
				codes[ConvertCoordinatesToId(x, y)] = {letter(sector), letter(row), letter(index)};
			}
		}
	}

	// The pattern would spell a slur here.
	codes[ConvertCoordinatesToId(-1, -1)] = "FAH";
	return codes;
}

} // namespace

int32_t ConvertCoordinatesToId(int32_t x, int32_t y)
{
	return (x < 0 ? NegativeX : 0) + std::abs(x) * FactorX + (y < 0 ? NegativeY : 0) + std::abs(y) * FactorY;
}

HexCoordinates ConvertIdToCoordinates(int32_t id)
{
	const auto coordinate = [id](int32_t factor, int32_t negative) {
		const int32_t magnitude = id % negative / factor;
		return id / negative % 10 == 1 ? -magnitude : magnitude;
	};
	return {coordinate(FactorX, NegativeX), coordinate(FactorY, NegativeY)};
}

int32_t DistanceToCenter(int32_t x, int32_t y)
{
	// A step along y changes it by 2, hence the halving: (1, -13) is 7 steps out.
	return std::max(std::abs(x), (std::abs(x) + std::abs(y)) / 2);
}

float GetZipfProbability(int32_t rank)
{
	return 1.0f / static_cast<float>(std::max(1, rank));
}

const OrderedMap<int32_t, std::string>& TileCodes()
{
	static const auto codes = MakeTileCodes();
	return codes;
}

} // namespace Orvel::CtMapGenerator
