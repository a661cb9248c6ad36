/*
 * Drives animators and tweens by stepping the scene loop through chosen times and reading the
 * values they reach. An Animator turns parameters into motions: some are held while a value is
 * set, some follow a number, some play once when triggered, and an idle clip runs without any.
 * Tweens are the direct way to move, fade or scale an object and report their end through a Task.
 * The motions with checked halfway values are linear, so these can be worked out by hand.
 */
#include "engine/animation/animator.h"
#include "engine/animation/tween.h"
#include "engine/scene/scene_loop.h"
#include "engine/scene/templates.h"
#include "engine/ui/canvas_group.h"
#include "support/near.h"
#include "support/support.h"

namespace {

// Holds one object with a rest scale of 10 and a rest position of 5, and gathers the names of its
// events in a string. Clips work relative to rest: Scale 2 means 20, and Offset 4 means x = 9. The
// animator is taken from the object, so it has to be declared after it.
class AnimatorTest : public testing::Test {
protected:
	AnimatorTest()
	{
		animator.onEvent.Add([this](const AnimationEvent& event) {
			events += event.name + " ";
			lastEvent = event;
		});
		SceneLoop::Step();
	}

	float Alpha() const { return object.GetComponent<CanvasGroup>()->alpha; }

	SceneObject& object = Templates::InstantiateText(R"({"position": [5, 0], "scale": 10, "CanvasGroup": {},
		"Animator": {"controller": {"parameters": {
			"Big": {"on": {"property": "Scale", "to": 2, "time": 1, "ease": "Linear"}},
			"Huge": {"on": {"property": "Scale", "to": 5, "time": 1, "ease": "Linear"}},
			"Stage": {"is": {"2": [{"target": "part", "property": "Active", "to": false, "time": 0}, {"event": "Entered"}]}},
			"Open": {"on": {"event": "Opened", "text": "gate", "number": 0.5, "delay": 1}},
			"Charge": {"follow": {"property": "Alpha", "from": 1, "to": 0.5}},
			"Hit": {"fire": [{"property": "Offset", "to": [4, 0], "time": 1, "ease": "Linear", "repeat": "ThereAndBack"},
				{"event": "Done", "delay": 1}, {"event": "Peak", "delay": 0.5}]}}}}})");
	Animator& animator = *object.GetComponent<Animator>();
	std::string events;
	AnimationEvent lastEvent;
};

} // namespace

TEST_F(AnimatorTest, TheLaterParameterWinsAndWhatNoneHoldsGoesBackToRest)
{
	// Big aims at 20 and Huge at 50. Half of Big's second gives 15; Huge is declared later and
	// wins while it is on, whatever Big does. When Huge ends, half a second leads from 50 halfway
	// to 20, which is 35.
	const auto scaleAfter = [&](const char* name, bool value, TimeSpan time) {
		animator.SetBool(name, value);
		SceneLoop::Step(time);
		return object.localScale.x;
	};
	EXPECT_FLOAT_EQ(scaleAfter("Big", true, 500ms), 15);
	EXPECT_FLOAT_EQ(scaleAfter("Huge", true, 1s), 50);
	EXPECT_FLOAT_EQ(scaleAfter("Big", false, 1s), 50);
	EXPECT_FLOAT_EQ(scaleAfter("Big", true, 1s), 50);
	EXPECT_FLOAT_EQ(scaleAfter("Huge", false, 500ms), 35);
	EXPECT_FLOAT_EQ(scaleAfter("Big", false, 1s), 10);
}

TEST_F(AnimatorTest, WhatAMotionSwitchesOnBeginsItsOwnInTheSameFrame)
{
	const SceneObject& lamp = Templates::InstantiateText(R"({
		"Animator": {"controller": {"idle": {"target": "light", "property": "Active", "to": true, "time": 0}}},
		"children": [{"name": "light", "active": false, "CanvasGroup": {},
			"Animator": {"controller": {"idle": {"property": "Alpha", "from": 0, "to": 1, "time": 1}}}}]})");
	// The light is switched on and its fade begun within this one step, so alpha is still near 0
	// after 1 ms. Begun a frame later, the light would first show unfaded.
	SceneLoop::Step(1ms);
	EXPECT_LT(lamp.FindDescendant("light")->GetComponent<CanvasGroup>()->alpha, 0.1f);
}

TEST_F(AnimatorTest, ATriggerPlaysWithItsEventsAndDoesNotDriftWhenFiredAgain)
{
	animator.SetTrigger("Hit");
	SceneLoop::Step(500ms);
	// ThereAndBack fits both ways into its 1 s, so the far point, 5 + 4, is reached after half of
	// it.
	EXPECT_FLOAT_EQ(object.localPosition.x, 9);
	EXPECT_EQ(events, "Peak ");

	// Fired again at the far point, the motion still measures from rest and ends at 5, not 9. Both
	// firings raise both events, Peak before Done although the controller lists them the other way
	// round.
	animator.SetTrigger("Hit");
	SceneLoop::Step(250ms);
	SceneLoop::Step(1s);
	EXPECT_FLOAT_EQ(object.localPosition.x, 5);
	EXPECT_EQ(events, "Peak Done Peak Done ");
}

TEST_F(AnimatorTest, AHeldClipRaisesItsEventOnceAndOnlyIfItLastsThatLong)
{
	// The event is due after 1 s. Two holds of 600 ms would suffice if their times added up, but
	// each one starts anew.
	for (const bool open : {true, false, true}) {
		animator.SetBool("Open", open);
		SceneLoop::Step(600ms);
	}
	EXPECT_EQ(events, "");

	animator.Rebind();
	SceneLoop::Step(5s);
	EXPECT_EQ(events, "Opened ");
	EXPECT_EQ(lastEvent.text, "gate");
	EXPECT_EQ(lastEvent.number, 0.5f);
}

TEST_F(AnimatorTest, KeepsWhatIsSetWhileInactiveKnownOrNot)
{
	object.SetActive(false);
	animator.SetBool("Big", true);
	animator.SetFloat("Charge", 0.5f);
	animator.SetInt("Unheard", 123456789);
	animator.SetTrigger("Unheard");
	animator.SetTrigger("Hit");
	// Setting a waiting trigger twice still plays it once.
	animator.SetTrigger("Hit");
	SceneLoop::Step(5s);
	EXPECT_EQ(events, "");
	EXPECT_EQ(animator.GetInt("Unheard"), 123456789);

	object.SetActive(true);
	// What was set while hidden counts as finished: Big stands at 20, not at 15 halfway. The
	// trigger, in contrast, plays from its start and has only come to Peak.
	SceneLoop::Step(500ms);
	EXPECT_FLOAT_EQ(object.localScale.x, 20);
	EXPECT_FLOAT_EQ(Alpha(), 0.75f);
	EXPECT_EQ(events, "Peak ");
}

TEST_F(AnimatorTest, TheIdleClipPlaysEachTimeTheObjectIsShown)
{
	animator.SetController(
		FromJsonText<AnimatorController>(R"({"idle": {"property": "Alpha", "from": 0, "to": 1, "time": 1, "ease": "Linear"}})"));
	// While hidden the clip stands still at 0.5. Shown again it starts from 0, as carrying on
	// would have reached 1.
	for (const bool shown : {true, false, true}) {
		object.SetActive(shown);
		SceneLoop::Step(500ms);
		EXPECT_FLOAT_EQ(Alpha(), 0.5f);
	}
}

TEST_F(AnimatorTest, FindsNewPartsOnRebindAndRestsUnderANewController)
{
	animator.SetInt("Stage", 2);
	animator.SetBool("Big", true);
	SceneLoop::Step(1s);
	EXPECT_EQ(events, "Entered ");

	// Stage ran its event although its target did not exist yet. Rebind finds the new part and
	// applies the held value to it.
	const SceneObject& part = SceneObject::Create("part", &object);
	animator.Rebind();
	SceneLoop::Step();
	EXPECT_FALSE(part.IsActive());
	EXPECT_FLOAT_EQ(object.localScale.x, 20);

	animator.SetController(FromJsonText<AnimatorController>(
		R"({"idle": {"property": "Alpha", "to": 0, "time": 2, "ease": "Linear", "repeat": "Pulse"}})"));
	// A pulse takes 2 s down and up again, so 4.5 s is two rounds and a quarter: halfway from 1 to
	// 0.
	SceneLoop::Step(4500ms);
	EXPECT_TRUE(part.IsActive());
	EXPECT_FLOAT_EQ(object.localScale.x, 10);
	EXPECT_FLOAT_EQ(Alpha(), 0.5f);
	for (const char* mistake : {R"({"idle": {"to": 1}})", R"({"parameters": {"Charge": {"follow": {"event": "Full"}}}})"})
		EXPECT_THROW(FromJsonText<AnimatorController>(mistake), JsonError) << mistake;
}

TEST(Tween, ANewOneTakesOverAndADestroyedObjectEndsIt)
{
	SceneObject& object = SceneObject::Create("object");
	const Timing second = {1, Ease::Linear};
	const Task<> first = Tween::Move(object, {8, 0}, second);
	const Task<> fade = Tween::Fade(object, 0, {.seconds = 9});
	SceneLoop::Step(500ms);
	// The first move has come to x = 4 and ends here as a success, without reaching 8. The second
	// starts from there, so half of its way to y = 2 is 1.
	const Task<> next = Tween::Move(object, {4, 2}, second);
	SceneLoop::Step(500ms);
	EXPECT_TRUE(first.Succeeded());
	EXPECT_TRUE(Near(object.localPosition, {4, 1}));

	// With the time scale at 0 the move stands still, while the real-time scaling runs to its end
	// even though nobody keeps its task.
	Clock::SetTimeScale(0);
	Tween::Scale(object, {3, 3, 3}, {.seconds = 1, .realTime = true});
	SceneLoop::Step(2s);
	EXPECT_FALSE(next.IsDone());
	EXPECT_EQ(object.localScale, (Vector3{3, 3, 3}));

	// Unfinished tweens succeed when their object goes, so that whoever awaits them carries on.
	object.Destroy();
	SceneLoop::Step();
	EXPECT_TRUE(next.Succeeded() && fade.Succeeded());
}

TEST(Tween, OneStartedWhileItsObjectEndsDoesNothing)
{
	struct Shy : Component {
		void OnDisable() override { left = {Tween::Fade(Object(), 0), Tween::Move(Object(), {})}; }
		std::vector<Task<>> left;
	};
	Shy& shy = SceneObject::Create("object").AddComponent<Shy>();
	shy.Object().Destroy();
	// No step has run since, so tweens begun during the shutdown must not wait for a frame.
	EXPECT_TRUE(WhenAll(shy.left).Succeeded());
}
