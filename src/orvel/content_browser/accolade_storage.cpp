/*
 * Keeps each player's accolade transactions in an encoded file and remembers in memory, in byUser,
 * the greatest id and the time of the last Add. A remembered id above the greatest one in the file
 * means that the file has lost records. GetCachedTransactions then forgets what it knew of the
 * player, and Add gives the merged list without storing it.
 */
#include "orvel/content_browser/accolade_storage.h"

#include "common/basics/exceptions.h"
#include "engine/core/global_state.h"
#include "engine/system/files.h"
#include "engine/system/user_folders.h"
#include "orvel/config.h"
#include "orvel/content_browser/encoded_storage.h"

#include <algorithm>
#include <map>

namespace Orvel::AccoladeTransactionStorage {
namespace {

struct Remembered {
	DateTime lastCacheTime;
	std::optional<int64_t> lastAccoladeTransactionId;
};

std::map<std::string, Remembered> byUser;
const GlobalState reset([] { byUser.clear(); });

void LogCurrentFailure(const std::string& heading)
{
	if (const auto& log = Config::Current().LogError)
		log(heading + GetTypeAndMessage(std::current_exception()));
}

int64_t GreatestId(const Transactions& transactions)
{
	return transactions.empty() ? kNoTransaction : std::ranges::max(transactions, {}, &AccoladeTransaction::Id).Id;
}

Task<Transactions> Read(std::string path)
{
	Transactions transactions;
	try {
		// No content counts as an empty list. The list is converted as a whole before the loop
		// starts, so text that fails to parse gives no transactions instead of some of them.
		const auto json = Vessa::JsonValue::Parse((co_await EncodedStorage::DecodeFromFile(path)).value_or("[]"));
		for (auto& entry : json.As<std::vector<std::optional<AccoladeTransaction>>>()) {
			if (entry)
				transactions.push_back(std::move(*entry));
		}
	} catch (const std::exception&) {
		LogCurrentFailure("AccoladeTransactionStorage.GetCachedTransactions failed reading cached data! ");
	}
	co_return transactions;
}

Task<> Write(std::string path, std::string json)
{
	try {
		co_await EncodedStorage::EncodeToFile(path, json);
	} catch (const std::exception&) {
		LogCurrentFailure("AccoladeTransactionStorage.Add failed writing cache file! ");
	}
}

} // namespace

Transactions Merge(Transactions cached, const Transactions& incoming)
{
	cached.insert(cached.end(), incoming.begin(), incoming.end());
	std::ranges::stable_sort(cached, std::greater(), &AccoladeTransaction::Id);
	// Equality is by id, and unique keeps the first of equals, which after the stable sort is the
	// cached one: cached 7, 5 and incoming 9, 7 give 9, the cached 7, and 5.
	cached.erase(std::unique(cached.begin(), cached.end()), cached.end());
	return cached;
}

std::string GetCacheFilePath(const std::string& userId)
{
	const bool hasSeparator =
		std::ranges::any_of(userId, [](char letter) { return letter == '/' || letter == '\\' || letter == '\0'; });
	if (userId.empty() || userId == "." || userId == ".." || hasSeparator)
		throw std::invalid_argument("userId");
	return Files::Join(UserFolders::Persistent(), "Orvel/" + userId + "/accoladeDataCache");
}

Task<Transactions> GetCachedTransactions(std::string userId)
{
	Transactions cached = co_await Read(GetCacheFilePath(userId));
	// An empty optional is less than any number, so a player with nothing remembered is left
	// alone.
	if (byUser[userId].lastAccoladeTransactionId > GreatestId(cached))
		byUser.erase(userId);
	co_return cached;
}

Task<Transactions> Add(Transactions newAccoladeTransactions, std::string userId)
{
	// Taken before the read, because GetCachedTransactions may erase the entry.
	const std::optional<int64_t> fetchedAfter = byUser[userId].lastAccoladeTransactionId;
	const Transactions cached = co_await GetCachedTransactions(userId);
	Transactions merged = Merge(cached, newAccoladeTransactions);

	// The file has lost records that the new ones follow. Stored, these would hide the gap from every later fetch.
	if (fetchedAfter > GreatestId(cached))
		co_return merged;

	if (!newAccoladeTransactions.empty())
		co_await Write(GetCacheFilePath(userId), ToJsonText(merged));
	// Also done when nothing new came, so that the cache time starts again.
	byUser[userId] = {.lastCacheTime = Clock::UtcNow(), .lastAccoladeTransactionId = GreatestId(merged)};
	co_return merged;
}

Task<int64_t> GetLastAccoladeTransactionId(std::string userId)
{
	if (const auto remembered = byUser[userId].lastAccoladeTransactionId)
		co_return *remembered;
	const int64_t greatest = GreatestId(co_await GetCachedTransactions(userId));
	// Looked up afresh, because the read may have erased the entry. kNoTransaction is remembered
	// too, which spares a player without records another read here.
	byUser[userId].lastAccoladeTransactionId = greatest;
	co_return greatest;
}

DateTime LastCacheTime(const std::string& userId)
{
	return byUser[userId].lastCacheTime;
}

} // namespace Orvel::AccoladeTransactionStorage
