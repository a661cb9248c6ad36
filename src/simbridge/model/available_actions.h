#pragma once

// What one player may do at this moment. The screen allows its input by it, and the AI chooses by its weights.

#include "data/ids.h"
#include "simbridge/model/wire_forms.h"

// A hand card, playable or not.
struct PlayCard {
	ObjectId id;
	bool valid = false;
	bool enoughGold = false;
	bool needsPlayfieldPosition = false;
	bool requiresATarget = false;
	TargetIds validTargets;
	float playWeight = 0;

	FIELDS(id, valid, enoughGold, needsPlayfieldPosition, requiresATarget, ByteCount(validTargets), playWeight)
};

// A monkey that may attack.
struct AttackWithMonkey {
	ObjectId id;
	TargetIds validTargets;
	float attackWeight = 0;

	FIELDS(id, ByteCount(validTargets), attackWeight)
};

// Ability 1, 2 or 3 of the hero, usable or not.
struct UseHeroAbility {
	ObjectId heroUniqueId;
	int abilityIndex = 0;
	bool valid = false;
	bool requiresATarget = false;
	TargetIds validTargets;
	float abilityWeight = 0;

	FIELDS(heroUniqueId, AsInt16(abilityIndex), valid, requiresATarget, ByteCount(validTargets), abilityWeight)
};

// One answer to an open choice.
struct Selection {
	ObjectId id;
	bool valid = false;
	float playWeight = 0;

	FIELDS(id, valid, playWeight)
};

using SelectPreviewCard = Selection;
using SelectTarget = Selection;

// A consumable on the belt, usable or not.
struct UseConsumable {
	ObjectId id;
	bool valid = false;
	bool requiresATarget = false;
	TargetIds validTargets;
	float playWeight = 0;

	FIELDS(id, valid, requiresATarget, ByteCount(validTargets), playWeight)
};

// All of a player's actions; the rules send a new one after every change.
struct AvailableActions {
	bool isActivePlayer = false;
	bool canConcede = false;
	std::vector<PlayCard> playCards;
	std::vector<AttackWithMonkey> canAttackWithMonkeys;
	std::vector<UseHeroAbility> canUseHeroAbility;
	std::vector<SelectPreviewCard> canSelectPreviewCard;
	std::vector<SelectTarget> canSelectTarget;
	std::vector<UseConsumable> canUseConsumable;
	bool hasProgressLimiter = false;
	bool canProgress = false;
	bool canEndTurn = false;
	bool showEndTurn = false;

	// The entries that are valid, or that are not, in the order of their list.
	std::vector<const PlayCard*> CanPlayCards() const;
	std::vector<const PlayCard*> CannotPlayCards() const;
	std::vector<const UseConsumable*> CanUseConsumable() const;
	std::vector<const UseConsumable*> CannotUseConsumable() const;
	bool CanUseAnyConsumable() const;

	FIELDS(isActivePlayer, canConcede, ByteCount(playCards), ByteCount(canAttackWithMonkeys), ByteCount(canUseHeroAbility),
		ByteCount(canSelectPreviewCard), ByteCount(canSelectTarget), ByteCount(canUseConsumable), hasProgressLimiter, canProgress,
		canEndTurn, showEndTurn)
};
