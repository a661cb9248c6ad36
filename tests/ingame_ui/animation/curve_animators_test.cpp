/*
 * Checks the animators that drive an object's scale or rotation over time, by letting a known time
 * pass and comparing the result with the curve or speed worked out by hand. Values in mid-motion
 * get a tolerance, while end values must be exact.
 */
#include "ingame_ui/animation/curve_animators.h"

#include "support/display/fixture.h"

namespace {

using CurveAnimators = DisplayTest;

TEST_F(CurveAnimators, ASingleRunEndsOnItsLastValueAndATriggerStartsItAgain)
{
	LoadObjects(R"({"name": "star", "CustomScaleAnimator":
		{"target": ".", "duration": 2, "loop": false, "stopPlayingOnEnd": true, "unscaledTime": true, "curve": [[0, 1], [1, 3]]}})");
	auto& animator = Find<CustomScaleAnimator>("star");
	// With game time stopped, the animation can advance on unscaled time alone. One second of two
	// is halfway from 1 to 3.
	Clock::SetTimeScale(0);
	Wait(1s);
	EXPECT_NEAR(Find("star").localScale.y, 2, 0.1);
	Wait(1100ms);
	EXPECT_EQ(Find("star").localScale, Vector3::kOne * 3);
	EXPECT_FALSE(animator.isPlaying);

	animator.Trigger();
	// The first value is back at once, before another frame runs.
	EXPECT_EQ(Find("star").localScale, Vector3::kOne);
	EXPECT_TRUE(animator.isPlaying);
}

TEST_F(CurveAnimators, ADelayHoldsBackTheFirstCycleWithoutShiftingIt)
{
	LoadObjects(R"({"name": "boat", "CustomScaleAnimator": {"target": ".", "delay": 0.5}})");
	Wait(400ms);
	EXPECT_EQ(Find("boat").localScale.y, 0);
	Wait(200ms);
	// The delay hides the start of the cycle but the cycle's clock runs on: 0.6 s in, the scale is
	// 0.6 and not 0.1. At 1.2 s the second cycle has reached 0.2.
	EXPECT_NEAR(Find("boat").localScale.y, 0.6, 0.05);
	Wait(600ms);
	EXPECT_NEAR(Find("boat").localScale.y, 0.2, 0.05);
}

TEST_F(CurveAnimators, OneWithoutATargetSaysSoOnceAndStops)
{
	const LogCapture log;
	LoadObjects(R"({"name": "lost", "CustomScaleAnimator": {}})");
	Step(3);
	EXPECT_EQ(log.Count("Custom Animator had no target. Disabling: lost"), 1);
}

TEST_F(CurveAnimators, ATapSpeedsASpinUpAndItSettlesAgain)
{
	LoadInterface(R"({"name": "vane", "size": 100, "Image": {}, "CustomRotationAnimator": {"target": ".", "speedMultiplier": -1},
		"RotationAccelerateTrigger": {"anticlockwise": true, "maxSpeed": 5, "minSpeed": 1, "acceleration": 8, "deceleration": 4}})");
	Click("vane");
	Wait(500ms);
	// From 1 to 5 at 8 a second takes 0.5 s, and back at 4 a second takes 1 s, which the next wait
	// covers. The sign stays negative throughout.
	EXPECT_NEAR(Find<CustomRotationAnimator>("vane").speedMultiplier, -5, 0.3);
	Wait(1300ms);
	EXPECT_EQ(Find<CustomRotationAnimator>("vane").speedMultiplier, -1);
}

} // namespace
