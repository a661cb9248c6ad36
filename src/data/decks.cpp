/*
 * Converts premade decks between their JSON map and a list of card counts, and works out from the
 * player's statistics whether a deck is unlocked.
 */
#include "data/decks.h"

#include "engine/core/global_state.h"

#include <fmt/core.h>

REGISTER_KINDS(DeckData, StartingData, AITutorialDeckData, StrongDecksData, LancersBattlegroundDeckData, PlayableDeckData);

namespace {

const GlobalState reset([] { PlayableDeckData::playerStat = nullptr; });

int64_t CountOf(StatType stat)
{
	return PlayableDeckData::playerStat ? PlayableDeckData::playerStat(stat) : 0;
}

} // namespace

int StarterCards::Total() const
{
	int total = 0;
	for (const StarterCardData& card : *this)
		total += card.cardCount;
	return total;
}

void StarterCards::ReadJson(const Json& json, JsonReader& reader)
{
	OrderedMap<CardId, int> copies;
	reader.Read(json, copies);
	// Reading replaces the cards already held instead of adding to them.
	clear();
	for (const auto& [card, count] : copies) {
		// A deck travels with one byte for each card's copies.
		if (count < 0 || count > UINT8_MAX)
			reader.Fail(fmt::format("a deck cannot hold {} copies of {}", count, ToString(card)));
		push_back({card, count});
	}
}

void StarterCards::WriteJson(Json& json, JsonWriter& writer) const
{
	OrderedMap<CardId, int> copies;
	for (const StarterCardData& card : *this)
		copies[card.cardId] = card.cardCount;
	writer.Write(copies, json);
}

bool PlayableDeckData::DeckIsUnlocked() const
{
	// A deck with no statistic or an amount of 0 is open even when nobody is signed in. Otherwise
	// the count must reach the amount: with 5 required, 4 is locked and 5 is unlocked.
	return statRequired == StatType::Unkown || statRequiredAmount == 0 || CountOf(statRequired) >= statRequiredAmount;
}

int PlayableDeckData::GetProgress() const
{
	// Not capped at the required amount, so a count of 12 towards 10 gives 12.
	return static_cast<int>(CountOf(statRequired));
}
