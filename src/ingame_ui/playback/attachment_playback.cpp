// Infos, consumables and objectives come and go.

#include "ingame_ui/cards/hand_ui.h"
#include "ingame_ui/halves/player_ui.h"
#include "ingame_ui/playback/playback.h"
#include "ingame_ui/units/target.h"
#include "simbridge/events/attachment_events.h"

namespace {

// Following it throws for a number that is no player's.
Ref<PlayerUI> HalfOf(const auto& event, InGameUI& screen)
{
	return screen.GetPlayerUI(event.playerNumber);
}

Task<> DoAction(const AddInfoEvent& event, InGameUI& screen)
{
	if (Cards::Card* card = HalfOf(event, screen)->handUI->GetCard(event.targetObjectId))
		card->AddInfoObject(event.infoObjectId, event.infoDataId);
	else if (Target* target = screen.GetTarget(event.targetObjectId))
		return target->AddInfoObject(event.infoObjectId, event.infoDataId);
	return {};
}

Task<> DoAction(const RemoveInfoEvent& event, InGameUI& screen)
{
	if (Cards::Card* card = HalfOf(event, screen)->handUI->GetCard(event.targetObjectId))
		card->RemoveInfoObject(event.infoObjectId);
	else if (Target* target = screen.GetTarget(event.targetObjectId))
		return target->RemoveInfoObject(event.infoObjectId);
	return {};
}

Task<> DoAction(const AddConsumableToPlayerBeltEvent& event, InGameUI& screen)
{
	return HalfOf(event, screen)->AddConsumable(event.consumableObjectId, event.cosmeticDataId);
}

Task<> DoAction(const RemoveConsumableFromPlayerBeltEvent& event, InGameUI& screen)
{
	return HalfOf(event, screen)->RemoveConsumable(event.consumableObjectId);
}

Task<> DoAction(const AddVictoryConditionToPlayerEvent& event, InGameUI& screen)
{
	return HalfOf(event, screen)
		->AddVictoryCondition(event.victoryConditionObjectId, event.victoryConditionDataId, event.variables);
}

Task<> DoAction(const RemoveVictoryConditionFromPlayerEvent& event, InGameUI& screen)
{
	return HalfOf(event, screen)->RemoveVictoryCondition(event.victoryConditionObjectId);
}

Task<> DoAction(const RemoveAllVictoryConditionsFromPlayerEvent& event, InGameUI& screen)
{
	return HalfOf(event, screen)->RemoveAllVictoryConditions();
}

} // namespace

REGISTER_PLAYBACK(AddInfoEvent, RemoveInfoEvent, AddConsumableToPlayerBeltEvent, RemoveConsumableFromPlayerBeltEvent,
	AddVictoryConditionToPlayerEvent, RemoveVictoryConditionFromPlayerEvent, RemoveAllVictoryConditionsFromPlayerEvent);
