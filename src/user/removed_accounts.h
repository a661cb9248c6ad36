#pragma once

#include "engine/core/task.h"

#include <optional>
#include <string>

class ZuvPlayer;

// What the device keeps for accounts that are gone. The service removes an account only a while after that was asked for.
namespace RemovedAccounts {

// Its removal was asked for on this device. Without a time, that was taken back.
void Note(const std::string& vessaID, std::optional<TimeSpan> timeLeft);

// The service has just known the account. If its time had come, the removal was taken back elsewhere.
void NoteThatItLives(const std::string& vessaID);

// Deletes what the device still keeps for those that are gone by now: their wallets' copies, and progress that waits for their
// next sign-in. Whoever is signed in is left alone.
void WipeWhatIsLeft(const std::string& signedInID);

// The same for accounts that were removed from another device: the service is asked after all that have left something here.
Task<> WipeThoseRemovedElsewhere(std::shared_ptr<ZuvPlayer> player);

// Somebody signs out. From then on the device has seen an account, as it has from the second start with one.
void NoteSignOut(const std::string& vessaID);
bool HasSeenAnAccount();

} // namespace RemovedAccounts
