#pragma once

#include "engine/animation/animator.h"
#include "engine/text/text.h"

// The plate with the round's number, and the ribbon across the board that tells of turns, attacks and storms.
class Announcer : public Component {
public:
	// The ribbon's animator hears these numbers as "Tone", and the trigger "Show".
	enum class Tone { Plain, OwnTurn, OpponentsTurn, Storm };

	void Announce(std::string_view locsKey, Tone tone = Tone::Plain);
	void ShowRound(int round);

	Ref<Animator> ribbon;
	Ref<Text> turnText;
	Ref<Animator> roundAnimator;
	Ref<Text> roundText;

	FIELDS(ribbon, turnText, roundAnimator, roundText)
};
