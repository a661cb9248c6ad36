/*
 * Ends matches and follows the rewards screen through its bars, quests and feats to the way out.
 * EndMatch notes what the bank holds, adds the earnings on the service and then leaves the match,
 * so the screen has to fetch the wallets and buy the levels itself. Banked reads the service and
 * Shown reads the screen, which lets the tests set one against the other or against worked sums.
 * The wire between them can fail, hold or count requests. AfterAMatch plays its matches through
 * instead, so there the services decide what is earned.
 */
#include "menus/end_of_match/end_game_rewards.h"

#include "local_services/bank/bank.h"
#include "menus/common/feat_select_button.h"
#include "menus/common/tracked_quest.h"
#include "menus/framework/menu_manager.h"
#include "menus/modes/deck_select.h"
#include "menus/modes/duel_buttons.h"
#include "menus/rewards/reward_item.h"
#include "settings/document/sku_settings.h"
#include "settings/remote/bank_data.h"
#include "simbridge/server/server_session.h"
#include "support/game/game_test.h"
#include "user/game.h"
#include "user/progress/quests_manager.h"
#include "user/wallets/currency_manager.h"
#include "user/wallets/stats_manager.h"
#include "user/zuv_player.h"

#include <fmt/format.h>
#include <gmock/gmock.h>

using testing::ElementsAre;
using testing::ElementsAreArray;
using Texts = std::vector<std::string>;

namespace {

// The paths of the two requests behind the bars, reading the wallets and buying a level, as the
// wire knows them.
constexpr const char* kWallets = "bank/balances";
constexpr const char* kPurchase = "bank/purchase/item";

class EndOfMatch : public GameTest {
protected:
	void SetUp() override { BootToMainMenu(); }

	static std::string TextOf(const std::string& path) { return Find<Text>(path).PlainText(); }
	static EndGameRewards& Screen() { return Find<EndGameRewards>("EndGameRewards"); }
	static HeroId Hero() { return Player().Decks().at(0).heroId; }
	static std::string HeroXp() { return WalletKeys::HeroXp(Hero()); }

	// "level 2, 10 / 100, +90 XP"
	static std::string Shown(const std::string& panel)
	{
		return fmt::format(
			"level {}, {}, {}", TextOf(panel + "/levelTxt"), TextOf(panel + "/xpFillBar/value"), TextOf(panel + "/xpGainTxt"));
	}

	// Asks the bank on the service, not the game's own copy of the wallets, so a difference
	// between the two can be seen.
	int64_t Banked(const std::string& item, const char* wallet = "Levels")
	{
		return Services().Get<Local::Bank>().WalletsOf(account.id).Amount(wallet, item);
	}

	// As a match ends that earned this, when the game has not heard of it yet.
	void EndMatch(const Vessa::Wallets& earned, const GameInfo& kind = GameInfo::FakeRankedDuel)
	{
		// The old amounts must be read before the earnings are given. The screen shows the gain as
		// the difference, which would otherwise be nothing.
		const MatchResult result = {.activeHero = Hero(),
			.win = true,
			.gameInfo = kind,
			.previousPlayerXp = Banked("XP"),
			.previousHeroXp = Banked(HeroXp())};
		GiveOnService(earned);
		MatchScreenServices::Get().LeaveMatch(MatchExit::EndGameRewards, result);
		WaitForScreen(MenuNames::EndGameRewards);
	}

	void WaitForBars()
	{
		// Either button means that the bars have finished: nextBtn if another page follows,
		// confirmBtn if this was the last.
		WaitUntil("the end of the bars", [] { return IsShown("nextBtn") || IsShown("confirmBtn"); });
	}

	void CloseReveal()
	{
		Press("summary/confirmButton");
		WaitUntil([] { return !IsShown("rewardPanel"); });
	}

	// A corner of the screen, so the click counts as a click but presses no button.
	void ClickBeside() { player.Click({20, 20}); }

	std::string StatOfFirstQuest()
	{
		// The quest decides which stat moves it, so tests that want progress on the quests page
		// ask here instead of naming a stat.
		const std::string id = WaitFor(Player().QuestsManager->GetQuests())->DailyQuests.at(0).Id;
		return SkuSettings::Current().QuestSettings->GetQuestDetails(id)->StatKeys.at(0);
	}

	static Texts BarsOf(const ItemList& list)
	{
		Texts bars;
		for (const SceneObject* row : list.Rows())
			bars.push_back(row->FindBelow<ProgressBar>()->value->PlainText());
		return bars;
	}
};

// After matches at the services' host.

struct PlayedMatch {
	enum class End { Won, Lost, Conceded };

	std::string name;
	End end;
	bool earnsXp;
	Texts feats;

	// The suite names its tests by what is printed here, so a name may hold only letters, digits
	// and underscores and must be unique.
	friend void PrintTo(const PlayedMatch& match, std::ostream* stream) { *stream << match.name; }
};

class AfterAMatch : public EndOfMatch, public testing::WithParamInterface<PlayedMatch> {
protected:
	void Play(PlayedMatch::End end)
	{
		DuelGameModeButton::OnFakeRankedDuelDeckSelected(Player().Decks().at(0));
		if (end != PlayedMatch::End::Conceded)
			return PlayMatch(end == PlayedMatch::End::Won ? Ending::Win : Ending::Loss);
		// The menu with concedeBtn is opened from within the match, after the hand is confirmed;
		// rightButton then agrees to the question.
		PlayToMulligan();
		Press("confirmHandBtn");
		Wait(3s);
		PressKey(Key::Escape);
		Press("concedeBtn");
		Press("rightButton");
	}

	// Of a new account, whose quests all began at nothing.
	Texts QuestsThatMoved()
	{
		const Orvel::ActiveQuests quests = *WaitFor(Player().QuestsManager->GetQuests());
		// The statuses are worked out from the cached stats, so these have to be fresh before the
		// loop.
		WaitFor(Player().PlayerStatsManager->RefreshAllStats());
		Texts bars;
		for (const auto& row : User::QuestDisplayDetails::ParseActiveQuests(quests)) {
			const Orvel::ActiveQuestStatus status =
				row.ActiveQuest.GetActiveQuestStatus(&Player().PlayerStatsManager->CachedServerStats(), quests,
					*SkuSettings::Current().QuestSettings, Clock::UtcNow(), row.Period());
			// Quests still at zero are left out. A score beyond its target is cut to it, so 4 of 3
			// would read 3/3.
			if (status.CurrentScore > 0)
				bars.push_back(fmt::format("{}/{}", std::min(status.CurrentScore, status.TargetScore), status.TargetScore));
		}
		return bars;
	}
};

TEST_P(AfterAMatch, TheScreenShowsWhatTheWalletsHold)
{
	const PlayedMatch& match = GetParam();
	// Level 2 costs 80, so from 70 a gain of 10 is enough to reach it, and a match without
	// experience stays at level 1.
	Give({{"Levels", {{"XP", 70}}}});
	Play(match.end);
	Press("exitBtn");
	// Both amounts are taken before the screen buys the level, because the purchase takes its
	// price out of XP and adds coins.
	const int64_t gained = Banked("XP") - 70;
	const int64_t coinsBefore = Banked("DuziviRudid", "Currencies");
	ASSERT_EQ(gained > 0, match.earnsXp);

	WaitForScreen(MenuNames::EndGameRewards);
	EXPECT_EQ(IsShown("victoryObject"), match.end == PlayedMatch::End::Won);
	WaitForBars();
	const auto prices = WaitFor(BankData::GetVessaBankData());
	const int level = int(Banked("CurrentLvl"));
	const int heroLevel = int(Banked(WalletKeys::HeroLevel(Hero())));
	EXPECT_EQ(level, match.earnsXp ? 2 : 1);
	EXPECT_EQ(Screen().playerLevelling->rewardTitle->PlainText(), match.earnsXp ? "Level 2\nbrought" : "Received at\nlevel 1");
	EXPECT_EQ(Shown("playerLevelling"),
		fmt::format("level {}, {} / {}, +{} XP", level, Banked("XP"), prices->GetPlayerLevelXpCost(level + 1), gained));
	// A hero who never rose may have 0 in the wallet but is shown at level 1, hence the max. The
	// bar's goal is the price of the level after that.
	EXPECT_EQ(Shown("heroLevelling"),
		fmt::format("level {}, {} / {}, +{} XP", std::max(heroLevel, 1), Banked(HeroXp()),
			prices->GetHeroLevelXpCost(Hero(), std::max(heroLevel, 1) + 1), gained));
	if (match.earnsXp) {
		WaitUntil([] { return IsShown("summary/confirmButton"); });
		EXPECT_EQ(TextOf("rewardPanel/rewardContainer/count"), std::to_string(Banked("DuziviRudid", "Currencies") - coinsBefore));
		CloseReveal();
	}

	// The page is there only if a quest moved, so nextBtn is pressed only then. The wait lets the
	// bars rise to their final values.
	if (const Texts quests = QuestsThatMoved(); !quests.empty()) {
		Press("nextBtn");
		Wait(2s);
		EXPECT_THAT(BarsOf(*Screen().questContainer), ElementsAreArray(quests));
	}
	Texts feats;
	if (!match.feats.empty()) {
		Press("nextBtn");
		for (const FeatSelectButton* row : Find("featsPage").FindAllBelow<FeatSelectButton>())
			feats.push_back(row->featId);
	}
	EXPECT_EQ(feats, match.feats);

	Press("confirmBtn");
	WaitForScreen(MenuNames::DeckSelect);
	// The rewards screen must be gone from the stack, not just covered by the next one.
	EXPECT_THAT(MenuManager::Instance()->SceneNames(), ElementsAre(MenuNames::MainMenu, MenuNames::DeckSelect));
}

INSTANTIATE_TEST_SUITE_P(Duel, AfterAMatch,
	testing::Values(PlayedMatch{"Won", PlayedMatch::End::Won, true, {"OffTheFerry", "FirstLantern"}},
		PlayedMatch{"LostWithoutPlaying", PlayedMatch::End::Lost, false, {"OffTheFerry"}},
		PlayedMatch{"Conceded", PlayedMatch::End::Conceded, false, {"OffTheFerry"}}),
	testing::PrintToStringParamName());

TEST_F(EndOfMatch, AMatchWithoutTheServerSaysThatItEarnedNothing)
{
	// A server that does nothing but say it runs in the game's own process, which is what marks
	// the match as played without the services.
	struct OwnServer : IServer {
		void Start() override {}
		Task<> ShutDown() override { return {}; }
		bool IsInProcess() const override { return true; }
	};
	Game::Instance()->Server = std::make_shared<OwnServer>();
	EndMatch({}, {GameType::Adventure, CampaignId::LunetTheAmazing});
	WaitForText("It earns no experience");
}

TEST_F(EndOfMatch, AVictoryThatTheServicesDoNotCountSaysSo)
{
	EndMatch({});
	WaitForText("It earns no experience");
	EXPECT_TRUE(IsShown("confirmBtn"));
}

TEST_F(EndOfMatch, AMatchThatEarnedOnlyExperienceSaysWhy)
{
	// The experience comes both times; only the WinGame stat tells whether the victory was
	// counted, and the tip belongs to the one that was not.
	for (const int64_t counted : {0, 1}) {
		EndMatch({{"Levels", {{"XP", 10}}}, {"Stats", {{"WinGame", counted}}}});
		WaitForBars();
		EXPECT_EQ(IsShown("metOftenTip"), counted == 0);
		ExitToAppropriateMenu(nullptr);
		WaitForScreen(MenuNames::MainMenu);
	}
}

TEST_F(EndOfMatch, TheTitleSaysHowAMatchThatWasNotWonEnded)
{
	// The hero is filled in by the loop, which therefore works on copies. A draw uses the same
	// defeatObject as a defeat, with another title.
	const std::pair<MatchResult, const char*> cases[] = {
		{{.gameInfo = GameInfo::PrivateMatch}, "Defeat"},
		{{.draw = true, .gameInfo = GameInfo::PrivateMatch}, "A draw"},
		{{.gameInfo = {.GameType = GameType::BossBattle}}, "Game over"},
	};
	for (auto [result, title] : cases) {
		result.activeHero = Hero();
		MatchScreenServices::Get().LeaveMatch(MatchExit::EndGameRewards, result);
		WaitForScreen(MenuNames::EndGameRewards);
		EXPECT_EQ(TextOf("defeatObject/title"), title);
		ExitToAppropriateMenu(nullptr);
		WaitForScreen(MenuNames::MainMenu);
	}
}

TEST_F(EndOfMatch, EveryThirdDefeatInARowBringsAWordOfAdvice)
{
	for (const auto& [losses, win] : {std::pair(1, false), {2, false}, {3, false}, {6, false}, {6, true}}) {
		// Amounts are added to the wallet, so the streak is set by its difference: going from 3 to
		// 6 gives 3, and the last case gives 0. That case has a streak of 6 too, but a victory
		// must bring no advice.
		GiveOnService({{"Stats", {{"LoseGame", 1}, {"LossStreak", losses - Banked("LossStreak", "Stats")}}}});
		MatchScreenServices::Get().LeaveMatch(
			MatchExit::EndGameRewards, MatchResult{.activeHero = Hero(), .win = win, .gameInfo = GameInfo::FakeRankedDuel});
		WaitForScreen(MenuNames::EndGameRewards);
		WaitForBars();
		EXPECT_EQ(IsShown("lossStreakTip"), losses % 3 == 0 && !win) << losses;
		ExitToAppropriateMenu(nullptr);
		WaitForScreen(MenuNames::MainMenu);
	}
}

// The bars.

TEST_F(EndOfMatch, ALostLessonPromisesItsPayUntilThatHasCome)
{
	const GameInfo lesson = {GameType::Tutorial, CampaignId::Campaign1, CampaignStepId::StarterCampaign1_Step1};
	for (const bool hasPaid : {false, true}) {
		// The save keeps which steps have paid. Once this one is among them, the same defeat must
		// promise nothing.
		if (hasPaid)
			Save().starterCampaign1SaveData.claimedRewards.insert(ToString(lesson.CampaignStepId));
		MatchScreenServices::Get().LeaveMatch(MatchExit::EndGameRewards, MatchResult{.activeHero = Hero(), .gameInfo = lesson});
		WaitForScreen(MenuNames::EndGameRewards);
		WaitForBars();
		EXPECT_EQ(IsShown("lessonTip"), !hasPaid);
		ExitToAppropriateMenu(nullptr);
		WaitForScreen(MenuNames::MainMenu);
	}
}

TEST_F(EndOfMatch, AVoiceIsAmongWhatItsLevelBrings)
{
	const std::string level = WalletKeys::HeroLevel(Hero());
	// Brings the hero to level 10 whatever the wallet held: 9 are added to 1, or 10 to 0. The
	// single point of experience below buys no further level, so the panel shows what level 10
	// brought.
	Give({{"Levels", {{level, 10 - Banked(level)}}}});
	EndMatch({{"Levels", {{HeroXp(), 1}}}});
	WaitForBars();
	EXPECT_EQ(Screen().heroLevelling->rewardContainer->Rows().size(), 3u) << "tokens, a pack and the voice";
}

TEST_F(EndOfMatch, SeveralLevelsAreShownInTurnAndPaidInOneReveal)
{
	// Added to a new account's level 1, this makes level 3 with 30 XP. With 270 more there are
	// 300, and levels 4 and 5 take 120 and 140, which leaves 40. The hero's 270 pay 100 and 150
	// and leave 20 at level 3.
	Give({{"Levels", {{"CurrentLvl", 2}, {"XP", 30}}}});
	const int64_t coinsBefore = Banked("DuziviRudid", "Currencies");
	EndMatch({{"Levels", {{"XP", 270}, {HeroXp(), 270}}}});

	Texts levels;
	// The condition is asked again and again, so it can note each new pair of levels as it passes.
	// The player's bar has to finish before the hero's begins.
	WaitUntil([&] {
		const std::string both = TextOf("playerLevelling/levelTxt") + "," + TextOf("heroLevelling/levelTxt");
		if (levels.empty() || levels.back() != both)
			levels.push_back(both);
		return IsShown("confirmBtn");
	});
	EXPECT_THAT(levels, ElementsAre("3,1", "4,1", "5,1", "5,2", "5,3"));
	EXPECT_EQ(Shown("playerLevelling"), "level 5, 40 / 160, +270 XP");
	EXPECT_EQ(Shown("heroLevelling"), "level 3, 20 / 200, +270 XP");
	EXPECT_EQ(Banked("DuziviRudid", "Currencies"), coinsBefore + 200);

	WaitUntil([] { return IsShown("summary/confirmButton"); });
	Texts amounts;
	for (const RewardItem* item : Find("rewardPanel/rewardContainer").FindAllBelow<RewardItem>())
		amounts.push_back(item->count->PlainText());
	EXPECT_THAT(amounts, testing::UnorderedElementsAre("200", "2", "650", "")) << "coins, packs, tokens and the hero's avatar";
	CloseReveal();
	// Time for a second reveal to open, which must not happen.
	Wait(1s);
	EXPECT_FALSE(IsShown("rewardPanel"));
}

TEST_F(EndOfMatch, AClickCutsEachAnimationShortAndADoubleClickTurnsOnePage)
{
	// The 190 XP pay 80 and 100 and leave 10 at level 3, while the hero's 60 fall short of 100.
	// The stats move one quest and one feat, so that both pages appear.
	EndMatch({{"Levels", {{"XP", 190}, {HeroXp(), 60}}}, {"Stats", {{StatOfFirstQuest(), 1}, {"WinDailyChallenge", 1}}}});
	ClickBeside();
	Wait(500ms);
	ASSERT_TRUE(IsShown("skipBtn")) << "that was the second half of a double click on the match's exit";
	ClickBeside();
	Wait(300ms);
	EXPECT_EQ(Shown("playerLevelling"), "level 3, 10 / 120, +190 XP");
	EXPECT_EQ(Shown("heroLevelling"), "level 1, 60 / 100, +60 XP");
	EXPECT_FALSE(IsShown("skipBtn"));
	CloseReveal();

	// Kept, because the second click must fall on the same place even if the button is gone by
	// then. The first click turns the page, and the second may only end the quest's animation, not
	// turn another.
	const Vector2 next = PositionOf("nextBtn");
	player.Click(next);
	EXPECT_THAT(BarsOf(*Screen().questContainer).at(0), testing::StartsWith("0/"));
	player.Click(next);
	ASSERT_TRUE(IsShown("questsPage"));
	EXPECT_THAT(BarsOf(*Screen().questContainer).at(0), testing::StartsWith("1/"));

	Press("nextBtn");
	EXPECT_EQ(BarsOf(*Screen().featContainer).at(0), "0 / 1");
	ClickBeside();
	EXPECT_EQ(BarsOf(*Screen().featContainer).at(0), "1 / 1");

	WaitUntil([] { return IsShown("confirmBtn"); });
	PressKey(Key::Escape);
	WaitForScreen(MenuNames::DeckSelect);
}

TEST_F(EndOfMatch, HammeringOnTheWayOutStartsNoMatch)
{
	EndMatch({});
	WaitUntil([] { return IsShown("confirmBtn"); });
	const Vector2 place = PositionOf("confirmBtn");
	// Ten clicks over 1.5 s outlast the change of screens, so some of them fall on whatever the
	// deck screen has at that place.
	for (int click = 0; click < 10; ++click) {
		player.Click(place);
		Wait(150ms);
	}
	EXPECT_TRUE(IsOnScreen(MenuNames::DeckSelect));
}

TEST_F(EndOfMatch, BarsThatCannotRiseStillEnd)
{
	// Added to level 1, this reaches the cap of 60, where there is no next price to show. The hero
	// goes from 50 down to 30, and a loss must read as +0.
	Give({{"Levels", {{"CurrentLvl", User::PlayerXPManager::PlayerLevelCap - 1}, {HeroXp(), 50}}}});
	const int purchases = wire->CountOf(kPurchase);
	EndMatch({{"Levels", {{"XP", 5000}, {HeroXp(), -20}}}});
	WaitForBars();
	EXPECT_EQ(Shown("playerLevelling"), "level 60, Highest level, +5,000 XP");
	EXPECT_EQ(Shown("heroLevelling"), "level 1, 30 / 100, +0 XP");
	EXPECT_FALSE(IsShown("rewardPanel"));
	EXPECT_LE(wire->CountOf(kPurchase), purchases + 1) << "at most the hero's first level";
}

TEST_F(EndOfMatch, AMatchThatEarnsNothingAsksForNothing)
{
	// Lets requests from the start of the game finish, so that they are not counted as the
	// screen's.
	Wait(1s);
	const int requests = wire->CountOf(kWallets) + wire->CountOf(kPurchase);
	EndMatch({}, GameInfo::PrivateMatch);
	EXPECT_FALSE(IsShown("xpArea"));
	EXPECT_TRUE(IsShown("confirmBtn"));
	Wait(3s);
	EXPECT_EQ(wire->CountOf(kWallets) + wire->CountOf(kPurchase), requests);
	// The second click comes while the screen is already leaving and must not disturb that.
	const Vector2 confirm = PositionOf("confirmBtn");
	player.Click(confirm);
	player.Click(confirm);
	WaitForScreen(MenuNames::MainMenu);
}

// The services fail, or take long.

TEST_F(EndOfMatch, ALevelThatCannotBeBoughtIsExplainedAndTheExperienceStays)
{
	const LogCapture log;
	// The 90 XP would pay for level 2 at 80. As the purchase fails, they must all stay on the bar,
	// and the single log entry shows that it was not tried over and over.
	wire->Fail(kPurchase);
	EndMatch({{"Levels", {{"XP", 90}}}});
	Press("rightButton");
	WaitForBars();
	EXPECT_EQ(Shown("playerLevelling"), "level 1, 90 / 80, +90 XP");
	EXPECT_EQ(log.Count("Failed leveling up player: "), 1);
	Press("confirmBtn");
	WaitForScreen(MenuNames::DeckSelect);
}

TEST_F(EndOfMatch, WalletsThatCannotBeReadAreAskedForAgainOrGivenUp)
{
	wire->Fail(kWallets);
	EndMatch({{"Levels", {{"XP", 20}}}});
	WaitUntil(MenuPopups::IsPopupActive);
	// The wire has to work again before rightButton, which repeats the request. In the second half
	// it stays broken, and leftButton gives up and still leaves a way out.
	wire->Mend();
	Press("rightButton");
	WaitForBars();
	EXPECT_EQ(Shown("playerLevelling"), "level 1, 20 / 80, +20 XP");
	Press("confirmBtn");
	WaitForScreen(MenuNames::DeckSelect);

	wire->Fail(kWallets);
	EndMatch({});
	Press("leftButton");
	Press("confirmBtn");
	WaitForScreen(MenuNames::DeckSelect);
}

TEST_F(EndOfMatch, ThePlayerMayLeaveWhileARequestHangs)
{
	for (const char* path : {kWallets, kPurchase}) {
		SCOPED_TRACE(path);
		wire->Hold(path);
		EndMatch({{"Levels", {{"XP", 80}}}});
		// The time limit is the point here: the way out must appear although no answer has come.
		// The count of held requests proves that one was really waiting.
		WaitUntil([] { return IsShown("confirmBtn"); }, 4s);
		EXPECT_GT(wire->held, 0);
		Press("confirmBtn");
		WaitForScreen(MenuNames::DeckSelect);
		// The answer now arrives after the screen is closed. It must open neither a reveal nor a
		// popup, but the game's wallet still has to catch up with the bank.
		wire->Release();
		Wait(4s);
		EXPECT_FALSE(IsShown("rewardPanel") || MenuPopups::IsPopupActive());
		EXPECT_EQ(Player().PlayerXPManager->GetPlayerXp(), Banked("XP"));
	}
	// Two rounds bring 160 XP. Level 2 takes 80 of them, and the 80 left do not reach the 100 for
	// level 3.
	EXPECT_EQ(Banked("CurrentLvl"), 2);
}

TEST_F(EndOfMatch, ARestartAtAnyMomentLosesNoExperience)
{
	// The first two moments stop the game during a held request, the others at different stages of
	// the bars and the reveal. Experience adds up over the rounds, so a loss in one would also
	// show in the next.
	const std::pair<const char*, TimeSpan> moments[] = {
		{kWallets, 100ms}, {kPurchase, 500ms}, {nullptr, 2200ms}, {nullptr, 3s}, {nullptr, 8s}};
	for (const auto& [heldRequest, wait] : moments) {
		if (heldRequest)
			wire->Hold(heldRequest);
		EndMatch({{"Levels", {{"XP", 150}, {HeroXp(), 150}}}});
		Wait(wait);
		Game::Instance()->RestartGameAsync();
		Wait(1s);
		// Released only after the restart, so the old answer meets a game that has already begun
		// anew.
		wire->Release();
		PlayToMainMenu();
		Wait(2s);
		EXPECT_EQ(Player().PlayerXPManager->GetPlayerXp(), Banked("XP"));
		EXPECT_EQ(Player().PlayerXPManager->GetHeroXp(Hero()), Banked(HeroXp()));
		EXPECT_FALSE(MenuPopups::IsPopupActive());
	}
}

TEST_F(EndOfMatch, QuestsThatComeAfterTheBarsGetTheirPage)
{
	const std::string stat = StatOfFirstQuest();
	// Without its cached quests the game has to ask for them, and the held request keeps them away
	// until the bars are done.
	Player().QuestsManager->UpdateCachedActiveQuests(std::nullopt);
	wire->Hold("quests/get");
	EndMatch({{"Levels", {{"XP", 1}}}, {"Stats", {{stat, 1}}}});
	WaitForBars();
	wire->Release();
	Wait(1s);
	// The bars ended with no further page known, so the late quests must take confirmBtn away
	// again and offer nextBtn.
	EXPECT_FALSE(IsShown("confirmBtn"));
	Press("nextBtn");
	EXPECT_TRUE(IsShown("questsPage/trackedQuest"));
}

} // namespace
