#pragma once

// The settings' other ways of writing rewards, turned into the one that the bank pays.

#include "local_services/economy/products.h"
#include "orvel/models/achievements.h"

namespace Local {

Wallets RewardsOf(const Orvel::RewardTable& table);
Wallets RewardsOf(const Orvel::AchievementDetails& feat);

// The replacements are for the placeholders in the items' names.
Wallets RewardsOf(const Orvel::RewardLines& lines, const Vessa::TextMap& replacements = {});
Vessa::TextMap SeasonReplacements(int seasonNumber);

} // namespace Local
