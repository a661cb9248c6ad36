#pragma once

#include "orvel/territory/settings/tile_types.h"
#include "vessa/utils/values.h"

namespace Orvel {

struct CtSettings;

// Which of two scores is the better.
NAMED_ENUM(ScoringType, uint8_t, Lowest, Highest);

namespace ScoringExtensions {

// What is left of a capture score at a moment. Halves round to the even neighbour. Throws std::invalid_argument without settings.
int32_t GetCurrentScore(
	const CtSettings* ctSettings, int32_t captureScore, DateTime captureTime, DateTime now, std::optional<CtTileType> ctTileType);

// An equal score is never better.
bool IsBetterScore(ScoringType scoringType, int32_t scoreA, int32_t scoreB);

} // namespace ScoringExtensions

// A captured tile, whose score decays by the server's clock and the event's settings. A node is one tile, so what it has worked
// out is kept whatever tile type the next call names.
class NodeStatus {
public:
	NodeStatus() = default;
	NodeStatus(std::string guildId, std::string userId, DateTime capturedAt, int32_t score, Orvel::ScoringType scoringType);

	int32_t GetCurrentScore(std::optional<CtTileType> ctTileType = {}) const;

	// The first boundary of an interval, within a week from now, at which the score is not the capture score.
	std::optional<DateTime> GetNextDegradeAt(std::optional<CtTileType> ctTileType = {}) const;

	// When the tile falls back to neutral.
	std::optional<DateTime> GetFullDegradeAt(std::optional<CtTileType> ctTileType = {}) const;

	std::string GuildId;
	std::string UserId;
	DateTime CapturedAt;
	int32_t Score = 0;
	Orvel::ScoringType ScoringType = Orvel::ScoringType::Lowest;

	FIELDS(GuildId, UserId, CapturedAt, Score, ScoringType)

private:
	std::optional<DateTime> CalculateNextDegradeAt(std::optional<CtTileType> ctTileType) const;
	std::optional<DateTime> CalculateFullDegradeAt(std::optional<CtTileType> ctTileType) const;

	mutable std::optional<int32_t> currentScore;
	mutable DateTime currentScoreHoldsUntil;
	mutable std::optional<DateTime> nextDegradeAt;
	mutable std::optional<DateTime> fullDegradeAt;
};

} // namespace Orvel
