#pragma once

#include "local_services/host/exhibition_match.h"

enum class Person { AI, Simple };

struct StepOutcome {
	// By what the loser's last health went. A goal may end a match before that.
	enum class Blow { Plimp, StormPlimp, EmptyDeck, Other };

	bool isWon = false;
	Blow lastBlow = Blow::Other;
	int rounds = 0;
	std::vector<SimEventPtr> records;
};

// With that person in the first seat, and the AI in the other.
StepOutcome Play(const ExhibitionMatch& match, Person person);
