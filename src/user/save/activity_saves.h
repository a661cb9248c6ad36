#pragma once

// What the save remembers of the boss event, the daily reward and the games played last.

#include "common/text/json_forms.h"
#include "data/ids.h"

#include <functional>

struct BossBattleSaveData {
	// -1 for none. Asking about another event than the stored one starts that event afresh.
	int GetLastCompletedStage(const std::string& eventId);
	void SetLastCompletedStage(const std::string& eventId, int stage);

	bool HasClaimedBossEvent(const std::string& eventId) const { return completedBossEventId == eventId; }
	void SetCompletedBossEvent(const std::string& eventId) { completedBossEventId = eventId; }

	std::optional<std::string> bossEventId;
	int bossStage = -1;
	std::optional<std::string> completedBossEventId;

	// The event and the stage that the boss's tile showed last.
	std::optional<std::string> seenBossEventId;
	int seenbossStage = 0;

	// The last key is spelt so in saves.
	FIELDS(bossEventId, bossStage, completedBossEventId, seenBossEventId, seenbossStage)
};

struct DailyRewardSaveData {
	bool IsDailyRewardReadyToClaim() const { return GetTimeUntilNextClaim() < TimeSpan(); }

	// Negative once it is ready.
	TimeSpan GetTimeUntilNextClaim() const;

	DateTime nextDailyRewardClaim;
	int dailyRewardIndex = -1;

	FIELDS(nextDailyRewardClaim, dailyRewardIndex)
};

// Each kind of game that was played, once, the latest last.
class PlayedGamesData {
public:
	struct PlayedGame {
		GameType gameType = GameType::None;
		CampaignId campaignId = CampaignId::NoCampaign;

		bool operator==(const PlayedGame&) const = default;
	};

	// A game as it is stored, by the names of its two ids.
	struct Names {
		// A name that no longer exists gives none.
		PlayedGame Parse() const;

		std::string gameType;
		std::string campaignId;

		bool operator==(const Names&) const = default;
		FIELDS(Named("Item1", gameType), Named("Item2", campaignId))
	};

	void SetLastGamePlayed(GameType gameType, CampaignId campaignId);

	// The latest that passes the test, or none.
	PlayedGame GetLastGamePlayed(const std::function<bool(const Names&)>& predicate) const;

	// The last private match was joined with a code, not created.
	bool joinMatch = false;

	FIELDS(orderedLastGamesPlayed, joinMatch)

private:
	std::vector<Names> orderedLastGamesPlayed;
};
