#pragma once

#include "vessa/utils/values.h"

#include <map>

namespace Orvel {

NAMED_ENUM(NodeActivityType, int32_t, Playing, Quit, NewScore);

struct PlayerActivity {
	std::string GuildId;

	// Below 0 for a player who is on no node.
	int32_t NodeId = 0;
	Orvel::NodeActivityType NodeActivityType = {};
	DateTime StartedAt;

	// Known only in what GetNodeActivePlayers gives.
	std::string UserId;

	FIELDS(GuildId, NodeId, NodeActivityType, StartedAt)
};

// Who is playing where on a contest's map, and which nodes fell lately.
struct InstanceActivity {
	using PlayersByNode = std::map<int32_t, std::vector<PlayerActivity>>;

	// The start of 2020 while nothing was captured.
	DateTime MostRecentSubmissionTime() const;

	// The other players who started on a node less than activityLife ago.
	PlayersByNode GetNodeActivePlayers(DateTime now, TimeSpan activityLife, std::string_view playerId) const;

	// By user id.
	OrderedMap<std::string, PlayerActivity> ActivePlayers;
	std::vector<std::optional<PlayerActivity>> RecentCaptures;

	FIELDS(ActivePlayers, RecentCaptures)
};

} // namespace Orvel
