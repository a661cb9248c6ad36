#pragma once

// The rewards after a boss event, which go by the place on its board. Each player gets the narrowest bracket that holds them.

#include "settings/document/events.h"

struct MedalData;

using FinalBracket = Orvel::WalletLeaderboardReward;
using Orvel::EarnedBracket;

// The narrowest first. None when the settings lack them.
std::vector<FinalBracket> FinalBracketsOf(const BossBattleEvent& event);

// Null for a bracket without one.
const MedalData* MedalOf(const FinalBracket& bracket, const BossBattleEvent& event);

// What that place, counted from 0, earns when the event ends. Null for none.
const MedalData* GetMedalForRank(const BossBattleEvent& event, int64_t rank, int64_t total);

// "Top 10", in the player's language.
std::string GetLocalizedRankText(const FinalBracket& bracket);
