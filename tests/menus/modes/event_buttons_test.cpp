/*
 * Follows the posters of the ranked season and the boss battle through the life of their events.
 * SetUp opens the screen at a sufficient level and copies both active events; a test changes the
 * copies and Schedule puts them into the settings as the only events. The screen is already open
 * by then, so the posters have to follow the change by themselves.
 */
#include "menus/modes/modes_test.h"

namespace {

using std::chrono::days;
using testing::StartsWith;

class EventButtonsTest : public ModesTest {
protected:
	void SetUp() override
	{
		ModesTest::SetUp();
		ReachLevel(5);
		OpenModes(GameType::RankedSeason);
		season = *SkuSettings::GetActiveEvent<RankedSeasonEvent>();
		boss = *SkuSettings::GetActiveEvent<BossBattleEvent>();
	}

	// Makes these two the only events, both of that time from now.
	void Schedule(TimeSpan start, TimeSpan end)
	{
		// Both times count from the moment of the call, so a negative start means an event that is
		// already running.
		season.startDate = boss.startDate = {ZuvTimeUtil::OnlineTime() + start};
		season.endDate = boss.endDate = {ZuvTimeUtil::OnlineTime() + end};
		EditSettings([&](Sku& sku) {
			// The settings get copies of their own, so a later change to season or boss has no
			// effect until the next Schedule.
			sku.events.assign({std::make_shared<RankedSeasonEvent>(season), std::make_shared<BossBattleEvent>(boss)});
		});
		Step(2);
	}

	static bool BothShow(const std::string& name)
	{
		return IsShown("rankedGameMode/" + name) && IsShown("bossBattleGameMode/" + name);
	}

	RankedSeasonEvent season;
	BossBattleEvent boss;
};

TEST_F(EventButtonsTest, CountDownTheLastTenDaysAndWarnOnTheLast)
{
	Schedule(-1h, days(11));
	EXPECT_TRUE(BothShow("availableObject"));
	EXPECT_FALSE(IsShown("countdownObject"));

	Schedule(-1h, 30h + season.metadata.endGraceTime);
	// The countdown leaves out the grace time, so 30 hours remain, which is 1d 06:00:00. A moment
	// later it reads 05:59:5 and some last digit, which is left open.
	EXPECT_THAT(TextOf("rankedGameMode/countdownTimer"), StartsWith("Ends in 1d 05:59:5"));
	EXPECT_FALSE(IsShown("countdownWarning") || IsShown("availableObject"));

	Schedule(-1h, 23h);
	EXPECT_TRUE(BothShow("countdownWarning"));
}

TEST_F(EventButtonsTest, FollowAnEventFromBeforeItsStartToAfterItsEnd)
{
	season.metadata.endGraceTime = boss.metadata.endGraceTime = 10s;
	// Starts after 3 seconds, reads as ended from 10 because of the grace time, and is really over
	// at 20. The waits below land in each of these stretches.
	Schedule(3s, 20s);
	EXPECT_TRUE(BothShow("lockedObject"));
	EXPECT_THAT(TextOf("bossBattleGameMode/countdownTimer"), StartsWith("Starts in 00:00:0"));
	Wait(5s);
	EXPECT_FALSE(IsShown("lockedObject"));
	EXPECT_EQ(TextOf("currentBossStageText"), "Stage 1");

	// The event is still active in its grace time, which must not set off one refresh after another.
	Wait(6s);
	const size_t requests = wire->calls.size();
	Wait(5s);
	EXPECT_EQ(TextOf("bossBattleGameMode/countdownTimer"), "Ended");
	EXPECT_LE(wire->calls.size(), requests + 2);

	Wait(6s);
	EXPECT_TRUE(BothShow("comingSoonObject"));
}

TEST_F(EventButtonsTest, AFaultyEventOrAMissingReplyHoldsUpNoOtherPoster)
{
	const LogCapture log;
	season.metadata.tierSettings = boss.metadata.bossSettings = "unknown";
	season.metadata.seasonNumber = 9;
	wire->Hold("leaderboard/top");
	// With no life in the cache, showing the tab again has to ask the service, and that request is
	// the one held.
	EditSettings([](Sku& sku) { sku.GameEvents.Leaderboards.CacheLife = {}; });
	Schedule(-1h, days(2));
	Press("challengeToggle");
	Press("multiplayerToggle");
	// Makes sure a reply is really missing; otherwise the presses that follow would prove nothing.
	EXPECT_GT(wire->held, 0);
	PressFor("createPrivateMatchButton", MenuNames::DeckSelect);
	wire->Release();
	PressFor("backButton", MenuNames::GameModes);
	Wait(1s);
	EXPECT_TRUE(IsShown("joinPrivateMatchButton"));
}

TEST_F(EventButtonsTest, LeadToTheirScreensAndNoteWhatWasSeen)
{
	// Nothing has been pressed yet: opening the screen in SetUp was enough to note both events as
	// seen.
	EXPECT_EQ(Save().seenRankedSeason, season.id);
	EXPECT_EQ(Save().bossBattleSaveData.seenBossEventId, boss.id);
	const auto record = OpenModes(GameType::RankedDuel);
	PressFor("rankedGameMode", MenuNames::Ranked);
	PressFor("backButton", MenuNames::GameModes);
	// The press writes the poster's own type into the record the screen was opened with, which
	// held RankedDuel until then.
	EXPECT_EQ(record->gameType, GameType::RankedSeason);
	Press("bossBattleGameMode");
	EXPECT_EQ(record->gameType, GameType::BossBattle);
}

} // namespace
