#pragma once

// A match between two AIs, with a client watching at each seat: for tools, benchmarks and balancing. Playing one
// steps the frame loop as fast as it goes, so nothing else may be running.

#include "simbridge/events/match_flow_events.h"
#include "simbridge/model/premade_setups.h"
#include "simulation/match/zuv_collection.h"

// What the two clients were sent.
struct MatchTranscript {
	const EndMatchEvent& End() const;
	int Turns() const;
	int Rounds() const;

	// Of the binary form of every record.
	uint64_t Hash() const;

	ZuvCollection<std::vector<SimEventPtr>> records;
};

struct ExhibitionMatch {
	// The same seed and decks give the same transcript both ways. These throw std::runtime_error when a deck is
	// not valid or the match does not reach its end.
	MatchTranscript PlayInProcess() const;
	MatchTranscript PlayOverTcp() const;

	SimBridge::PlayerInfo SetupOf(int seat) const;

	int seed = 0;
	ZuvCollection<DeckSaveData> decks;
};
