#pragma once

#include "data/wallet_keys.h"
#include "user/wallets/cached_wallet.h"

namespace User {

// The latest daily challenge that the player won, and whether its reward still waits.
class PlayerDailyChallengeManager : public CachedWallet<std::string> {
public:
	static constexpr const char* kDailyChallengeKey = WalletKeys::kDailyChallengeIndex;
	static constexpr const char* kDailyChallengeRewardTokenId = WalletKeys::kDailyChallengeToken;

	explicit PlayerDailyChallengeManager(ZuvPlayer& player);

	const Table* CachedDailyChallenge() const { return Cached(); }
	void SetDailyChallengeCache(const Wallet& dailyChallenge) { SetCache(dailyChallenge); }
	Task<bool> TryRefreshDailyChallenge() { return TryRefresh(); }

	bool HasDailyChallengeToken() const { return Holds(kDailyChallengeRewardTokenId); }
	bool HasCompletedDailyChallenge(int32_t dailyChallengeSeed) const { return Find(kDailyChallengeKey) >= dailyChallengeSeed; }

	// Only the save knows this.
	bool HasSeenDailyChallenge(int32_t dailyChallengeSeed) const;
};

} // namespace User
