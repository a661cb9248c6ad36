#pragma once

// The rewards after a boss event, which go by the place on its board. Each player gets the narrowest bracket that holds them.

#include "settings/document/events.h"

struct MedalData;

using FinalBracket = Orvel::WalletLeaderboardReward;

// The narrowest first. None when the settings lack them.
std::vector<FinalBracket> FinalBracketsOf(const BossBattleEvent& event);

// The rank counts from 0, and a negative one earns nothing. Null also without a bracket that holds it.
const FinalBracket* EarnedBracket(const std::vector<FinalBracket>& brackets, int64_t rank, int64_t total);

// Null for a bracket without one.
const MedalData* MedalOf(const FinalBracket& bracket, const BossBattleEvent& event);

// "Top 10", in the player's language.
std::string GetLocalizedRankText(const FinalBracket& bracket);
