#pragma once

#include "engine/app/script.h"
#include "simbridge/model/available_actions.h"

class ClientUI;

// Plays the local side of the open match through the pointer, for scripts. It does whatever the rules offer, with what the AI
// would do first, and ends the turn when nothing is left.
class MatchPilot {
public:
	explicit MatchPilot(ScriptedPlayer& player) : player(player) {}

	// From anywhere between the offer of a map and the last turn. Throws ScriptError when the match does not end.
	void PlayToTheEnd();

	// Clicks through what is said until the player has the move. False when the match is over.
	bool AwaitMove();
	void Move();

private:
	void Attack(const AttackWithMonkey& attack);
	void Play(const ClientUI& half, const PlayCard& card);
	void PickTargets(const ClientUI& half);
	void Drag(Vector2 from, Vector2 to);

	ScriptedPlayer& player;
};
