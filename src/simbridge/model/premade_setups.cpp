/*
 * Converts starter decks and the effects of a campaign step from their content form into the
 * values that a match set-up takes. MakeCopy handles one deck, and both MakeCopies and
 * StarterDecks go through it. The effect getters differ only in the side whose list and variables
 * they pass to EffectIds.
 */
#include "simbridge/model/premade_setups.h"

#include "data/all_data.h"

#include <algorithm>

namespace {

std::vector<MatchEffectId> EffectIds(const std::vector<const ChildObjectData*>& effects, const VariableMap& variables)
{
	std::vector<MatchEffectId> ids;
	for (const ChildObjectData* effect : effects)
		ids.push_back({effect->uniqueId, variables});
	return ids;
}

} // namespace

DeckSaveData MakeCopy(const StarterDeckData& deck)
{
	DeckSaveData copy;
	copy.deckName = deck.deckName;
	copy.heroId = deck.heroId;
	copy.cardBackId = CosmeticId::CardBackDefault;
	copy.heroPlatformId = CosmeticId::HeroBaseDefault;
	copy.heroPetId = CosmeticId::NoCosmetic;
	for (const StarterCardData& card : deck.cards)
		copy.Cards[card.cardId] = card.cardCount;
	return copy;
}

std::vector<DeckSaveData> MakeCopies(const std::vector<StarterDeckData>& decks)
{
	std::vector<DeckSaveData> copies;
	std::ranges::transform(decks, std::back_inserter(copies), MakeCopy);
	return copies;
}

std::vector<DeckSaveData> StarterDecks()
{
	const AllData& data = AllData::Get();
	std::vector<StarterDeckData> offered = {data.startingData.harrowStarterDeck, data.startingData.pyrelStarterDeck};
	offered.insert(offered.end(), data.deckData.defaultDecks.begin(), data.deckData.defaultDecks.end());

	std::vector<DeckSaveData> decks;
	for (const StarterDeckData& deck : offered) {
		// Names are compared with the decks already taken, so the first of two namesakes wins, and
		// the two from startingData go before defaultDecks. A deck without cards does not use up
		// its name.
		if (!deck.cards.empty() && std::ranges::count(decks, deck.deckName, &DeckSaveData::deckName) == 0)
			decks.push_back(MakeCopy(deck));
	}
	return decks;
}

std::vector<MatchEffectId> GetPlayerEffects(const CampaignLevelStepData& step)
{
	return EffectIds(step.playerEffects, step.PlayerEffectVariables());
}

std::vector<MatchEffectId> GetOpponentEffects(const CampaignLevelStepData& step)
{
	return EffectIds(step.opponentEffects, step.OpponentEffectVariables());
}
