/*
 * Checks what the board shows while units arrive, make room, die and are replaced. Events go in
 * through Queue and Play, where Play also works off what was queued before it, and the tests then
 * compare the units' positions and indices with the slots. A unit's boardPosition is where it is
 * meant to stand and can be read at once, whereas its place in the world needs time to catch up.
 * Several tests hold a Ref to see when an object is really gone.
 */
#include "engine/graphics/camera.h"
#include "engine/graphics/line.h"
#include "ingame_ui/board/board_test.h"
#include "ingame_ui/units/hero_ui.h"
#include "ingame_ui/units/trap.h"

namespace {

using PlayFieldView = BoardTest;

TEST_F(PlayFieldView, MonkeysOnlySeemToMakeRoomForADraggedCard)
{
	Monkey& first = AddMonkey(1);
	Monkey& second = AddMonkey(2);
	Play(AddMonkeyBlockerEvent{.playerNumber = Own(), .blockerDataId = kChimney, .blockerId = NewId(), .index = 3});
	const Ref<Placeholder> card = Drag(CardId::Deckhand);

	Field().UpdateMonkeyPlaceholder(card->uniqueId, Slot(1));
	Wait(500ms);
	EXPECT_TRUE(Near(card->Object().WorldPosition(), Slot(1)));
	// Slot 3 is blocked, so moving up would shift both monkeys. Moving the first one down to slot
	// 0 shifts one.
	EXPECT_TRUE(Near(first.Object().WorldPosition(), Slot(0)));
	EXPECT_TRUE(Near(second.Object().WorldPosition(), Slot(2)));
	// The index stays as the match has it, since the card hasn't been played and may still be
	// taken back.
	EXPECT_EQ(first.boardIndex, 1);

	// A tenth of the way from slot 3 to slot 4 is nearest to 3, where the chimney stands.
	Field().UpdateMonkeyPlaceholder(card->uniqueId, Lerp(Slot(3), Slot(4), 0.1f));
	EXPECT_EQ(card->GetBoardIndex(), 4) << "the nearest slot is blocked";

	Field().UpdateMonkeyPlaceholder(card->uniqueId, Slot(1));
	Field().HideCardPlaceholder(card->uniqueId, 0);
	EXPECT_FALSE(card);
	EXPECT_EQ(first.boardPosition, Slot(1));
}

TEST_F(PlayFieldView, APlayedMonkeyAndItsPlaceholderTakeOneSlotBetweenThem)
{
	for (const int slot : {0, 1, 2})
		AddMonkey(slot);
	const Ref<Placeholder> played = Drag(CardId::Deckhand);
	Field().UpdateMonkeyPlaceholder(played->uniqueId, Slot(3));
	// The placeholder lives on for 2 s and overlaps with the monkey that arrives in its slot.
	Field().HideCardPlaceholder(played->uniqueId, 2);
	Monkey& arrived = AddMonkey(3);

	Field().UpdateMonkeyPlaceholder(Drag(CardId::Deckhand).uniqueId, Slot(3));
	// Both move to slot 4 together. Counted apart, they and the new card would need six slots with
	// the other three monkeys, and the row has five.
	EXPECT_EQ(arrived.boardPosition, Slot(4));
	EXPECT_EQ(played->GetBoardIndex(), 4);
	Wait(2100ms);
	EXPECT_FALSE(played);
}

TEST_F(PlayFieldView, AKilledUnitKeepsItsPlaceUntilItsRemovalHasRunOut)
{
	const Ref<Plimp> front = AddPlimp(0);
	Plimp& behind = AddPlimp(1);
	const ObjectId id = front->GetId();
	// The plimp with no delay left counts with its health, while the one behind it has a delay of
	// 1 and adds nothing.
	EXPECT_EQ(Field().GetPlimpDamage(), front->GetInt(VariableId::CurrentHealth));

	Play(DiedEvent{Own(), id});
	Play(RemovedEvent{Own(), id});
	// The dead plimp is off the list and does no damage at once, but the one behind keeps index 1
	// until the removal has run out.
	EXPECT_EQ(Field().Plimps(), std::vector{&behind});
	EXPECT_EQ(Field().GetPlimpDamage(), 0);
	EXPECT_EQ(behind.boardIndex, 1);

	Wait(FromSeconds(front->artData->expireTime + 0.5));
	EXPECT_FALSE(front);
	EXPECT_EQ(Ui().GetTarget(id), nullptr);
	EXPECT_TRUE(Near(behind.Object().WorldPosition(), Field().plimpAnchors[0]));
}

TEST_F(PlayFieldView, RemovalsAndPlaceholdersThatOutliveTheScreenEndQuietly)
{
	const ObjectId trap = NewId();
	Play(AddTrapToPlayFieldEvent{.playerNumber = Own(), .trapId = trap, .trapDataId = kWashingLine, .playFieldIndex = 2});
	EXPECT_TRUE(Near(Field().GetTrap(trap)->Object().WorldPosition(), Field().plimpAnchors[2]));
	for (const ObjectId id : {AddMonkey(0).GetId(), AddPlimp(1).GetId(), trap})
		Queue(RemovedEvent{Own(), id});
	Field().HideCardPlaceholder(Drag(CardId::Deckhand).uniqueId, 2);
	// Two frames let the removals begin, and then the screen closes under them. The wait outlasts
	// the placeholder's 2 s, so that whatever was still pending comes due without its screen.
	Step(2);
	CloseScreen();
	Wait(3s);
}

TEST_F(PlayFieldView, AReplacedMonkeyMakesWayWhileTheNextOneArrives)
{
	const Ref<Monkey> old = &AddMonkey(2);
	Queue(ReplaceMonkeyEvent{Own(), old->GetId()});
	Queue(RemovedEvent{Own(), old->GetId()});
	Step(3);
	// The old monkey's removal must not hold up the queue: it has left the list but is still to be
	// seen when the next one arrives.
	EXPECT_TRUE(Ui().IsIdle());
	EXPECT_TRUE(Field().Monkeys().empty());
	ASSERT_TRUE(old && old->Object().IsActive());

	Monkey& next = AddMonkey(2);
	SaveScreenshot("replaced");
	// Both stand in the same slot, and the pointer has to find the new one.
	EXPECT_EQ(Pointer::ObjectAt(ScriptedPlayer::PositionOf(next.Object()))->FindAbove<Monkey>(), &next);
	Wait(FromSeconds(next.artData->expireTime));
	EXPECT_FALSE(old);
}

TEST_F(PlayFieldView, RecordsAboutUnknownUnitsAreSkipped)
{
	const ObjectId nobody = NewId();
	Queue(MoveMonkeyEvent{Own(), nobody, 2});
	Queue(ReplaceMonkeyEvent{Own(), nobody});
	Queue(DiedEvent{Own(), nobody});
	Queue(ExpiredEvent{Own(), nobody});
	// Being played last, this also runs the four events queued before it.
	Play(RemovedEvent{Own(), nobody});
	EXPECT_TRUE(Field().GetAllMonkeys().empty());
}

TEST_F(PlayFieldView, WhatArrivesBesideTheBoardLeavesNothingOnIt)
{
	const size_t before = Field().Object().Children().size();
	const LogCapture log;
	// Each index lies just off the board or beyond: the row ends at slot 4 and the track runs from
	// 0 to 7.
	Queue(AddMonkeyToPlayFieldEvent{
		.playerNumber = Own(), .uniqueDataId = CardId::Deckhand, .id = NewId(), .playFieldPosition = 7, .silent = true});
	Queue(AddTrapToPlayFieldEvent{.playerNumber = Own(), .trapId = NewId(), .trapDataId = kWashingLine, .playFieldIndex = -1});
	Play(AddPlimpBlockerEvent{.playerNumber = Own(), .blockerDataId = kBarrier, .blockerId = NewId(), .index = 8});
	EXPECT_EQ(log.Count("The board has no place"), 3);
	// An object created before its place was checked would show up as an extra child.
	EXPECT_EQ(Field().Object().Children().size(), before);
}

TEST_F(PlayFieldView, HoveringLeavesOneUnitBeforeItEntersTheNext)
{
	Monkey& monkey = AddMonkey(1);
	const Ref<Plimp> plimp = AddPlimp(1);
	std::vector<int> heard;
	// Entering is noted as the id and leaving as its negative, so one list shows the order of
	// both.
	Field().onHoveredOverCard.Add([&](ObjectId id, const auto&...) { heard.push_back(id.value); });
	Field().onHoveredOffCard.Add([&](ObjectId id) { heard.push_back(-id.value); });

	for (const Vector3 place : {monkey.GetPosition(), plimp->GetPosition()}) {
		player.MoveTo(InGameUI::GetActiveCamera()->WorldToScreenPoint(place).XY());
		Wait(500ms);
	}
	const int first = monkey.GetId().value, second = plimp->GetId().value;
	EXPECT_EQ(heard, (std::vector{first, -first, second}));

	// A finger that has left the screen points at nothing.
	InputFeed::LeavePointer();
	Step();
	EXPECT_EQ(heard.back(), -second);
	player.MoveTo(InGameUI::GetActiveCamera()->WorldToScreenPoint(plimp->GetPosition()).XY());
	EXPECT_EQ(heard.back(), second);

	Play(DiedEvent{Own(), plimp->GetId()});
	Step();
	// A unit that dies under a resting pointer must still be left, or the field would keep
	// pointing at it.
	EXPECT_EQ(heard.back(), -second);
	EXPECT_EQ(Field().hoveredCard, nullptr);
	// The listeners write to a local list that ends with this test, before the fixture and its
	// screen do.
	Field().onHoveredOverCard.Clear();
	Field().onHoveredOffCard.Clear();
}

TEST_F(PlayFieldView, EveryOwnUnitAndTheHeroAnswerAPress)
{
	const std::vector<Target*> own = {&AddMonkey(1), &AddPlimp(1), Ui().clientUI->heroUI.Get()};
	const std::vector<Target*> far = {Ui().opponentUI->heroUI.Get()};
	Wait(1s);
	const auto moves = [&](const Target& view) {
		const SceneObject& jolt = *view.GetRoot("").FindDescendant("jolt");
		player.MoveTo(InGameUI::GetActiveCamera()->WorldToScreenPoint(view.GetPosition()).XY());
		player.Press();
		Step();
		// The press shows on the "jolt" child as a change of scale or turn, whichever the unit
		// uses. The wait after the release brings it back to rest, so that the next check doesn't
		// see the old motion.
		const bool moved = jolt.localScale != Vector3::kOne || jolt.localRotation != Quaternion();
		player.Release();
		Wait(1s);
		return moved;
	};
	for (const Target* view : own)
		EXPECT_TRUE(moves(*view)) << view->GetName();
	for (const Target* view : far)
		EXPECT_FALSE(moves(*view)) << view->GetName();
}

TEST_F(PlayFieldView, TheAimEndsOnAValidTargetAndOtherwiseIsBroken)
{
	const Vector3 pointer = {3, 0, 1}, target = {2, 0.5f, 2};
	Field().SetTargetingMarkerPositions(true, {}, pointer, target);
	EXPECT_TRUE(Near(Field().line->points.back(), target));
	EXPECT_FALSE(Field().line->dashed);
	// The marker takes x and z from the target but lies at a height of 0.1, while the line ends at
	// the target's own height of 0.5.
	EXPECT_TRUE(Near(Field().targettingObject->WorldPosition(), {2, 0.1f, 2}));
	EXPECT_TRUE(Field().targettingObject->IsActive());

	Field().SetTargetingMarkerPositions(false, {}, pointer, target);
	EXPECT_TRUE(Near(Field().line->points.back(), pointer));
	EXPECT_TRUE(Field().line->dashed);
	EXPECT_FALSE(Field().targettingObject->IsActive());
}

} // namespace
