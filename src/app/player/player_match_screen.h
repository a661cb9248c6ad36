#pragma once

#include "ingame_ui/screen/match_screen_services.h"

// Gives the match screen the signed-in player's save, wallets and events. While a restart takes the screen down there is no
// player any more: then it answers as for a new one, and changes nothing.
class PlayerMatchScreenServices final : public MatchScreenServices {
public:
	bool IsAutoAttackEnabled() const override;
	void SetAutoAttackEnabled(bool enabled) override;
	bool IsMobile() const override;
	bool UseMobileSettings() const override;
	void SetUseMobileSettings(bool enabled) override;

	int CountStartedGame() override;
	void CountDeckWin(const DeckSaveData& deck) override;
	void SetHasWonLastGame(bool won) override;
	void BeginCampaignStep(CampaignId campaign, CampaignStepId step) override;
	void CompleteCampaignStep(CampaignId campaign, CampaignStepId step) override;
	int64_t GetPlayerXp() const override;
	int64_t GetHeroXp(HeroId hero) const override;
	int64_t GetMatches() const override;
	Task<> RefreshStatsAndXp(GameType gameType) override;

	std::vector<MatchEffectId> GetAdventureActiveEffects() const override;
	std::vector<int> GetBattlegroundItemIds() const override;
	bool HasBattlegroundPotion(int consumableId) const override;
	void WinBattleground(const std::vector<int>& usedConsumableIds) override;
	LifeLoss LoseBattleground() override;

	int GetDailyChallengeId() const override;
	std::optional<std::string> GetActiveBossEventId() const override;
	Task<int> GetDailyBossScore(std::string eventId) override;
	void ClearBossScoreCaches(const std::string& eventId) override;
	std::optional<SeasonStanding> GetSeasonStanding() const override;
	Task<SeasonRank> GetOpponentSeasonRank(std::string vessaId) override;

	void LeaveMatch(MatchExit way, const std::optional<MatchResult>& result) override;
	Task<> CleanUpServerAndBridge() override;
};
