/*
 * Runs spare animation components inside the display fixture and checks what they do to their
 * scene objects after real stretches of simulated time. A test builds its objects from JSON, by
 * LoadObjects or by Make, lets time pass with Wait or Step, and then reads positions, frames or
 * animator values. The last test stands apart: it needs no scene and compares the bytes that two
 * actions write.
 */
#include "engine/animation/animator.h"
#include "spare/components/clip_player.h"
#include "spare/components/frame_animators.h"
#include "spare/components/small_components.h"
#include "spare/components/unsent_actions.h"
#include "support/display/fixture.h"
#include "support/near.h"

#include <gmock/gmock.h>

namespace {

class SpareAnimations : public DisplayTest {
protected:
	// Hands back a reference, so the JSON has to name a component of type T for the lookup to be
	// dereferenced.
	template <class T>
	static T& Make(std::string_view json)
	{
		return *Templates::InstantiateText(json).GetComponent<T>();
	}
};

TEST_F(SpareAnimations, APositionMovesAlongOneAxis)
{
	LoadObjects(R"({"name": "boat", "position": [4, 0, 5], "CustomPositionAnimator": {"target": ".", "axis": "Y"}})");
	Wait(600ms);
	EXPECT_TRUE(Near(Find("boat").localPosition, {4, 0.6f, 5}, 0.05f));
}

// Frame 1 is held for its override of 0.5 s instead of the 0.1 s that 10 fps gives, so it still
// shows at 400 ms. By 700 ms the run is over, and the default ending goes back to frame 0 and
// disables the Image.
TEST_F(SpareAnimations, AFlipBookHoldsALongFrameAndEndsAsItIsTold)
{
	LoadObjects(R"({"name": "book", "Image": {}, "CustomSpriteFrameAnimator": {"fps": 10, "loop": false,
		"frames": ["pictures/icons/gold.svg", "pictures/icons/ammo.svg", "pictures/icons/delay.svg"],
		"frameOverrides": [{"frame": 0, "frameDuration": 0}, {"frame": 1, "frameDuration": 0.5}]}})");
	auto& book = Find<CustomSpriteFrameAnimator>("book");
	Wait(400ms);
	EXPECT_EQ(book.CurrentFrame(), 1);
	Wait(300ms);
	EXPECT_EQ(book.CurrentFrame(), 0);
	EXPECT_FALSE(Find<Image>("book").IsEnabled());

	// The ending is read when a run finishes, so changing it before Reset is enough. The second
	// run also has to enable the Image that the first one turned off.
	book.endLoopBehaviour = EndLoopBehaviour::StopOnLastFrame;
	book.Reset();
	Wait(1s);
	EXPECT_EQ(book.CurrentFrame(), 2);
	EXPECT_TRUE(Find<Image>("book").IsEnabled());
	EXPECT_FALSE(book.isPlaying);
}

// While the object is inactive, values wait for the animator and the first one given for a name
// wins, here true over false. Enabling applies it, and from then on AddBool reaches the animator
// at once.
TEST_F(SpareAnimations, AFixerKeepsTheFirstValueUntilItIsEnabled)
{
	auto& fixer = Make<StupidAnimationFixer>(R"({"Animator": {}, "StupidAnimationFixer": {}})");
	const Animator& animator = *fixer.Object().GetComponent<Animator>();
	fixer.Object().SetActive(false);
	fixer.AddBool("Open", true);
	fixer.AddBool("Open", false);
	EXPECT_FALSE(animator.GetBool("Open"));
	fixer.Object().SetActive(true);
	EXPECT_TRUE(animator.GetBool("Open"));
	fixer.AddBool("Open", false);
	EXPECT_FALSE(animator.GetBool("Open"));
}

TEST_F(SpareAnimations, AClipPlayerWaitsForItsResetAndKeepsItsOwnSpeed)
{
	// The range [2, 2] pins the random speed to 2. The clip covers 8 units in 4 s, or 2 a second,
	// so at double speed x reaches 4 after one second.
	auto& clip = Make<PlayableAnimatorSimple>(R"({"PlayableAnimatorSimple": {
		"animationClip": {"property": "Offset", "to": [8, 0], "time": 4, "ease": "Linear"},
		"dontPlayOnInit": true, "resetOnEnable": true, "randomizeSpeed": true, "randomSpeedRange": [2, 2]}})");
	const float& x = clip.Object().localPosition.x;
	Wait(1s);
	EXPECT_EQ(x, 0);

	// Two rounds show that each enabling puts x back to 0 and plays again, not just the first.
	for (int run = 0; run < 2; ++run) {
		clip.Object().SetActive(false);
		clip.Object().SetActive(true);
		EXPECT_EQ(x, 0);
		Wait(1s);
		EXPECT_NEAR(x, 4, 0.2f);
	}
	clip.SetNormalizedTime(0.25f);
	EXPECT_FLOAT_EQ(x, 2);
}

// With a repeatCount of 2 the bool is true for two entries and false on the third, and the fourth
// starts the count anew.
TEST_F(SpareAnimations, ARepeatedStateHoldsItsBoolForSoManyEntries)
{
	auto& animator = Make<Animator>(R"({"AnimatorRepeat": {"repeatCount": 2, "booleanVariableName": "Again"},
		"Animator": {"controller": {"parameters": {"Enter": {"fire": {"event": "StateEntered"}}}}}})");
	std::vector<bool> held;
	for (int entry = 0; entry < 4; ++entry) {
		animator.SetTrigger("Enter");
		Step(2);
		held.push_back(animator.GetBool("Again"));
	}
	EXPECT_THAT(held, testing::ElementsAre(true, true, false, true));
}

TEST(UnsentActions, HaveAByteForTheNumberOfTargets)
{
	BinaryWriter writer;
	WriteValue(writer, ActivateMonkey{.uniqueId = 5, .requiresATarget = true, .validTargets = {7}});
	WriteValue(writer, AttackWithPlimp{.uniqueId = -1});
	// The first action gives uniqueId 5 in four bytes, lowest first, then 1 for the flag, 1 for
	// the count and the target 7 in four bytes. The second gives four 0xFF bytes for -1 and a
	// single 0.
	EXPECT_EQ(writer.bytes, (Bytes{5, 0, 0, 0, 1, 1, 7, 0, 0, 0, 0xFF, 0xFF, 0xFF, 0xFF, 0}));
}

} // namespace
