/*
 * Drives the pointer through hover, press, click, drag and ray picking and compares the events in
 * order. The ear components append "object.event" to one shared string, which TakeHeard hands over
 * and empties, so a check sees only what came since the last take. What is fed through InputFeed
 * reaches the handlers with the next Step, while the player's calls need no Step after them.
 */
#include "engine/input/collider.h"
#include "engine/input/pointer.h"
#include "engine/ui/canvas_group.h"
#include "support/display/fixture.h"
#include "support/near.h"

#include <gmock/gmock.h>

namespace {

std::string heard;

std::string TakeHeard()
{
	return std::exchange(heard, {});
}

struct Ear : Component {
	void Note(const std::string& event) const { heard += (heard.empty() ? "" : " ") + Object().name + "." + event; }
};

struct PressEar : Ear, HoverHandler, PressHandler {
	void OnPointerEnter(const PointerEvent& event) override { Note(event.held ? "enterHeld" : "enter"); }
	void OnPointerExit(const PointerEvent&) override { Note("exit"); }
	void OnPointerDown(const PointerEvent&) override { Note("down"); }
	void OnPointerUp(const PointerEvent&) override { Note("up"); }
	void OnClick(const PointerEvent&) override { Note("click"); }
	void OnRightClick(const PointerEvent&) override { Note("rightClick"); }
};

struct DragEar : Ear, DragHandler {
	void OnDragBegin(const PointerEvent&) override { Note("begin"); }
	void OnDrag(const PointerEvent&) override { Note("drag"); }
	void OnDragEnd(const PointerEvent&) override { Note("end"); }
};

REGISTER_KINDS(PressEar, DragEar);

class PointerTest : public DisplayTest {
protected:
	PointerTest()
	{
		// The string outlives a test, so leftovers of the one before are dropped here.
		heard.clear();
		// The object a has no image of its own and is reached through its child, while b is hit
		// directly.
		LoadInterface(R"({"name": "panel", "size": [600, 200], "Image": {}, "PressEar": {}, "children": [
			{"name": "a", "position": [-100, 0], "size": 100, "PressEar": {}, "children": [{"size": 100, "Image": {}}]},
			{"name": "b", "position": [100, 0], "size": 100, "Image": {}, "PressEar": {}}]})");
	}

	static void AddWorld()
	{
		// The box of near is 5 * 2 = 10 long and, turned by 90, stands 10 high and 2 wide with its
		// front at z = -1. The flat 40 by 40 of far lies behind it at z = 5.
		Scenes::LoadText("World", R"({"objects": [{"name": "camera", "position": [0, 0, -10], "Camera": {}},
			{"name": "far", "position": [0, 0, 5], "size": [40, 40], "BoxCollider": {}, "PressEar": {}},
			{"name": "near", "layer": "Pieces", "rotation": 90, "scale": 2,
				"BoxCollider": {"size": [5, 1, 1]}, "PressEar": {}}]})",
			LoadMode::Additive);
	}
};

} // namespace

TEST_F(PointerTest, HoverReachesEveryHandlerAboveAndAClickTheNearest)
{
	Click("a");
	EXPECT_EQ(TakeHeard(), "panel.enter a.enter a.down a.up a.click");
	player.Click(PositionOf("b"), PointerButton::Right);
	EXPECT_EQ(TakeHeard(), "a.exit b.enter b.down b.up b.rightClick");

	// The pointer rests, yet the next step finds b gone from under it. The panel is still there
	// and hears nothing.
	Find("b").SetActive(false);
	Step();
	EXPECT_EQ(TakeHeard(), "b.exit");
	InputFeed::LeavePointer();
	Step();
	EXPECT_EQ(TakeHeard(), "panel.exit");
}

TEST_F(PointerTest, APressThatEndsElsewhereOrLosesItsObjectIsNoClick)
{
	Hover("a");
	player.Press();
	TakeHeard();
	Hover("b");
	player.Release();
	EXPECT_EQ(TakeHeard(), "a.exit b.enterHeld a.up");

	player.Press();
	// A destroyed object hears neither exit nor up, and its release is not passed on to the panel.
	Find("b").Destroy();
	Step();
	player.Release();
	EXPECT_EQ(TakeHeard(), "b.down");
}

TEST_F(PointerTest, WhatSlidesFromUnderARestingPointerStillHasItsClick)
{
	for (const PointerButton button : {PointerButton::Left, PointerButton::Right}) {
		Hover("a");
		player.Press(button);
		TakeHeard();
		// The object a is 100 wide, so a shift of 200 takes it clear of a pointer that hasn't
		// moved.
		Find("panel").localPosition.x += 200;
		player.Release(button);
		EXPECT_THAT(TakeHeard(), testing::EndsWith(button == PointerButton::Left ? "a.up a.click" : "a.up a.rightClick"));
	}

	// Not when something has come over it.
	Hover("a");
	player.Press();
	TakeHeard();
	Find("panel").localPosition.x -= 200;
	Find("b").localScale = Vector3::kOne * 9;
	player.Release();
	EXPECT_THAT(TakeHeard(), testing::EndsWith("a.up"));
}

TEST_F(PointerTest, ADragFurtherUpTakesOverThePressOnlyBeyondAFewPixels)
{
	Find("panel").AddComponent<DragEar>();
	for (const int density : {1, 2}) {
		Resize(1280 * density, 720 * density);
		Hover("a");
		TakeHeard();
		for (const int distance : {5, 20}) {
			Hover("a");
			player.Press();
			// The threshold grows with the density: at 2 the short move is 10 pixels and still a
			// click, the long one 40. When the panel takes the drag, a first hears its press end,
			// without a click.
			player.MoveTo(PositionOf("a") + Vector2{float(distance * density), 0});
			player.Release();
			EXPECT_EQ(TakeHeard(), distance == 5 ? "a.down a.up a.click" : "a.down a.up panel.begin panel.drag panel.end");
		}
	}
}

TEST_F(PointerTest, AWindowThatGoesAwayTakesThePressAndTheDragWithIt)
{
	Find("b").AddComponent<DragEar>();
	Hover("b");
	player.Press();
	player.MoveTo(PositionOf("b") + Vector2{20, 0});
	TakeHeard();
	InputFeed::LetGo();
	Step();
	// Here b holds both the press and the drag, so its up comes only at the end, not before the
	// drag begins.
	EXPECT_EQ(TakeHeard(), "b.exit panel.exit b.up b.end");
	EXPECT_FALSE(Input::IsDown() || Input::WasReleased());
	Click("b");
	EXPECT_EQ(TakeHeard(), "panel.enter b.enter b.down b.up b.click");
}

TEST_F(PointerTest, ATapWithinOneFrameIsPressedAndReleasedInIt)
{
	InputFeed::MovePointer(PositionOf("b"));
	InputFeed::Press(Key::Escape);
	InputFeed::Press();
	InputFeed::Release();
	Step();
	EXPECT_EQ(TakeHeard(), "panel.enter b.enter b.down b.up b.click");
	EXPECT_TRUE(Input::WasPressed() && Input::WasReleased() && !Input::IsDown() && Input::WasPressed(Key::Escape));

	InputFeed::Press(Key::Escape);
	InputFeed::MovePointer(PositionOf("b") + Vector2{3, 4});
	Step();
	// Presses and releases count for a single frame, and Escape, still held, isn't pressed anew by
	// a second press.
	EXPECT_FALSE(Input::WasPressed() || Input::WasReleased() || Input::WasPressed(Key::Escape));
	EXPECT_TRUE(Input::IsDown(Key::Escape));
	EXPECT_EQ(Input::PointerDelta(), (Vector2{3, 4}));
}

TEST_F(PointerTest, TheInterfaceShieldsTheWorldAndNearCollidersFarOnes)
{
	AddWorld();
	const Vector2 middle = {640, 360};
	EXPECT_EQ(Pointer::ObjectAt(middle)->name, "panel");
	Find("panel").AddComponent<CanvasGroup>().blocksPointer = false;
	player.Click(middle);
	EXPECT_EQ(TakeHeard(), "near.enter near.down near.up near.click");

	// The near box is turned upright.
	EXPECT_EQ(Pointer::ObjectAt(middle + Vector2{0, 200})->name, "near");
	EXPECT_EQ(Pointer::ObjectAt(middle + Vector2{200, 0})->name, "far");
}

TEST_F(PointerTest, TheForemostCameraPicksWithinItsViewportAndItsLayers)
{
	AddWorld();
	Find("panel").SetActive(false);
	// This camera covers the left half, x below 640, and sees only Hand, so unseen is ignored
	// though nearer than card. Where card is missed, as at y = 500, the pick falls through to the
	// other camera.
	Templates::InstantiateText(
		R"({"position": [100, 0, -10], "Camera": {"sortOrder": 1, "viewport": [0, 0, 0.5, 1], "layers": "Hand"},
		"children": [{"name": "unseen", "position": [0, 0, 5], "size": 99, "BoxCollider": {}},
			{"name": "card", "layer": "Hand", "position": [0, 0, 20], "size": [99, 2], "BoxCollider": {}}]})");

	EXPECT_EQ(Pointer::ObjectAt({630, 360})->name, "card");
	EXPECT_EQ(Pointer::ObjectAt({630, 500})->name, "near");
	EXPECT_EQ(Pointer::ObjectAt({650, 360})->name, "near");
}

TEST_F(PointerTest, ARayGivesAllItsHitsInOrder)
{
	AddWorld();
	// The direction is 3 long, yet distances come out in world units: 9 to near and 15 to far, so
	// a limit of 14 leaves one hit.
	const Ray ray = {{0, 1, -10}, {0, 0, 3}};
	const auto hits = Colliders::CastRay(ray);
	ASSERT_EQ(hits.size(), 2u);
	EXPECT_TRUE(Near(hits[0].point, {0, 1, -1}));
	EXPECT_FLOAT_EQ(hits[1].distance, 15);
	EXPECT_EQ(Colliders::CastRay(ray, 14).size(), 1u);
	EXPECT_EQ(Colliders::CastRay(ray, 99, Layers::MaskOf(Layers::kDefault)).at(0).collider, hits[1].collider);
	Find("near").SetActive(false);
	EXPECT_EQ(Colliders::CastRay(ray).size(), 1u);
}
