#pragma once

// What cards and the units made from them both ask of a card's record.

#include "data/cards.h"
#include "simulation/match/match_simulator.h"

// Whether the info is one of the keywords printed on the card.
bool HasKeyword(const CardData& data, int64_t infoId);

// Plays one of the card's sounds on both screens, if it has that one.
void PlayCardSound(MatchSimulator& sim, const CardData& data, const AudioData* AudioCardData::* sound);

const CardData* FindCardNamed(std::string_view cardIdName);

// The card that a stored board names. Throws MatchError when there is none of that class.
template <class Data = CardData>
const Data& StoredCard(const std::string& cardIdName)
{
	const auto* data = dynamic_cast<const Data*>(FindCardNamed(cardIdName));
	if (!data)
		throw MatchError("Can't find card data with ID " + cardIdName);
	return *data;
}
