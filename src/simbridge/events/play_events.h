#pragma once

// What a player does on purpose: cards, hero abilities, consumables and emotes. An actionIndex is the match's
// running action number, and -1 in a refusal.

#include "simbridge/events/sim_event.h"

// The placeholder of a card that the receiving player did not drag.
constexpr int kRemotePlaceholderId = 999999;

// Opens the records of one card play.
struct StartPlayCardEvent {
	int playerNumber = 0;
	ObjectId cardObjectId;
	int actionIndex = 0;

	static constexpr auto kType = SimEventType::StartPlayCard;
	FIELDS(AsPlayer(playerNumber), cardObjectId, actionIndex)
};

// Confirms or refuses a play to the one who made it. A refusal's -1 charges arrive as 255.
struct PlayerPlayCardEvent {
	int playerNumber = 0;
	ObjectId cardObjectId;
	int placeholderId = 0;
	int chargesRemaining = 0;
	bool actionDenied = false;
	int sendtoPlayerId = 0;

	static constexpr auto kType = SimEventType::PlayerPlayCard;
	int SendToPlayerId() const { return sendtoPlayerId; }
	FIELDS(AsPlayer(playerNumber), cardObjectId, placeholderId, AsByte(chargesRemaining), actionDenied, Unsent(sendtoPlayerId))
};

// Reveals a played card to the other player. playFieldIndex is what the player sent, and may name no slot.
struct OpponentPlayCardEvent {
	int playerNumber = 0;
	ObjectId cardObjectId;
	CardId cardId = {};
	int chargesRemaining = 0;
	int playFieldIndex = -1;
	bool actionDenied = false;
	VariableMap variables;
	std::vector<CosmeticId> cosmetics;
	int sendtoPlayerId = 0;

	static constexpr auto kType = SimEventType::OpponentPlayCard;
	int SendToPlayerId() const { return sendtoPlayerId; }
	FIELDS(AsPlayer(playerNumber), cardObjectId, cardId, chargesRemaining, playFieldIndex, actionDenied, variables, cosmetics,
		Unsent(sendtoPlayerId))
};

// Closes the records of one card play.
struct EndPlayCardEvent {
	int playerNumber = 0;
	ObjectId cardObjectId;

	static constexpr auto kType = SimEventType::EndPlayCard;
	FIELDS(AsPlayer(playerNumber), cardObjectId)
};

// A hero begins to use ability 1, 2 or 3, or may not.
struct HeroStartUseAbilityEvent {
	int playerNumber = 0;
	ObjectId targetId;
	bool actionDenied = false;
	int abilityIndex = 0;
	int actionIndex = 0;

	static constexpr auto kType = SimEventType::HeroStartUseAbility;
	FIELDS(AsPlayer(playerNumber), targetId, actionDenied, AsCheckedInt16(abilityIndex), actionIndex)
};

// The hero's ability has run.
struct EndHeroAbilityEvent {
	int playerNumber = 0;
	ObjectId targetId;
	int abilityIndex = 0;

	static constexpr auto kType = SimEventType::EndHeroAbility;
	FIELDS(AsPlayer(playerNumber), targetId, AsCheckedInt16(abilityIndex))
};

// A Plimp's cost becomes Plimptonium.
struct HeroGainedPlimptoniumEvent {
	int playerNumber = 0;
	ObjectId plimpUniqueId;

	static constexpr auto kType = SimEventType::HeroGainedPlimptonium;
	FIELDS(AsPlayer(playerNumber), plimpUniqueId)
};

// A player begins to use a consumable, or may not.
struct StartUseConsumableEvent {
	int playerNumber = 0;
	ObjectId consumableId;
	ObjectId targetId;
	bool actionDenied = false;
	int actionIndex = 0;

	static constexpr auto kType = SimEventType::StartUseConsumable;
	FIELDS(AsPlayer(playerNumber), consumableId, targetId, actionDenied, actionIndex)
};

// The consumable has run.
struct EndUseConsumableEvent {
	int playerNumber = 0;
	ObjectId consumableId;
	ObjectId targetId;

	static constexpr auto kType = SimEventType::EndUseConsumable;
	FIELDS(AsPlayer(playerNumber), consumableId, targetId)
};

// An emote, with its sound and voice or -1 for none.
struct PlayEmoteEvent {
	int playerNumber = 0;
	int emoteId = 0;
	int audioId = -1;
	int voiceId = -1;
	bool isCritical = false;

	static constexpr auto kType = SimEventType::PlayEmote;
	bool IsCritical() const { return isCritical; }
	FIELDS(AsPlayer(playerNumber), AsInt16(emoteId), AsInt16(audioId), AsInt16(voiceId), Unsent(isCritical))
};
