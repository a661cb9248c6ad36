/*
 * Reads the time of the last capture and the active players of each node out of the raw activity.
 */
#include "orvel/territory/instance_activity.h"

namespace Orvel {
namespace {

constexpr DateTime kBeforeAnyCapture = DateTime::FromDate(std::chrono::year(2020) / 1 / 1);

} // namespace

DateTime InstanceActivity::MostRecentSubmissionTime() const
{
	std::optional<DateTime> latest;
	for (const auto& capture : RecentCaptures) {
		// An empty optional is less than any time, so the first capture is always taken.
		if (capture && capture->StartedAt > latest)
			latest = capture->StartedAt;
	}
	return latest.value_or(kBeforeAnyCapture);
}

InstanceActivity::PlayersByNode InstanceActivity::GetNodeActivePlayers(
	DateTime now, TimeSpan activityLife, std::string_view playerId) const
{
	PlayersByNode players;
	for (const auto& [userId, activity] : ActivePlayers) {
		// A start exactly activityLife ago is too old.
		if (activity.StartedAt > now - activityLife && activity.NodeId >= 0 && userId != playerId)
			players[activity.NodeId].emplace_back(activity).UserId = userId;
	}
	return players;
}

} // namespace Orvel
