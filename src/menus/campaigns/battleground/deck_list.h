#pragma once

#include "data/cards.h"
#include "menus/common/deck_card_button.h"
#include "menus/widgets/kit.h"

// The cards of a battleground deck, one row for each. A click on one shows it.
class DeckCardList : public Component {
public:
	// One for which there is no card is logged, and left out.
	void Show(const OrderedMap<CardId, int>& cards);

	// Its row shows that a copy has come.
	void AddCopy(CardId card);

	// The copies of that type.
	int CountOf(CardType type) const;

	Ref<ItemList> cards;

	FIELDS(cards)

private:
	OrderedMap<CardId, int> shown;
};
