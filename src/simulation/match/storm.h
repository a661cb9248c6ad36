#pragma once

#include "simulation/match/match_services.h"

// The storm that rises when the settings name no other.
const Storm& DefaultStorm();

// The storm of a match of that type, by the active events and the settings' storm sets.
const Storm& ChooseStorm(GameType gameType, const MatchServices& services);

// The storm as a table that is indexed by round. A round without a storm, or with one that the catalogue
// lacks, has an empty entry.
std::vector<StormInfo> BuildStormIds(const Storm& storm);
