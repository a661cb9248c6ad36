#pragma once

#include "engine/core/task.h"
#include "simbridge/model/player_info.h"

#include <optional>

// What the rewards screen is told about a match.
struct MatchResult {
	HeroId activeHero = {};
	bool win = false;
	bool draw = false;
	GameInfo gameInfo;
	std::vector<CosmeticId> cosmetics;
	int64_t previousPlayerXp = 0;
	int64_t previousHeroXp = 0;
	int64_t previousMatches = 0;
};

// A place on the ladder of a season. The inner tier counts from 1, and is -1 in a tier that has none.
struct SeasonRank {
	int tier = 0;
	int innerTier = 0;
};

struct SeasonStanding {
	std::string eventId;
	int seasonNumber = 0;
	SeasonRank rank;
};

// The lives of a battleground run around a lost match.
struct LifeLoss {
	int before = 0;
	int after = 0;
	int currentStepIndex = 0;
};

// Where the player goes from the match screen.
enum class MatchExit { EndGameRewards, SkipRewards, MainMenu };

// What the match screen needs from the program around it: the player's save, the running events and the way out. As it
// stands it serves a player without an account, whose choices last as long as the process.
class MatchScreenServices {
public:
	static MatchScreenServices& Get();
	static void Install(std::shared_ptr<MatchScreenServices> services);

	virtual ~MatchScreenServices() = default;

	// Settings.

	virtual bool IsAutoAttackEnabled() const { return autoAttackEnabled; }
	virtual void SetAutoAttackEnabled(bool enabled) { autoAttackEnabled = enabled; }

	// Only a phone offers the mobile layout, with its larger cards.
	virtual bool IsMobile() const { return false; }
	virtual bool UseMobileSettings() const { return IsMobile() && useMobileSettings; }
	virtual void SetUseMobileSettings(bool enabled) { useMobileSettings = enabled; }

	// The save. Whoever implements a change also has it stored.

	// The number of matches begun, this one included.
	virtual int CountStartedGame() { return ++gameIndex; }

	virtual void CountDeckWin(const DeckSaveData&) {}
	virtual void SetHasWonLastGame(bool) {}
	virtual void BeginCampaignStep(CampaignId, CampaignStepId) {}
	virtual void CompleteCampaignStep(CampaignId, CampaignStepId) {}
	virtual int64_t GetPlayerXp() const { return 0; }
	virtual int64_t GetHeroXp(HeroId) const { return 0; }

	// That the services have counted, however they ended.
	virtual int64_t GetMatches() const { return 0; }
	virtual Task<> RefreshStatsAndXp(GameType) { return {}; }

	// Runs of the campaigns.

	virtual std::vector<MatchEffectId> GetAdventureActiveEffects() const { return {}; }
	virtual std::vector<int> GetBattlegroundItemIds() const { return {}; }
	virtual bool HasBattlegroundPotion(int /*consumableId*/) const { return false; }
	virtual void WinBattleground(const std::vector<int>& /*usedConsumableIds*/) {}
	virtual LifeLoss LoseBattleground() { return {}; }

	// Events. Each answers nothing while none is running.

	virtual int GetDailyChallengeId() const { return 0; }
	virtual std::optional<std::string> GetActiveBossEventId() const { return {}; }

	// 0 for a player without a place on the day's leaderboard.
	virtual Task<int> GetDailyBossScore(std::string /*eventId*/) { co_return 0; }
	virtual void ClearBossScoreCaches(const std::string& /*eventId*/) {}

	virtual std::optional<SeasonStanding> GetSeasonStanding() const { return {}; }
	virtual Task<SeasonRank> GetOpponentSeasonRank(std::string /*vessaId*/) { co_return SeasonRank{}; }

	// Leaving.

	// Opens the next screen over the match screen. There is no result when the match was left before its rewards came.
	virtual void LeaveMatch(MatchExit, const std::optional<MatchResult>&) {}

	// The screen has closed: stop its bridge, and the server behind it.
	virtual Task<> CleanUpServerAndBridge() { return {}; }

private:
	bool autoAttackEnabled = false;
	bool useMobileSettings = false;
	int gameIndex = 0;
};
