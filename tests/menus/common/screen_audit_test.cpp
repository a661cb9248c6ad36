/*
 * Builds small scenes with known faults and compares the audit's messages word for word. The whole
 * list is compared, so a message too many fails the test just as a missing one does.
 */
#include "support/game/screen_audit.h"

#include "common/localisation/localization_manager.h"
#include "support/display/fixture.h"

#include <gmock/gmock.h>

namespace {

using ScreenAuditTest = DisplayTest;

TEST_F(ScreenAuditTest, FindsEachKindOfFaultAndPassesOverWhatIsScrolledAway)
{
	// The audit looks for missing texts, so a language must be loaded for the key OK to have one
	// and No.Such to have none.
	LocalizationManager::Instance().Initialise();
	LocalizationManager::Instance().LoadAsync(Language::English);
	const ScreenAudit audit;
	// The names below and lid share a position, and lid comes later, so it is drawn on top. The
	// button 900 high reaches far out of a scroll view of 80, yet must bring no message.
	LoadInterface(R"(
		{"name": "unknown", "template": "localised/label", "key": "No.Such"},
		{"name": "long", "template": "widgets/label", "text": "Far too many words for so small a place", "size": [80, 24]},
		{"name": "blank", "size": 40, "position": [0, -300], "Image": {"keepAspect": true}},
		{"name": "outside", "template": "widgets/button", "position": [600, 200]},
		{"name": "below", "template": "widgets/button", "position": [0, 200]},
		{"name": "lid", "template": "widgets/panel", "size": 60, "position": [0, 200]},
		{"template": "widgets/scroll_view", "position": [-400, 0], "size": [240, 80], "items": [
			{"template": "localised/button", "key": "OK"}, {"template": "widgets/button", "size": [200, 900]}]})");
	Step();

	EXPECT_THAT(audit.FaultsOf(Find("canvas")),
		testing::UnorderedElementsAre("canvas/unknown: there is no text for \"No.Such\"",
			"canvas/long: \"Far too many words for so small a place\" is cut off", "canvas/blank: has no picture",
			"canvas/outside: is off the screen", "canvas/below: lies under canvas/lid"));
}

TEST_F(ScreenAuditTest, FindsAnotherSceneThatIsDrawnOverItWithoutTakingThePointer)
{
	const ScreenAudit audit;
	// The canvas of ground lies under the scene loaded later, while banner has a canvas of its own
	// with order 5 and is drawn over it. Since banner lets the pointer through, looking for what a
	// click would hit could not find it.
	Scenes::LoadText("Below", R"({"objects": [{"name": "below", "Canvas": {}, "children": [
		{"name": "ground", "anchor": "fill", "Image": {"color": "#123"}},
		{"name": "banner", "size": 90, "Canvas": {"sortOrder": 5}, "Image": {"color": "#123", "blocksPointer": false}}]}]})");
	Scenes::LoadText("Above", R"({"objects": [{"name": "above", "Canvas": {}, "children": [{"template": "widgets/button"}]}]})",
		LoadMode::Additive);
	Step();
	EXPECT_THAT(audit.FaultsOf(Find("above")), testing::ElementsAre("above: is drawn over by below/banner"));

	// Now ground is all that is left of the scene below, and it must not be reported.
	Find("banner").SetActive(false);
	EXPECT_THAT(audit.FaultsOf(Find("above")), testing::IsEmpty());
}

} // namespace
