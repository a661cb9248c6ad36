/*
 * Stores seen cards by name through the deck code's helpers, and keeps the last shown rank of a
 * single season.
 */
#include "user/save/seen_saves.h"

#include "user/save/saved_deck.h"

namespace {

struct StoredSeenCards {
	CardsByName rawSeenCards;

	FIELDS(rawSeenCards)
};

} // namespace

void SeenCardsData::ReadJson(const Json& json, JsonReader& reader)
{
	StoredSeenCards stored;
	reader.Read(json, stored);
	// ParseCards caps these counts at the deck limit too.
	SeenCards = ParseCards(stored.rawSeenCards, "seen cards!");
}

void SeenCardsData::WriteJson(Json& json, JsonWriter& writer) const
{
	writer.Write(StoredSeenCards{NameCards(SeenCards)}, json);
}

PlayerSeasonRankedCache::Progress PlayerSeasonRankedCache::TryGetLastSeenRankProgress(const std::string& season) const
{
	return seasonId == season ? Progress{.tier = lastSeenTier, .points = lastSeenTierPoints} : Progress();
}

// Replaces the season together with its numbers, so the former season reads as -1 afterwards.
void PlayerSeasonRankedCache::SetLastSeenProgress(const std::string& season, int tier, int points)
{
	seasonId = season;
	lastSeenTier = tier;
	lastSeenTierPoints = points;
}
