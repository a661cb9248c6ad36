/*
 * Checks that tutorial actions send the right guidance events and leave the board alone. Names in
 * the JSON turn into the numbers of their records, and targets into the cards to point at. Show
 * and hide actions run as one group, so that the event of each can be compared in order.
 */
#include "simulation/behaviours/game_actions/action_board.h"

namespace {

// Messages keep the order of the list, hence [52 51], and an empty list is both logged and
// refused. ShowMarker without a target is still sent, with -1 in place of the card.
TEST(TutorialActions, Guidance)
{
	// clang-format off
	ExpectCases({
		{"", R"({"kind": "ShowMessage", "messages": ["Tutorial_PlimpAttack", "Welcome"]})", "", "ShowMessage [52 51]"},
		{"", R"("ShowMessage")", "", "error Error ShowMessage of Harrow. No Messages To Show!, refused"},
		{"", R"({"kind": "UpdateTutorialText", "message": "Welcome"})", "", "UpdateTutorialText 51"},
		{"",
			R"({"kind": "TutorialCardMessageTargetting", "messages": [{"message": "Welcome", "cardId": "Lookout",
				"targetMarker": "PlayerPlimp"}]})",
			"", "TutorialMessageMarkers 51 Lookout 4"},
		{"", R"("RemoveAllTutorialCardMessageTargetting")", "", "TutorialRemoveMessageMarkers"},
		{"their row: Puffling",
			R"({"kind": "ShowMarker", "targetGatherer": "@TheirPlimps", "marker": "Arrow"})",
			"", "ShowMarker 1 Puffling 41"},
		{"", R"({"kind": "ShowMarker", "targetGatherer": "@TheirPlimps", "marker": "Arrow"})", "", "ShowMarker 0 -1 41"},
		{"their row: Puffling(owner)",
			R"({"kind": "ActionGroup", "actions": ["ShowHoverCard", "HideHoverCard"]})",
			"", "ShowHoverCard 1 Puffling -1, HideHoverCard 0"},
		{"hand: Lookout(owner)",
			R"({"kind": "ActionGroup", "actions": [{"kind": "ShowDragAnimation", "targetGatherer": "TargetOpponentHero"},
				"HideDragAnimation"]})",
			"", "ShowDragAnimation Lookout Pyralis, HideDragAnimation Lookout"},
	});
	// clang-format on
}

} // namespace
