/*
 * Converts decks and card counts between the ids used in memory and the names written to JSON.
 * Both directions of a deck pass through StoredDeck, which fixes the stored field names. NameCards
 * and ParseCards do the same for bare card counts and also serve the seen cards.
 */
#include "user/save/saved_deck.h"

#include "common/basics/debug.h"
#include "common/basics/enum_text.h"
#include "data/all_data.h"

namespace {

struct StoredDeck {
	std::string deckUniqueId = SavedDeck::kNoId;
	std::string deckName;
	CardsByName rawCards;
	std::string rawHeroId;
	std::string rawCardBackId;
	std::string rawHeroPlatformId;
	std::string rawHeroPetId;

	FIELDS(deckUniqueId, deckName, rawCards, rawHeroId, rawCardBackId, rawHeroPlatformId, rawHeroPetId)
};

} // namespace

CardsByName NameCards(const OrderedMap<CardId, int>& cards)
{
	CardsByName named;
	for (const auto& [card, copies] : cards)
		named[ToString(card)] = copies;
	return named;
}

OrderedMap<CardId, int> ParseCards(const CardsByName& named, std::string_view place)
{
	OrderedMap<CardId, int> cards;
	for (const auto& [name, copies] : named) {
		// Only the upper end is bounded. With a limit of 3, a 5 becomes 3 and a null becomes 0,
		// which stays in the result.
		if (const auto card = EnumAsString::TryParse<CardId>(name))
			cards[*card] = std::min(copies.value_or(0), AllData::Get().deckData.individualCardLimit);
		else
			QMDebug::LogErrorFormat("Invalid Card ({}) found in {}", name, place);
	}
	return cards;
}

void SavedDeck::ReadJson(const Json& json, JsonReader& reader)
{
	std::optional<StoredDeck> stored;
	reader.Read(json, stored);
	*this = {};
	// The deck is already reset here, so when nothing was read it ends up as a default one, with
	// no remains of its former content.
	if (!stored)
		return;

	deckUniqueId = stored->deckUniqueId;
	deckName = stored->deckName;
	heroId = EnumAsString::ToEnum<HeroId>(stored->rawHeroId);
	cardBackId = EnumAsString::ToEnum<CosmeticId>(stored->rawCardBackId);
	heroPlatformId = EnumAsString::ToEnum<CosmeticId>(stored->rawHeroPlatformId);
	heroPetId = EnumAsString::ToEnum<CosmeticId>(stored->rawHeroPetId);
	for (const auto& [card, copies] : ParseCards(stored->rawCards, "Deck (" + deckName + ')')) {
		// ParseCards can return counts of 0 or less; a deck has no entry for those.
		if (copies > 0)
			Cards[card] = copies;
	}
	// The deck is kept and only the log tells of the hero.
	if (!HasValidHero())
		QMDebug::LogErrorFormat("Invalid Hero ({}) found in Deck ({})", stored->rawHeroId, deckName);
}

void SavedDeck::WriteJson(Json& json, JsonWriter& writer) const
{
	// An empty id is written as kNoId and therefore reads back as kNoId, not as empty.
	const StoredDeck stored = {.deckUniqueId = deckUniqueId.empty() ? kNoId : deckUniqueId,
		.deckName = deckName,
		.rawCards = NameCards(Cards),
		.rawHeroId = ToString(heroId),
		.rawCardBackId = ToString(cardBackId),
		.rawHeroPlatformId = ToString(heroPlatformId),
		.rawHeroPetId = ToString(heroPetId)};
	writer.Write(stored, json);
}
