/*
 * Answers which feats are claimed from a list in the player's save, and finds unclaimed ones that
 * new stats have completed. Two separate marks rule the list: whether it is trusted, and whether
 * it is there at all. GetClaimedFeats refreshes on the first, UpdateProgressedFeats on the second.
 * A list that arrives by a refresh or a claim replaces the old one as a whole. After an await the
 * manager is fetched again through player->Data(), since an earlier reference could point into a
 * replaced save.
 */
#include "user/progress/feats_manager.h"

#include "common/basics/debug.h"
#include "common/basics/exceptions.h"
#include "orvel/endpoints.h"
#include "settings/document/sku_settings.h"
#include "user/game.h"
#include "user/zuv_player.h"

namespace User {

PlayerFeatsManager PlayerFeatsManager::NewPlayerFeatsManager()
{
	PlayerFeatsManager manager;
	// Trusted without a list means that GetClaimedFeats answers "valid, none claimed" without a
	// request, while UpdateProgressedFeats still fetches first.
	manager.isValidCache = true;
	return manager;
}

Task<> PlayerFeatsManager::RefreshCache()
{
	const auto player = Game::Player();
	if (!player)
		co_return;

	const Vessa::Texts claimed = co_await Orvel::ACHIEVEMENTS_GetClaimed(*player);
	PlayerFeatsManager& feats = player->Data().featsCache;
	// An equal list that is already trusted costs no save. An equal but untrusted one goes on,
	// because the flag must be set again and saved.
	if (feats.isValidCache && feats.cachedClaimedFeats == claimed)
		co_return;
	feats.SetClaimedFeats(claimed);
	player->SaveAndSync();
}

Task<> PlayerFeatsManager::TryRefreshCache()
{
	const auto player = Game::Player();
	try {
		co_await RefreshCache();
	} catch (const std::exception&) {
		if (player->IsDeactivated())
			co_return;
		QMDebug::LogErrorFormat("Failed refreshing feat cache! {}", FullTextOf(std::current_exception()));
		player->Data().featsCache.isValidCache = false;
		player->SaveAndSync();
	}
}

Task<PlayerFeatsManager::ClaimedFeats> PlayerFeatsManager::GetClaimedFeats()
{
	const auto player = Game::Player();
	if (!player)
		co_return {};

	if (!player->Data().featsCache.isValidCache)
		co_await TryRefreshCache();
	const PlayerFeatsManager& feats = player->Data().featsCache;
	// After a failed refresh the last known list is still handed out, with valid false. A list
	// that was never fetched comes out empty.
	co_return {.valid = feats.isValidCache, .claimed = feats.cachedClaimedFeats.value_or(Vessa::Texts())};
}

Task<Orvel::ClaimAchievementResponse> PlayerFeatsManager::ClaimFeat(std::string featId)
{
	const auto player = Game::Player();
	if (!player)
		co_return {};

	const Orvel::ClaimAchievementResponse reply = co_await player->Collect(Orvel::ACHIEVEMENTS_Claim(*player, featId));
	if (!reply.Success() || player->IsDeactivated())
		co_return reply;
	if (const Vessa::Wallet* claimed = reply.NewBalances->Find(Orvel::AchievementsSettings::kAchievementsWalletId))
		player->Data().featsCache.UpdateCache(*claimed);
	co_return reply;
}

void PlayerFeatsManager::SetClaimedFeats(Vessa::Texts claimed)
{
	cachedClaimedFeats = std::move(claimed);
	isValidCache = true;
}

void PlayerFeatsManager::UpdateCache(const Vessa::Wallet& achievementsWallet)
{
	Vessa::Texts claimed;
	// The wallet must be the complete one, as its entries become the whole list. A count of 0 is
	// no claim: {a: 1, b: 0} gives [a].
	for (const auto& [featId, count] : achievementsWallet) {
		if (count > 0)
			claimed.push_back(featId);
	}
	SetClaimedFeats(std::move(claimed));
	if (const auto player = Game::Player())
		player->SaveAndSync();
}

Task<std::optional<PlayerFeatsManager::Progress>> PlayerFeatsManager::UpdateProgressedFeats(Vessa::Wallet playerStats)
{
	const auto player = Game::Player();
	if (player && player->Data().featsCache.CacheRequiresRefresh())
		co_await TryRefreshCache();
	if (!player || player->IsDeactivated())
		co_return std::nullopt;

	PlayerFeatsManager& feats = player->Data().featsCache;
	// TryRefreshCache swallows a failure, so the list can still be missing here, and
	// TakeCompletedFeats dereferences it unchecked.
	if (feats.CacheRequiresRefresh()) {
		QMDebug::LogError("PlayerFeatsManager cachedClaimedFeats is null! ");
		co_return std::nullopt;
	}
	co_return feats.TakeCompletedFeats(playerStats);
}

PlayerFeatsManager::Progress PlayerFeatsManager::TakeCompletedFeats(const Vessa::Wallet& playerStats)
{
	const Orvel::AchievementsSettings& settings = SkuSettings::Current().AchievementsSettings.value();
	Progress completed;
	for (const auto& [featId, details] : settings.Achievements) {
		const bool isListed = details && details->CanShowOnScreen(Orvel::AchievementDetails::kDefaultScreen);
		if (!isListed || std::ranges::count(*cachedClaimedFeats, featId) > 0)
			continue;
		const auto progress = settings.TryGetAchievementProgress(featId, &playerStats);
		if (!progress)
			continue;

		// With 10 required, scores of 3 and then 10 report the feat once, with 3. If the first
		// call already sees 10, it reports 10, and the next call finds it complete before.
		const int64_t* previous = previousFeatsProgress.Find(featId);
		const bool wasComplete = previous && *previous >= progress->RequiredScore;
		if (!wasComplete && progress->CurrentScore >= progress->RequiredScore)
			completed[featId] = previous ? *previous : progress->CurrentScore;
		// Must come last: previous points at this very entry, so an earlier write would compare
		// the new score with itself.
		previousFeatsProgress[featId] = progress->CurrentScore;
	}
	return completed;
}

} // namespace User
