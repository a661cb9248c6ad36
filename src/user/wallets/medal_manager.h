#pragma once

#include "data/medals.h"
#include "user/wallets/cached_wallet.h"

namespace User {

// The medals from ranked seasons and boss events.
class PlayerMedalManager : public CachedWallet<std::string>, public MedalKeys {
public:
	explicit PlayerMedalManager(ZuvPlayer& player);

	const Table* CachedMedals() const { return Cached(); }
	void SetMedalCache(const Wallet& serverMedals) { SetCache(serverMedals); }
	Task<bool> TryRefreshAllMedals() { return TryRefresh(); }

	std::optional<int32_t> TryGetMedal(const std::string& name) const { return Find(name); }

	// The key of the medal for the highest tier reached.
	std::optional<std::string> TryGetHighestMedalForRankedSeason(int seasonNumber) const;

	// -1 without a record.
	int32_t GetHighestRankedSeasonParagonTier(int seasonNumber) const;

	std::vector<MedalCountData> GetTopXBossMedals(int count) const;
};

} // namespace User
