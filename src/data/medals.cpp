/*
 * Builds the wallet keys of medals and turns a wallet back into medal counts. The keys double as
 * record names, so a changed format would no longer match the records.
 */
#include "data/medals.h"

#include "common/basics/saturate.h"
#include "data/all_data.h"

#include <fmt/core.h>

std::string MedalKeys::GetRankedSeasonMedalPrefix(int seasonNumber)
{
	return fmt::format("{}{:02}{}", kRankedSeasonMedalPrefixId, seasonNumber, kRankedSeasonTierMedalPrefixId);
}

std::string MedalKeys::GetRankedSeasonMedalString(int seasonNumber, int tier)
{
	// Two digits are a minimum: tier 5 gives "05", tier 100 keeps all three.
	return fmt::format("{}{:02}", GetRankedSeasonMedalPrefix(seasonNumber), tier);
}

std::string MedalKeys::GetRankedSeasonMaxParagonKey(int seasonNumber)
{
	return fmt::format("{}{:02}MaxParagonTier", kRankedSeasonMedalPrefixId, seasonNumber);
}

std::string MedalKeys::GetBossMedalString(std::string_view bossName, int rank)
{
	return fmt::format("{}{}{}{:02}", kBossBattleMedalPrefixId, bossName, kBossBattleRankMedalPrefixId, rank);
}

template <class Count>
std::vector<MedalCountData> MedalKeys::GetTopXBossMedalsFromWallet(const OrderedMap<std::string, Count>& walletMedals, int count)
{
	std::vector<MedalCountData> medals;
	for (const auto& [key, held] : walletMedals) {
		if (!key.starts_with(kBossBattleMedalPrefixId) || held <= 0)
			continue;
		const MedalData* medal = AllData::Get().allMedalData.allMedals.Find(std::string_view(key));
		if (medal && medal->uniqueId >= 0)
			medals.push_back({.medalId = medal->uniqueId, .medalCount = Saturate<int32_t>(held)});
	}
	// Sorting comes before the cut, so ids 7, 2 and 5 with a count of 2 leave 2 and 5.
	std::ranges::stable_sort(medals, {}, &MedalCountData::medalId);
	// Without the clamp, a large count would pad the list with blank entries.
	medals.resize(std::clamp<int>(count, 0, medals.size()));
	return medals;
}

// The template's body is visible only here, so another count type needs its own line.
template std::vector<MedalCountData> MedalKeys::GetTopXBossMedalsFromWallet(const OrderedMap<std::string, int32_t>&, int);
template std::vector<MedalCountData> MedalKeys::GetTopXBossMedalsFromWallet(const OrderedMap<std::string, int64_t>&, int);
