#pragma once

#include "common/random/random.h"
#include "engine/app/script.h"
#include "engine/core/event.h"
#include "simbridge/events/sim_event.h"
#include "simbridge/model/available_actions.h"

class ClientUI;

// Plays the local side of the open match screen through the pointer alone, choosing at random among the legal actions.
// A move that cannot be made, lights up other targets than the legal ones, or that the rules do not take as it was meant,
// throws ScriptError.
class PointerDriver {
public:
	PointerDriver(ScriptedPlayer& player, ClientUI& half, int seed);
	~PointerDriver();

	// Whether the screen waits for the player.
	bool HasTheMove() const;

	// One swap, choice, play, attack, use or end of turn.
	void Move();

	// For the report of a fault.
	const std::string& LastMove() const { return lastMove; }

	// Runs between taking hold of something and letting it go, and may move the things on the screen.
	std::function<void()> inMidDrag;

private:
	void Mulligan();
	void PickCard();
	void PickTargets();
	void Act();
	void Play(const PlayCard& entry);
	void Attack(const AttackWithMonkey& entry);
	void Use(const UseHeroAbility& entry);
	void Use(const UseConsumable& entry);
	void ShowConsumables(bool shown);
	void EndTurn();

	void Drag(Vector2 from, const std::function<Vector2()>& to, std::span<const ObjectId> legalTargets);
	void ExpectLit(std::span<const ObjectId> legalTargets) const;
	void Click(const SceneObject& button);
	ObjectId ChooseTarget(const auto& entry);

	template <SimEventRecord Record>
	void ExpectAnswer(auto isTheOneMeant) const;

	// Whether a rule of the enemy stopped the action, after which new legal actions come. What the screen should not have
	// offered is only denied.
	bool WasCalledOff(auto isTheDenial) const;

	template <class List>
	const auto& AnyOf(const List& list)
	{
		return list[random.Next(static_cast<int>(list.size()))];
	}

	ScriptedPlayer& player;
	ClientUI& half;
	std::shared_ptr<class ClientBridge> bridge;
	ListenerId listener;
	Random random;
	std::string lastMove;
	bool endWasRefused = false;
	std::vector<SimEventPtr> answers;
};
