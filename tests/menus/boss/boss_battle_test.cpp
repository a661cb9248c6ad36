/*
 * Plays the boss event through its real screens and checks what the player sees, is paid and has
 * claimed. The first fixture boots to the main menu and keeps the active event; its helpers open
 * the boss's screen, fight with a chosen score and click through the rewards. Scores of other
 * players are written straight to the leaderboard service, and a stage falls when the global sum
 * reaches its threshold. The wire counts, loses or holds requests, to show what a claim does when
 * its reply fails. A second fixture builds on the first for the ranking lists.
 */
#include "menus/boss/boss_battle.h"

#include "common/time/timer.h"
#include "engine/ui/scroll_view.h"
#include "local_services/matches/leaderboards.h"
#include "menus/common/navigation.h"
#include "menus/common/open_records.h"
#include "menus/framework/menu_manager.h"
#include "settings/document/sku_settings.h"
#include "simbridge/client/client_bridge.h"
#include "simulation/match/match_simulator.h"
#include "simulation/objects/hero.h"
#include "support/game/game_test.h"
#include "user/game.h"
#include "user/wallets/currency_manager.h"
#include "user/zuv_player.h"

#include <gmock/gmock.h>

using namespace BossBattleLeaderboardHandler;
using testing::ElementsAre;

namespace {

constexpr const char* kClaim = "zuv/boss/claimStage";

class BossBattleTest : public GameTest {
protected:
	void SetUp() override
	{
		BootToMainMenu();
		event = SkuSettings::GetActiveEvent<BossBattleEvent>();
	}

	static std::string TextOf(std::string_view path) { return Find<Text>(path).GetText(); }
	static int Coins() { return Player().PlayerCurrencyManager->GetCurrency("DuziviRudid"); }
	// Counts stages from 0 and gives -1 while none is claimed, whereas the titles on screen count
	// from 1.
	int ClaimedStage() const { return Save().bossBattleSaveData.GetLastCompletedStage(event->id); }
	Local::Leaderboards& Boards() const { return Services().Get<Local::Leaderboards>(); }

	// By players elsewhere.
	void AddToGlobalScore(int64_t score) const { Boards().AddToSum(GetGlobalLeaderboardId(event->id), score); }

	// The battle button stays hidden until the global score has arrived, so waiting for the screen
	// alone would be too early.
	void WaitForBoss()
	{
		WaitForScreen(MenuNames::BossBattle);
		WaitUntil([] { return IsShown("battleButton"); });
		Wait(1s);
	}

	// Old boards are forgotten.
	void Open()
	{
		// Leaves the screen first if it is up, so that it is built anew and asks for the score
		// again.
		if (IsOnScreen(MenuNames::BossBattle)) {
			Press("backButton");
			WaitForScreen(MenuNames::MainMenu);
		}
		PassTime(1h);
		GoTo(MenuNames::BossBattle, std::make_shared<BossBattleMenuData>(event));
		WaitForBoss();
	}

	// Goes through whatever is revealed, and gives the titles of the stages that were told as beaten.
	std::vector<std::string> PressOnUntil(const std::function<bool()>& isDone)
	{
		std::vector<std::string> beaten;
		// At most 100 rounds of half a second, so a screen that never finishes fails the check
		// below instead of hanging the test.
		for (int presses = 0; presses < 100 && !isDone(); ++presses) {
			// Read before the click that closes the popup. Each round that finds it open adds its
			// title.
			if (IsShown("bossDefeatPopup"))
				beaten.push_back(TextOf("bossDefeatPopup/heading"));
			// The order is the priority: one click a round, on the first of these that is shown.
			const std::array names = {
				"summary/confirmButton", "skipAll", "bossDefeatPopup/confirmButton", "nextBtn", "confirmBtn", "skipBtn"};
			if (const auto shown = std::ranges::find_if(names, IsShown); shown != names.end())
				Click(*shown);
			Wait(500ms);
		}
		EXPECT_TRUE(isDone());
		return beaten;
	}

	std::vector<std::string> SeeRewards()
	{
		// Rewards need a moment to appear. Without the wait the condition below could hold at once
		// and the list come back empty.
		Wait(1s);
		return PressOnUntil([] { return !IsShown("rewardPanel") && !IsShown("bossDefeatPopup"); });
	}

	// From the boss's screen to the match and back.
	void Fight(int score, Ending ending)
	{
		Press("battleButton");
		Press("confirmDeckButton");
		PlayToMulligan();
		MatchSimulator& rules = RulesOfMatch();
		const int self = Game::Instance()->Bridge->GetClientPlayerNumber();
		// Sets the score outright, so the sums in the tests do not depend on how the match is
		// played.
		rules.GetPlayer(self).hero->SetValue(VariableId::PlayerScore, score);
		Hero& boss = *rules.GetPlayer(1 - self).hero;
		// A boss regains its health when a new phase begins, so it is put in its last one before
		// the match is ended.
		boss.SetValue(VariableId::CurrentBossPhase, boss.GetInt(VariableId::MaxBossPhase));
		PlayMatch(ending, 1);
		Press("exitBtn");
		// Titles met on the way back are dropped; what the boss's screen itself reveals is left
		// for SeeRewards().
		PressOnUntil([] { return IsOnScreen(MenuNames::BossBattle); });
		WaitForBoss();
	}

	std::shared_ptr<const BossBattleEvent> event;
};

TEST_F(BossBattleTest, TheWholeEventByOnePlayerWithARestartInBetween)
{
	Give({{"Levels", {{"CurrentLvl", 5}}}});
	Open();
	EXPECT_EQ(TextOf("bossStageName"), "Dread Plimp, stage 1");
	EXPECT_TRUE(IsShown("dailyRewardObject"));
	const int coins = Coins();

	// A defeat counts too, and the day's first blow pays.
	Fight(40, Ending::Loss);
	EXPECT_THAT(SeeRewards(), ElementsAre());
	EXPECT_EQ(TextOf("globalScoreText"), "40");
	EXPECT_FALSE(IsShown("dailyRewardObject"));
	EXPECT_EQ(Coins(), coins + 100);

	// 40 + 100 = 140 passes the first threshold of 100. The coins are then 100 for the day's first
	// blow and 150 for the stage.
	Fight(100, Ending::Win);
	EXPECT_THAT(SeeRewards(), ElementsAre("Dread Plimp, stage 1"));
	EXPECT_EQ(TextOf("bossStageName"), "Dread Card Sharp, stage 2");
	EXPECT_EQ(Coins(), coins + 250);

	QuitAndStartAgain();
	WaitUntil([] { return IsShown("bossBattleBtn"); });
	EXPECT_FALSE(IsShown("bossBattleBtn/glow"));
	Press("bossBattleBtn");
	WaitForBoss();
	// The stage was claimed before the restart, so nothing is revealed or paid a second time.
	EXPECT_THAT(SeeRewards(), ElementsAre());
	EXPECT_EQ(TextOf("globalScoreText"), "140");
	EXPECT_EQ(Coins(), coins + 250);

	// What others have scored is seen within a minute.
	AddToGlobalScore(400);
	Wait(61s);
	Open();
	// 140 + 400 = 540 passes 300 but not 600, so only the second stage falls. The next 100 make
	// 640 and end the third.
	EXPECT_THAT(SeeRewards(), ElementsAre("Dread Card Sharp, stage 2"));
	Fight(100, Ending::Win);
	EXPECT_THAT(SeeRewards(), ElementsAre("The storm is beaten!"));
	EXPECT_TRUE(Find<Button>("battleButton").IsInteractable());

	// The event's board adds the matches up, and the day's keeps the best.
	Press("showLeaderboards");
	// 40 + 100 + 100 from the three fights; the 400 of the others are not ours. The best single
	// match is 100.
	EXPECT_EQ(TextOf("eventPlayerRank/score"), "240");
	Press("dailyLeaderboardToggle");
	EXPECT_EQ(TextOf("eventPlayerRank/score"), "100");

	// The same day of the next event.
	PassTime(7 * 24h);
	QuitAndStartAgain();
	WaitUntil([] { return IsShown("claimAllButton"); });
	EXPECT_TRUE(IsShown("bossBattleBtn/glow"));
	EXPECT_EQ(TextOf("stageCompletedText"), "The storm is beaten!");
	EXPECT_EQ(TextOf("rankText"), "First place");
	Press("claimAllButton");
	SeeRewards();
	EXPECT_FALSE(IsShown("bossBattleEnded"));
}

TEST_F(BossBattleTest, StagesThatWereBeatenMeanwhileArePaidInOneClaimAndToldInOrder)
{
	// Exactly the second threshold, which already counts as reached, so two stages are due on the
	// first visit.
	AddToGlobalScore(300);
	const int coins = Coins();
	Open();
	// While rewards are still to be shown, Escape must not leave the screen and no new battle can
	// begin.
	PressKey(Key::Escape);
	EXPECT_TRUE(IsOnScreen(MenuNames::BossBattle));
	EXPECT_FALSE(Find<Button>("battleButton").IsInteractable());
	WaitUntil([] { return IsShown("summary/confirmButton"); });
	Press("summary/confirmButton");
	WaitUntil([] { return IsShown("bossDefeatPopup"); });
	EXPECT_EQ(TextOf("bossDefeatPopup/heading"), "Dread Card Sharp, stage 2");
	Press("bossDefeatPopup/confirmButton");
	// The card is drawn, so it may be new or one already owned, and either text will do.
	WaitUntil("the drawn card", [] { return ShowsText("A card for you!") || ShowsText("Spare copy"); });
	Press("skipAll");
	WaitUntil([] { return IsShown("summary/confirmButton"); });
	EXPECT_LE(Find<ItemList>("rewardPanel/rewardContainer").Rows().size(), 2u) << "the coins belong to the first stage";
	SeeRewards();
	EXPECT_EQ(Coins(), coins + 150);
	EXPECT_EQ(ClaimedStage(), 1);
	Open();
	// The second visit finds both stages claimed and sends no further request.
	EXPECT_EQ(wire->CountOf(kClaim), 1);
}

TEST_F(BossBattleTest, ARefusedClaimIsSettledAndALostOneIsMadeAgain)
{
	AddToGlobalScore(100);
	const int coins = Coins();
	{
		const LogCapture log;
		// The claim reaches the service and is paid, but the client never hears of it. So the
		// stage stays unclaimed in the save and is asked for again.
		wire->LoseReplies(kClaim);
		Open();
		WaitUntil(MenuPopups::IsPopupActive);
		EXPECT_EQ(log.Count("Failed claiming boss battle stage rewards!"), 1);
		EXPECT_EQ(ClaimedStage(), -1);
		PressKey(Key::Escape);
	}
	wire->Mend();
	// The first visit may have asked more than once, so later counts are measured from here.
	const int asked = wire->CountOf(kClaim);
	{
		// A capture of its own, so that only messages of this visit are counted.
		const LogCapture log;
		Open();
		EXPECT_EQ(log.Count("Unsuccessful boss battle claim ALREADY_CLAIMED"), 1);
	}
	EXPECT_FALSE(IsShown("bossDefeatPopup"));
	// The refusal says the stage is already paid, so the save takes it as claimed. That is why the
	// next visit asks nothing.
	EXPECT_EQ(ClaimedStage(), 0);
	EXPECT_EQ(Coins(), coins + 150) << "the lost reply had paid";
	Open();
	EXPECT_EQ(wire->CountOf(kClaim), asked + 1);
}

TEST_F(BossBattleTest, TheWaitForTheScoreCanBeLeft)
{
	wire->Hold("leaderboard/top");
	PassTime(1h);
	// Open() would wait for the battle button, which cannot appear while the reply is held.
	GoTo(MenuNames::BossBattle, std::make_shared<BossBattleMenuData>(event));
	WaitForScreen(MenuNames::BossBattle);
	Wait(1s);
	EXPECT_FALSE(IsShown("battleButton"));
	PressKey(Key::Escape);
	WaitForScreen(MenuNames::MainMenu);
	// The reply now arrives after its screen was left, and the wait gives it time to be handled.
	wire->Release();
	Wait(1s);
}

TEST_F(BossBattleTest, EachEffectNamesItsOwnPhase)
{
	// Edits a copy and installs it before the screen is opened.
	const auto sku = std::make_shared<Sku>(SkuSettings::Current());
	for (auto& [key, boss] : sku->GameEvents.Bosses.Settings) {
		boss.Stages[0].MatchEffects.clear();
		// The empty first entry matters: the effect under key 1 must be told as phase 3. Counting
		// only the entries that hold something would call it phase 2.
		boss.Stages[0].SkullEffects = {{0, {}}, {1, {"HardenedShell"}}};
	}
	SkuSettings::SetInstance(sku);
	Open();
	Hover("effectsContainer/rewardItem");
	Wait(1s);
	EXPECT_TRUE(ShowsText("When phase 3 begins, the boss gains +1 armour"));
	Press("showBossInfo");
	EXPECT_TRUE(ShowsText("When phase 2 begins, the boss regains all its health"));
	EXPECT_TRUE(ShowsText("When phase 3 begins, the boss regains all its health"));
}

// It has one ability, and one picture of each kind.
TEST_F(BossBattleTest, AnOfficerCanBeTheBossOfALaterStage)
{
	const auto sku = std::make_shared<Sku>(SkuSettings::Current());
	for (auto& [key, boss] : sku->GameEvents.Bosses.Settings)
		boss.Stages[1].BossId = "MilitaryPlimp";
	SkuSettings::SetInstance(sku);
	// Between 100 and 300, so the second stage, index 1, is the current one once the first one's
	// rewards are seen.
	AddToGlobalScore(150);
	Open();
	SeeRewards();
	EXPECT_TRUE(IsShown("bossAbilityIcon/firstAbility"));
	EXPECT_FALSE(IsShown("bossAbilityIcon/secondAbility"));
	const BossBattleEvent::Stage stage = {1, event->GetStageSettings(1)};
	EXPECT_TRUE(PictureOf(stage).RuntimeKeyIsValid() && PictureOf(stage, &BossArtData::stageIcon).RuntimeKeyIsValid());
}

TEST_F(BossBattleTest, PlayEndsBeforeTheEventDoes)
{
	SetTime(DateTime(event->endDate) - 10min);
	QuitAndStartAgain();
	Open();
	EXPECT_EQ(TextOf("timerText"), "Ended");
	EXPECT_FALSE(Find<Button>("battleButton").IsInteractable());
}

TEST_F(BossBattleTest, ProgressFollowsTheThresholdsOf100And300And600)
{
	struct Case {
		int64_t score;
		int currentStage;
		int lastBeaten;
		std::array<float, 3> fills;
	};
	// Each fill is measured within its own stage: 250 gives (250 - 100) / (300 - 100) = 0.75, and
	// 599 gives 299 / 300. From 600 on the current stage stays the last one and the fills stay at
	// 1, even for a score too big for 32 bits.
	for (const Case& expected :
		{Case{0, 0, -1, {0, 0, 0}}, {50, 0, -1, {0.5f, 0, 0}}, {100, 1, 0, {1, 0, 0}}, {250, 1, 0, {1, 0.75f, 0}},
			{599, 2, 1, {1, 1, 299 / 300.f}}, {600, 2, 2, {1, 1, 1}}, {1ll << 40, 2, 2, {1, 1, 1}}}) {
		SCOPED_TRACE(expected.score);
		const BossProgress progress(event, expected.score);
		EXPECT_EQ(progress.CurrentStage().index, expected.currentStage);
		EXPECT_EQ(progress.LastBeatenStage(), expected.lastBeaten);
		for (int stage = 0; stage < 3; ++stage)
			EXPECT_FLOAT_EQ(progress.FillOf(stage), expected.fills[stage]);
	}
}

// The boards.

class BossBoardsTest : public BossBattleTest {
protected:
	void Score(const std::string& board, const std::string& userId, int64_t score, std::string metadata = "") const
	{
		Boards().SetScore(board, {.userID = userId, .score = score, .metadata = std::move(metadata)}, Clock::UtcNow());
	}

	std::string WholeBoard() const { return GetLeaderboardId(event->id); }
	// Worked out at each call, so it names the board of the day on which it is called.
	std::string TodaysBoard() const { return GetDailyLeaderboardId(event->id, event->GetDailyId()); }

	void OpenBoards()
	{
		Open();
		Press("showLeaderboards");
		Wait(1s);
	}

	static std::vector<std::string> Names()
	{
		std::vector<std::string> names;
		for (const Ref<SceneObject>& row : Find<ItemList>("leaderboards/content").Rows())
			names.push_back(Ref<LeaderboardItem>(row->GetComponent<LeaderboardItem>())->displayName->GetText());
		return names;
	}
};

TEST_F(BossBoardsTest, BearStrangersAndNeverMix)
{
	const std::string mira = SignUp("Mira").id;
	const std::string rude = SignUp("Rude").id;
	// Metadata comes from other players: a count that is no number, an empty entry, a key without
	// a value, and below it a key given twice. The rows must still be listed.
	Score(WholeBoard(), mira, 300, "medals,5:2#7:x#;av,999999;ts");
	Score(WholeBoard(), rude, 200, "av,1;av,2;medals,999:1");
	Score(TodaysBoard(), rude, 90);
	OpenBoards();
	EXPECT_THAT(Names(), ElementsAre("Mira", "Rude"));
	// The player has no entry on this board, which is shown as a dash and not as 0.
	EXPECT_EQ(TextOf("eventPlayerRank/rank"), "-");
	EXPECT_EQ(TextOf("eventPlayerRank/score"), "-");

	// Five quick switches, ending on the daily board as press 4 is even. Answers for the other
	// board must not leave Mira in the list.
	for (int press = 0; press < 5; ++press)
		Click(press % 2 ? "eventLeaderboardToggle" : "dailyLeaderboardToggle");
	Wait(1s);
	EXPECT_THAT(Names(), ElementsAre("Rude"));

	// The next day has a board of its own.
	PassTime(24h);
	// Has the game fetch the server's time again, so that it notices the new day.
	WaitFor(QMTimer::RefreshServerDateTime(ZuvTimeUtil::GetServerTime({.forceRefresh = true})));
	Wait(2s);
	EXPECT_THAT(Names(), ElementsAre());
	EXPECT_EQ(TextOf("noEntriesObject"), "Nobody has stood up to the storm yet. The first place is still warm.");
}

TEST_F(BossBoardsTest, BeginWithTheirFirstPlace)
{
	// Enough rows to scroll, each with a score of its own so that the order is fixed.
	for (int place = 1; place <= 15; ++place) {
		const std::string id = SignUp("Player " + std::to_string(place)).id;
		Score(WholeBoard(), id, 500 - place);
		Score(TodaysBoard(), id, 200 - place);
	}
	OpenBoards();
	ScrollView& board = Find<ScrollView>("leaderboards/board");
	for (const char* other : {"dailyLeaderboardToggle", "eventLeaderboardToggle"}) {
		board.SetNormalizedPosition({0, 0});
		Wait(500ms);
		// 0 is the bottom and 1 the top. Had the list not moved down, the check after the switch
		// would pass without proving anything.
		ASSERT_LT(board.NormalizedPosition().y, 0.1f);
		Press(other);
		Wait(1s);
		EXPECT_FLOAT_EQ(board.NormalizedPosition().y, 1) << other;
	}
}

TEST_F(BossBoardsTest, TheNarrowestBracketCounts)
{
	const auto bracket = [](int place, float share) {
		FinalBracket made;
		made.Place = place;
		made.Perc = share;
		return made;
	};
	// A bracket goes by place or by share, and -1 marks the one it does not use.
	const std::vector<FinalBracket> brackets = {
		bracket(1, -1), bracket(2, -1), bracket(3, -1), bracket(10, -1), bracket(-1, 0.01f), bracket(-1, 0.125f)};
	// Ranks count from 0, so rank 10 is the 11th: 0.55% of 2000 fits the top 1%, but 1.1% of 1000
	// falls to the 12.5% bracket. Rank 125 of 1000 is 12.6% and earns nothing, nor does an unknown
	// total or rank.
	const std::tuple<int, int, std::string> cases[] = {{0, 1000, "First place"}, {2, 1000, "Third place"}, {3, 1000, "Top 10"},
		{9, 1000, "Top 10"}, {10, 2000, "Top 1%"}, {10, 1000, "Top 12%"}, {125, 1000, ""}, {11, -1, ""}, {-1, 1000, ""}};
	for (const auto& [rank, total, title] : cases) {
		const FinalBracket* earned = EarnedBracket(brackets, rank, total);
		EXPECT_EQ(earned ? GetLocalizedRankText(*earned) : "", title) << rank << " of " << total;
	}
}

} // namespace
