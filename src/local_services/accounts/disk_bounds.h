#pragma once

#include "local_services/local_services.h"

namespace Local {

// Keeps strangers from filling a server's disk. The bounds are in content/services/economy/strangers.json; a player's own game
// has none.
class DiskBounds {
public:
	static constexpr TimeSpan kUnusedFor = std::chrono::days(30);

	// Refuses with kTooManyRequests when the database has reached its size.
	static void RequireRoom(LocalServices& services);

	static void Declare(Database& database);

	// The accounts in which nobody has played a match, and that nobody has opened for that long. Takes some at a time. Only days
	// on which this was called count, so that a clock that runs ahead for an hour removes nobody.
	static void RemoveUnusedAccounts(Database& database, DateTime now);

	// Refuses likewise when the address has had its share of the day.
	void Grow(LocalServices& services, const std::string& address, int64_t bytes);

private:
	int64_t today = 0;
	std::unordered_map<std::string, int64_t> grown;
};

} // namespace Local
