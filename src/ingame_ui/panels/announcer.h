#pragma once

#include "engine/animation/animator.h"
#include "engine/text/text.h"

// The plate with the round's number, and the ribbon across the board that tells of turns, attacks and storms.
class Announcer : public Component {
public:
	// The ribbon's animator hears these numbers as "Tone", and the trigger "Show".
	enum class Tone { Plain, OwnTurn, OpponentsTurn, Storm };

	// Each announcement has the ribbon to itself for up to a second; what it tells of may follow while it can still be read.
	// Ends when it is shown.
	Task<> Announce(std::string locsKey, Tone tone = Tone::Plain);

	// For whatever else is to stand in the middle of the screen.
	Task<> UntilFree() const;

	void ShowRound(int round);

	Ref<Animator> ribbon;
	Ref<Text> turnText;
	Ref<Animator> roundAnimator;
	Ref<Text> roundText;

	FIELDS(ribbon, turnText, roundAnimator, roundText)

private:
	double busyUntil = 0;
};
