/*
 * Brings three forms of rewards to one shape, wallet to item to amount. The achievement form
 * builds on the table form and adds its products to it.
 */
#include "local_services/economy/rewards.h"

#include "common/basics/strings.h"
#include "settings/remote/bank_catalogue.h"

#include <fmt/core.h>

namespace Local {

Wallets RewardsOf(const Orvel::RewardTable& table)
{
	Wallets rewards;
	for (const auto& [wallet, items] : table) {
		for (const auto& [item, amount] : items)
			rewards[wallet][item] = amount;
	}
	return rewards;
}

Wallets RewardsOf(const Orvel::AchievementDetails& feat)
{
	Wallets rewards = RewardsOf(feat.Rewards);
	// Adds instead of assigning: a product named twice counts 2, on top of an amount from the
	// table.
	for (const std::string& product : feat.BankItemRewards)
		++rewards[kProductsWallet][product];
	return rewards;
}

Wallets RewardsOf(const Orvel::RewardLines& lines, const Vessa::TextMap& replacements)
{
	Wallets rewards;
	for (const Orvel::WalletRewardGroup& line : lines) {
		std::string item = line.ItemId;
		// The texts go in one after another, into a copy, as the lines are const.
		for (const auto& [placeholder, text] : replacements)
			item = Strings::Replace(item, placeholder, text);

		// As on the game's screens, a later line for an item replaces an earlier one.
		if (!line.RandomRewardKey.empty())
			rewards[Orvel::kRandomRewardsWallet][line.RandomRewardKey] = line.Quantity;
		else
			rewards[line.IsBankItem ? kProductsWallet : line.WalletId][item] = line.Quantity;
	}
	return rewards;
}

Vessa::TextMap SeasonReplacements(int seasonNumber)
{
	// Season 3 becomes 03, season 12 stays 12.
	return {{"{{SEASON_N}}", fmt::format("{:02}", seasonNumber)}};
}

} // namespace Local
