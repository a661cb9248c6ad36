/*
 * Checks how a thrown ball takes its marker, speed and side swing, first on a lone ball built from
 * inline data, then in a running match where one card throws several. The second test polls the
 * field while the match plays and notes where each newly found ball is first seen.
 */
#include "data/all_data.h"
#include "data/art.h"
#include "ingame_ui/board/board_test.h"
#include "ingame_ui/board/solenne_ball.h"
#include "ingame_ui/input/client_ui.h"
#include "simulation/match.h"
#include "support/screen/match_screen_test.h"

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
	// With these numbers the trigger count 2 ends up in the marker name, and the travel time
	// halves from 1 to 0.5.
	EXPECT_EQ(ball.GetEjectMarker(), "Ball2");
	EXPECT_EQ(ball.GetProjectileTravelTime(), 0.5f);

	// The ball starts one unit behind the thrower. The wide curve has a single key, so it gives 3
	// at any moment, and from here it swings to -3.
	object.SetWorldPosition(thrower.Object().ToWorld({0.1f, 0, -1}));
	ball.TravelToTarget(nullptr, "", 1);
	EXPECT_NEAR(object.WorldPosition().y, -3, 0.01);
}

using ThrownCards = MatchScreenTest;

TEST_F(ThrownCards, TheCogsOfOneCardLeaveOneAfterAnotherFromPlacesOfTheirOwn)
{
	StartMatch(MatchSetup::Between(1, "Harrow", "Pyralis"));
	const auto& drizzlet = dynamic_cast<const PlimpCardData&>(*AllData::Get().allCardsData.GetCardWithId(CardId::Drizzlet));
	for (int plimp = 0; plimp < 3; ++plimp) {
		auto& target = Sim().Create<Simulation::Plimp>(Opponent(), Cosmetics());
		target.SetData(drizzlet, {});
		Opponent().playField->AddPlimp(target, 0, -1);
	}
	Me().SetPlayerGold(10);
	Me().AddCardToHand(CardId::LooseCog);
	Me().hand->cards.back()->SetValue(VariableId::RepeatCount, 5);
	Me().CompileAndSendAvailableActions();
	WaitUntilIdle();
	Bridge().PlayCard(Me().hand->cards.back()->id, -1, ObjectId::Default, -1);

	std::vector<Vector3> starts;
	Ref<SolenneBallProjectile> cog;
	const SceneObject& field = Ui().clientUI->playFieldUI->Object();
	WaitUntil([&] {
		auto* found = field.FindBelow<SolenneBallProjectile>();
		// A poll finds one ball at a time, so a start is noted only when the ball differs from
		// that of the poll before.
		if (found && found != cog)
			starts.push_back(found->Object().WorldPosition());
		cog = found;
		// The screen may still be idle before the first cog appears, so idleness counts only once
		// a start is noted.
		return !starts.empty() && screen->IsIdle();
	});
	ASSERT_GE(starts.size(), 4u);
	// Each start is compared exactly with the whole list, so a count of 1 means it matched only
	// itself.
	for (size_t first = 0; first < starts.size(); ++first)
		EXPECT_EQ(std::ranges::count(starts, starts[first]), 1) << first;
}

} // namespace
