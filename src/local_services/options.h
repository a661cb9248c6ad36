#pragma once

#include "engine/core/clock.h"

#include <functional>
#include <memory>
#include <string>

namespace Local {

class EconomyContent;

// Where passwords are hashed and the disk is waited for. A clock that is stepped faster than the wall's, as in tests and
// headless runs, would time a request out before a worker had answered.
enum class SlowWork { OnWorkers, InTheCall };

struct Options {
	// Holds the database, and is made if it is missing.
	std::string folder;

	// The only time that the services know.
	std::function<DateTime()> clock = Clock::UtcNow;

	// The prices, rewards and calendar, where they are not the shipped ones.
	std::shared_ptr<const EconomyContent> economy;

	// Where the match host listens (port 0 takes a free one), and the address that players are told to reach it at.
	std::string matchBindAddress = "127.0.0.1";
	uint16_t matchPort = 0;
	std::string relayAddress = "127.0.0.1";

	// In the player's own process a match may stand still for as long as the player likes. The services stop when the player
	// quits, which loses a running match as any other way of leaving it does. When a server is stopped, its matches count for
	// nobody.
	bool isPlayersOwn = false;

	// People play here who do not know each other, or the operators. What holds between them is in
	// content/services/economy/strangers.json.
	bool servesStrangers = false;

	// A damaged database of which there is no copy gives way to an empty one. Otherwise the services do not start.
	bool mayStartAfresh = false;

	// Whoever finds nobody in this time plays the AI.
	TimeSpan waitForAPerson = 5s;

	SlowWork slowWork = SlowWork::OnWorkers;

	// The binary logarithm of scrypt's cost for new passwords.
	int passwordCost = 15;

	// A change survives the death of the process as soon as it is made. With this it is acknowledged only once it would
	// survive a power cut too.
	bool waitsForDisk = true;
};

} // namespace Local
