#pragma once

#include "engine/core/task.h"
#include "orvel/models/responses.h"

namespace User {

// Which feats the player has claimed. It lies in the save, so that a start without network knows them too.
//
// A sync may replace the save while a request is open. So whatever waits is static, and works on the manager in the save of
// the player who was signed in at the call.
class PlayerFeatsManager {
public:
	struct ClaimedFeats {
		bool valid = false;
		Vessa::Texts claimed;
	};

	// Scores by feat.
	using Progress = OrderedMap<std::string, int64_t>;

	// For a save that has none: trusted, and without a list.
	static PlayerFeatsManager NewPlayerFeatsManager();

	bool CacheRequiresRefresh() const { return !cachedClaimedFeats; }

	static Task<> RefreshCache();

	// The same, but a failure is logged and leaves the list untrusted.
	static Task<> TryRefreshCache();

	// Refreshes first when the list is not trusted.
	static Task<ClaimedFeats> GetClaimedFeats();

	// A refusal is a reply. What was paid is in the wallets when this ends.
	static Task<Orvel::ClaimAchievementResponse> ClaimFeat(std::string featId);

	// Takes the list from the wallet that a claim returned.
	void UpdateCache(const Vessa::Wallet& achievementsWallet);

	// The unclaimed feats that have become complete since the previous call, with the score they had then. Nothing when the
	// claimed ones cannot be had.
	static Task<std::optional<Progress>> UpdateProgressedFeats(Vessa::Wallet playerStats);

private:
	void SetClaimedFeats(Vessa::Texts claimed);
	Progress TakeCompletedFeats(const Vessa::Wallet& playerStats);

	bool isValidCache = false;
	std::optional<Vessa::Texts> cachedClaimedFeats;
	Progress previousFeatsProgress;

public:
	FIELDS(isValidCache, cachedClaimedFeats)
};

} // namespace User
