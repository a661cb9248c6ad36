/*
 * Pins down the conventions of the math types: the order and sense of turns in degrees, what rays,
 * curves and eases return at their limits, and which JSON forms are read or refused. Rotated
 * vectors are compared with a tolerance, while results that must come out unchanged are compared
 * exactly.
 */
#include "engine/core/fields.h"
#include "engine/math/color.h"
#include "engine/math/curve.h"
#include "engine/math/geometry.h"
#include "support/near.h"
#include "support/support.h"

TEST(Quaternion, TurnsAboutZThenXThenY)
{
	EXPECT_TRUE(Near(Quaternion::FromEuler({0, 90, 0}) * Vector3::kForward, Vector3::kRight));
	EXPECT_TRUE(Near(Quaternion::FromEuler({90, 0, 0}) * Vector3::kForward, -Vector3::kUp));
	EXPECT_TRUE(Near(Quaternion::FromEuler({0, 0, 90}) * Vector3::kRight, Vector3::kUp));
	// Right turns to up about Z, up to forward about X and forward to right about Y. Another order
	// would end elsewhere.
	EXPECT_TRUE(Near(Quaternion::FromEuler({90, 90, 90}) * Vector3::kRight, Vector3::kRight));
}

TEST(Quaternion, GivesItsEulerAnglesBack)
{
	const std::pair<Vector3, Vector3> cases[] = {
		{{10, 20, 30}, {10, 20, 30}},
		{{-30, -90, 0}, {330, 270, 0}},
		{{-90, 180, -90}, {270, 90, 0}},
		{{90, 40, 10}, {90, 30, 0}},
	};
	for (const auto& [given, expected] : cases)
		EXPECT_TRUE(Near(Quaternion::FromEuler(given).Euler(), expected));
}

TEST(Quaternion, LooksAlongADirection)
{
	const Quaternion tilted = Quaternion::LookRotation({3, 0, 4}, {-4, 0, 3});
	EXPECT_TRUE(Near(tilted * Vector3::kForward, {0.6f, 0, 0.8f}));
	EXPECT_TRUE(Near(tilted * Vector3::kUp, {-0.8f, 0, 0.6f}));
	EXPECT_TRUE(Near(Quaternion::LookRotation(Vector3::kUp) * Vector3::kForward, Vector3::kUp));
	EXPECT_EQ(Quaternion::LookRotation({}), Quaternion{});
	EXPECT_NEAR(SignedAngle(Vector3::kForward, -Vector3::kRight, Vector3::kUp), -90, 1e-3);
}

TEST(Quaternion, InterpolatesTheShorterWayRound)
{
	const Quaternion from = Quaternion::FromEuler({0, 350, 0});
	const Quaternion to = Quaternion::FromEuler({0, 30, 0});
	EXPECT_NEAR(Angle(from, to), 40, 1e-3);
	// The short way is 40 degrees through 0, so halfway is 350 + 20 = 370, or 10.
	EXPECT_TRUE(Near(Slerp(from, to, 0.5f).Euler(), {0, 10, 0}));
	EXPECT_TRUE(Near(TurnTowards(from, to, 15).Euler(), {0, 5, 0}));
	// A step of 41 exceeds the 40 left and lands exactly on the target.
	EXPECT_EQ(TurnTowards(from, to, 41), to);
}

TEST(Ray, MeetsBoxesAndPlanesOnlyAhead)
{
	const Bounds box = {{0, 0, 5}, {2, 2, 2}};
	EXPECT_EQ(Ray{}.DistanceTo(box), 4);
	EXPECT_EQ((Ray{{0, 0, 5}}.DistanceTo(box)), 0);
	EXPECT_FALSE((Ray{{1.5f, 0, 0}}.DistanceTo(box)));
	EXPECT_FALSE((Ray{{0, 0, 7}}.DistanceTo(box)));
	EXPECT_FALSE((Ray{{}, {1, 0, 1}}.DistanceTo(box)));
	// Counted in lengths of the direction: a height of 6 falls by 2 each, so 3.
	EXPECT_EQ((Ray{{0, 6, 0}, {0, -2, 1}}.DistanceToPlane({}, Vector3::kUp)), 3);
	EXPECT_FALSE((Ray{{0, 6, 0}, {0, 2, 1}}.DistanceToPlane({}, Vector3::kUp)));
}

TEST(Curve, PassesThroughItsKeysWithoutOvershoot)
{
	const auto curve = FromJsonText<Curve>("[[0, 0], [1, 9], [3, 10], [4, 0]]");
	EXPECT_EQ(curve.Evaluate(-1), 0);
	EXPECT_EQ(curve.Evaluate(1), 9);
	EXPECT_EQ(curve.Evaluate(3.5f), 5);
	// Rising strictly up to the key at 3 rules out a swing above 10 on the way from 9.
	for (float time = 0; time < 3; time += 0.125f)
		EXPECT_LT(curve.Evaluate(time), curve.Evaluate(time + 0.125f)) << time;
	EXPECT_EQ(FromJsonText<Curve>(ToJsonText(curve)), curve);
	EXPECT_FLOAT_EQ(Curve::Linear().Evaluate(0.2f), 0.2f);
}

TEST(Ease, EveryKindGoesFromZeroToOneWithoutAJump)
{
	for (const Ease ease : EnumValues<Ease>()) {
		EXPECT_EQ(Eased(ease, -1), 0);
		EXPECT_EQ(Eased(ease, 2), 1);
		// A change of 0.02 over a step of 0.001 allows a slope of 20, but no jump.
		for (int step = 0; step < 1000; ++step)
			ASSERT_NEAR(Eased(ease, step / 1000.f), Eased(ease, (step + 1) / 1000.f), 0.02) << ToString(ease) << step;
	}
}

TEST(MathJson, HasShortFormsAndRefusesOthers)
{
	EXPECT_EQ(FromJsonText<Vector3>("2"), (Vector3{2, 2, 2}));
	EXPECT_EQ(FromJsonText<Insets>("[1, 2]"), (Insets{1, 2, 1, 2}));
	EXPECT_EQ(ToJsonText(FromJsonText<Color>(R"("#f80")")), R"("#ff8800ff")");
	// A green of 2 doesn't fit two hex digits, so it needs another form that reads back the same.
	EXPECT_EQ(FromJsonText<Color>(ToJsonText(Color{0.1f, 2, 0, 1})), (Color{0.1f, 2, 0, 1}));

	for (const char* wrong : {R"("#12345")", R"("#12345g")", R"("red")", "null", "[1, 2]"})
		EXPECT_THROW(FromJsonText<Color>(wrong), JsonError) << wrong;
	EXPECT_THROW(FromJsonText<Vector2>(R"({"x": 1, "y": 2})"), JsonError);
	EXPECT_THROW(FromJsonText<Curve>("[[1, 0], [1, 1]]"), JsonError);
}
