#pragma once

#include "data/ids.h"
#include "data/stat_type.h"
#include "user/wallets/cached_wallet.h"

namespace User {

// The player's statistics, which the services count.
class PlayerStatsManager : public CachedWallet<std::string, int64_t> {
public:
	static constexpr const char* kStatsWalletId = "Stats";

	explicit PlayerStatsManager(ZuvPlayer& player);

	// Empty until known.
	const Wallet& CachedServerStats() const;
	void SetStatsCache(const Wallet& serverStats) { SetCache(serverStats); }
	Task<> RefreshAllStats() { return Refresh(); }
	Task<bool> TryRefreshAllStats() { return TryRefresh(); }

	// The statistics came from the services in this run, and no refresh has failed since.
	bool HasValidCache() const { return hasValidCache; }

	int64_t GetCachedStat(StatType statType) const;
	int64_t GetHeroCachedStat(StatType statType, HeroId heroId) const;

	// What matchmaking pairs duels by. The first refreshes, and fails as that does.
	Task<int32_t> GetDuelRank();
	int32_t GetCachedDuelRank() const;

private:
	void OnReplaced(const Table&) override;
	void OnRefreshFailed() override { hasValidCache = false; }

	bool hasValidCache = false;
};

} // namespace User
