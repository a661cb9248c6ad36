/*
 * Answers questions about medals from the cached table: the tiers of a season's medals are read
 * out of the keys themselves, and boss medals are left to a helper.
 */
#include "user/wallets/medal_manager.h"

#include "common/basics/strings.h"

#include <algorithm>

namespace User {

PlayerMedalManager::PlayerMedalManager(ZuvPlayer& player)
	: CachedWallet(player, kMedalWalletId, "Error retrieving medal wallet: ({0})")
{}

std::optional<std::string> PlayerMedalManager::TryGetHighestMedalForRankedSeason(int seasonNumber) const
{
	if (!Cached())
		return std::nullopt;

	const std::string prefix = GetRankedSeasonMedalPrefix(seasonNumber);
	int highestTier = -1;
	for (const auto& [key, count] : *Cached()) {
		// The tier is the rest of the key after the prefix. Tiers compare as numbers, so 10 beats
		// 9, and a rest that does not parse counts as -1.
		if (count > 0 && key.starts_with(prefix))
			highestTier = std::max(highestTier, Strings::Parse<int>(key.substr(prefix.size())).value_or(-1));
	}
	// Tier 0 is a real medal.
	if (highestTier < 0)
		return std::nullopt;
	return GetRankedSeasonMedalString(seasonNumber, highestTier);
}

int32_t PlayerMedalManager::GetHighestRankedSeasonParagonTier(int seasonNumber) const
{
	return Find(GetRankedSeasonMaxParagonKey(seasonNumber)).value_or(-1);
}

std::vector<MedalCountData> PlayerMedalManager::GetTopXBossMedals(int count) const
{
	if (!Cached())
		return {};
	return GetTopXBossMedalsFromWallet(*Cached(), count);
}

} // namespace User
