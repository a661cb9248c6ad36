/*
 * Checks everything that travels over the board: shots, attacking plimps, aiming monkeys and drag
 * hints. Most tests play an event and then measure positions or elapsed game time. Speed is judged
 * against a first, unhurried run in the same test, so the checks don't depend on the shipped
 * durations.
 */
#include "ingame_ui/board/board_test.h"
#include "ingame_ui/board/drag_anim_object.h"
#include "ingame_ui/board/projectile.h"
#include "ingame_ui/units/hero_ui.h"
#include "simbridge/events/combat_events.h"

namespace {

using Translations = DisplayTest;
using Travel = BoardTest;

TEST_F(Translations, AddUpAsideOfTheTravelUnlessTheyApplyToThemselves)
{
	LoadObjects(R"({"name": "ball",
		"CurvePositionOffset": {"axis": "XY", "curve": [[0, 1]]}, "CurvePositionOffset#2": {"axis": "Y", "curve": [[0, 2]]},
		"CurveScaleOffset": {"axis": "Y", "curve": [[0, 2]]}, "CurveScaleOffset#2": {"axis": "YZ", "curve": [[0, 3]]},
		"children": [{"name": "spark", "CurvePositionOffset": {"applyToSelf": true, "axis": "Z", "curve": [[0, 9]]}}]})");
	SceneObject& ball = Find("ball");
	// Halfway from 0 to 8 gives x = 4. The offsets on Y add up to 1 + 2 = 3, and the X offset of 1
	// is turned sideways to the flight, which here is -z. Scales multiply instead: Y is 2 * 3 = 6
	// and Z is 3. The spark applies its offset to itself, so the ball's path doesn't include the
	// 9.
	TravelTranslations(ball, Search::ActiveOnly).Move(ball, {}, {8, 0, 0}, 0.5f);
	EXPECT_TRUE(Near(ball.WorldPosition(), {4, 3, -1}));
	EXPECT_TRUE(Near(ball.localScale, {1, 6, 3}));
	EXPECT_TRUE(Near(Find("spark").localPosition, {0, 0, 9}));
}

TEST_F(Travel, AShotFollowsItsTargetAndHoldsTheNextRecordUntilItLands)
{
	const auto& pebble = dynamic_cast<const ProjectileArtData&>(*AllData::Get().allArtData.allArtData.Find("Shot.Pebble"));
	Monkey& shooter = AddMonkey(0);
	Monkey& target = AddMonkey(1);
	Queue(CreateProjectileEvent{Own(), shooter.GetId(), target.GetId(), pebble.uniqueId});
	Step(3);
	const Ref<SceneObject> shot = Find("projectile");
	// The target moves while the shot is in the air, so the landing point checked below is the new
	// one.
	Field().MoveMonkey(target.GetId(), 4);

	Vector3 lastSeen;
	WaitUntil([&] {
		// The reference turns empty once the shot is destroyed, so the last position is kept while
		// it can still be read.
		lastSeen = shot ? shot->WorldPosition() : lastSeen;
		return Ui().IsIdle();
	});
	EXPECT_TRUE(Near(lastSeen, target.GetPosition(pebble.projectileTargetMarker), 0.05f));
	Step(2);
	EXPECT_FALSE(shot);
}

TEST_F(Travel, ShotsInARowAtOneTargetOrByOneThrowerFlyEverFaster)
{
	const int64_t pebble = AllData::Get().allArtData.allArtData.Find("Shot.Pebble")->uniqueId;
	const ObjectId shooter = AddMonkey(0).GetId(), other = AddMonkey(1).GetId();
	const ObjectId first = AddMonkey(2).GetId(), second = AddMonkey(3).GetId();
	// Returns the game time that playing the event took, which covers the flight because the shot
	// holds up the queue.
	const auto flight = [&](ObjectId from, ObjectId target) {
		const double start = Clock::Time();
		Play(CreateProjectileEvent{Own(), from, target, pebble});
		return Clock::Time() - start;
	};
	const double usual = flight(shooter, first);
	flight(other, first);
	// Same target as the shot before, then below the same thrower with another target: either is
	// enough to keep the row going.
	EXPECT_LT(flight(other, first), usual * 0.75);
	EXPECT_LT(flight(other, second), usual * 0.75);
	// Both thrower and target differ from the shot before, so the row ends and the usual time
	// returns.
	EXPECT_NEAR(flight(shooter, first), usual, 0.05);
	Wait(2s);
	// Thrower and target are both the same as last time, but the pause has ended the row.
	EXPECT_NEAR(flight(shooter, first), usual, 0.05);
}

TEST_F(Travel, AnAttackerWaitsShortOfTheHeroUntilTheDefenceIsOver)
{
	Plimp& plimp = AddPlimp(0);
	const HeroUI& hero = *Ui().opponentUI->heroUI;
	const auto distance = [&] { return Distance(plimp.Object().WorldPosition(), hero.GetPosition("CenterMarker")); };
	const float whole = distance();

	Play(PlimpTransitionToStagingEvent{Own(), plimp.GetId(), hero.GetId()});
	// The event returns while the plimp has hardly left, so the approach doesn't hold up the
	// records that follow.
	EXPECT_GT(distance(), whole * 0.9f);
	Wait(10s);
	// However long the defence takes, the plimp stops with about a fifth of the way left.
	EXPECT_NEAR(distance() / whole, 0.2, 0.07);
	Play(PlimpTransitionToTargetEvent{Own(), plimp.GetId(), hero.GetId()});
	EXPECT_LT(distance(), 0.05f);
}

TEST_F(Travel, AnAttackerLeavesItsLossesWhereTheyHappened)
{
	Plimp& plimp = AddPlimp(0);
	plimp.UpdateVariable(VariableId::CurrentHealth, 0, 0);
	Step();
	const Vector3 home = Find("amount").WorldPosition();
	Play(PlimpTransitionToStagingEvent{Own(), plimp.GetId(), Ui().opponentUI->heroUI->GetId()});
	Wait(500ms);
	// The comparison is exact: the amount may not drift at all while its plimp moves away.
	EXPECT_EQ(Find("amount").WorldPosition(), home);
}

TEST_F(Travel, PlimpsThatStrikeOneAfterTheOtherTravelEverFaster)
{
	const HeroUI& hero = *Ui().opponentUI->heroUI;
	const auto strike = [&](int place) {
		const ObjectId plimp = AddPlimp(place).GetId();
		const double start = Clock::Time();
		Play(PlimpTransitionToTargetEvent{Own(), plimp, hero.GetId()});
		return Clock::Time() - start;
	};
	const double usual = strike(0);
	strike(1);
	EXPECT_LT(strike(2), usual * 0.75);
	Wait(4s);
	EXPECT_NEAR(strike(3), usual, 0.05);
}

TEST_F(Travel, AnAttackEndsWithoutAHeroOrOnACurveThatFallsShort)
{
	Plimp& plimp = AddPlimp(0);
	EXPECT_TRUE(plimp.TransitionToStaging(nullptr).Succeeded());

	PlimpArtData art;
	// The curve ends at 0.3 and never reaches the target, so the attack has to end by the curve's
	// time, not by arrival.
	art.travelSpeedCurve = {{{0, 0}, {0.5f, 0.3f}}};
	const PlimpArtData* const shipped = std::exchange(plimp.artData, &art);
	const Task<> attack = plimp.TransitionToTarget(Ui().opponentUI->heroUI);
	Wait(1s);
	EXPECT_TRUE(attack.Succeeded());
	// The art is local to this test and the plimp outlives it, so the shipped data must be put
	// back before returning.
	plimp.artData = shipped;
}

TEST_F(Travel, AMonkeyAimsBetweenItsRecordsAndSurvivesAMissingTarget)
{
	Monkey& monkey = AddMonkey(2);
	const Plimp& behind = AddPlimp(1);
	Play(StartMonkeyDefendEvent{Own(), monkey.GetId(), behind.GetId(), 1});
	EXPECT_EQ(monkey.animator->GetFloat("AimAngle"), 90);
	EXPECT_TRUE(monkey.animator->GetBool("Ready"));
	const auto lean = [&] { return monkey.figure->Object().localRotation; };
	EXPECT_NE(lean(), Quaternion());
	EXPECT_EQ(monkey.GetVariable(VariableId::IsDefending), 1);
	Play(EndMonkeyDefendEvent{Own(), monkey.GetId(), behind.GetId()});
	EXPECT_FALSE(monkey.animator->GetBool("Ready"));
	EXPECT_EQ(monkey.GetVariable(VariableId::IsDefending), 0);
	Step(2);
	EXPECT_EQ(lean(), Quaternion());

	// First the attacker is unknown, then the target, and the cancel names no target. Each event
	// still has to finish and leave the monkey at rest.
	Play(StartMonkeyAttackEvent{Own(), NewId(), behind.GetId(), 2});
	Play(StartMonkeyAttackEvent{Own(), monkey.GetId(), NewId(), 3});
	Play(CancelAttackEvent{Own(), monkey.GetId(), {}});
	EXPECT_FALSE(monkey.animator->GetBool("Ready"));
}

TEST_F(Travel, AHintGoesToItsTargetInGameTimeAndIsGone)
{
	Monkey& target = AddMonkey(4);
	const Ref<DragAnimObject> hint = Templates::Instantiate("match/board/drag_hint").GetComponent<DragAnimObject>();
	hint->Init();
	hint->TravelToTarget(target);
	// Stops 50 ms before the end, when the hint is nearly there but still exists. The next 100 ms
	// carry it past the end.
	Wait(FromSeconds(hint->travelTime - 0.05));
	EXPECT_TRUE(Near(hint->Object().WorldPosition(), target.GetPosition(), 0.2f));
	Wait(100ms);
	EXPECT_FALSE(hint);
}

} // namespace
