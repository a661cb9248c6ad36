/*
 * Keeps downloaded entries in temporary files and ranks in memory, both judged by the same
 * HasExpired. File access goes through TryWithStorage, which opens the storage on first use and
 * swallows standard exceptions, so a broken file never stops a board from being read. The global
 * reset drops both the storage object and the ranks.
 */
#include "user/leaderboards/leaderboard_caches.h"

#include "common/storage/storage_manager.h"
#include "engine/core/global_state.h"
#include "settings/application.h"
#include "settings/document/sku_settings.h"
#include "settings/game_time.h"

namespace {

std::optional<StorageManager> leaderboardStorage;
LeaderboardRankCache rankCache;

const GlobalState reset([] {
	leaderboardStorage.reset();
	rankCache = {};
});

bool HasExpired(DateTime creationTime)
{
	// An age below zero means that the clock now stands before the creation time, and counts as
	// expired. An age of exactly CacheLife is still good.
	const TimeSpan age = ZuvTimeUtil::OnlineTime() - creationTime;
	return age < TimeSpan() || age > SkuSettings::Current().GameEvents.Leaderboards.CacheLife;
}

// The first use drops what an earlier run has left.
void TryWithStorage(const std::function<void(StorageManager&)>& use)
{
	try {
		// After a global reset the storage is empty again, so the next use purges once more.
		if (!leaderboardStorage)
			leaderboardStorage.emplace("ldbs", QMApplication::TemporaryStorage()).PurgeAllFiles();
		use(*leaderboardStorage);
	} catch (const std::exception&) {
		// The board is fetched instead.
	}
}

} // namespace

std::optional<LeaderboardScoreCache> LeaderboardScoreCache::Load(const std::string& id)
{
	std::optional<LeaderboardScoreCache> cache;
	// If the read throws, the assignment never happens and the caller gets nothing.
	TryWithStorage([&](StorageManager& storage) { cache = storage.Get<LeaderboardScoreCache>(id); });
	return cache;
}

void LeaderboardScoreCache::Delete(const std::string& id)
{
	TryWithStorage([&](StorageManager& storage) { storage.Delete(id); });
}

void LeaderboardScoreCache::Store() const
{
	// The write is not waited for, and its failure is ignored.
	TryWithStorage([&](StorageManager& storage) { storage.WriteAsync(*this, id).IgnoreFailure(); });
}

bool LeaderboardScoreCache::IsValid(const std::string& wantedId, bool wantsHighPriority, int32_t wantedScores) const
{
	// The count must match exactly: a board stored for 100 entries does not serve a request for
	// 50.
	return id == wantedId && isHighPriority == wantsHighPriority && maxScores == wantedScores && !HasExpired(creationTime);
}

LeaderboardRankCache& LeaderboardRankCache::Instance()
{
	return rankCache;
}

std::optional<Vessa::RankModel> LeaderboardRankCache::Get(const std::string& id)
{
	// Each lookup clears out all expired ranks, not just the wanted one, so whatever is found
	// below is still good.
	std::erase_if(leaderboardRankCaches, [](const auto& model) { return HasExpired(model.creationTime); });
	const auto found = std::ranges::find(leaderboardRankCaches, id, &LeaderboardRankCacheModel::id);
	return found == leaderboardRankCaches.end() ? std::nullopt : std::optional(found->rankModel);
}

void LeaderboardRankCache::Set(const std::string& id, const Vessa::RankModel& rankModel)
{
	// Removing the old entry first keeps one rank per key.
	std::erase_if(leaderboardRankCaches, [&](const auto& model) { return model.id == id; });
	leaderboardRankCaches.push_back({.id = id, .rankModel = rankModel, .creationTime = ZuvTimeUtil::OnlineTime()});
}

void LeaderboardRankCache::ClearCache(const std::string& leaderboardId)
{
	// The match is on any part of the key, so clearing "boss1" also drops "boss10_spr_u7".
	std::erase_if(leaderboardRankCaches, [&](const auto& model) { return model.id.find(leaderboardId) != std::string::npos; });
}
