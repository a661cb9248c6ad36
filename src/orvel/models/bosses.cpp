#include "orvel/models/bosses.h"

#include "common/basics/strings.h"

#include <cmath>

namespace Orvel {

Vessa::TextMap BossSettings::GetItemIdReplacements() const
{
	if (BossName.empty())
		throw BossSettingsError("INVALID_BOSS_NAME");
	return {{"{{BOSS_NAME}}", BossName}};
}

void WalletLeaderboardReward::AfterRead(JsonReader&)
{
	const size_t percentSign = position.find('%');
	if (percentSign == position.npos)
		Place = Strings::Parse<int32_t>(position).value_or(-1);
	else if (const auto percent = Strings::Parse<float>(position.substr(0, percentSign)); percent && !std::isnan(*percent))
		Perc = *percent / 100;
}

RewardTable BossRewards::ParseBossRewards(const RewardLines& bossRewards)
{
	RewardTable table;
	for (const WalletRewardGroup& line : bossRewards) {
		if (!line.RandomRewardKey.empty())
			table[kRandomRewardsWallet][line.RandomRewardKey] = line.Quantity;
		else if (!line.WalletId.empty() && !line.ItemId.empty())
			table[line.WalletId][line.ItemId] = line.Quantity;
	}
	return table;
}

std::vector<WalletLeaderboardReward> BossRewards::GetSortedFinalRewards() const
{
	if (!FinalRewards)
		throw BossSettingsError("FinalRewards");
	auto brackets = *FinalRewards;
	std::ranges::stable_sort(brackets, {}, [](const WalletLeaderboardReward& bracket) {
		return std::pair(bracket.Place < 0 ? INT32_MAX : bracket.Place, bracket.Perc < 0 ? INFINITY : bracket.Perc);
	});
	return brackets;
}

RewardLines BossRewards::GetLeaderboardRewards(int32_t playerRank, int32_t totalPlayers) const
{
	const float share = totalPlayers > 0 ? static_cast<float>(playerRank) / totalPlayers : INFINITY;
	for (const WalletLeaderboardReward& bracket : GetSortedFinalRewards()) {
		const bool isWithin = playerRank < bracket.Place || (bracket.Perc > 0 && share <= bracket.Perc);
		if (playerRank < 0 || !isWithin)
			continue;
		if (!bracket.Rewards)
			throw BossSettingsError("NO_SETTINGS");
		return *bracket.Rewards;
	}
	return {};
}

} // namespace Orvel
