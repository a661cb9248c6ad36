/*
 * Passes match events on to their subscribers and keeps a description of the latest player action.
 * The action is noted before its list fires, so a failure inside a subscriber is reported with the
 * action that led to it.
 */
#include "simulation/match/trigger_handler.h"

#include "data/cards.h"
#include "simulation/objects/card.h"

namespace {

std::string ListTargets(std::string text, TriggerHandler::PickedTargets targets)
{
	const char* separator = "";
	// The exchange returns the empty separator once and ", " from then on, which gives "A, B" for
	// two targets. Without targets only the heading remains.
	for (const VariableObject* target : targets)
		text.append(std::exchange(separator, ", ")).append(target->dataName);
	return text;
}

} // namespace

void TriggerHandler::OnCardPlayed(Card& card, VariableObject* target, int playfieldIndex, int placeholderId)
{
	// Captures the card's data and not the card, so the text can still be made after the card
	// object is gone.
	PushLastDebugAction([data = card.data] { return "Played Card: " + ToString(data->DataId); });
	onCardPlayedActions.Fire(card, target, playfieldIndex, placeholderId);
}

void TriggerHandler::OnCardPicked(Card& card, bool turnEnded)
{
	PushLastDebugAction("Picked Card: " + ToString(card.data->DataId));
	onCardPickedActions.Fire(card, turnEnded);
}

void TriggerHandler::OnTargetsPicked(PickedTargets targets, bool turnEnded)
{
	// Made at once, because the span does not own its targets and may not outlast this call.
	PushLastDebugAction(ListTargets("Picked Targets: ", targets));
	onTargetPickedActions.Fire(targets, turnEnded);
}

void TriggerHandler::OnNewTargetsPicked(PickedTargets targets, bool turnEnded)
{
	PushLastDebugAction(ListTargets("Targets Selected: ", targets));
	onNewTargetPickedActions.Fire(targets, turnEnded);
}

void TriggerHandler::OnVariableChanged(VariableObject& target, VariableId variable, int value, int baseValue, int change)
{
	// Subscribers to the general list run before those of the class. Objects of other kinds, such
	// as cards, reach only this list.
	onVariableChangedActions.Fire(target, variable, value, baseValue, change);
	if (target.kind == ObjectKind::Plimp)
		onPlimpVariableChangedActions.Fire(target, variable, value, baseValue, change);
	else if (target.kind == ObjectKind::Monkey)
		onMonkeyVariableChangedActions.Fire(target, variable, value, baseValue, change);
	else if (target.kind == ObjectKind::Hero)
		onHeroVariableChangedActions.Fire(target, variable, value, baseValue, change);
}

void TriggerHandler::PushLastDebugAction(std::string action)
{
	// An empty text leaves the previous note in place.
	if (!action.empty())
		describeLastAction = [text = std::move(action)] { return text; };
}

std::string TriggerHandler::GetLastDebugAction() const
{
	return describeLastAction ? describeLastAction() : "empty";
}
