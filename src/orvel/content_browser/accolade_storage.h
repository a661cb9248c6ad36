#pragma once

#include "engine/core/task.h"
#include "orvel/content_browser/accolades.h"

// The accolades that each player has received, in one file for each, so that the server need only send the newer ones. A file
// that cannot be read or written is reported to the error log and fails nothing. One player's calls must not overlap.
namespace Orvel::AccoladeTransactionStorage {

// The greatest id first.
using Transactions = std::vector<AccoladeTransaction>;

inline constexpr int64_t kNoTransaction = -1;

// Of two with one id, the one that was there first stays.
Transactions Merge(Transactions cached, const Transactions& incoming);

// Throws std::invalid_argument for an id that is empty or is not the name of one folder.
std::string GetCacheFilePath(const std::string& userId);

// When the file turns out to have lost records, the last id and the cache time are forgotten, so that they are fetched again.
Task<Transactions> GetCachedTransactions(std::string userId);

// Gives the cached and the new, merged.
Task<Transactions> Add(Transactions newAccoladeTransactions, std::string userId);

Task<int64_t> GetLastAccoladeTransactionId(std::string userId);

// When the last Add ended; the year 1 before the first.
DateTime LastCacheTime(const std::string& userId);

} // namespace Orvel::AccoladeTransactionStorage
