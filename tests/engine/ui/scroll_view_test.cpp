/*
 * Drives a scroll view with a scripted pointer and checks where its content comes to rest. The
 * fixture stacks the rows, and the tests drag, flick, turn the wheel or call the view directly,
 * let time pass and read the content's y, which grows as the view moves down its list. With 2000
 * of rows and 200 in view, that y runs from 0 at the top to 1800 at the end.
 */
#include "engine/ui/scroll_view.h"
#include "engine/ui/widget.h"
#include "support/display/fixture.h"

namespace {

// Twenty buttons of 100 in a viewport of 200.
class ScrollViewTest : public DisplayTest {
protected:
	ScrollViewTest()
	{
		LoadInterface(
			R"({"template": "widgets/scroll_view", "size": 204, "with": {"content": {"Column": {"spacing": 0, "padding": 0}}}})");
		view = Find<ScrollView>("scrollView");
		for (int index = 0; index < 20; ++index)
			AddRow();
		Step(2);
	}

	SceneObject& AddRow()
	{
		SceneObject& row = Templates::InstantiateText(R"({"template": "widgets/button", "size": 100})", view->content);
		row.GetComponent<Button>()->onClick.Add([this] { ++clicks; });
		return row;
	}

	// Leaves the pointer pressed.
	void Pull(float distance, int frames)
	{
		player.MoveTo(kGrip);
		player.Press();
		// Counts from 1 so that the last move lands on the full distance: Pull(120, 6) makes six
		// moves of 20.
		for (int frame = 1; frame <= frames; ++frame)
			player.MoveTo(kGrip + Vector2{0, distance * frame / frames});
	}

	float Scrolled() const { return view->content->localPosition.y; }

	static constexpr Vector2 kGrip = {640, 300};
	Ref<ScrollView> view;
	int clicks = 0;
};

} // namespace

TEST_F(ScrollViewTest, FollowsADragWithoutClickingAndGlidesOnOnlyAfterAFlick)
{
	Pull(120, 6);
	EXPECT_TRUE(view->IsDragging());
	// Holding still takes the speed out of the drag, so this release leaves the content at 120.
	// The second pull is released at once and glides on.
	Wait(500ms);
	player.Release();
	Wait(1s);
	EXPECT_NEAR(Scrolled(), 120, 0.1);

	Pull(120, 6);
	player.Release();
	Wait(3s);
	EXPECT_GT(Scrolled(), 400);
	EXPECT_EQ(view->velocity, Vector2{});

	// The second point is on a row that is clipped away.
	player.Click(kGrip);
	player.Click({640, 200});
	EXPECT_EQ(clicks, 1);
}

TEST_F(ScrollViewTest, IsCaughtByAPressWhileItGlidesWhichClicksNothing)
{
	const auto flick = [&](float distance) {
		Pull(distance, 6);
		player.Release();
		Wait(50ms);
	};
	for (const float distance : {120, -200}) {
		flick(distance);
		player.MoveTo(kGrip);
		player.Press();
		const float caught = Scrolled();
		// A press that catches a glide needs no minimum distance before it drags, so a move of 3
		// already shows.
		player.MoveTo(kGrip + Vector2{0, 3});
		EXPECT_NE(Scrolled(), caught) << "it is dragged on at once";
		player.Release();
		EXPECT_EQ(clicks, 0);
		Wait(1s);
	}

	// By the next click it lies still, however soon that comes.
	flick(120);
	player.Click(kGrip);
	player.Click(kGrip);
	EXPECT_EQ(clicks, 1);

	Pull(12, 6);
	player.Release();
	Wait(250ms);
	player.Click(kGrip);
	EXPECT_EQ(clicks, 2) << "a tap that slipped can be tried again";

	flick(120);
	player.Drag(PositionOf("thumb"), {PositionOf("thumb").x, 0});
	EXPECT_EQ(Scrolled(), 1800) << "the bar still moves it";
}

TEST_F(ScrollViewTest, IsNotDraggedWhereEverythingFits)
{
	const auto slip = [&] {
		Pull(12, 4);
		player.Release();
		return clicks;
	};
	EXPECT_EQ(slip(), 0);
	view->content->DestroyChildren();
	AddRow();
	AddRow();
	Wait(1s);
	// Two rows of 100 just fill the view, so the slip of 12 that dragged the long list now ends as
	// a click.
	EXPECT_EQ(slip(), 1);
}

TEST_F(ScrollViewTest, GivesWayBeyondItsEndsAndComesBack)
{
	Pull(-200, 4);
	// Past the top the content gives way by less than the pointer moves: between 20 and 100 for a
	// pull of 200.
	EXPECT_LT(Scrolled(), -20);
	EXPECT_GT(Scrolled(), -100);
	player.Release();
	Wait(2s);
	EXPECT_EQ(Scrolled(), 0);

	// Normalized y is 1 at the top and 0 at the end.
	view->SetNormalizedPosition({0, 0});
	EXPECT_EQ(Scrolled(), 1800);
	view->content->DestroyChildren();
	Wait(2s);
	EXPECT_EQ(Scrolled(), 0);
	EXPECT_EQ(view->NormalizedPosition().y, 1);
	EXPECT_FALSE(view->Object().FindDescendant("thumb")->IsActive());
}

TEST_F(ScrollViewTest, MovesByWheelByBarAndToARowThatWasJustAdded)
{
	player.MoveTo(kGrip);
	player.TurnWheel(-1);
	InputFeed::LeavePointer();
	player.TurnWheel(-1);
	Wait(1s);
	EXPECT_EQ(Scrolled(), 180) << "also by touchpad after a finger has left the screen";

	player.Drag(PositionOf("thumb"), {PositionOf("thumb").x, 0});
	EXPECT_EQ(Scrolled(), 1800);
	// The new row moves the end to 2100 - 200 = 1900, and the call must reckon with that before
	// another frame has passed. Row 5 is then centred: its middle at 550 less half the view gives
	// 450.
	view->ScrollTo(AddRow());
	EXPECT_EQ(Scrolled(), 1900);
	view->ScrollTo(*view->content->Children()[5]);
	EXPECT_EQ(Scrolled(), 450);

	// Row 5 is in view at 450 already. Row 7 needs its lower edge, 800 - 200 = 600, and row 2 its
	// upper edge, 200.
	for (const auto& [row, place] : {std::pair(5, 450), {7, 600}, {2, 200}}) {
		view->Reveal(*view->content->Children()[row]);
		Wait(1s);
		EXPECT_EQ(Scrolled(), place) << "no further than it takes";
	}
}

TEST_F(ScrollViewTest, SnapsToARow)
{
	view->snap = true;
	view->inertia = false;
	Pull(130, 6);
	player.Release();
	Wait(1s);
	EXPECT_NEAR(Scrolled(), 150, 0.01);

	player.MoveTo(kGrip);
	player.TurnWheel(-0.2f);
	Wait(1s);
	// A turn of 0.2 is worth 18, and 168 is still nearest to 150, yet the wheel must carry the
	// view on to the next row.
	EXPECT_NEAR(Scrolled(), 250, 0.01);
}

TEST_F(ScrollViewTest, ScrollsSidewaysAndLeavesUpwardDragsToTheListAroundIt)
{
	SceneObject& shelf = Templates::InstantiateText(R"({"template": "widgets/sideways_scroll_view", "size": 204,
		"items": [{"size": 400}, {"size": 400}], "with": {"content": {"Row": {"spacing": 0, "padding": 0}}}})",
		view->content);
	shelf.SetSiblingIndex(0);
	ScrollView& inner = *shelf.GetComponent<ScrollView>();
	view->inertia = inner.inertia = false;
	Step(2);
	EXPECT_EQ(inner.NormalizedPosition().x, 0);

	player.Drag(kGrip, kGrip - Vector2{80, 0});
	player.MoveTo(kGrip);
	player.TurnWheel(-1);
	Wait(1s);
	// The drag brings 80 and the wheel 90, both taken by the inner view because the pointer lies
	// over it.
	EXPECT_NEAR(inner.content->localPosition.x, -170, 0.01);
	EXPECT_EQ(Scrolled(), 0);

	player.Drag(ScriptedPlayer::PositionOf(*shelf.FindDescendant("thumb")), {1280, 0});
	EXPECT_FLOAT_EQ(inner.content->localPosition.x, 196 - 800);
	player.Drag(kGrip, kGrip + Vector2{0, 80});
	EXPECT_NEAR(Scrolled(), 80, 0.01);
}
