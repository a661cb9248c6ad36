/*
 * Checks the geometry of the plimp track and how plimps move along it, queue and change groups.
 * The geometry is read straight from anchors and paths, while the movement tests add pieces, let
 * time pass and compare indices, positions and groups.
 */
#include "ingame_ui/board/board_test.h"
#include "ingame_ui/board/delay_group.h"

namespace {

using Track = BoardTest;

TEST_F(Track, TheFarSideIsTheMirrorImageOfTheNearOne)
{
	EXPECT_TRUE(Near(Field().plimpAnchors[0], {-2.5f, 0, -1.6f}));
	EXPECT_TRUE(Near(Field().plimpAnchors[4], {-3.8f, 0, 3.2f}));
	for (size_t i = 0; i < Field().plimpAnchors.size(); ++i)
		EXPECT_TRUE(Near(FarField().plimpAnchors[i], Field().plimpAnchors[i] * Vector3{-1, 1, 1}));
	// Mirroring flips x alone. The monkey's forward must be turned to match, so on the far side it
	// points along -x.
	EXPECT_TRUE(Near(FarField().monkeyAnchors[4]->WorldPosition(), Slot(4) * Vector3{-1, 1, 1}));
	EXPECT_TRUE(Near(FarField().monkeyAnchors[4]->WorldRotation() * Vector3::kForward, {-1, 0, 0}));
}

TEST_F(Track, APathIsTheSameBendInBothDirections)
{
	const PlimpGroupingController& group = *Field().plimpDelayGroups[0];
	const SplineClone there = group.BuildPlimpPath(3, 5), back = group.BuildPlimpPath(5, 3);
	ASSERT_EQ(there.points.size(), 7u);
	// Place 4 lies midway between 3 and 5, so the path has to pass its anchor at half progress.
	EXPECT_TRUE(Near(SplineEx::GetPoint(there, 0.5f), MathUtils::FlattenedV2(Field().plimpAnchors[4])));
	for (const float progress : {0.f, 0.05f, 0.3f, 1.f})
		EXPECT_TRUE(Near(SplineEx::GetPoint(there, progress), SplineEx::GetPoint(back, 1 - progress))) << progress;
	// A path from a place to itself stays on that anchor at any progress.
	EXPECT_TRUE(Near(SplineEx::GetPoint(group.BuildPlimpPath(2, 2), 0.4f), MathUtils::FlattenedV2(Field().plimpAnchors[2])));
}

TEST_F(Track, ADraggedPlimpQueuesByItsDelayAndHandsItsPlaceOver)
{
	Plimp& slow = AddPlimp(2);
	AddPlimp(1);
	// With a delay of 1 the card lines up at index 1, while the slower plimp keeps its own anchor
	// at 2.
	Placeholder& card = Drag(CardId::Puffling, {{VariableId::CurrentDelay, 1}});
	Wait(500ms);
	EXPECT_EQ(card.GetBoardIndex(), 1);
	EXPECT_TRUE(Near(slow.Object().WorldPosition(), Field().plimpAnchors[2]));

	// Passing the card's id lets the new plimp take over the place held for it, so nobody behind
	// has to move back.
	EXPECT_EQ(AddPlimp(1, card.uniqueId).boardIndex, 1);
	EXPECT_EQ(slow.boardIndex, 2);
}

TEST_F(Track, APlimpStaysUnderABlockerThatLandsOnIt)
{
	Plimp& caught = AddPlimp(0);
	Plimp& next = AddPlimp(1);
	Play(AddPlimpBlockerEvent{.playerNumber = Own(), .blockerDataId = kBarrier, .blockerId = NewId(), .index = 0});
	Play(RemovedEvent{Own(), caught.GetId()});
	EXPECT_EQ(caught.boardIndex, 0);
	// Long enough for the next plimp to move up, which it must not do while the caught one holds
	// index 0.
	Wait(2s);
	EXPECT_EQ(next.boardIndex, 1);
}

TEST_F(Track, APlimpThatIsSentOnAgainDoesNotLeap)
{
	const PlimpGroupingController& group = *Field().plimpDelayGroups[0];
	Plimp& plimp = AddPlimp(2);
	plimp.SetPath(group.BuildPlimpPath(6, 5));
	Wait(50ms);
	const Vector3 before = plimp.Object().WorldPosition();
	// The new path begins at place 5, which the plimp may not have reached after 50 ms, so it must
	// not be set straight onto that start.
	plimp.SetPath(group.BuildPlimpPath(5, 4));
	Step();
	EXPECT_TRUE(Near(plimp.Object().WorldPosition(), before, 0.5f));
}

TEST_F(Track, APlimpChangesItsGroupAMomentAfterItsDelay)
{
	Plimp& plimp = AddPlimp(2);
	PlimpGroupingController* const before = plimp.groupingController;
	ASSERT_NE(before, nullptr);
	EXPECT_EQ(AddPlimp(3).groupingController, nullptr);

	plimp.UpdateVariable(VariableId::CurrentDelay, 1, -1);
	// The old group still holds after 300 ms and has to be empty after 500 ms, so the change falls
	// between the two.
	Wait(300ms);
	EXPECT_EQ(plimp.groupingController, before);
	Wait(200ms);
	EXPECT_TRUE(before->IsEmpty());
	EXPECT_EQ(plimp.groupingController, AddPlimp(1).groupingController.Get());
}

TEST_F(Track, APlimpThatIsRemovedWhileItWaitsJoinsNoOtherGroup)
{
	Plimp& plimp = AddPlimp(2);
	PlimpGroupingController& group = *plimp.groupingController;
	group.PrepareToRemovePlimp(plimp);
	EXPECT_TRUE(group.TryRemovePlimp(plimp));

	// The layout would group it again, as it never does one that has left the field.
	Field().SetEnabled(false);
	// Outlasts the moment after which a waiting plimp would otherwise change groups.
	Wait(1s);
	EXPECT_EQ(plimp.groupingController, nullptr);
}

} // namespace
