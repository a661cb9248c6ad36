// The challenges that the shipped records and the services' settings make.

#include "menus/modes/modes_test.h"
#include "settings/setups/daily_challenge_roll.h"
#include "support/match/test_match.h"

#include <map>
#include <set>

namespace {

using DailyContent = ModesTest;

// With the AI on both sides.
bool ChallengerWins(const DailyChallengeRoll& roll, int day)
{
	PreparedMatch sides = roll.Prepare("challenger", {});
	sides.playerOne.isAIControlled = true;
	// The roll keeps the opponent's effects and the map with the challenger, so the other side
	// gets them by hand.
	sides.playerTwo.matchEffectIds = sides.playerOne.opponentMatchEffectIds;
	sides.playerTwo.mapId = sides.playerOne.mapId;
	HeadlessMatch match(
		{.setups = {sides.playerOne, sides.playerTwo}, .gameInfo = {.GameType = GameType::DailyChallenge}, .seed = day});
	// The limit turns a match that never ends into a failure that names the day, not a test that
	// hangs.
	for (int second = 0; second < 5000 && !match.sim.matchEnded; ++second) {
		// A person claims a goal that is reached; the AI would not.
		match.Side(0).PlayerProgressTurn();
		match.Tick(1);
	}
	EXPECT_TRUE(match.sim.matchEnded) << "day " << day;
	return match.Events<EndMatchEvent>().at(0).endMatchWinner == EndMatchWinner::Player0;
}

TEST_F(DailyContent, TwoYearsBringEveryDeckAndTwistAndEachTwistCanBeWon)
{
	// A fixed range, 20000 to 20729, so the result does not depend on the day the test runs.
	constexpr int kFirstDay = 20'000;
	const DailyChallengeSettings& settings = SkuSettings::Current().DailyChallenge;
	DailyChallengeRoll::ReportMissingEntries(settings);

	struct Tally {
		int days = 0;
		int wins = 0;
	};
	std::map<std::string, Tally> twists;
	std::set<const StarterDeckData*> decks;
	for (int day = kFirstDay; day < kFirstDay + 730; ++day) {
		// Throws if a day has no challenge, so a gap in the two years fails the test.
		const DailyChallengeRoll roll = DailyChallengeRoll::Of(settings, day).value();
		// Decks are told apart by the address of their record, so one that comes again adds
		// nothing.
		decks.insert(roll.playerDeck);
		Tally& tally = twists[roll.effects->matchEffectName];
		++tally.days;
		tally.wins += ChallengerWins(roll, day);
	}

	const DailyChallengeData& content = AllData::Get().dailyChallengeData;
	EXPECT_EQ(decks.size(), content.decks.size());
	EXPECT_EQ(twists.size(), content.matchEffects.size());
	// The division rounds down: a twist with 30 days needs more than 7 wins, so 8, and one with 3
	// days needs a single win.
	for (const auto& [name, tally] : twists)
		EXPECT_GT(tally.wins, tally.days / 4) << name;
}

} // namespace
