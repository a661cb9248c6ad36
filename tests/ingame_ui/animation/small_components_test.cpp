/*
 * Tests a handful of unrelated components, each built from a few lines of JSON and driven by
 * direct calls, triggers or passing time. The delay test steps the frame loop by itself, while the
 * others run on a match screen and use Make to get at the component they need. Several of them
 * interrupt something before it has finished, by hiding, repeating or replacing it, and check that
 * nothing is lost or left behind.
 */
#include "common/assets/test_assets.h"
#include "data/effects.h"
#include "engine/scene/scene_loop.h"
#include "engine/ui/canvas_group.h"
#include "ingame_ui/animation/animated_object.h"
#include "ingame_ui/animation/collider_button.h"
#include "ingame_ui/animation/info_layout.h"
#include "ingame_ui/animation/task_utils.h"
#include "menus/widgets/scrolling_text.h"
#include "support/near.h"
#include "support/screen/match_screen_test.h"

#include <gmock/gmock.h>

namespace {

using testing::ElementsAre;

// Counts the steps of 20 ms until the delay is done. A step before the call gives it a fresh frame
// to start from, and the limit of 99 stands for a delay that doesn't end.
int FramesOf(int milliseconds, bool ignoreTimeScale = false)
{
	FrameLoop::Step(20ms);
	int frames = 0;
	for (const Task<> delay = TaskUtils::DelayBasedOnGameTime(milliseconds, ignoreTimeScale); !delay.IsDone() && frames < 99;
		++frames)
		FrameLoop::Step(20ms);
	return frames;
}

TEST(GameTimeDelay, CountsFramesFromThatOfTheCall)
{
	EXPECT_EQ(FramesOf(0), 0);
	// 100 ms are five whole frames, and one millisecond more costs a sixth. With time stopped, the
	// delay ends only if it ignores the time scale.
	EXPECT_EQ(FramesOf(100), 5);
	EXPECT_EQ(FramesOf(101), 6);
	Clock::SetTimeScale(0);
	EXPECT_EQ(FramesOf(100), 99);
	EXPECT_EQ(FramesOf(100, true), 5);
}

class SmallComponentsTest : public MatchScreenTest {
protected:
	template <class T>
	static T& Make(std::string_view json)
	{
		return *Templates::InstantiateText(json).GetComponent<T>();
	}
};

TEST_F(SmallComponentsTest, ATriggerReachesTheLayersOfHiddenChildrenWhenTheyAreShown)
{
	auto& child = Make<AnimatedObject>(R"({"active": false, "AnimatedObject": {},
		"Animator": {"controller": {"parameters": {"Hit_5": {"fire": {"event": "Felt"}}}}}})");
	auto& parent = Make<AnimatedObject>(R"({"AnimatedObject": {}, "Animator": {}})");
	child.Init();
	parent.Init();
	parent.AddAnimatedChild(child);
	int felt = 0;
	child.animator->onEvent.Add([&](const AnimationEvent&) { ++felt; });

	// The child's parameter is called "Hit_5", so the plain name has to find it with its suffix.
	// While the child is inactive the trigger waits, and it fires once when the child is shown.
	parent.Trigger("Hit");
	Step(2);
	EXPECT_EQ(felt, 0);
	child.Object().SetActive(true);
	Step(2);
	EXPECT_EQ(felt, 1);
}

TEST_F(SmallComponentsTest, AColliderButtonTellsPressesClicksAndHovers)
{
	auto& button = Make<ColliderButton>(R"({"ColliderButton": {}})");
	std::vector<std::string> heard;
	button.OnMouseDown.Add([&] { heard.push_back("down"); });
	button.OnClicked.Add([&] { heard.push_back("click"); });
	button.OnHovered.Add([&](bool over) { heard.push_back(over ? "over" : "off"); });

	// Entering with the pointer held counts as a press and a hover. The release after a drag and
	// the right button add nothing, the plain release is a click, and hiding the button ends the
	// hover. What follows on a hidden or disabled button isn't heard.
	button.OnPointerEnter({.held = true});
	button.OnPointerUp({.dragging = true});
	button.OnPointerDown({.button = PointerButton::Right});
	button.OnPointerUp({.button = PointerButton::Right});
	button.OnPointerUp({});
	button.Object().SetActive(false);
	button.OnPointerUp({});
	button.interactable = false;
	button.OnPointerEnter({.held = true});
	EXPECT_THAT(heard, ElementsAre("down", "over", "click", "off"));
}

TEST_F(SmallComponentsTest, AColliderButtonThatWasHiddenWhileTheFocusReturnedWorksAgain)
{
	auto& button = Make<ColliderButton>(R"({"ColliderButton": {}})");
	int presses = 0;
	button.OnMouseDown.Add([&] { ++presses; });

	SceneLoop::NotifyFocus(false);
	button.OnPointerDown({});
	EXPECT_EQ(presses, 0);

	button.Object().SetActive(false);
	// The focus returns while the button is inactive, so it has to find out when it is shown
	// again. Otherwise it would go on ignoring presses.
	SceneLoop::NotifyFocus(true);
	button.Object().SetActive(true);
	button.OnPointerDown({});
	EXPECT_EQ(presses, 1);
}

TEST_F(SmallComponentsTest, ScriptedMotionsPassTheirMiddleAndEndExactly)
{
	const SceneObject& mover = Templates::InstantiateText(R"({"LerpToPosition": {"targetPosition": [2, 1]}})");
	const auto& body = Make<CanvasGroup>(R"({"CanvasGroup": {}, "MonkeyShaderEvents": {"monkeyBody": "."},
		"Animator": {"controller": {"idle": {"event": "LerpDissolveIn", "number": 1}}}})");
	Wait(500ms);
	// Halfway, x has covered three quarters of its way and y one quarter, so the path is a curve.
	// A straight one would pass through (1, 0.5).
	EXPECT_LT(Distance(mover.WorldPosition(), Vector3{1.5f, 0.25f}), 0.05f);
	EXPECT_NEAR(body.alpha, 0.5f, 0.05f);
	Wait(1s);
	EXPECT_EQ(mover.WorldPosition(), (Vector3{2, 1}));
	EXPECT_EQ(body.alpha, 0);
}

TEST_F(SmallComponentsTest, AFlashThatInterruptsAnotherLeavesNoColourBehind)
{
	const auto& body = Make<CanvasGroup>(R"({"CanvasGroup": {}, "MonkeyShaderEvents": {
		"monkeyBody": ".", "monkeyLerpOutlineColour": "#ff0000"},
		"Animator": {"controller": {"parameters": {"Flash": {"fire": {"event": "LerpOutlineColour", "number": 1}}}}}})");
	for (int flash = 0; flash < 2; ++flash) {
		body.Object().GetComponent<Animator>()->SetTrigger("Flash");
		// Each flash lasts 1 s, so the second begins while the first still tints the body. It must
		// return to white and not to the tint it found.
		Wait(500ms);
		EXPECT_LT(body.tint.g, 0.9f);
	}
	Wait(1s);
	EXPECT_EQ(body.tint, Color::kWhite);
}

TEST_F(SmallComponentsTest, AnInfoLayoutShowsExactlyTheLastInfosAskedFor)
{
	const TestAssets assets;
	// Boxes arrive late with delayed assets, which lets the calls below overtake each other:
	// hiding or asking again must also cancel what is still loading.
	assets.Install(AssetStore::Delayed);
	auto& layout = Make<InfoLayout>(R"({"InfoLayout": {}, "children": [{"name": "leftContainer"}, {"name": "rightContainer"}]})");
	const int64_t camo = AllInfoData::GetInfoObjecttWithName("Camo")->uniqueId;
	const int64_t fire = AllInfoData::GetInfoObjecttWithName("OnFire")->uniqueId;
	const auto shownIn = [&](const SceneObject& container) {
		Wait(1s);
		std::vector<int64_t> ids;
		for (const InfoBox* box : container.FindAllBelow<InfoBox>())
			ids.push_back(box->id);
		return ids;
	};
	const VariableMap variables = {{VariableId::FireDamageAmount, 2}};

	layout.ShowInfo({camo}, variables, false);
	layout.HideInfo();
	EXPECT_THAT(shownIn(layout.Object()), ElementsAre());

	const LogCapture log;
	layout.ShowInfo({camo}, variables, false);
	// The later call replaces the one before it. The unknown 404 is skipped with a single error,
	// the repeated id is shown once and the order is kept. The last argument chooses the left
	// container when true and the right one when false.
	layout.ShowInfo({fire, 404, camo, fire}, variables, true);
	EXPECT_THAT(shownIn(*layout.leftContainer), ElementsAre(fire, camo));
	EXPECT_EQ(log.Messages(LogSeverity::Error).size(), 1u);

	layout.ShowInfo({camo}, variables, false);
	EXPECT_THAT(shownIn(layout.Object()), ElementsAre(camo));
	EXPECT_THAT(shownIn(*layout.rightContainer), ElementsAre(camo));
}

TEST_F(SmallComponentsTest, AVariationIsFollowedByTheDefaultForAWhile)
{
	auto& animator = Make<Animator>(R"({"RandomStateBehaviour": {"minDefaultPlays": 2, "probabilities": {"state": 3}},
		"Animator": {"controller": {"parameters": {"Enter": {"fire": {"event": "StateEntered"}}}}}})");
	std::vector<int> states;
	for (int entry = 0; entry < 4; ++entry) {
		animator.SetTrigger("Enter");
		Step(2);
		states.push_back(animator.GetInt("Idle"));
	}
	// State 3 is the one variation with a probability. Once it has played, two default entries
	// must follow before it can come again.
	EXPECT_THAT(states, ElementsAre(3, 0, 0, 3));
}

TEST_F(SmallComponentsTest, AScrollingTextKeepsItsRectangleCovered)
{
	auto& marquee = Make<ScrollingText>(R"({"size": [300, 30], "ScrollingText": {}, "children": [{"Text": {"text": "."}}]})");
	EXPECT_EQ(marquee.Object().Children().size(), 16u);
	marquee.SetText("Storm over the harbour ");
	const float width = marquee.Object().FindBelow<Text>()->PreferredWidth();
	Wait(20s);

	std::vector<float> lefts;
	for (const SceneObject* copy : marquee.Object().Children())
		lefts.push_back(copy->localPosition.x);
	// One copy more than fills the width isn't enough while the text moves. At a width of 140,
	// three copies cover 420, and shifted by nearly 140 they would end short of 300; 300 / 140 + 2
	// gives four.
	EXPECT_EQ(lefts.size(), static_cast<size_t>(300 / width) + 2);
	// The leftmost copy has to start at or before the left edge without being wholly outside, and
	// the rightmost one must reach the right edge.
	EXPECT_THAT(std::ranges::min(lefts), testing::AllOf(testing::Gt(-width), testing::Le(0)));
	EXPECT_GE(std::ranges::max(lefts) + width, 300);
}

} // namespace
