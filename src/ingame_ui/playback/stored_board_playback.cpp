/*
 * Rebuilds the view of a match in progress from stored records: map, match state, heroes, hands,
 * monkeys and plimps. Each record is handed to the half or the screen it belongs to, and most
 * return a task, so that the next piece is placed only when the last one is done.
 */
#include "data/all_data.h"
#include "data/card_id.h"
#include "ingame_ui/cards/card.h"
#include "ingame_ui/cards/hand_ui.h"
#include "ingame_ui/halves/player_ui.h"
#include "ingame_ui/playback/playback.h"
#include "simbridge/client/client_bridge.h"
#include "simbridge/events/match_flow_events.h"
#include "simbridge/events/stored_board_events.h"

namespace {

constexpr int kNoPlaceholder = -1;

// The variables and cosmetics come by value, because the coroutine may still need them after the
// caller's temporaries have gone.
Task<> PutInHand(Ref<PlayerUI> half, ObjectId id, CardId cardId, VariableMap variables, std::vector<CosmeticId> cosmetics)
{
	const Ref<Cards::Card> card = co_await half->CreateCard(id, cardId, std::move(variables), std::move(cosmetics));
	if (!card)
		co_return;
	// Hiding is switched off before the hand takes the card. Unlike a drawn card, a loaded one is
	// not reported to analytics.
	card->HideCard(false);
	half->handUI->AddCard(*card);
}

Task<> DoAction(const LoadCardInPlayerHandEvent& event, InGameUI& screen)
{
	return PutInHand(screen.GetPlayerUI(event.playerNumber), event.cardObjectId, event.cardId, event.variables, event.cosmetics);
}

// The opponent's card is loaded as an EmptyCard without variables, just as when it is drawn.
Task<> DoAction(const LoadCardInOpponentHandEvent& event, InGameUI& screen)
{
	return PutInHand(screen.GetPlayerUI(event.playerNumber), event.cardObjectId, CardId::EmptyCard, {}, event.cosmetics);
}

Task<> DoAction(const LoadHeroEvent& event, InGameUI& screen)
{
	// The name comes from the bridge, not from the record. Avatar and card back are the same two
	// for every loaded hero.
	return screen.GetPlayerUI(event.playerNumber)
		->SetStartingValues(screen.Bridge().GetPlayerName(event.playerNumber), AllData::Get().allHeroesData.GetHero(event.heroId),
			event.heroObjectId, event.variables, {CosmeticId::AvatarBaseScout, CosmeticId::CardBackDefault});
}

Task<> DoAction(const LoadMonkeyEvent& event, InGameUI& screen)
{
	return screen.GetPlayerUI(event.playerNumber)
		->AddMonkey(event.uniqueDataId, event.id, event.variables, event.cosmetics, event.playFieldPosition, false);
}

Task<> DoAction(const LoadPlimpEvent& event, InGameUI& screen)
{
	return screen.GetPlayerUI(event.playerNumber)
		->AddPlimp(event.cardId, event.plimpId, event.variables, event.cosmetics, kNoPlaceholder);
}

Task<> DoAction(const LoadMatchEvent& event, InGameUI& screen)
{
	// Storms and the active player are set in one call without a task, so the next record may
	// follow at once.
	screen.OnMatchLoaded(event.stormDisabled, event.stormIds, event.activePlayer);
	return {};
}

// The records that follow need the arena's camera.
Task<> DoAction(const LoadMapEvent& event, InGameUI& screen)
{
	return screen.OnMapLoaded(event.activeMap);
}

} // namespace

REGISTER_PLAYBACK(LoadCardInPlayerHandEvent, LoadCardInOpponentHandEvent, LoadHeroEvent, LoadMonkeyEvent, LoadPlimpEvent,
	LoadMatchEvent, LoadMapEvent);
