#pragma once

#include "data/ids.h"
#include "engine/core/fields.h"

namespace GameTypeExtensions {

// A FakeRankedDuel is titled as a duel, but it is played against the AI.
bool IsMultiplayer(GameType type);
bool IsSinglePlayer(GameType type);
bool IsPublicMatch(GameType type);

// Whose defeats count, also against the AI.
bool IsRanked(GameType type);

bool CanEarnStatsAndXp(GameType type);
std::string ToTitleLocsKey(GameType type);
std::string GetMatchmakingBucket(GameType type);

} // namespace GameTypeExtensions

// Says which kind of match is played and where in a campaign it stands.
struct GameInfo {
	::GameType GameType = {};
	::CampaignId CampaignId = {};
	::CampaignStepId CampaignStepId = {};
	int AdventureSeed = 0;
	std::string LancersBattlefieldRunIndex;
	int DEBUG_DailyChallengeId = 0;

	static const GameInfo PrivateMatch, RankedDuel, FakeRankedDuel, RankedSeason, Training, BossBattle;

	bool IsMultiplayer() const { return GameTypeExtensions::IsMultiplayer(GameType); }
	bool IsTutorial() const { return GameType == ::GameType::Tutorial; }

	// The seed of the match's generator: the day's id for a daily challenge, so that everybody gets the same
	// deal, and otherwise a new random number with every call.
	int GetSeed(int currentDailyChallengeId) const;

	// Refuses an unknown game type. Campaign and step are taken as they come.
	void ReadBinary(BinaryReader& reader);

	bool operator==(const GameInfo&) const = default;
	FIELDS(GameType, CampaignId, CampaignStepId, AdventureSeed, LancersBattlefieldRunIndex, Unsent(DEBUG_DailyChallengeId))
};

// The storm of one round; an id of -1 means none. A custom storm creates so many of a card.
struct StormInfo {
	int stormDataId = -1;
	CardId customCardId = {};
	int customCount = 0;

	bool operator==(const StormInfo&) const = default;
	FIELDS(AsInt16(stormDataId), customCardId, AsInt16(customCount))
};
