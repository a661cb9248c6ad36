// Infos, consumables and objectives come and go.

#include "ingame_ui/cards/hand_ui.h"
#include "ingame_ui/halves/player_ui.h"
#include "ingame_ui/playback/playback.h"
#include "ingame_ui/units/target.h"
#include "simbridge/events/attachment_events.h"

namespace {

// The hand is searched before the other targets. A card takes the info at once and leaves an empty
// task, while a target returns a task of its own. If the id belongs to neither, nothing happens.
Task<> DoAction(const AddInfoEvent& event, InGameUI& screen)
{
	if (Cards::Card* card = screen.GetPlayerUI(event.playerNumber)->handUI->GetCard(event.targetObjectId))
		card->AddInfoObject(event.infoObjectId, event.infoDataId);
	else if (Target* target = screen.GetTarget(event.targetObjectId))
		return target->AddInfoObject(event.infoObjectId, event.infoDataId);
	return {};
}

// Searches in the same order as adding does, so the info is taken from the view that would have
// received it.
Task<> DoAction(const RemoveInfoEvent& event, InGameUI& screen)
{
	if (Cards::Card* card = screen.GetPlayerUI(event.playerNumber)->handUI->GetCard(event.targetObjectId))
		card->RemoveInfoObject(event.infoObjectId);
	else if (Target* target = screen.GetTarget(event.targetObjectId))
		return target->RemoveInfoObject(event.infoObjectId);
	return {};
}

Task<> DoAction(const AddConsumableToPlayerBeltEvent& event, InGameUI& screen)
{
	// The half is dereferenced straight away, here and in the handlers below, so playerNumber must
	// name one that the screen has.
	return screen.GetPlayerUI(event.playerNumber)->AddConsumable(event.consumableObjectId, event.cosmeticDataId);
}

Task<> DoAction(const RemoveConsumableFromPlayerBeltEvent& event, InGameUI& screen)
{
	return screen.GetPlayerUI(event.playerNumber)->RemoveConsumable(event.consumableObjectId);
}

Task<> DoAction(const AddVictoryConditionToPlayerEvent& event, InGameUI& screen)
{
	return screen.GetPlayerUI(event.playerNumber)
		->AddVictoryCondition(event.victoryConditionObjectId, event.victoryConditionDataId, event.variables);
}

Task<> DoAction(const RemoveVictoryConditionFromPlayerEvent& event, InGameUI& screen)
{
	// Takes away the one condition with this object id; the handler below needs no id, since it
	// clears the player's whole set.
	return screen.GetPlayerUI(event.playerNumber)->RemoveVictoryCondition(event.victoryConditionObjectId);
}

Task<> DoAction(const RemoveAllVictoryConditionsFromPlayerEvent& event, InGameUI& screen)
{
	return screen.GetPlayerUI(event.playerNumber)->RemoveAllVictoryConditions();
}

} // namespace

// Names the event type of each handler above; a handler added there belongs in this list as well.
REGISTER_PLAYBACK(AddInfoEvent, RemoveInfoEvent, AddConsumableToPlayerBeltEvent, RemoveConsumableFromPlayerBeltEvent,
	AddVictoryConditionToPlayerEvent, RemoveVictoryConditionFromPlayerEvent, RemoveAllVictoryConditionsFromPlayerEvent);
