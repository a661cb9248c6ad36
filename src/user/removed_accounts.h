#pragma once

#include "engine/core/clock.h"

#include <optional>
#include <string>

// Accounts whose removal was asked for on this device. The service removes them only after a while.
namespace RemovedAccounts {

// Without a time, the removal was taken back.
void Note(const std::string& vessaID, std::optional<TimeSpan> timeLeft);

// The service has just known the account. If its time had come, the removal was taken back elsewhere.
void NoteThatItLives(const std::string& vessaID);

// Deletes what the device still keeps for those that are gone by now: their wallets' copies, and progress that waits for their
// next sign-in. Whoever is signed in is left alone.
void WipeWhatIsLeft(const std::string& signedInID);

} // namespace RemovedAccounts
