/*
 * Turns the two texts of a leaderboard bracket into numbers and a badge name while the object is
 * built. The reward text is cut at '#' into items and each item at ':' into a key and its values.
 * AfterRead goes through the same constructor, so JSON gives the same values.
 */
#include "orvel/boss_rush/leaderboard_reward.h"

#include "common/basics/saturate.h"
#include "common/basics/strings.h"
#include "common/text/unicode.h"

#include <cmath>

namespace Orvel {
namespace {

// "Gold,1,true,0": the third value says whether the leaderboard is the worldwide one.
Vessa::MaybeText BadgeOf(std::string_view values)
{
	const Vessa::Texts parts = Strings::Split(values, ',');
	if (parts.size() != 4)
		return std::nullopt;
	// So "Gold,1,true,0" becomes "Global_Gold".
	return (Unicode::EqualsIgnoreCase(Strings::Trim(parts[2]), "true") ? "Global_" : "Local_") + parts[0];
}

} // namespace

LeaderboardReward::LeaderboardReward(std::string position, Vessa::MaybeText reward)
	: position(std::move(position)), rawRewards(std::move(reward))
{
	for (const std::string& item : Strings::Split(rawRewards.value_or(""), '#'))
		ReadItem(item);
	// The parameter has been moved from by now, so the text must come from the member.
	ReadPosition(this->position);
}

void LeaderboardReward::ReadItem(std::string_view item)
{
	const Vessa::Texts parts = Strings::Split(item, ':');
	if (parts.size() != 2)
		return;

	if (parts[0] == "TeamTrophy") {
		// Several trophy items add up, in 64 bits, so that the sum cannot overflow before it is
		// brought back to 32.
		teamTrophies = Saturate<int32_t>(int64_t{teamTrophies} + Strings::Parse<int32_t>(parts[1]).value_or(0));
	} else if (parts[0].starts_with("CTLeaderboardBadge")) {
		if (const Vessa::MaybeText badge = BadgeOf(parts[1]))
			teamBadge = badge;
	}
}

void LeaderboardReward::ReadPosition(std::string_view text)
{
	const size_t percentSign = text.find('%');
	if (percentSign == text.npos)
		place = Strings::Parse<int32_t>(text).value_or(-1);
	else if (const auto percent = Strings::Parse<float>(text.substr(0, percentSign)); percent && std::isfinite(*percent))
		perc = *percent / 100;
}

} // namespace Orvel
