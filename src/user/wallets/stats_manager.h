#pragma once

#include "data/wallet_keys.h"
#include "user/stats/stat_wrapper.h"
#include "user/wallets/cached_wallet.h"

struct DuelSettings;

namespace User {

struct RankedRecord {
	int64_t wins = 0;
	int64_t draws = 0;
	int64_t losses = 0;
};

// From 3 on, net wins decide the rank; a player without any is ranked 0 to 2 by the number of games.
int32_t DuelRankOf(const RankedRecord& record, const DuelSettings& settings);

// The player's statistics, which the services count.
class PlayerStatsManager : public CachedWallet<std::string, int64_t> {
public:
	static constexpr const char* kStatsWalletId = WalletKeys::kStats;

	explicit PlayerStatsManager(ZuvPlayer& player);

	// Empty until known.
	const Wallet& CachedServerStats() const;
	void SetStatsCache(const Wallet& serverStats) { SetCache(serverStats); }
	Task<> RefreshAllStats() { return Refresh(); }
	Task<bool> TryRefreshAllStats() { return TryRefresh(); }

	// The statistics came from the services in this run, and no refresh has failed since.
	bool HasValidCache() const { return hasValidCache; }

	// One for each key that names a statistic, of the wallet that the services sent last.
	const std::vector<IStatWrapper>& StatWrappers() const { return statWrappers; }

	int64_t GetCachedStat(StatType statType) const;
	int64_t GetHeroCachedStat(StatType statType, HeroId heroId) const;
	int64_t GetFinishedMatches() const;

	// What matchmaking pairs duels by. The first refreshes, and fails as that does.
	Task<int32_t> GetDuelRank();
	int32_t GetCachedDuelRank() const;

private:
	void OnReplaced(const Table&) override;
	void OnRefreshFailed() override { hasValidCache = false; }

	bool hasValidCache = false;
	std::vector<IStatWrapper> statWrappers;
};

} // namespace User
