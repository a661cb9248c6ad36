#pragma once

#include "simulation/match/match_services.h"
#include "user/stats/stat_wrapper.h"

#include <deque>

// What a match does to the wallet "Stats": amounts to add, and values that replace the stored ones.
struct StatUpdates {
	// In a tutorial only the steps completed take part.
	static StatUpdates Of(const std::deque<IStatWrapper>& counted, const GameInfo& gameInfo, const Wallet& storedStats);

	Wallet incremental;
	Wallet targets;
};

// The statistics of one side of a match. Its trackers only listen to the bus: they change nothing in the match and draw
// no random number. Make it in MatchServices::TrackProgress, with MatchSimulator::Create, so that it lasts as long as the match.
class PlayerProgressStats {
public:
	PlayerProgressStats(MatchSimulator& sim, Simulation::Player& player);
	PlayerProgressStats(const PlayerProgressStats&) = delete;

	// One that the list lacks is appended, with the count given.
	IStatWrapper& GetOrCreate(StatId id, int count = 0);

	StatUpdates CalculateStatUpdates(const GameInfo& gameInfo, const Wallet& storedStats) const;

	int GetWins() const { return Total(StatType::WinGame); }
	int GetCustomDeckWins() const { return Total(StatType::WinGameWithCustomDeck); }
	int GetLosses() const { return Total(StatType::LoseGame); }
	int GetPlayedCardCount() const { return Total(StatType::PlayCard); }
	int GetHeroDamage() const { return Total(StatType::DealHeroDamage); }
	int GetTurnsProgressed() const { return Total(StatType::TurnProgress); }

	// The key of each step; an empty text for one whose count is 0.
	std::vector<std::string> GetTutorialOneStepsCompleted() const { return KeysOf(StatType::CompleteTutorialOneStep); }
	std::vector<std::string> GetTutorialTwoStepsCompleted() const { return KeysOf(StatType::CompleteTutorialTwoStep); }

	MatchSimulator& sim;
	Simulation::Player& player;

	// In order of creation.
	std::deque<IStatWrapper> StatWrappers;

private:
	int Total(StatType type) const;
	std::vector<std::string> KeysOf(StatType type) const;
};
