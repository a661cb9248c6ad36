#pragma once

#include "common/random/random.h"
#include "simbridge/client/client_bridge.h"
#include "simbridge/events/all_events.h"

// Stands in for the screens behind a client bridge. It knows only what the records tell it, answers all that the
// match waits for, and in its own turns does nothing unless it is told to play.
template <class Bridge>
class ScriptedClient {
public:
	// Once in a frame.
	void Update()
	{
		++quietFrames;
		while (const SimEventPtr event = bridge->TryPopMessage()) {
			quietFrames = 0;
			seen.push_back(event);
			Answer(*event);
		}
		if (plays && actions.isActivePlayer && quietFrames > kFramesForAnAnswer) {
			quietFrames = 0;
			Play();
		}
	}

	// The latest record of the kind, or null.
	template <SimEventRecord T>
	const T* Last() const
	{
		const auto found = std::find_if(seen.rbegin(), seen.rend(), [](const auto& event) { return event->Type() == T::kType; });
		return found == seen.rend() ? nullptr : (*found)->template As<T>();
	}

	std::shared_ptr<Bridge> bridge = std::make_shared<Bridge>();
	std::vector<SimEventPtr> seen;
	bool plays = false;

	// Otherwise its match screen never comes up.
	bool loads = true;

private:
	static constexpr int kFramesForAnAnswer = 4;
	static constexpr int kMostCommandsInATurn = 12;

	void Answer(const ISimEvent& event)
	{
		if (const auto* offer = event.As<WaitingForMapConfirmationEvent>())
			bridge->ConfirmMap(false, offer->mapId);
		else if (event.As<MoveToInGameEvent>() && loads)
			bridge->IAmReady();
		else if (event.As<WaitingForHandConfirmationEvent>())
			bridge->ConfirmHand();
		else if (event.As<PingEndTurnEvent>())
			bridge->PlayerTransitionReady(Last<StartTurnEvent>()->currentRound, Last<StartTurnEvent>()->playerNumber);
		else if (const auto* update = event.As<UpdateActionsEvent>())
			actions = update->availableActions;
		else if (event.As<StartTurnEvent>())
			commandsLeft = kMostCommandsInATurn;
	}

	void Play()
	{
		const std::vector<const PlayCard*> cards = actions.CanPlayCards();
		if (--commandsLeft < 0)
			return bridge->EndTurn();
		if (!actions.canSelectPreviewCard.empty())
			return bridge->PickCard(actions.canSelectPreviewCard[0].id);
		if (!actions.canSelectTarget.empty())
			return bridge->PickTarget({actions.canSelectTarget[0].id});
		if (!cards.empty() && random.Bool())
			return bridge->PlayCard(cards[0]->id, 1, AnyOf(cards[0]->validTargets), random.Next(5));
		if (const auto& monkeys = actions.canAttackWithMonkeys; !monkeys.empty())
			return bridge->AttackWithMonkey(monkeys[0].id, AnyOf(monkeys[0].validTargets));
		if (cards.empty())
			bridge->EndTurn();
	}

	ObjectId AnyOf(const TargetIds& ids) { return ids.empty() ? ObjectId::Default : ids[random.Next(ids.size())]; }

	AvailableActions actions;
	Random random;
	int quietFrames = 0;
	int commandsLeft = 0;
};
