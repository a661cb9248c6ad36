#pragma once

#include "programs/match/search/deck_builder.h"
#include "programs/match/search/gauntlet.h"

// The strongest deck against those of the gauntlet that so many matches bring to light: the more, the stronger. Those known to be
// strong compete with the first that are built.
DeckSaveData FindBestDeck(Gauntlet& gauntlet, DeckBuilder& builder, int matches, std::vector<DeckSaveData> known = {});
