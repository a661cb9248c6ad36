// A choice that a card asks of a player: the lock on their input, cards to choose from, and targets to pick.

#include "data/card_id.h"
#include "ingame_ui/animation/task_utils.h"
#include "ingame_ui/cards/card_preview_ui.h"
#include "ingame_ui/input/client_ui.h"
#include "ingame_ui/playback/playback.h"
#include "simbridge/events/choice_events.h"

namespace {

// So that the opponent's cards appear one by one.
constexpr int kOpponentPreviewMilliseconds = 150;

Task<> Offer(Ref<PlayerUI> half, ObjectId id, CardId cardId, VariableMap variables, std::vector<CosmeticId> cosmetics)
{
	// One that is on offer already would be left over after the pick.
	if (half->cardPreviewUI->GetCard(id))
		co_return;
	const Ref<Cards::Card> card = co_await half->CreateCard(id, cardId, std::move(variables), std::move(cosmetics));
	if (!card)
		co_return;
	card->HideCard(false);
	half->cardPreviewUI->AddCard(*card);
}

ClientUI* LocalHalf(const InGameUI& screen, int playerNumber)
{
	return dynamic_cast<ClientUI*>(screen.GetPlayerUI(playerNumber).Get());
}

Task<> DoAction(const LockPlayerInputsEvent& event, InGameUI& screen)
{
	screen.GetPlayerUI(event.playerNumber)->LockInputs(event.inputLock);
	return {};
}

Task<> DoAction(const GivePlayerPreviewCardEvent& event, InGameUI& screen)
{
	return Offer(screen.GetPlayerUI(event.playerNumber), event.cardObjectId, event.cardId, event.variables, event.cosmetics);
}

Task<> DoAction(const GiveOpponentPreviewCardEvent& event, InGameUI& screen)
{
	co_await Offer(screen.GetPlayerUI(event.playerNumber), event.cardObjectId, CardId::EmptyCard, {}, event.cosmetics);
	co_await Playback::Linger(kOpponentPreviewMilliseconds);
}

Task<> DoAction(const PlayerStartPickingTargets& event, InGameUI& screen)
{
	if (ClientUI* half = LocalHalf(screen, event.playerNumber))
		half->StartTargetPicking(event.availableTargets, event.pickerSource, event.maxTargetCount, event.upto);
	return {};
}

Task<> DoAction(const PlayerStopPickingTargets& event, InGameUI& screen)
{
	if (ClientUI* half = LocalHalf(screen, event.playerNumber))
		half->StopTargetPicking();
	return {};
}

} // namespace

REGISTER_PLAYBACK(LockPlayerInputsEvent, GivePlayerPreviewCardEvent, GiveOpponentPreviewCardEvent, PlayerStartPickingTargets,
	PlayerStopPickingTargets);
