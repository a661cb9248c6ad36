#pragma once

#include "common/basics/version.h"
#include "vessa/client/conflicts.h"

struct PlayerSaveData;

using SaveConflict = Vessa::Client::DataConflict<PlayerSaveData>;

// What the game does when the cloud holds another device's save, or a save is too new for it.
namespace User::DataConflict {

// Settles it without a word where the answer is plain, and otherwise asks the player. A save of a newer game leaves it open.
Task<> HandleConflictAsync(SaveConflict conflict);

// Ends when the popup is on screen. Nothing closes it.
Task<> ShowUpdatePopup();

enum class Occasion { Play, Conflict };
void ReportIncompatibleDataVersion(const std::optional<DottedVersion>& version, Occasion occasion);

} // namespace User::DataConflict
