// How the kinds of match differ, through a real set-up on the shipped records.

#include "cards/real_match.h"
#include "simbridge/model/premade_setups.h"

namespace {

using enum VariableId;

// Side 0 asks for more than any kind of match allows: a deck of one card, a consumable and more health.
MatchOptions Greedy(GameInfo gameInfo, bool againstAI, int seed)
{
	// The PocketFirework lookup below goes through AllData::Get(), so the shipped records have to
	// be in place before it.
	GameData::Shipped().Install();
	MatchOptions options = RealMatch::Options();
	options.gameInfo = std::move(gameInfo);
	options.seed = seed;
	options.stage = MatchOptions::Stage::Mulligan;
	options.setups[0].consumableIds = {{AllData::Get().allConsumableData.GetConsumableWithName("PocketFirework")->uniqueId}};
	// 99 is a mark to look for: the test takes a MaxHealth of exactly 99 as proof that the
	// override got through.
	options.setups[0].heroVariableOverrides = {{MaxHealth, 99}};
	options.setups[1].isAIControlled = againstAI;
	return options;
}

TEST(GameTypes, EachHasItsOwnLimitsTimersAndBeginner)
{
	struct Case {
		GameInfo game;
		bool againstAI, keepsDeck, keepsConsumable, keepsOverride;
	};
	using enum GameType;
	// clang-format off
	const Case cases[] = {
		// game                                         AI     deck   item   health
		{{Training},                                    true,  true,  false, false},
		{{Tutorial},                                    true,  false, false, true},
		{{Adventure, CampaignId::LancersBattleground},  true,  true,  true,  true},
		{{DailyChallenge},                              true,  true,  false, false},
		{{BossBattle},                                  true,  false, false, false},
		{{FakeRankedDuel},                              true,  false, false, false},
		{{RankedDuel},                                  false, false, false, false},
		{{PrivateMatch},                                false, false, false, false},
	};
	// clang-format on
	for (const Case& test : cases) {
		SCOPED_TRACE(ToString(test.game.GameType));
		bool secondSideEverBegins = false;
		// Between people, at least one of the six seeds must let side 1 begin; against the AI,
		// none may. The other expectations have to hold for each seed.
		for (int seed = 1; seed <= 6; ++seed) {
			HeadlessMatch match(Greedy(test.game, test.againstAI, seed));
			secondSideEverBegins |= match.sim.startingPlayer == 1;
			EXPECT_EQ(match.sim.playerInfos[0].deck.Cards.size() == 1, test.keepsDeck);
			EXPECT_EQ(match.Count<AddConsumableToPlayerBeltEvent>() > 0, test.keepsConsumable);
			EXPECT_EQ(match.HeroOf(0).GetInt(MaxHealth) == 99, test.keepsOverride);

			match.Tick(31);
			EXPECT_EQ(match.sim.matchStarted, !test.againstAI) << "only people are hurried through the mulligan";
			// A match against the AI is still in the mulligan here. Without this step, the missing
			// EndTurnEvent below could just mean that no turn had begun.
			match.sim.ConfirmHand(0);
			match.Tick(76);
			EXPECT_EQ(match.Count<EndTurnEvent>() > 0, !test.againstAI) << "and through their turns";
		}
		EXPECT_EQ(secondSideEverBegins, !test.againstAI);
	}
}

TEST(GameTypes, NoNumberIsDrawnForWhoBeginsAgainstTheAI)
{
	// Returns the number that the generator yields once the match has started, which shows how far
	// the start has moved it on. Both runs use seed 5, so equal results stand for equally many
	// draws.
	const auto drawsAfterStart = [](bool againstAI, int extraDraws) {
		MatchOptions options = Greedy(GameInfo::Training, againstAI, 5);
		options.stage = MatchOptions::Stage::MapOffered;
		HeadlessMatch match(options);
		for (int draw = 0; draw < extraDraws; ++draw)
			match.sim.random.Next();
		for (const int side : {0, 1}) {
			match.Side(side).PlayerConfirmMap(false, match.sim.activeMap->uniqueId);
			match.Side(side).PlayerReady();
		}
		match.Side(1).PlayerConfirmHand();
		EXPECT_EQ(match.Count<StartMatchEvent>(), 1);
		return match.sim.random.Next();
	};
	// If the start takes n draws against the AI, it takes n + 1 between people. One draw by hand
	// evens that out: 1 + n on the left, 0 + n + 1 on the right.
	EXPECT_EQ(drawsAfterStart(true, 1), drawsAfterStart(false, 0));
}

TEST(GameTypes, OnlyTheFirstStormIsAnnouncedAsSuch)
{
	RealMatch match;
	for (const int side : {0, 1})
		match.HeroOf(side).SetValue(EnableStorm, 1);
	match.PassTurns(12);
	const auto storms = match.Events<StormIncreasesStartEvent>();
	// This has to stop the test when it fails: front() needs an element, and a single storm could
	// not show that later ones come without the mark.
	ASSERT_GT(storms.size(), 1u);
	EXPECT_TRUE(storms.front().firstTime);
	EXPECT_EQ(std::ranges::count(storms, true, &StormIncreasesStartEvent::firstTime), 1);
}

} // namespace
