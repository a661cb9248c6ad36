#pragma once

#include "data/cards.h"
#include "engine/scene/component.h"
#include "menus/collection/collection_host.h"
#include "settings/remote/bank_data.h"

// The panel of one card: what it does, how many copies there are, and its crafting.
class CardInfo : public Component {
public:
	void Init(CollectionHost& host);
	Task<> SetCard(const CardData& card, std::vector<CraftingCost> craftingCosts);

	// Null while no deck is shown.
	void DeckChanged(const DeckSaveData* deck);
};
