#pragma once

#include "engine/core/enum.h"

namespace Orvel {

NAMED_ENUM(CtTileType, int32_t, TeamStart, TeamFirstCapture, Banner, Relic, Regular, Invalid);
NAMED_ENUM(TerritoryContestGameType, int32_t, Race, LeastCash, LeastTiers, Boss);
NAMED_ENUM(TerritoryContestMapMode, int32_t, None, Reverse, DoubleHpGargants);

namespace CtTileTypeExtensions {

// The type whose settings and rewards apply to a tile.
constexpr CtTileType GetRewardTileType(CtTileType type)
{
	switch (type) {
	case CtTileType::TeamFirstCapture:
		return CtTileType::Regular;
	case CtTileType::Banner:
	case CtTileType::Relic:
	case CtTileType::Regular:
		return type;
	default:
		return CtTileType::Invalid;
	}
}

} // namespace CtTileTypeExtensions
} // namespace Orvel
