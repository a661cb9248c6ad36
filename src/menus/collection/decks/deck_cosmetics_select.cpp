#include "menus/collection/decks/deck_cosmetics_select.h"

void DeckCosmeticsSelect::Init(CollectionHost&) {}

void DeckCosmeticsSelect::SetDeck(const DeckSaveData&) {}

void DeckCosmeticsSelect::Close() {}

REGISTER_KINDS(DeckCosmeticsSelect);
