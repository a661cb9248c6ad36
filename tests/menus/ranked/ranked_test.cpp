/*
 * Plays the ranked season screen from the main menu: points, celebrations, rewards, and the end of
 * a season. Most tests first set a standing with `StandingIn`, then open the screen and read its
 * texts. Standings are either given to the game or left on the services' side, where the screen
 * has to fetch them. `wire` holds, refuses or loses replies to show that a reward is paid once
 * however the claim goes. Time travel moves the game past the season's end, and the save tells
 * whether that end counts as seen.
 */
#include "menus/ranked/ranked.h"

#include "common/time/timer.h"
#include "engine/ui/canvas_group.h"
#include "menus/common/navigation.h"
#include "menus/common/open_records.h"
#include "menus/framework/menu_manager.h"
#include "settings/document/sku_settings.h"
#include "support/game/game_test.h"
#include "support/game/season_standing.h"
#include "user/wallets/currency_manager.h"
#include "user/wallets/rank_season_manager.h"
#include "user/zuv_player.h"

#include <fmt/core.h>
#include <gmock/gmock.h>

using testing::ElementsAre;

namespace {

constexpr const char* kClaim = "ranked/claim";

class RankedTest : public GameTest {
protected:
	void SetUp() override
	{
		BootToMainMenu();
		// Stays the season of the start, while `Open` asks for the active one anew. After time
		// travel the end date and the seen mark are still those of this season.
		season = SkuSettings::GetActiveEvent<RankedSeasonEvent>();
	}

	static std::string TextOf(std::string_view path) { return Find<Text>(path).PlainText(); }
	static std::string EmblemOf(const std::string& path)
	{
		return TextOf(path + "/tierText") + " " + TextOf(path + "/tierReachedText");
	}
	static int Coins() { return Player().PlayerCurrencyManager->GetCurrency("DuziviRudid"); }
	static bool CanPlay() { return Find<Button>("playButton").IsInteractable(); }
	bool HasSeenTheEnd() const { return Save().rankedCache.hasSeenEndedEvents.contains(season->id); }

	void Open()
	{
		GoTo(MenuNames::Ranked, std::make_shared<RankedMenuData>(SkuSettings::GetActiveEvent<RankedSeasonEvent>()));
		WaitForScreen(MenuNames::Ranked);
	}

	void GoBack()
	{
		Press("backButton");
		WaitForScreen(MenuNames::MainMenu);
	}

	// The step and the completion of tier 0 and the step of tier 1 wait, which pay 250 coins.
	void OpenRewardsToClaim()
	{
		Give(StandingIn(*season, 1, 60));
		Open();
		// The new tier is celebrated on top of the screen, so this has to be pressed away before
		// the rewards button can be reached.
		Press("rankUpObject");
		Press("rankedRewardsButton");
	}

	// One letter for each line of the list: claimed, ready, or still ahead.
	static std::string Lines()
	{
		std::string marks;
		// The claimed marker is asked first, so a line that shows both markers counts as claimed.
		for (const RankedRewards* line : Find("rankedRewardsPopup").FindAllBelow<RankedRewards>())
			marks += line->hasClaimedObject->IsActiveInHierarchy() ? 'c'
				: line->canClaimObject->IsActiveInHierarchy()      ? 'r'
																   : '.';
		return marks;
	}

	void CloseReveal()
	{
		Press("summary/confirmButton");
		EXPECT_FALSE(IsShown("rankedRewardsPopup/busy/sign")) << "nothing is under way behind the rewards";
		WaitUntil([] { return !IsShown("rewardPanel"); });
	}

	// The game's time follows the services', not the device's.
	void TravelTo(DateTime moment)
	{
		SetTime(moment);
		WaitFor(QMTimer::RefreshServerDateTime(ZuvTimeUtil::GetServerTime({.forceRefresh = true})));
	}

	void EndSeason() { TravelTo(DateTime(season->endDate) + 1min); }

	std::shared_ptr<const RankedSeasonEvent> season;
};

TEST_F(RankedTest, AWonMatchLeadsBackToTheScreenWithThePointsThatItAnnounced)
{
	Give(StandingIn(*season, 0, 90));
	// The streak raises what a win brings from 25 to 50 points. With 90 points in tier 0, a win
	// then gives 140, which is tier 1 with 40 points.
	Give({{"RankSeason", {{"WinStreak", 2}}}});
	Open();
	EXPECT_FALSE(IsShown("rankUpObject"));
	EXPECT_EQ(TextOf("stakesText"), "A win brings 50 points. A loss costs nothing yet.");
	Press("playButton");
	Press("confirmDeckButton");
	PlayMatch(Ending::Win);
	Press("exitBtn");
	Press("skipBtn");
	// The number of pages after a match isn't fixed, so the loop turns them until the last one
	// offers to confirm.
	while (!IsShown("confirmBtn")) {
		WaitUntil([] { return IsShown("nextBtn") || IsShown("confirmBtn"); });
		if (IsShown("nextBtn"))
			Press("nextBtn");
	}
	Press("confirmBtn");
	WaitForScreen(MenuNames::Ranked);

	EXPECT_EQ(EmblemOf("rankUpEmblem"), "Tier 1");
	// Nothing is pressed here: the celebration has to leave by itself within the four seconds.
	WaitUntil([] { return !IsShown("rankUpObject"); }, 4s);
	EXPECT_EQ(TextOf("rankPointsBar/value"), "40 / 100");
	EXPECT_EQ(TextOf("rewardPip/text"), "2");
	// The match and deck scenes must be gone from the stack, or the back button would lead into
	// them.
	EXPECT_THAT(MenuManager::Instance()->SceneNames(), ElementsAre(MenuNames::MainMenu, MenuNames::Ranked));
}

TEST_F(RankedTest, EachNewRankIsCelebratedOnce)
{
	// Tiers and points that are added, and the celebration that follows.
	const std::tuple<int, int, std::string> steps[] = {{3, 10, "Tier 3"}, {0, 20, ""}, {1, 160, "Tier 4"}, {1, -175, "Paragon 1"},
		{0, 60, ""}, {0, 130, "Paragon 3"}, {0, -20, ""}};
	Give(StandingIn(*season, 0, 0));
	// The rows add up: tier 3 with 10 points, then 30, tier 4 with 190, tier 5 with 15, then 75,
	// 205 and 185. Tier 5 is the paragon tier, whose inner tiers take 100 points here, so 205 is
	// Paragon 3. A jump over several ranks celebrates the one that was reached, and falling back
	// to 185, in Paragon 2, celebrates nothing.
	for (const auto& [tiers, points, celebration] : steps) {
		Give({{"RankSeason", {{"Tier", tiers}, {"Points", points}}}});
		Open();
		EXPECT_EQ(IsShown("rankUpObject") ? EmblemOf("rankUpEmblem") : "", celebration);
		if (!celebration.empty())
			PressKey(Key::Escape);
		EXPECT_FALSE(IsShown("rankUpObject"));
		GoBack();
	}
	Open();
	EXPECT_EQ(TextOf("paragonText"), "185 points\n15 more complete Paragon 2.");
}

TEST_F(RankedTest, ALossCostsNoMoreThanThePointsThatThereAre)
{
	Give(StandingIn(*season, 1, 0));
	for (const auto& [morePoints, cost] : {std::pair{0, "nothing yet"}, {3, "3"}, {30, "5"}}) {
		// The points add up to 0, 3 and 33. A loss takes 5, or what there is if that is less.
		Give({{"RankSeason", {{"Points", morePoints}}}});
		Open();
		EXPECT_EQ(TextOf("stakesText"), fmt::format("A win brings 25 points. A loss costs {}.", cost));
		// The first opening celebrates tier 1; while that is up, Escape closes it and the back
		// button has to wait.
		if (IsShown("rankUpObject"))
			PressKey(Key::Escape);
		GoBack();
	}
}

TEST_F(RankedTest, ADoubleClickOnBackClosesOneScreen)
{
	Open();
	Press("playButton");
	WaitForScreen(MenuNames::DeckSelect);
	Press("backButton");
	WaitForScreen(MenuNames::Ranked);
	// Stands for the second click of a double click: it lands at once on the back button of the
	// screen that has just appeared, which must not react yet.
	player.Click(PositionOf("backButton"));
	Wait(2s);
	EXPECT_TRUE(IsOnScreen(MenuNames::Ranked));
}

TEST_F(RankedTest, OneClaimPaysAllThatWasReached)
{
	OpenRewardsToClaim();
	EXPECT_EQ(TextOf("rewardPip/text"), "3");
	// Three lines wait at the head of the list: the step and the completion of tier 0 and the step
	// of tier 1.
	EXPECT_EQ(Lines(), "rrr.........");
	const int coins = Coins();

	wire->Hold(kClaim);
	Press("claimButton");
	Click("claimButton");
	// While the claim is held, neither a second click nor Escape may have an effect; the popup
	// stays open for the reply.
	PressKey(Key::Escape);
	EXPECT_TRUE(IsShown("rankedRewardsPopup"));
	wire->Release();
	CloseReveal();
	EXPECT_EQ(wire->CountOf(kClaim), 1);
	EXPECT_EQ(Coins(), coins + 250);
	EXPECT_EQ(Lines(), "ccc.........");
	EXPECT_FALSE(IsShown("claimButton") || IsShown("rewardPip"));

	PressKey(Key::Escape);
	EXPECT_TRUE(IsOnScreen(MenuNames::Ranked) && IsShown("stepMarker/tick"));
	EXPECT_FALSE(IsShown("rankedRewardsPopup"));
}

TEST_F(RankedTest, AFailedClaimCanBeRepeatedAndALostReplyLosesNothing)
{
	const LogCapture log;
	OpenRewardsToClaim();
	const int coins = Coins();

	// A refusal pays nothing, whereas the lost reply further down belongs to a claim that may have
	// been carried out. The final sum of 250 covers both: no reward is missing and none is paid
	// twice.
	wire->Refuse(kClaim, "OUT_OF_LANTERNS");
	Press("claimButton");
	WaitForText("OUT_OF_LANTERNS");
	Press("rightButton");

	wire->Mend();
	wire->LoseReplies(kClaim);
	Press("claimButton");
	Press("rightButton");
	EXPECT_EQ(log.Count("Failed claiming ranked rewards! "), 2);

	wire->Mend();
	Press("claimButton");
	CloseReveal();
	EXPECT_EQ(Coins(), coins + 250);
	EXPECT_FALSE(IsShown("rewardPip"));
}

TEST_F(RankedTest, AClaimThatIsLeftBehindStillReachesTheWallets)
{
	OpenRewardsToClaim();
	const int coins = Coins();
	wire->Hold(kClaim);
	Press("claimButton");
	// Unlike Escape, the close button works during a claim. The reply then finds neither popup nor
	// screen, so the coins are booked and no reveal appears.
	Press("rankedRewardsPopup/closeButton");
	GoBack();
	wire->Release();
	Wait(1s);
	EXPECT_EQ(Coins(), coins + 250);
	EXPECT_FALSE(IsShown("rewardPanel"));
}

TEST_F(RankedTest, AStandingThatMayBeStaleIsFetchedUntilThePlayerGivesUp)
{
	GiveOnService(StandingIn(*season, 0, 40));
	// The services know of 40 points that the game hasn't heard of. The mark makes the screen
	// fetch the standing when it opens.
	Player().PlayerRankSeasonManager->IsDirty = true;
	wire->Fail("bank/balances");
	Open();
	Press("rightButton");
	// The retry has failed as well, and this gives up. Playing stays possible, and the next
	// opening tries again.
	Press("leftButton");
	EXPECT_TRUE(CanPlay());
	GoBack();

	Open();
	WaitUntil(MenuPopups::IsPopupActive);
	wire->Mend();
	Press("rightButton");
	WaitForText("40 / 100");
}

TEST_F(RankedTest, PointsThatComeAfterTheScreenHasOpenedAreShown)
{
	GiveOnService(StandingIn(*season, 0, 40));
	wire->Hold("bank/balances");
	// The refresh starts before the screen opens and is answered afterwards, so the screen has to
	// follow the change instead of reading the standing once.
	const Task<> afterTheMatch = Player().RefreshStatsAndXp(GameType::RankedSeason);
	Open();
	wire->Release();
	WaitForText("40 / 100");
}

TEST_F(RankedTest, AtTheSeasonsEndPlayClosesAndTheMainMenuOffersWhatIsLeft)
{
	Give(StandingIn(*season, 0, 60));
	Open();
	// Matches stop the grace time before the end date. From 10 seconds ahead, 2 seconds leave play
	// open, and 9 more pass the limit by about a second.
	const DateTime lastMatch = DateTime(season->endDate) - season->metadata.endGraceTime;
	TravelTo(lastMatch - 10s);
	Wait(2s);
	EXPECT_TRUE(CanPlay());
	Wait(9s);
	EXPECT_FALSE(CanPlay());
	EXPECT_EQ(TextOf("timerText"), "Ended");

	EndSeason();
	const int coins = Coins();
	GoBack();
	Press("claimAllButton");
	CloseReveal();
	WaitUntil([] { return !IsShown("seasonEnded"); });
	// With 60 points in tier 0 only its step was reached, which pays 100.
	EXPECT_EQ(Coins(), coins + 100);

	QuitAndStartAgain();
	Open();
	Wait(2s);
	EXPECT_FALSE(IsShown("seasonEnded"));
	EXPECT_EQ(TextOf("rankPointsBar/value"), "0 / 100");
	EXPECT_TRUE(HasSeenTheEnd() && CanPlay());
}

TEST_F(RankedTest, RewardsOfAnEndedSeasonAreOfferedUntilTheyAreClaimed)
{
	const LogCapture log;
	Give(StandingIn(*season, 5, 420));
	// Long past the end, the settings are fetched again, and the season must still be offered
	// because its rewards are unclaimed.
	TravelTo(DateTime(season->endDate) + std::chrono::days(300));
	WaitFor(SkuSettings::Refresh());
	wire->Fail(kClaim);
	Open();
	WaitUntil([] { return IsShown("seasonEnded"); });
	EXPECT_EQ(EmblemOf("seasonEnded"), "Paragon 5");
	Press("claimAllButton");
	WaitUntil(MenuPopups::IsPopupActive);
	// The first Escape closes the error, the next one the panel. Closing it without a successful
	// claim doesn't mark the end as seen.
	PressKey(Key::Escape);
	Wait(1s);
	ASSERT_TRUE(IsShown("seasonEnded"));
	PressKey(Key::Escape);
	Wait(1s);
	EXPECT_TRUE(CanPlay());
	EXPECT_FALSE(HasSeenTheEnd());

	wire->Mend();
	GoBack();
	Press("claimAllButton");
	WaitUntil([] { return IsShown("rewardPanel"); });
	Wait(300ms);
	EXPECT_EQ(Find<CanvasGroup>("seasonEnded").alpha, 0) << "it is seen again as soon as the rewards fade";
	// The limit of ten presses makes a panel that won't close fail the checks below instead of
	// hanging the test.
	for (int presses = 0; presses < 10 && IsShown("seasonEnded"); ++presses) {
		PressKey(Key::Escape);
		Wait(1s);
	}
	EXPECT_TRUE(HasSeenTheEnd());
	EXPECT_FALSE(Player().PlayerRankSeasonManager->HasRewardsToClaim(*season));
}

TEST_F(RankedTest, WhatAnEndedSeasonOwesIsShownBeforeTheNextMatchPaysIt)
{
	Give(StandingIn(*season, 1, 60));
	EndSeason();
	Open();
	// Closes the panel without claiming, so the rewards are still owed when play is pressed. That
	// press claims them first, and the deck screen follows once the reveal is closed.
	Press("seasonEnded/closeButton");
	const int coins = Coins();
	wire->Hold(kClaim);
	Press("playButton");
	PressKey(Key::Escape);
	Wait(1s);
	wire->Release();
	EXPECT_TRUE(IsOnScreen(MenuNames::Ranked));
	CloseReveal();
	WaitForScreen(MenuNames::DeckSelect);
	EXPECT_EQ(Coins(), coins + 250);
}

} // namespace
