// Cards enter and leave hands, preview rows and decks. A card that has no view is skipped.

#include "analytics/events/analytics_manager.h"
#include "common/basics/task_extensions.h"
#include "data/card_id.h"
#include "ingame_ui/cards/card_preview_ui.h"
#include "ingame_ui/cards/hand_ui.h"
#include "ingame_ui/cards/hover_cards.h"
#include "ingame_ui/input/client_ui.h"
#include "ingame_ui/playback/playback.h"
#include "ingame_ui/screen/history_text.h"
#include "simbridge/events/choice_events.h"
#include "simbridge/events/hand_events.h"

namespace {

Task<> DoAction(const AddCardToPlayerHandEvent& event, InGameUI& screen)
{
	const Ref<PlayerUI> half = screen.GetPlayerUI(event.playerNumber);
	// The view is made asynchronously and may turn out null, in which case the draw is neither
	// shown nor counted.
	const Ref<Cards::Card> card = co_await half->CreateCard(event.cardObjectId, event.cardId, event.variables, event.cosmetics);
	if (!card)
		co_return;

	// The task lasts until the card has been added, so the next record does not overtake it and
	// the draw is reported afterwards.
	co_await half->AddCard(card, event.remaining, event.instant);
	AnalyticsManager::DrawCard(ToString(event.cardId));
}

// The view is made as CardId::EmptyCard without variables, so it carries nothing about the card
// that was drawn. It goes straight into the hand, and no draw is reported.
Task<> DoAction(const AddCardToOpponentHandEvent& event, InGameUI& screen)
{
	const Ref<PlayerUI> half = screen.GetPlayerUI(event.playerNumber);
	if (const Ref<Cards::Card> card = co_await half->CreateCard(event.cardObjectId, CardId::EmptyCard, {}, event.cosmetics))
		half->handUI->AddCard(*card);
}

// Serves both players' records. The card leaves the preview row before it moves, so it is never
// held by the row and the hand at once.
Task<> TakeFromPreview(Ref<PlayerUI> half, ObjectId id)
{
	if (Cards::Card* card = half->cardPreviewUI->GetCard(id)) {
		half->cardPreviewUI->RemoveCard(*card);
		// Cleared before the move, so that the card does not enter the hand still marked as
		// playable.
		card->SetBool("CardPlayable", false);
		half->MoveCardToHand(*card);
	}
	return {};
}

Task<> DoAction(const AddPreviewCardToPlayerHandEvent& event, InGameUI& screen)
{
	return TakeFromPreview(screen.GetPlayerUI(event.playerNumber), event.cardObjectId);
}

Task<> DoAction(const AddPreviewCardToOpponentHandEvent& event, InGameUI& screen)
{
	return TakeFromPreview(screen.GetPlayerUI(event.playerNumber), event.cardObjectId);
}

Task<> DoAction(const AddCardToPlayerDeckEvent& event, InGameUI& screen)
{
	const Ref<PlayerUI> half = screen.GetPlayerUI(event.playerNumber);
	const Ref<Cards::Card> card = co_await half->CreateCard(event.cardObjectId, event.cardId, event.variables, event.cosmetics);
	if (!card)
		co_return;

	// Fetched before the wait, so that the history entry below does not have to go through the
	// card's view, which may be gone by then.
	const CardData& data = *card->cardData;
	co_await half->AddCardToDeck(card, event.multiCardIndex, true);
	// The half may have gone while the card travelled, and then no entry is written.
	if (half)
		InGameUI::AddHistoryEntry(
			"HistoryMessageCardAddedToDeck", HistoryText::Card(data), HistoryText::Player(event.playerNumber));
}

// The same journey with an EmptyCard. There is no history entry, because the view does not know
// which card it stands for.
Task<> DoAction(const AddCardToOpponentDeckEvent& event, InGameUI& screen)
{
	const Ref<PlayerUI> half = screen.GetPlayerUI(event.playerNumber);
	if (const Ref<Cards::Card> card = co_await half->CreateCard(event.cardObjectId, CardId::EmptyCard, {}, event.cosmetics))
		co_await half->AddCardToDeck(card, event.multiCardIndex, false);
}

Task<> DoAction(const RemoveCardFromHandEvent& event, InGameUI& screen)
{
	const Ref<PlayerUI> half = screen.GetPlayerUI(event.playerNumber);
	if (Cards::Card* card = half->handUI->GetCard(event.cardId)) {
		// The hand lets go of the card before it is destroyed, or it would be left holding a dead
		// view.
		half->handUI->RemoveCard(*card);
		half->DestroyCard(*card);
	}
	return {};
}

// One record can match several preview cards. They all leave the row first, travel to the deck
// together and are destroyed only after the journey.
Task<> DoAction(const RemovePreviewCardEvent& event, InGameUI& screen)
{
	const Ref<PlayerUI> half = screen.GetPlayerUI(event.playerNumber);
	// Refs, because any of these views may be destroyed during the wait below.
	std::vector<Ref<Cards::Card>> cards;
	for (Cards::Card* card : half->cardPreviewUI->GetCards(event.cardId)) {
		half->cardPreviewUI->RemoveCard(*card);
		cards.emplace_back(card);
	}

	co_await half->SendCardToDeck(cards);
	// Each card is tested by itself: one that has gone meanwhile is skipped and the others are
	// still destroyed.
	for (const Ref<Cards::Card>& card : cards) {
		if (card)
			half->DestroyCard(*card);
	}
}

// The match goes on under the words.
Task<> Warn(Ref<PlayerUI> half, std::string key)
{
	TaskExtensions::RunAsync(half->ShowHandMessage(std::move(key)));
	return {};
}

// This record and the three after it differ only in the text key. Warn gives back a finished task,
// so none of them holds up the next record.
Task<> DoAction(const PlayerHandFullEvent& event, InGameUI& screen)
{
	return Warn(screen.GetPlayerUI(event.playerNumber), "HandFull");
}

Task<> DoAction(const PlayerHandNearingFullEvent& event, InGameUI& screen)
{
	return Warn(screen.GetPlayerUI(event.playerNumber), "HandNearingFull");
}

Task<> DoAction(const PlayerDeckEmptyEvent& event, InGameUI& screen)
{
	return Warn(screen.GetPlayerUI(event.playerNumber), "DeckEmpty");
}

Task<> DoAction(const PlayerDeckNearingEmptyEvent& event, InGameUI& screen)
{
	return Warn(screen.GetPlayerUI(event.playerNumber), "DeckNearingEmpty");
}

// The match goes on under the banner.
Task<> DoAction(const PlayerPlimpTrackFullEvent&, InGameUI& screen)
{
	// The banner is shown on the local player's side, whatever player the record is about.
	TaskExtensions::RunAsync(screen.clientUI->hoverCards->ShowPlimpLimitReachedAsync());
	return {};
}

} // namespace

REGISTER_PLAYBACK(AddCardToPlayerHandEvent, AddCardToOpponentHandEvent, AddPreviewCardToPlayerHandEvent,
	AddPreviewCardToOpponentHandEvent, AddCardToPlayerDeckEvent, AddCardToOpponentDeckEvent, RemoveCardFromHandEvent,
	RemovePreviewCardEvent, PlayerHandFullEvent, PlayerHandNearingFullEvent, PlayerDeckEmptyEvent, PlayerDeckNearingEmptyEvent,
	PlayerPlimpTrackFullEvent);
