#pragma once

#include "engine/core/ordered_map.h"

#include <cstdint>
#include <string>
#include <vector>

// How many of one medal a player holds.
struct MedalCountData {
	bool operator==(const MedalCountData&) const = default;

	int32_t medalId = 0;
	int32_t medalCount = 0;
};

// The keys of the wallet of medals, which are also the names of the medals' records.
struct MedalKeys {
	static constexpr const char* kMedalWalletId = "Medals";
	static constexpr const char* kRankedSeasonMedalPrefixId = "RankedSeason";
	static constexpr const char* kRankedSeasonTierMedalPrefixId = "Tier";
	static constexpr const char* kBossBattleMedalPrefixId = "BossBattle";
	static constexpr const char* kBossBattleRankMedalPrefixId = "Rank";

	// "RankedSeason03Tier"
	static std::string GetRankedSeasonMedalPrefix(int seasonNumber);

	// "RankedSeason03Tier05"
	static std::string GetRankedSeasonMedalString(int seasonNumber, int tier);

	// "RankedSeason03MaxParagonTier"
	static std::string GetRankedSeasonMaxParagonKey(int seasonNumber);

	// "BossBattle<name>Rank01"
	static std::string GetBossMedalString(std::string_view bossName, int rank);

	// The boss medals that are held and have a record, lowest id first. Count is int32_t or int64_t.
	template <class Count>
	static std::vector<MedalCountData> GetTopXBossMedalsFromWallet(const OrderedMap<std::string, Count>& walletMedals, int count);
};
