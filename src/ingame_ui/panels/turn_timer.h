#pragma once

#include "engine/animation/animator.h"
#include "engine/graphics/image.h"
#include "engine/text/text.h"

// Says whose turn it is and how long it lasts. The last seconds of the player's own turn are counted down in the middle
// of the board, and can be heard. It is hidden before the first turn and after the last.
class TurnTimer : public Component {
public:
	void StartTurn(bool isOwnTurn);

	// Negative for a match without a timer. Once the player has ended their turn, what is left of it is no more their concern.
	void ShowTime(float secondsLeft, bool hasEndedTurn = false);
	void Stop();

	// Hears the bools "OwnTurn", "30Seconds" and "10Seconds", and the trigger "NewTurn".
	Ref<Animator> playerTurnTimerAnimator;
	Ref<Text> playerTurnTimerTxt;
	Ref<Text> turnOwnerText;

	// Hears the trigger "Tick", and the bool "AboveCards" while the player chooses among cards in its place.
	Ref<Animator> countdown;
	Ref<Text> countdownText;
	Ref<Image> countdownRing;

	FIELDS(playerTurnTimerAnimator, playerTurnTimerTxt, turnOwnerText, countdown, countdownText, countdownRing)

private:
	void SetWarnings(int seconds);

	bool ownTurn = false;
	std::optional<int> shownSeconds;
};

// How much each hero stands to lose to the Plimps that are about to attack.
class DamageIndicators : public Component {
public:
	void Show(int incoming, int outgoing);

	Ref<SceneObject> incomingDamageIndicator;
	Ref<Text> incomingDamageText;
	Ref<SceneObject> outgoingDamageIndicator;
	Ref<Text> outgoingDamageText;

	FIELDS(incomingDamageIndicator, incomingDamageText, outgoingDamageIndicator, outgoingDamageText)
};
