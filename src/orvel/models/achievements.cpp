#include "orvel/models/achievements.h"

#include "common/text/unicode.h"

#include <algorithm>

namespace Orvel {

bool AchievementDetails::CanShowOnScreen(std::string_view screenName) const
{
	if (screenName.empty())
		throw std::invalid_argument("screenName");
	const std::string screen = DisplayScreen.empty() ? kDefaultScreen : DisplayScreen;
	return Unicode::EqualsIgnoreCase(screen, "all") || Unicode::EqualsIgnoreCase(screen, "any") ||
		Unicode::EqualsIgnoreCase(screen, screenName);
}

bool AchievementsSettings::IsMatchingStatKey(std::string_view pattern, std::string_view statKey)
{
	const size_t star = pattern.find('*');
	if (star == pattern.npos)
		return !pattern.empty() && pattern == statKey;
	return statKey.starts_with(pattern.substr(0, star)) && statKey.ends_with(pattern.substr(star + 1));
}

const AchievementDetails* AchievementsSettings::TryGetAchievementDetails(std::string_view achievementId) const
{
	const auto* details = Achievements.Find(achievementId);
	return details && *details ? &**details : nullptr;
}

std::optional<AchievementProgress> AchievementsSettings::TryGetAchievementProgress(
	std::string_view achievementId, const Wallet* statsWallet) const
{
	const AchievementDetails* details = TryGetAchievementDetails(achievementId);
	if (!details)
		return std::nullopt;
	const auto counts = [&](const std::string& key) {
		return !key.empty() &&
			std::ranges::any_of(details->StatKeys, [&](const auto& pattern) { return IsMatchingStatKey(pattern, key); });
	};
	return AchievementProgress{details->RequiredScore, SumOfStats(statsWallet, counts), details->Rewards};
}

} // namespace Orvel
