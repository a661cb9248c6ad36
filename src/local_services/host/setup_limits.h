#pragma once

#include "simbridge/model/player_info.h"

// Some kinds of match take a set-up's deck, effects and overrides on trust. That is harmless in a player's own
// process, but on a host one match can take the time of all others. These limits lie far beyond real content.
namespace SetupLimits {

constexpr int kMostCards = 500;
constexpr size_t kMostEntriesInAList = 100;

// A variable may count the passes of a loop. Fractions and a boss's health are large by nature, so a value may
// also be so many times that of its record.
constexpr int64_t kLargestValue = 1000;
constexpr int64_t kLargestFactor = 10;

// Why a host should not play this set-up; empty when it may.
std::string FindExcess(const SimBridge::PlayerInfo& setup);

} // namespace SetupLimits
