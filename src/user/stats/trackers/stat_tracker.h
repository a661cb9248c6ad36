#pragma once

#include "data/heroes.h"
#include "simulation/match.h"
#include "user/stats/trackers/player_progress_stats.h"

// Listens to one event of a match, and counts what it means for one side.
class StatTracker {
public:
	explicit StatTracker(PlayerProgressStats& stats) : playerProgressStats(stats), player(stats.player), sim(stats.sim) {}

protected:
	IStatWrapper& Stat(StatId id) const { return playerProgressStats.GetOrCreate(id); }
	void Count(StatId id, int amount = 1) const { Stat(id).Add(amount); }
	void CountInTurn(StatOfKind<StatKind::Target> best, int amount) const { Stat(best.type).Increment(sim.currentRound, amount); }
	void KeepLarger(StatOfKind<StatKind::Target> best, int value) const { Stat(best.type).KeepLarger(value); }

	// These leave a statistic that exists as it is.
	void Set(StatId id) const { playerProgressStats.GetOrCreate(id, 1); }
	void ContinueStreak(StatOfKind<StatKind::Streak> streak) const { Set(streak.type); }
	void EndStreak(StatOfKind<StatKind::Streak> streak) const { Stat(streak.type); }

	bool Owns(const PlayerObject& object) const { return &object.player == &player; }
	bool IsBattleground() const { return sim.gameInfo.CampaignId == CampaignId::LancersBattleground; }
	bool IsBossBattle() const { return sim.gameInfo.GameType == GameType::BossBattle; }
	HeroId OwnHero() const { return player.hero->data->heroId; }
	HeroId OpponentHero() const { return player.Opponent().hero->data->heroId; }
	bool HeroCarries(int childId) const;

	// The parameter of the boss statistics: 1 against a form of the great boss, else 0.
	int BossId() const;

	PlayerProgressStats& playerProgressStats;
	Simulation::Player& player;
	MatchSimulator& sim;
};

// Makes the tracker whose callback this is, and lets it hear the event after the rules have.
template <class Tracker, class... Args>
void Track(PlayerProgressStats& stats, EventList<Args...>& event, void (Tracker::*callback)(Args...) const)
{
	event.Add({.level = static_cast<int>(TriggerPriority::LowPriority)},
		[tracker = Tracker(stats), callback](Args... args) { (tracker.*callback)(args...); });
}

// What a side does during the match; none of it counts in a tutorial.
void StartPlayTrackers(PlayerProgressStats& stats);

// How the match turns out.
void StartResultTrackers(PlayerProgressStats& stats);
