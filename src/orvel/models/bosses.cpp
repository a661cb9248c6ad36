#include "orvel/models/bosses.h"

#include "common/basics/strings.h"

#include <algorithm>
#include <cmath>

namespace Orvel {
namespace {

// Of a player on a board whose length is not known, so that they are in no share but that of all.
constexpr float kLastShare = 0.99999f;

} // namespace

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

const WalletLeaderboardReward* EarnedBracket(
	const std::vector<WalletLeaderboardReward>& brackets, int64_t playerRank, int64_t totalPlayers)
{
	if (playerRank < 0)
		return nullptr;
	const float share = totalPlayers > 0 ? static_cast<float>(playerRank) / static_cast<float>(totalPlayers) : kLastShare;
	const auto earned = std::ranges::find_if(
		brackets, [&](const WalletLeaderboardReward& bracket) { return playerRank < bracket.Place || share < bracket.Perc; });
	return earned == brackets.end() ? nullptr : &*earned;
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
	const std::vector<WalletLeaderboardReward> brackets = GetSortedFinalRewards();
	const WalletLeaderboardReward* earned = EarnedBracket(brackets, playerRank, totalPlayers);
	if (earned && !earned->Rewards)
		throw BossSettingsError("NO_SETTINGS");
	return earned ? *earned->Rewards : RewardLines();
}

} // namespace Orvel
