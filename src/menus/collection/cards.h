#pragma once

#include "engine/scene/component.h"
#include "menus/collection/collection_host.h"
#include "settings/remote/bank_data.h"

#include <map>

namespace Collection {

using CraftingCosts = std::map<CardId, std::vector<CraftingCost>>;

// The grid of all cards.
class Cards : public Component {
public:
	Task<> DisplayCollection(CollectionHost& host, Task<CraftingCosts> cardsCostsTask);

	// Leaves out what only other heroes may play; None leaves out nothing.
	void SetHero(HeroId heroId);
	void DeckChanged(const DeckSaveData& currentDeck);
};

} // namespace Collection
