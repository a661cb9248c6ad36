#pragma once

#include "vessa/models/bank.h"

#include <algorithm>

namespace Orvel {

using Vessa::MaybeText;
using Vessa::Texts;
using Vessa::Wallet;
using Vessa::Wallets;

// Counts by item, and those by wallet.
using ItemCounts = OrderedMap<std::string, int32_t>;
using RewardTable = OrderedMap<std::string, ItemCounts>;

NAMED_ENUM(ZuvCardRarity, int32_t, NONE = -1, Common = 0, UnCommon = 1, Rare = 2);

// One line of a reward: an item of a wallet, or, with a key, something drawn at random.
struct WalletRewardGroup {
	std::string WalletId;
	std::string ItemId;
	bool IsBankItem = false;
	std::string RandomRewardKey;
	int32_t Quantity = 0;

	FIELDS(WalletId, ItemId, IsBankItem, RandomRewardKey, Quantity)
};

using RewardLines = std::vector<WalletRewardGroup>;

// In a reward table, random rewards stand under this wallet, by their key.
constexpr const char* kRandomRewardsWallet = "RandomRewards";

// The sum of the statistics whose keys count, less the start. It stops at the ends of its range instead of wrapping around.
template <class Counts>
int64_t SumOfStats(const Wallet* stats, Counts counts, int64_t start = 0)
{
	__int128 sum = -__int128(start);
	if (stats) {
		for (const auto& [key, value] : *stats)
			sum += counts(key) ? value : 0;
	}
	return std::clamp<__int128>(sum, INT64_MIN, INT64_MAX);
}

} // namespace Orvel
