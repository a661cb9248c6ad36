#pragma once

#include "ingame_ui/cards/card_group.h"

#include <span>

// The row of cards that a player is to pick one from. Pressing a card picks it.
class CardPreviewUI : public CardGroup {
public:
	void Init(std::shared_ptr<ClientBridge> clientBridge);
	void AddCard(Cards::Card& card);

	// In the order of the row; ids that it lacks are skipped.
	std::vector<Cards::Card*> GetCards(std::span<const ObjectId> ids) const;
	using CardGroup::GetCards;
	bool IsPreviewingCards() const { return !GetCards().empty(); }

	// For the end of the match, which asks for no more choices.
	void Clear() const;

	void SelectionLockCards();
	void ReleaseSelectionView();

	// The middle of the row, with the rotation and the scale of its cards.
	Ref<SceneObject> selectionViewCardHolder;
	Ref<SceneObject> hoverCardHolder;
	float selectionOffset = 1;
	float selectionScale = 1;

	// A longer row shrinks to the width of this many cards.
	int mostAtFullSize = 5;

	// Shown while there is something to pick.
	Ref<SceneObject> prompt;

	FIELDS_WITH_BASE(
		CardGroup, selectionViewCardHolder, hoverCardHolder, selectionOffset, selectionScale, mostAtFullSize, Optional(prompt))

protected:
	void OnUpdate() override;
	void OnGrabbedCard(Cards::Card& card) override;
	bool HasNeighbours(const Cards::Card& /*card*/) const override { return true; }

private:
	HandTransform RowPose(int index, int count) const;
	void SelectionViewCards();

	std::shared_ptr<ClientBridge> bridge;
	std::vector<ObjectId> picked;
	TimeSpan lastArrival = {};
};
