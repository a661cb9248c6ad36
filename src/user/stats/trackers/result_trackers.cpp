// The trackers of outcomes: the end of the match, the phases of a boss, the steps of a tutorial.

#include "data/all_data.h"
#include "user/stats/trackers/stat_tracker.h"

#include <algorithm>

using Simulation::Player;

namespace {

constexpr int kLowHealth = 5;

// The idols among the items of the battleground, by the ids of their records.
constexpr int kIdolItemIds[] = {146, 151, 153};

// The statistics that a ladder keeps apart from those of all matches.
struct LadderStats {
	StatType win, loss, draw;
	StatOfKind<StatKind::Streak> streak;
};

// Empty for a game type without a ladder, so callers touch just the general statistics.
std::optional<LadderStats> LadderOf(GameType type)
{
	using enum StatType;
	if (type == GameType::RankedDuel || type == GameType::FakeRankedDuel)
		return LadderStats{RankedWin, RankedLoss, RankedDraw, RankedWinStreak};
	if (type == GameType::RankedSeason)
		return LadderStats{RankedSeasonWin, RankedSeasonLoss, RankedSeasonDraw, RankedSeasonWinStreak};
	return std::nullopt;
}

int PrologueStepsCompleted(CampaignStepId step)
{
	if (step < CampaignStepId::Battle1 || step > CampaignStepId::Battle3)
		return 0;
	// Battle1 gives 0 + 1 = 1. The count is right for the later battles as long as the enumerators
	// up to Battle3 are consecutive.
	return static_cast<int>(step) - static_cast<int>(CampaignStepId::Battle1) + 1;
}

struct WinGameStatTracker : StatTracker {
	using StatTracker::StatTracker;

	// A null winner means a draw. Set creates an entry with count 1 and leaves one that exists
	// alone, so a statistic set here does not grow if it is set again.
	void AddWonStats(Player* winner, const GameInfo& gameInfo) const
	{
		if (!GameTypeExtensions::CanEarnStatsAndXp(gameInfo.GameType))
			return;
		Set(StatType::PlayGame);
		Set({StatType::PlayGameWithHero, OwnHero()});
		if (!winner)
			AddDraw(gameInfo);
		else if (winner != &player)
			AddLoss(gameInfo);
		else
			AddWin(gameInfo);
	}

	// A draw makes no streak entry, so the stored streaks survive it.
	void AddDraw(const GameInfo& gameInfo) const
	{
		Set(StatType::DrawGame);
		if (const auto ladder = LadderOf(gameInfo.GameType))
			Set(ladder->draw);
	}

	void AddLoss(const GameInfo& gameInfo) const
	{
		Set(StatType::LoseGame);
		Set({StatType::LoseGameWithHero, OwnHero()});
		ContinueStreak(StatType::LossStreak);
		// EndStreak creates an entry with count 0. That entry is what lets StatUpdates::Of write 0
		// over a stored streak; without it the old streak would remain.
		EndStreak(StatType::WinStreak);
		if (const auto ladder = LadderOf(gameInfo.GameType)) {
			Set(ladder->loss);
			EndStreak(ladder->streak);
		}
	}

	void AddWin(const GameInfo& gameInfo) const
	{
		Set(StatType::WinGame);
		Set({StatType::WinGameWithHero, OwnHero()});
		Set({StatType::WinGameOnMap, sim.activeMap->uniqueId});
		EndStreak(StatType::LossStreak);
		ContinueStreak(StatType::WinStreak);
		if (const auto ladder = LadderOf(gameInfo.GameType)) {
			Set(ladder->win);
			ContinueStreak(ladder->streak);
		}
		AddWinOfMode(gameInfo);

		if (player.hero->GetInt(VariableId::CurrentHealth) <= kLowHealth)
			Set(StatType::WinGameWithLowHealth);
		const StartingData& starters = AllData::Get().startingData;
		if (!gameInfo.IsTutorial() && !IsStarterDeck(starters.harrowStarterDeck.cards) &&
			!IsStarterDeck(starters.pyrelStarterDeck.cards))
			Set(StatType::WinGameWithCustomDeck);
	}

	void AddWinOfMode(const GameInfo& gameInfo) const
	{
		const GameType type = gameInfo.GameType;
		// At most one branch applies. Winning the prologue's Battle1 offers 1 to KeepLarger, so
		// replaying an early battle does not lower the progress.
		if (type == GameType::Adventure && gameInfo.CampaignId == CampaignId::LancersBattleground)
			AddBattlegroundWin(gameInfo.CampaignStepId);
		else if (type == GameType::Adventure && gameInfo.CampaignId == CampaignId::LunetTheAmazing)
			KeepLarger(StatType::LunetPrologueCompleted, PrologueStepsCompleted(gameInfo.CampaignStepId));
		else if (type == GameType::RankedSeason)
			Count({StatType::RankedSeasonWinWithHero, OwnHero()});
		else if (type == GameType::DailyChallenge)
			Set(StatType::WinDailyChallenge);
		else if (type == GameType::BossBattle)
			Set(StatType::WinBossBattle);
	}

	void AddBattlegroundWin(CampaignStepId step) const
	{
		if (step == CampaignStepId::LancersBattleFinal) {
			Count(StatType::LBCampaignCompleted);
			Set({StatType::LBBeatFinalMinion, OpponentHero()});
			Set({StatType::LBBeatWithHero, OwnHero()});
			if (std::ranges::any_of(kIdolItemIds, [this](int id) { return HeroCarries(id); }))
				Count(StatType::LBWinWithIdol);
		}
		// Stands outside the block for the final step, so beating Harrow counts at any step of the
		// battleground.
		if (OpponentHero() == HeroId::Harrow)
			Count(StatType::LBBeatHarrow);
	}

	// Cards that the starter deck does not name are not looked at.
	bool IsStarterDeck(const StarterCards& starterCards) const
	{
		// Needs the exact number of copies of each named card: with 2 required, a deck with 1 or 3
		// fails, and a card that the deck lacks counts as 0. An empty starter list matches every
		// deck, and then no win counts as one with a custom deck.
		return std::ranges::all_of(starterCards, [this](const StarterCardData& card) {
			const int* copies = player.deck->cardsSaveData.Find(card.cardId);
			return (copies ? *copies : 0) == card.cardCount;
		});
	}
};

// A change to phase 3 stores 2. The count is assigned and not added, so hearing the same phase
// twice makes no difference.
struct BossPhaseChangeStatTracker : StatTracker {
	using StatTracker::StatTracker;

	// The last phase seen, not the highest.
	void AddBossPhaseChangedStats(Hero*, int phase) const { Stat({StatType::BeatBossPhase, BossId()}).count = phase - 1; }
};

struct ProgressChangeStatTracker : StatTracker {
	using StatTracker::StatTracker;

	// The player named by the event is not looked at, so it counts whichever side that is.
	void AddProgressChangedStats(Player&) const { Count(StatType::TurnProgress); }
};

struct TutorialStepCompletedStatTracker : StatTracker {
	using StatTracker::StatTracker;

	void AddTutorialStepCompleteStats(Player&, CampaignId campaign, CampaignStepId step) const
	{
		// The step is part of the id, so each step has an entry of its own, which KeysOf later
		// turns into its key. Other campaigns leave no entry.
		if (campaign == CampaignId::Campaign1)
			Count({StatType::CompleteTutorialOneStep, step});
		else if (campaign == CampaignId::Campaign2)
			Count({StatType::CompleteTutorialTwoStep, step});
	}
};

} // namespace

// Called from the constructor of PlayerProgressStats. The game type and the tutorial state are
// read here once, so they must be settled before the statistics are made.
void StartResultTrackers(PlayerProgressStats& stats)
{
	MatchSimulator& sim = stats.sim;
	Track(stats, sim.onMatchEndActions, &WinGameStatTracker::AddWonStats);
	if (sim.gameInfo.GameType == GameType::BossBattle)
		Track(stats, sim.onBossPhaseChangeActions, &BossPhaseChangeStatTracker::AddBossPhaseChangedStats);
	if (sim.IsTutorialMatch()) {
		Track(stats, sim.onProgressTurnActions, &ProgressChangeStatTracker::AddProgressChangedStats);
		Track(stats, sim.onTutorialStepCompleteActions, &TutorialStepCompletedStatTracker::AddTutorialStepCompleteStats);
	}
}
