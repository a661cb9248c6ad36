/*
 * Checks the two calculations that assign places on the board, without any scene. A row of monkeys
 * has slots 0 to 4 and answers with how far each occupant must shift to free one of them; a track
 * has anchors 0 to 7 and answers with an anchor for each occupant. Both answers follow the order
 * in which the occupants were listed, not their order on the board.
 */
#include "ingame_ui/board/board_layout.h"

#include "support/support.h"

namespace {

using Numbers = std::vector<int>;

TEST(MonkeyRow, MakesRoomTheShorterWayAndJumpsBlockers)
{
	const struct {
		const char* what;
		MonkeyRow row;
		int slot;
		Numbers shifts;
	} cases[] = {
		{"a free slot", {.occupants = {1, 3}}, 2, {0, 0}},
		{"equal ways", {.occupants = {2}}, 2, {1}},
		{"a shorter way down", {.occupants = {1, 2}, .blockers = {3}}, 1, {-1, 0}},
		{"no room above", {.occupants = {3, 4}}, 3, {-1, 0}},
		{"over a blocker", {.occupants = {0}, .blockers = {1}}, 0, {2}},
		{"a chain, listed out of order", {.occupants = {1, 0, 3}, .blockers = {2}}, 0, {2, 1, 1}},
		{"no room at all", {.occupants = {0, 1, 3, 4}, .blockers = {2}}, 1, {0, 0, 0, 0}},
	};
	for (const auto& each : cases)
		EXPECT_EQ(each.row.ShiftsToFree(each.slot), each.shifts) << each.what;
}

TEST(TrackLayout, OrdersByDelayFromBothEndsAroundBlockers)
{
	const auto rooted = [](int delay) { return TrackOccupant{.delay = delay, .immobile = true}; };
	const struct {
		const char* what;
		std::vector<TrackOccupant> occupants;
		Numbers blockers;
		Numbers anchors;
	} cases[] = {
		{"mobile", {{2}, {0}, {1}}, {}, {2, 0, 1}},
		{"immobile", {rooted(1), rooted(3), {5}}, {}, {6, 7, 0}},
		{"the later of equals stands behind", {{1}, {1}, rooted(1), rooted(1)}, {}, {0, 1, 6, 7}},
		{"a blocked front", {{0}, {1}}, {0}, {1, 2}},
		{"a blocked back", {rooted(0)}, {6, 7}, {5}},
		{"locked under a blocker", {{0}, {1}, {.delay = 2, .lockInPlace = true}, {3}}, {2}, {0, 1, 2, 3}},
		{"locked at the back", {{.immobile = true, .lockInPlace = true}}, {7}, {7}},
		{"too many", std::vector<TrackOccupant>(10), {}, {0, 1, 2, 3, 4, 5, 6, 7, 7, 7}},
		{"too many for a blocked end", std::vector<TrackOccupant>(8), {7}, {0, 1, 2, 3, 4, 5, 6, 7}},
	};
	for (const auto& each : cases)
		EXPECT_EQ(LayOutTrack(each.occupants, each.blockers), each.anchors) << each.what;
}

} // namespace
