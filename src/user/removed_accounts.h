#pragma once

#include "engine/core/task.h"

#include <optional>
#include <string>

class ZuvPlayer;

// What the device keeps for accounts that are gone. The service removes an account only a while after that was asked for.
namespace RemovedAccounts {

// Its removal was asked for on this device. Without a time, that was taken back.
void Note(const std::string& vessaID, std::optional<TimeSpan> timeLeft);

bool IsNoted(const std::string& vessaID);

// Asks the service, as that may have happened on another device.
Task<> ForgetIfTakenBack(std::shared_ptr<ZuvPlayer> player);

// Deletes what the device still keeps for those that are gone by now: their wallets' copies, and progress that waits for their
// next sign-in. Whoever is signed in is left alone.
void WipeWhatIsLeft(const std::string& signedInID);

// Somebody is signed in on this device. From then on, whoever has yet to sign in may be no newcomer.
void NoteAnAccount();
bool HasSeenAnAccount();

} // namespace RemovedAccounts
