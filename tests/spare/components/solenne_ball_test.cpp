/*
 * Sets a ball up from its art and its thrower, then checks its marker, its travel time and the
 * sideways swing of its path.
 */
#include "data/art.h"
#include "ingame_ui/board/board_test.h"
#include "spare/components/solenne_ball.h"

namespace {

using SolenneBall = BoardTest;

TEST_F(SolenneBall, ABallFliesFasterAmongManyAndSwingsWideFromBehind)
{
	Monkey& thrower = AddMonkey(0);
	thrower.AddOrUpdateVariable(VariableId::TriggerCount, 2);
	thrower.AddOrUpdateVariable(VariableId::RepeatCount, 4);
	ProjectileArtData art;
	art.projectileEjectMarker = "Ball";
	art.projectileTravelTime = 1;
	SceneObject& object = Templates::InstantiateText(R"({"SolenneBallProjectile": {"speedIncreasePerBall": 0.25},
		"SolenneBallPositionOffset": {"axis": "Y", "wideCurve": [[0, 3]]}})");
	auto& ball = *object.GetComponent<SolenneBallProjectile>();
	ball.Init(art);
	ball.SetFrom(thrower);
	// The marker gets the TriggerCount of 2 appended. The 0.5 s fits a speed of 1 + 4 * 0.25 = 2,
	// which halves the art's one second.
	EXPECT_EQ(ball.GetEjectMarker(), "Ball2");
	EXPECT_EQ(ball.GetProjectileTravelTime(), 0.5f);

	// The start lies behind the thrower, at -1 on its z axis, where the wide curve's value of 3
	// applies and moves the ball to -3 on Y.
	object.SetWorldPosition(thrower.Object().ToWorld({0.1f, 0, -1}));
	ball.TravelToTarget(nullptr, "", 1);
	EXPECT_NEAR(object.WorldPosition().y, -3, 0.01);
}

} // namespace
