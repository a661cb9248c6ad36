#pragma once

#include "ingame_ui/cards/card_group.h"

enum class Refusal : uint8_t;
struct PlayCard;

// A player's cards as a fan, each marked as playable or not.
class HandUI : public CardGroup {
public:
	void Init(PlayerUI& player);
	void AddCard(Cards::Card& card);

	// Marks the cards from the half's legal actions.
	void UpdateHand();

	// The card's entry among the playable ones, or among the others; null when it has none there.
	const PlayCard* CanPlayCard(ObjectId id) const;
	const PlayCard* InvalidPlayCard(ObjectId id) const;
	Refusal RefusalOf(const Cards::Card& card) const;

	// The mobile layout enlarges the hand while it is shown.
	void ShowHand();
	void HideHand();
	bool ShowingHand() const { return showingHand; }

	// The pivot of the fan, and the angles between two cards and of all of them, at most.
	Ref<SceneObject> cardAngleAnchor;
	float maxCardAngle = 15;
	float totalHandAngle = 40;

	// How much nearer each card lies than the one before.
	float cardSpacingValue = 0;
	float cardSizeValue = 1;
	Ref<SceneObject> cardHoverTransform;

	FIELDS_WITH_BASE(
		CardGroup, cardAngleAnchor, maxCardAngle, totalHandAngle, cardSpacingValue, cardSizeValue, cardHoverTransform)

protected:
	void OnUpdate() override { LayOut(); }

	// The opening hand is locked into a row, where no card rises.
	bool HasNeighbours(const Cards::Card& card) const override;

private:
	void LayOut();
	void Mark(Cards::Card& card) const;

	Ref<PlayerUI> playerUI;
	bool showingHand = false;

	// Factors of the fan's radius, and of the cards' size.
	float handHeightOffset = 1;
	float handScaleOffset = 1;
};
