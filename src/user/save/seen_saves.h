#pragma once

// What the player has already been shown, so that the menus can mark what is new.

#include "data/ids.h"
#include "engine/core/ordered_map.h"
#include "user/save/ordered_set.h"

// Stored by the cards' names. Reading logs and drops a card that does not exist.
struct SeenCardsData {
	bool HasSeen(CardId card, int copies) const
	{
		const int* seen = SeenCards.Find(card);
		return copies <= (seen ? *seen : 0);
	}

	// Counts never fall.
	template <class Counts>
	void UpdateSeenCards(const Counts& cardCounts)
	{
		for (const auto& [card, copies] : cardCounts)
			SeenCards[card] = std::max(SeenCards[card], copies);
	}

	void ReadJson(const Json& json, JsonReader& reader);
	void WriteJson(Json& json, JsonWriter& writer) const;

	OrderedMap<CardId, int> SeenCards;
};

struct SeenGameModesData {
	bool HasSeenGameMode(GameType type) const { return SeenGameModes.contains(type); }
	void MarkGameModeAsSeen(GameType type) { SeenGameModes.insert(type); }

	OrderedSet<GameType> SeenGameModes;

	FIELDS(SeenGameModes)
};

// Kinds of game and campaigns share one set of names.
struct UnlockedModesData {
	bool HasUnlockedGame(GameType type) const { return unlockedGameModes.contains(ToString(type)); }
	bool HasUnlockedGame(CampaignId campaign) const { return unlockedGameModes.contains(ToString(campaign)); }
	void MarkUnlocked(GameType type) { unlockedGameModes.insert(ToString(type)); }
	void MarkUnlocked(CampaignId campaign) { unlockedGameModes.insert(ToString(campaign)); }

	OrderedSet<std::string> unlockedGameModes;

	FIELDS(unlockedGameModes)
};

struct SeenEmotesData {
	bool HasSeenEmote(CosmeticId emote) const { return SeenEmotes.contains(emote); }
	void SetEmoteSeen(CosmeticId emote) { SeenEmotes.insert(emote); }

	bool seenEmotePanel = false;
	OrderedSet<CosmeticId> SeenEmotes;

	FIELDS(seenEmotePanel, SeenEmotes)
};

class SeenStoreCosmeticsData {
public:
	bool HasSeenCosmetic(CosmeticId cosmetic) const { return seenCosmetics.contains(cosmetic); }
	void SetCosmeticSeen(CosmeticId cosmetic) { seenCosmetics.insert(cosmetic); }
	bool HasSeenAny() const { return !seenCosmetics.empty(); }

	FIELDS(seenCosmetics)

private:
	OrderedSet<CosmeticId> seenCosmetics;
};

// The place on the ladder that the ranked screen showed last.
class PlayerSeasonRankedCache {
public:
	struct Progress {
		int tier = -1;
		int points = -1;

		bool operator==(const Progress&) const = default;
	};

	// Both are -1 for any season but the one that is stored.
	Progress TryGetLastSeenRankProgress(const std::string& season) const;
	void SetLastSeenProgress(const std::string& season, int tier, int points);

	OrderedSet<std::string> hasSeenEndedEvents;

	FIELDS(seasonId, lastSeenTier, lastSeenTierPoints, hasSeenEndedEvents)

private:
	std::optional<std::string> seasonId;
	int lastSeenTier = 0;
	int lastSeenTierPoints = 0;
};
