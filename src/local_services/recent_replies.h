#pragma once

#include "local_services/database.h"

// What the latest requests that changed something were answered with. A second copy gets the reply of the first, and nothing is
// bought or claimed twice.
namespace Local::RecentReplies {

// No repetition comes later than this, also after a restart.
constexpr TimeSpan kLife = 5min;

// How many are kept for one account.
constexpr int kMost = 32;

void Declare(Database& database);

// The request is a fingerprint of all that makes it one: the path, the session, the nonce and the body.
std::optional<std::string> Find(Database& database, std::string_view account, std::string_view request);

// For the transaction of the change.
void Keep(Database& database, std::string_view account, std::string_view request, std::string_view reply, DateTime now);

} // namespace Local::RecentReplies
