/*
 * Checks the small calculations on territory data: ticket totals, who is active on which node, the
 * latest capture and the names of leaderboards. They work on values built here, with no requests.
 */
#include "orvel/territory/ct_config.h"
#include "orvel/territory/ct_responses.h"
#include "support/support.h"

using namespace Orvel;

namespace {

TEST(TerritoryModels, TheAllowanceCapsTheTickets)
{
	// The sum 2 + 3 + 1 is cut to the allowance of 4. The third case would wrap to a negative
	// total if it were added in 32 bits.
	EXPECT_EQ((TicketStatus{2, 3, 1, 4}).TotalAvailable(), 4);
	EXPECT_EQ((TicketStatus{2, 3, 1, 10}).TotalAvailable(), 6);
	EXPECT_EQ((TicketStatus{INT32_MAX, 3, 1, 10}).TotalAvailable(), 10);
}

TEST(TerritoryModels, ActivePlayersAreTheOthersWhoAreOnANodeSinceTheCutOff)
{
	const auto on = [](int32_t node, TimeSpan ago) { return PlayerActivity{.NodeId = node, .StartedAt = kTestStart - ago}; };
	// With a limit of 60 seconds, 59 seconds ago still counts and exactly 60 does not. Node -1
	// means no node.
	const InstanceActivity activity = {.ActivePlayers = {{"zoe", on(0, 59s)}, {"me", on(1, 0s)}, {"idle", on(-1, 0s)},
										   {"gone", on(2, 60s)}, {"abe", on(0, 1s)}, {"kim", on(3, 1s)}}};
	Texts found;
	for (const auto& [node, players] : activity.GetNodeActivePlayers(kTestStart, 60s, "me")) {
		for (const PlayerActivity& player : players)
			found.push_back(std::to_string(node) + player.UserId);
	}
	// The user ids come from the map's keys, since the activities were built without them.
	EXPECT_EQ(found, (Texts{"0zoe", "0abe", "3kim"}));
}

TEST(TerritoryModels, TheLastSubmissionIsTheLatestCapture)
{
	InstanceActivity activity;
	// Without captures the answer is a fixed early date, and null entries are skipped.
	EXPECT_EQ(ToJsonText(activity.MostRecentSubmissionTime()), R"("2020-01-01T00:00:00Z")");
	activity.RecentCaptures = {std::nullopt, PlayerActivity{.StartedAt = kTestStart - 1s},
		PlayerActivity{.StartedAt = kTestStart}, PlayerActivity{.StartedAt = kTestStart - 2s}};
	EXPECT_EQ(activity.MostRecentSubmissionTime(), kTestStart);
}

TEST(TerritoryModels, LeaderboardIds)
{
	EXPECT_EQ(LeaderboardIds::GetPlayers("e", -3), "ct_e_-3");
	EXPECT_EQ(LeaderboardIds::GetGuilds("e", 12), "ct_e_12_guilds");
	EXPECT_EQ(LeaderboardIds::GetGlobalPlayers(""), "ct_");
	EXPECT_EQ(LeaderboardIds::GetGlobalGuilds("e"), "ct_e_guilds");
}

} // namespace
