#pragma once

// A match between two AIs, with a client watching at each seat: for tools, benchmarks and balancing. Playing one
// steps the frame loop as fast as it goes, so nothing else may be running.

#include "simbridge/events/match_flow_events.h"
#include "simbridge/model/premade_setups.h"
#include "simulation/match/zuv_collection.h"

#include <functional>

// What the two clients were sent.
struct MatchTranscript {
	const EndMatchEvent& End() const;
	int Turns() const;
	int Rounds() const;

	// Of the binary form of every record.
	uint64_t Hash() const;

	ZuvCollection<std::vector<SimEventPtr>> records;
};

struct ExhibitionResult {
	EndMatchWinner winner = {};
	bool wasDeckOut = false;
	int rounds = 0;

	bool operator==(const ExhibitionResult&) const = default;
};

struct ExhibitionMatch {
	// A duel by all the rules of a ranked one, the check of the decks among them.
	ExhibitionMatch(int seed, const ZuvCollection<DeckSaveData>& decks);

	// Any other match, such as a campaign's step. An AI takes the person's seat too.
	ExhibitionMatch(int seed, GameInfo game, SimBridge::PlayerInfo person, SimBridge::PlayerInfo opponent);

	// The same seed and set-ups give the same transcript both ways. These throw std::runtime_error when a deck is
	// not valid or the match does not reach its end.
	MatchTranscript PlayInProcess() const;
	MatchTranscript PlayOverTcp() const;

	// The same match without the clients, which take a third of its time.
	ExhibitionResult PlayUnwatched() const;

	int seed;
	GameInfo game;
	ZuvCollection<SimBridge::PlayerInfo> setups;
};

// How many of so many matches, one for each seed from 1 on, the first seat wins.
int CountWins(int matches, const std::function<ExhibitionMatch(int seed)>& matchOf);
