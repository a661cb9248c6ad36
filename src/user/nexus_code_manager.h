#pragma once

#include "engine/core/task.h"

#include <string>

// The code of the content creator whom the player supports. It is kept in the save.
namespace NexusCodeManager {

bool CanSupportContentCreator();

// Nothing and false while the feature is off or nobody plays.
std::optional<std::string> CreatorId();
bool HasValidCreatorId();

// Asks the service; fails as the request does.
Task<bool> IsValidCreatorId(std::string creatorId);

// For a code that the service has accepted.
void SetValidCreatorId(std::string creatorCode);
void ClearSavedCode();

} // namespace NexusCodeManager
