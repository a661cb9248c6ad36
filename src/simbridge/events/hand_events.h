#pragma once

// Hands and decks. A change makes two records: the owner's names the card, the opponent's shows only its back.
// In both, playerNumber is the owner.

#include "simbridge/events/sim_event.h"

// A card enters the own hand; remaining counts the deck without it.
struct AddCardToPlayerHandEvent {
	int playerNumber = 0;
	ObjectId cardObjectId;
	CardId cardId = {};
	int remaining = 0;
	bool instant = false;
	VariableMap variables;
	std::vector<CosmeticId> cosmetics;
	int sendtoPlayerId = 0;

	static constexpr auto kType = SimEventType::AddCardToPlayerHand;
	int SendToPlayerId() const { return sendtoPlayerId; }
	FIELDS(AsPlayer(playerNumber), cardObjectId, cardId, remaining, instant, variables, cosmetics, Unsent(sendtoPlayerId))
};

// A card enters the other hand.
struct AddCardToOpponentHandEvent {
	int playerNumber = 0;
	ObjectId cardObjectId;
	std::vector<CosmeticId> cosmetics;
	int sendtoPlayerId = 0;

	static constexpr auto kType = SimEventType::AddCardToOpponentHand;
	int SendToPlayerId() const { return sendtoPlayerId; }
	FIELDS(AsPlayer(playerNumber), cardObjectId, cosmetics, Unsent(sendtoPlayerId))
};

// A picked preview card joins the own hand.
struct AddPreviewCardToPlayerHandEvent {
	int playerNumber = 0;
	ObjectId cardObjectId;
	int sendtoPlayerId = 0;

	static constexpr auto kType = SimEventType::AddPreviewCardToPlayerHand;
	int SendToPlayerId() const { return sendtoPlayerId; }
	FIELDS(AsPlayer(playerNumber), cardObjectId, Unsent(sendtoPlayerId))
};

// A picked preview card joins the other hand.
struct AddPreviewCardToOpponentHandEvent {
	int playerNumber = 0;
	ObjectId cardObjectId;
	int sendtoPlayerId = 0;

	static constexpr auto kType = SimEventType::AddPreviewCardToOpponentHand;
	int SendToPlayerId() const { return sendtoPlayerId; }
	FIELDS(AsPlayer(playerNumber), cardObjectId, Unsent(sendtoPlayerId))
};

// A card is shuffled into the own deck, as one of a batch.
struct AddCardToPlayerDeckEvent {
	int playerNumber = 0;
	ObjectId cardObjectId;
	CardId cardId = {};
	VariableMap variables;
	std::vector<CosmeticId> cosmetics;
	int multiCardIndex = 0;
	int multiCardTotal = 0;
	int sendToPlayerId = 0;

	static constexpr auto kType = SimEventType::AddCardToPlayerDeck;
	int SendToPlayerId() const { return sendToPlayerId; }
	FIELDS(AsPlayer(playerNumber), cardObjectId, cardId, variables, cosmetics, AsInt16(multiCardIndex), AsInt16(multiCardTotal),
		Unsent(sendToPlayerId))
};

// A card is shuffled into the other deck, as one of a batch.
struct AddCardToOpponentDeckEvent {
	int playerNumber = 0;
	ObjectId cardObjectId;
	int multiCardIndex = 0;
	int multiCardTotal = 0;
	std::vector<CosmeticId> cosmetics;
	int sendToPlayerId = 0;

	static constexpr auto kType = SimEventType::AddCardToOpponentDeck;
	int SendToPlayerId() const { return sendToPlayerId; }
	FIELDS(
		AsPlayer(playerNumber), cardObjectId, AsInt16(multiCardIndex), AsInt16(multiCardTotal), cosmetics, Unsent(sendToPlayerId))
};

// A card leaves a hand.
struct RemoveCardFromHandEvent {
	int playerNumber = 0;
	ObjectId cardId;

	static constexpr auto kType = SimEventType::RemoveCardFromHand;
	FIELDS(AsPlayer(playerNumber), cardId)
};

// The opponent points at a card of their hand.
struct HoveredOverCardEvent {
	int sendToIndex = 0;
	int playerNumber = 0;
	ObjectId cardObjectId;

	static constexpr auto kType = SimEventType::HoveredOverCard;
	bool IsCritical() const { return true; }
	int SendToPlayerId() const { return sendToIndex; }
	FIELDS(Unsent(sendToIndex), AsPlayer(playerNumber), cardObjectId)
};

// A card found no room in the hand.
struct PlayerHandFullEvent {
	int playerNumber = 0;
	int sendtoPlayerId = 0;

	static constexpr auto kType = SimEventType::PlayerHandFull;
	int SendToPlayerId() const { return sendtoPlayerId; }
	FIELDS(AsPlayer(playerNumber), Unsent(sendtoPlayerId))
};

// The hand is almost full. Our rules never say so, but a server may.
struct PlayerHandNearingFullEvent {
	int playerNumber = 0;
	int sendtoPlayerId = 0;

	static constexpr auto kType = SimEventType::PlayerHandNearingFull;
	int SendToPlayerId() const { return sendtoPlayerId; }
	FIELDS(AsPlayer(playerNumber), Unsent(sendtoPlayerId))
};

// The deck has run out.
struct PlayerDeckEmptyEvent {
	int playerNumber = 0;
	int sendtoPlayerId = 0;

	static constexpr auto kType = SimEventType::PlayerDeckEmpty;
	int SendToPlayerId() const { return sendtoPlayerId; }
	FIELDS(AsPlayer(playerNumber), Unsent(sendtoPlayerId))
};

// Only a few cards are left to draw.
struct PlayerDeckNearingEmptyEvent {
	int playerNumber = 0;
	int sendtoPlayerId = 0;

	static constexpr auto kType = SimEventType::PlayerDeckNearingEmpty;
	int SendToPlayerId() const { return sendtoPlayerId; }
	FIELDS(AsPlayer(playerNumber), Unsent(sendtoPlayerId))
};

// A Plimp found no room on the track.
struct PlayerPlimpTrackFullEvent {
	int playerNumber = 0;
	int sendtoPlayerId = 0;

	static constexpr auto kType = SimEventType::PlayerPlimpTrackFull;
	int SendToPlayerId() const { return sendtoPlayerId; }
	FIELDS(AsPlayer(playerNumber), Unsent(sendtoPlayerId))
};
