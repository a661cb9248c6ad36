#pragma once

#include "local_services/database.h"

// A session is the only proof of who is asking. It never expires by itself, since the game answers an invalid one by logging out,
// and only its key is stored.
namespace Local::Sessions {

// Beyond this, a sign-in ends the account's oldest session.
constexpr int kMostForAnAccount = 100;

void Declare(Database& database);

// Gives the new session's secret.
std::string Open(Database& database, std::string_view account);

std::string KeyOf(std::string_view secret);

// All of the account's but the one with that key.
void EndOthers(Database& database, std::string_view account, std::string_view key);

std::optional<std::string> AccountOf(Database& database, std::string_view key);

} // namespace Local::Sessions
