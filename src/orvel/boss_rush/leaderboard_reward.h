#pragma once

#include "vessa/utils/values.h"

namespace Orvel {

// One bracket of a leaderboard, an exact place or a share of the field, and what it wins. Its JSON is
// {"position": "5%", "Reward": "TeamTrophy:50#CTLeaderboardBadge:Gold,1,true,0"}.
class LeaderboardReward {
public:
	LeaderboardReward() = default;

	// Whatever follows no known pattern is passed over.
	LeaderboardReward(std::string position, Vessa::MaybeText reward);

	const Vessa::MaybeText& RawRewards() const { return rawRewards; }
	int32_t TeamTrophies() const { return teamTrophies; }
	const Vessa::MaybeText& TeamBadge() const { return teamBadge; }

	// -1 unless the bracket is a place.
	int32_t Place() const { return place; }

	// 0.05 for "5%"; -1 unless the bracket is a share.
	float Perc() const { return perc; }

	void AfterRead(JsonReader&) { *this = LeaderboardReward(position, rawRewards); }

	FIELDS(position, Named("Reward", rawRewards))

private:
	void ReadItem(std::string_view item);
	void ReadPosition(std::string_view text);

	Vessa::LooseText position;
	Vessa::MaybeText rawRewards;
	int32_t teamTrophies = 0;
	Vessa::MaybeText teamBadge;
	int32_t place = -1;
	float perc = -1;
};

} // namespace Orvel
