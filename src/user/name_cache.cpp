/*
 * Looks up the names of accounts in batches and keeps them in one shared table by id. The getters
 * first have the missing names cached, then read every answer from the table, with the default
 * name for those still absent. Whether the display name or the safe name is stored is decided when
 * the answer arrives, so a stored name does not change until the table is cleared or
 * UpdateCacheForId replaces it.
 */
#include "user/name_cache.h"

#include "engine/core/global_state.h"
#include "settings/application.h"
#include "user/game.h"
#include "user/zuv_player.h"
#include "vessa/api.h"

#include <map>

namespace PlayerNameCache {
namespace {

constexpr std::string_view kNoVessaPrefix = "no_vessa";

using Names = std::map<std::string, std::string>;

// Clearing makes a new table, so that a name chosen for one player never arrives in the next one's.
std::shared_ptr<Names> cache = std::make_shared<Names>();
const GlobalState reset(ClearCache);

bool NeedsLookup(const std::string& id)
{
	// Ids with this prefix are never sent to the service, and read as the default name unless one
	// was set by hand.
	return !id.empty() && !id.starts_with(kNoVessaPrefix) && !cache->contains(id);
}

std::string CachedNameOrDefault(const std::string& id)
{
	const auto found = cache->find(id);
	return found == cache->end() ? defaultName : found->second;
}

// Stores that keep their players apart from the others' get no names that people have typed.
bool MaySeeDisplayNames(const ZuvPlayer* player)
{
	// With no player at all, the platform test below decides alone.
	const bool isProtected = player && (player->IsChildAccount() || !player->HasVessaAccount());
	return !isProtected && !QMApplication::Current().IsAppleArcadeOrNetflix();
}

Task<> RetrieveAndStoreNames(Vessa::Api* vessa, Vessa::Texts ids)
{
	const auto player = Game::Player();
	if (!vessa && !player)
		co_return;
	// The table is taken before the wait. If ClearCache runs meanwhile, the answer goes into the
	// old table and vanishes with it.
	const auto names = cache;
	const Vessa::Api& api = vessa ? *vessa : player->GetVessa();
	try {
		for (const auto& [id, user] : co_await api.user_Find.Call(ids, Vessa::User_Find::Method::Vessa_ID)) {
			// A name that was set while the request ran is kept, because try_emplace does not
			// overwrite.
			if (!id.empty())
				names->try_emplace(id, MaySeeDisplayNames(player.get()) ? user.displayName : user.safeName);
		}
	} catch (const Vessa::InternetException&) {
		// They stay unknown, and the next to ask tries again.
	}
}

} // namespace

Task<std::string> GetAppropriateDisplayName(std::string vessaId, Vessa::Api* vessa)
{
	co_await CacheAppropriateDisplayName(vessaId, vessa);
	co_return CachedNameOrDefault(vessaId);
}

Task<OrderedMap<std::string, std::string>> GetAppropriateDisplayNames(std::vector<std::string> vessaIds, Vessa::Api* vessa)
{
	co_await CacheAppropriateDisplayNames(vessaIds, vessa);
	OrderedMap<std::string, std::string> names;
	for (const std::string& id : vessaIds)
		names[id] = CachedNameOrDefault(id);
	co_return names;
}

Task<> CacheAppropriateDisplayName(const std::string& vessaId, Vessa::Api* vessa)
{
	return CacheAppropriateDisplayNames({vessaId}, vessa);
}

// This is not a coroutine: the ids are copied into batches before it returns, so the temporary
// list from CacheAppropriateDisplayName need not outlive the call.
Task<> CacheAppropriateDisplayNames(const std::vector<std::string>& vessaIds, Vessa::Api* vessa)
{
	OrderedSet<std::string> unknown;
	std::vector<Vessa::Texts> batches;
	for (const std::string& id : vessaIds) {
		// A failed insert means that the id is a repeat within this call.
		if (!NeedsLookup(id) || !unknown.insert(id))
			continue;
		// A new batch begins when there is none or the last is full: 250 unknown ids make batches
		// of 100, 100 and 50, requested side by side.
		if (batches.empty() || batches.back().size() == maxBatchSize)
			batches.emplace_back();
		batches.back().push_back(id);
	}

	std::vector<Task<>> requests;
	for (Vessa::Texts& batch : batches)
		requests.push_back(RetrieveAndStoreNames(vessa, std::move(batch)));
	return WhenAll(std::move(requests));
}

void UpdateCacheForId(const std::string& vessaId, std::string displayName)
{
	(*cache)[vessaId] = std::move(displayName);
}

void ClearCache()
{
	cache = std::make_shared<Names>();
}

} // namespace PlayerNameCache
