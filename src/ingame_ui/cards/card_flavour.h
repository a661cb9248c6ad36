#pragma once

#include "data/cards.h"

// What the harbour says of a card.
namespace CardFlavour {

// In the player's language, or else in English. Empty for a card of which nothing is said.
std::string Of(const CardData& card);

// A card without rules has room for it on its face.
bool IsOnFace(const CardData& card);

} // namespace CardFlavour
