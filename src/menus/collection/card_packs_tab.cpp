#include "menus/collection/card_packs_tab.h"

void CardPacks::Init(std::function<void(std::string cardPackId)>) {}

REGISTER_KINDS(CardPacks);
