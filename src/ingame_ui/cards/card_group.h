#pragma once

#include "ingame_ui/cards/card.h"

// Cards that lie together and answer the pointer: what a hand and a preview row have in common. It neither makes nor
// destroys them, and one that is destroyed drops out by itself.
class CardGroup : public Component {
public:
	// The first with that id, or null.
	Cards::Card* GetCard(ObjectId id) const;

	// In the order in which they came.
	std::vector<Cards::Card*> GetCards() const;

	// The card stays where it is, but no longer answers the pointer.
	void RemoveCard(Cards::Card& card);

	Event<Cards::Card&> onGrabbedCard;
	Event<Cards::Card&> onHoveredCard;
	Event<Cards::Card&> offHoveredCard;

	// The opponent's cards do not answer our pointer.
	bool takesPointer = true;

	FIELDS(takesPointer)

protected:
	// Takes the card in, and gives it a new spacer.
	HandCardSpacer& Adopt(Cards::Card& card, SceneObject& hoverAnchor);
	virtual void OnGrabbedCard(Cards::Card& card) { onGrabbedCard(card); }

	// Whether a raised card stays among the others, so that what explains it must not lie beside it.
	virtual bool HasNeighbours(const Cards::Card& /*card*/) const { return false; }

private:
	void OnHoveredCard(Cards::Card& card);
	void OffHoveredCard(Cards::Card& card);

	std::vector<Ref<Cards::Card>> cards;
};
