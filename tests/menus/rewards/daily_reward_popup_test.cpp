/*
 * Plays the daily reward in a booted game: claiming a day, the countdown to the next one, a save
 * that disagrees with the services, and claims whose request or reply goes wrong. DailyReward
 * boots to the main menu, notes the coins and opens the popup, so its tests begin with the popup
 * open and compare the balance with coinsAtFirst. The marks of the calendar are tested apart from
 * that, without a game.
 */
#include "menus/rewards/daily_reward_popup.h"

#include "menus/framework/menu_popups.h"
#include "settings/game_time.h"
#include "support/game/game_test.h"
#include "user/wallets/currency_manager.h"
#include "user/zuv_player.h"

namespace {

constexpr const char* kClaim = "dailyRewards/claim";

TEST(DailyRewardCalendar, MarksTheDays)
{
	// Days count from 0 and -1 means that none is claimed yet. {1, true} gives "xx!.": days 0 and
	// 1 are claimed, day 2 can be claimed, day 3 is still to come. After the last day, 3 or even
	// 9, a ready reward begins the row anew, while {3, false} leaves all four marked.
	const std::tuple<int, bool, std::string> cases[] = {
		{-1, true, "!..."}, {1, false, "xx.."}, {1, true, "xx!."}, {3, false, "xxxx"}, {3, true, "!..."}, {9, true, "!..."}};
	for (const auto& [lastClaimed, isReady, expected] : cases) {
		std::string marks;
		// The state's number picks the letter, so the test also relies on the order of the states:
		// 0 claimed, 1 claimable, 2 neither.
		for (int day = 0; day < 4; ++day)
			marks += "x!."[static_cast<int>(StateOfDay(day, 4, lastClaimed, isReady))];
		EXPECT_EQ(marks, expected) << lastClaimed << ' ' << isReady;
	}
}

class DailyReward : public GameTest {
protected:
	void SetUp() override
	{
		BootToMainMenu();
		coinsAtFirst = Coins();
		EXPECT_TRUE(IsShown("dailyRewardBtn/body/glow"));
		Open();
	}

	// With a double click, whose second press lands on the dimmer.
	void Open()
	{
		Press("dailyRewardBtn");
		Click("dailyRewardBtn");
		Wait(500ms);
	}

	// Fits a claim that succeeds, since it needs the reward panel's button. Claims that are to
	// fail press the day alone.
	void ClaimAndConfirm(std::string_view day)
	{
		Press(day);
		Press("rewardPanel/confirmButton");
		Wait(1s);
	}

	static int Coins() { return Player().PlayerCurrencyManager->GetCurrency("DuziviRudid"); }

	int coinsAtFirst = 0;
};

TEST_F(DailyReward, IsClaimedOnceADayAndRemembered)
{
	EXPECT_TRUE(IsShown("day1/claimable"));
	EXPECT_FALSE(IsShown("nextRewardTime"));
	// Neither the second click nor the later press on day 2, which is not open yet, may send
	// another claim. The count of 1 below checks both.
	Click("day1/rewardItem");
	Click("day1/rewardItem");
	WaitUntil([] { return IsShown("rewardPanel/confirmButton"); });
	EXPECT_TRUE(IsShown("day1/claimed")) << "it is seen again as soon as the rewards fade";
	PressKey(Key::Escape);
	Wait(1s);
	EXPECT_TRUE(IsShown("dailyRewardPopup")) << "one Escape is to close the rewards alone";
	EXPECT_TRUE(ShowsText("The next parcel comes in"));

	Press("day2");
	PressKey(Key::Escape);
	EXPECT_FALSE(IsShown("dailyRewardPopup"));
	EXPECT_TRUE(IsShown("dailyRewardTick"));
	EXPECT_EQ(wire->CountOf(kClaim), 1);

	// After a restart the coins and the claimed day can come only from what was stored, not from
	// the popup's own state.
	QuitAndStartAgain();
	EXPECT_EQ(Coins(), coinsAtFirst + 100);
	Open();
	PressKey(Key::Escape);
	Open();
	EXPECT_TRUE(IsShown("day1/claimed"));
	// Day 7 has two rewards. A popup that filled its containers at each opening without emptying
	// them would show more.
	EXPECT_EQ(Find("day7/rewardsContainer").Children().size(), 2u);
}

TEST_F(DailyReward, TheNextDayOpensWhenTheCountdownEnds)
{
	PressKey(Key::Escape);
	EXPECT_FALSE(IsShown("dailyRewardBtn/body/glow")) << "it has been seen";
	Open();
	ClaimAndConfirm("day1");
	PressKey(Key::Escape);

	// The game's clock does not follow a jump of the device's.
	servicesAhead = 24h;
	// The countdown ends two seconds from now, while the popup is open, so day 2 and the button's
	// glow have to change by themselves.
	Save().dailyRewardSaveData.nextDailyRewardClaim = ZuvTimeUtil::OnlineTime() + 2s;
	Open();
	EXPECT_FALSE(IsShown("day2/claimable"));
	Wait(2s);
	EXPECT_TRUE(IsShown("day2/claimable") && IsShown("dailyRewardBtn/body/glow"));
	ClaimAndConfirm("day2");
	EXPECT_EQ(Save().dailyRewardSaveData.dailyRewardIndex, 1);
}

TEST_F(DailyReward, ASaveThatIsWrongIsPutRightByTheServices)
{
	ClaimAndConfirm("day1");
	const DailyRewardSaveData truth = Save().dailyRewardSaveData;
	// Index 4 makes day 6 the next one, while the services know of day 1 alone. After the press
	// the stored time has to be theirs again.
	Save().dailyRewardSaveData = {truth.nextDailyRewardClaim + 48h, 4};
	Press("day6");
	Wait(1s);
	EXPECT_EQ(Save().dailyRewardSaveData.nextDailyRewardClaim, truth.nextDailyRewardClaim);
	EXPECT_FALSE(IsShown("day2/claimed"));

	// A refusal that says nothing more changes nothing.
	Save().dailyRewardSaveData.nextDailyRewardClaim = {};
	wire->Refuse(kClaim, "NOTHING_TO_CLAIM");
	Press("day2");
	Wait(1s);
	EXPECT_EQ(Save().dailyRewardSaveData.dailyRewardIndex, 0);
	EXPECT_FALSE(MenuPopups::IsPopupActive());
}

TEST_F(DailyReward, AClaimOnADayThatOnlyAWrongClockReachedCountsAsTodays)
{
	ClaimAndConfirm("day1");
	const DateTime next = Save().dailyRewardSaveData.nextDailyRewardClaim;
	// 720 hours are 30 days. The tick still shows today's reward as taken, and opening the popup
	// has to bring back the earlier time.
	Save().dailyRewardSaveData.nextDailyRewardClaim = next + 720h;
	PressKey(Key::Escape);
	EXPECT_TRUE(IsShown("dailyRewardTick"));
	Open();
	EXPECT_FALSE(IsShown("day2/claimable"));
	EXPECT_EQ(Save().dailyRewardSaveData.nextDailyRewardClaim, next);
}

TEST_F(DailyReward, AFailureIsToldAndTheClaimCanBeRepeated)
{
	const LogCapture log;
	// A broken request and a refusal with a code must each end in a popup and one line in the log.
	// Mend removes the cause, so that the claim after the loop can succeed.
	const std::function<void()> failures[] = {[&] { wire->Fail(kClaim); }, [&] { wire->Refuse(kClaim, "NOT_ENABLED"); }};
	for (const auto& cause : failures) {
		cause();
		Press("day1");
		WaitUntil(MenuPopups::IsPopupActive);
		PressKey(Key::Escape);
		wire->Mend();
	}
	EXPECT_EQ(log.Count("Failed claiming daily reward!"), 2);
	ClaimAndConfirm("day1");
	EXPECT_EQ(Coins(), coinsAtFirst + 100);
}

TEST_F(DailyReward, ARewardWhoseReplyWasLostArrivesAndTheNextTryShowsIt)
{
	const LogCapture log;
	// The claim is carried out but its reply is lost, so the player sees a failure although the
	// coins arrive. Claiming again has to show day 1 as claimed and leave the balance at 100 more,
	// not 200.
	wire->LoseReplies(kClaim);
	Press("day1");
	WaitUntil(MenuPopups::IsPopupActive);
	PressKey(Key::Escape);
	wire->Mend();
	WaitUntil("the coins", [&] { return Coins() == coinsAtFirst + 100; });
	ClaimAndConfirm("day1");
	EXPECT_TRUE(IsShown("day1/claimed"));
	EXPECT_EQ(Coins(), coinsAtFirst + 100);
}

TEST_F(DailyReward, AClaimCountsAlsoWhenThePopupIsGoneBeforeItsReply)
{
	// Holding the request makes sure that the popup is destroyed between the claim and its reply.
	// Coins and index must still be kept, but no reward panel may open over the menu.
	wire->Hold(kClaim);
	Press("day1");
	WaitUntil([&] { return wire->held == 1; });
	Find("dailyRewardPopup").Destroy();
	wire->Release();
	Wait(1s);
	EXPECT_EQ(Coins(), coinsAtFirst + 100);
	EXPECT_EQ(Save().dailyRewardSaveData.dailyRewardIndex, 0);
	EXPECT_FALSE(IsShown("rewardPanel"));
}

} // namespace
