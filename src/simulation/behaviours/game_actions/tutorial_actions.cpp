// Actions with which a scripted match guides the player: messages, markers, enlarged cards and hints to drag.

#include "engine/core/log.h"
#include "simbridge/events/presentation_events.h"
#include "simbridge/events/tutorial_events.h"
#include "simulation/behaviours/game_actions/shared_steps.h"

#include <fmt/core.h>

namespace GameActions {
namespace {

// Messages that the player reads one after another.
struct ShowMessageData : GameActionData {
	std::vector<const MessageData*> messages;

	FIELDS_WITH_BASE(GameActionData, messages)

	bool Perform(GameAction& action, const ActionParameterPackage&) const override
	{
		if (messages.empty()) {
			EngineLog::ErrorOnce(fmt::format("Error ShowMessage of {}. No Messages To Show!", action.owner.dataName));
			return false;
		}

		ShowMessageEvent event;
		for (const MessageData* message : messages)
			event.messageId.push_back(Need(message, "a message").uniqueId);
		action.sim.AddSimEvent(std::move(event));
		return true;
	}
};

// Replaces the text of the tutorial box.
struct UpdateTutorialTextData : GameActionData {
	const MessageData* message = nullptr;

	FIELDS_WITH_BASE(GameActionData, Required(message))

	bool Perform(GameAction& action, const ActionParameterPackage&) const override
	{
		action.sim.AddSimEvent(UpdateTutorialTextEvent{.messageId = Need(message, "a message").uniqueId});
		return true;
	}
};

// A text for the tutorial box that waits for the player to grab a card. No screen needs the marker's place.
struct MessageTargets {
	const MessageData* message = nullptr;
	CardId cardId = {};
	TargetType targetMarker = {};

	FIELDS(Required(message), cardId, targetMarker)
};

// From now on, grabbing one of the cards replaces the text of the tutorial box.
struct TutorialCardMessageTargettingData : GameActionData {
	std::vector<MessageTargets> messages;

	FIELDS_WITH_BASE(GameActionData, messages)

	bool Perform(GameAction& action, const ActionParameterPackage&) const override
	{
		for (const MessageTargets& entry : messages) {
			action.sim.AddSimEvent(TutorialMessageMarkersEvent{
				.messageId = Need(entry.message, "a message").uniqueId,
				.cardId = entry.cardId,
				.markerTargetType = static_cast<int>(entry.targetMarker),
			});
		}
		return true;
	}
};

// Grabbing a card changes no text any more.
struct RemoveAllTutorialCardMessageTargettingData : GameActionData {
	bool Perform(GameAction& action, const ActionParameterPackage&) const override
	{
		action.sim.AddSimEvent(TutorialRemoveMessageMarkersEvent{});
		return true;
	}
};

// Puts a marker on each target or, when there is none, on the panel of the owner's player.
struct ShowMarkerData : GameActionData {
	const MarkerData* marker = nullptr;

	FIELDS_WITH_BASE(GameActionData, Required(marker))

	bool Perform(GameAction& action, const ActionParameterPackage& parameters) const override
	{
		const int markerId = Need(marker, "a marker").uniqueId;
		const Targets targets = action.GetTargets(parameters);
		for (const VariableObject* target : targets)
			action.sim.AddSimEvent(
				ShowMarkerEvent{.playerNumber = target->player.playerIndex, .targetId = target->id, .markerId = markerId});
		if (targets.empty())
			action.sim.AddSimEvent(ShowMarkerEvent{.playerNumber = action.owner.player.playerIndex, .markerId = markerId});
		return true;
	}
};

// Takes the markers off the target.
struct HideMarkersData : EachTargetActionData {
	void PerformOn(GameAction& action, VariableObject& target, const ActionParameterPackage&) const override
	{
		action.sim.AddSimEvent(HideMarkersEvent{.playerNumber = target.player.playerIndex, .targetId = target.id});
	}
};

// Shows the target's card enlarged, with a marker if one is given.
struct ShowHoverCardData : EachTargetActionData {
	const MarkerData* marker = nullptr;

	FIELDS_WITH_BASE(GameActionData, marker)

	void PerformOn(GameAction& action, VariableObject& target, const ActionParameterPackage&) const override
	{
		action.sim.AddSimEvent(ShowHoverCardEvent{
			.playerNumber = target.player.playerIndex, .targetId = target.id, .markerId = UniqueIdOrNone(marker)});
	}
};

// Hides the enlarged card.
struct HideHoverCardData : GameActionData {
	bool Perform(GameAction& action, const ActionParameterPackage&) const override
	{
		action.sim.AddSimEvent(HideHoverCardEvent{.playerNumber = 0});
		return true;
	}
};

// Hints at a drag from a party to the target.
struct ShowDragAnimationData : EachTargetActionData {
	VariableOwner from = VariableOwner::Owner;

	FIELDS_WITH_BASE(GameActionData, from)

	void PerformOn(GameAction& action, VariableObject& target, const ActionParameterPackage& parameters) const override
	{
		const VariableObject& start = GetVariableObject(from, action.owner, &target, parameters);
		action.sim.AddSimEvent(ShowDragAnimationEvent{.fromId = start.id, .targetId = target.id});
	}
};

// Ends the hint that starts at a party.
struct HideDragAnimationData : GameActionData {
	VariableOwner from = VariableOwner::Owner;

	FIELDS_WITH_BASE(GameActionData, from)

	bool Perform(GameAction& action, const ActionParameterPackage& parameters) const override
	{
		action.sim.AddSimEvent(
			HideDragAnimationEvent{.fromId = GetVariableObject(from, action.owner, &action.owner, parameters).id});
		return true;
	}
};

REGISTER_KINDS(ShowMessageData, UpdateTutorialTextData, TutorialCardMessageTargettingData,
	RemoveAllTutorialCardMessageTargettingData, ShowMarkerData, HideMarkersData, ShowHoverCardData, HideHoverCardData,
	ShowDragAnimationData, HideDragAnimationData);

} // namespace
} // namespace GameActions
