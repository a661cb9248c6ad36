/*
 * Ties the cached wallet to the daily challenge key, and tells whether a seed equals the one id
 * kept in the player's data.
 */
#include "user/wallets/daily_challenge_manager.h"

#include "user/zuv_player.h"

namespace User {

PlayerDailyChallengeManager::PlayerDailyChallengeManager(ZuvPlayer& player)
	: CachedWallet(player, WalletKeys::kDailyChallenge, "Error retrieving daily challenge wallet: ({0})")
{}

bool PlayerDailyChallengeManager::HasSeenDailyChallenge(int32_t dailyChallengeSeed) const
{
	return player.Data().seenDailyChallengeId == dailyChallengeSeed;
}

} // namespace User
