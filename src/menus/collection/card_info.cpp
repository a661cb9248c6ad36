#include "menus/collection/card_info.h"

void CardInfo::Init(CollectionHost&) {}

Task<> CardInfo::SetCard(const CardData&, std::vector<CraftingCost>)
{
	co_return;
}

void CardInfo::DeckChanged(const DeckSaveData*) {}

REGISTER_KINDS(CardInfo);
