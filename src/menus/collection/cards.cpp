#include "menus/collection/cards.h"

namespace Collection {

Task<> Cards::DisplayCollection(CollectionHost&, Task<CraftingCosts> cardsCostsTask)
{
	co_await cardsCostsTask;
}

void Cards::SetHero(HeroId) {}

void Cards::DeckChanged(const DeckSaveData&) {}

REGISTER_KINDS(Cards);

} // namespace Collection
