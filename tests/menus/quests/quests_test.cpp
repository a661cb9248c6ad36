/*
 * Plays the quest board: claiming, replacing quests, the countdown texts and what happens when the
 * services don't answer. Quests are finished on the services' side, then the board is opened,
 * since it is the opening that loads them. `wire` decides when a reply arrives, and the coins are
 * compared with the reward in the settings. The day is turned by moving the clock and then making
 * the game fetch the services' time again.
 */
#include "menus/quests/quests.h"

#include "common/time/timer.h"
#include "menus/framework/menu_names.h"
#include "settings/document/sku_settings.h"
#include "settings/game_time.h"
#include "support/game/game_test.h"
#include "support/game/sent_events.h"
#include "user/progress/quests_manager.h"
#include "user/wallets/currency_manager.h"
#include "user/zuv_player.h"

namespace {

using Orvel::QuestPeriod;

constexpr const char* kClaim = "quests/claim";
constexpr const char* kReroll = "quests/reroll";

class QuestsTest : public GameTest {
protected:
	void SetUp() override { BootToMainMenu(); }

	static const Orvel::QuestDetails& DetailsOf(const std::string& id)
	{
		return *SkuSettings::Current().QuestSettings->GetQuestDetails(id);
	}

	Orvel::ActiveQuests Active() { return WaitFor(Player().QuestsManager->GetQuests()).value(); }

	// On the services' side, as a match does. Gives the quest's id.
	std::string FinishFirst(QuestPeriod period = QuestPeriod::Daily)
	{
		// Gives the whole increment that the quest requires to the first of its stats, which
		// finishes it in one go. The board has to be opened again to show it if it was open
		// already.
		const Orvel::ActiveQuests quests = Active();
		const std::string id = (period == QuestPeriod::Daily ? quests.DailyQuests : quests.WeeklyQuests).at(0).Id;
		GiveOnService({{"Stats", {{DetailsOf(id).StatKeys.at(0), DetailsOf(id).RequiredStatIncrement}}}});
		return id;
	}

	void Open()
	{
		Press("questsBtn");
		WaitForScreen(MenuNames::Quests);
		WaitUntil([] { return IsShown("quest") && !IsBusy(); });
	}

	static bool IsBusy() { return Find<BusyCover>("loadingThrobber").IsBusy(); }

	// The game's time follows the services', not the device's.
	void PassDay()
	{
		PassTime(24h);
		WaitFor(QMTimer::RefreshServerDateTime(ZuvTimeUtil::GetServerTime({.forceRefresh = true})));
	}

	void GoBack()
	{
		Press("backButton");
		WaitForScreen(MenuNames::MainMenu);
	}

	void CloseReveal()
	{
		Press("summary/confirmButton");
		WaitUntil([] { return !IsShown("rewardPanel"); });
	}

	// Works for quests that pay in this currency; both lookups are dereferenced without a check.
	static int64_t CoinsFor(const std::string& id) { return *DetailsOf(id).Rewards->Find("Currencies")->Find("DuziviRudid"); }
	static int64_t Coins() { return Player().PlayerCurrencyManager->GetCurrency("DuziviRudid"); }

	// The game's figure is the services' own.
	void ExpectCoins(int64_t expected)
	{
		EXPECT_EQ(Coins(), expected);
		// The first check sees what the game booked by itself, the second what the services
		// report. A reward that was added twice on one side would pass one of them and fail the
		// other.
		WaitFor(Player().RefreshWalletCaches());
		EXPECT_EQ(Coins(), expected);
	}
};

} // namespace

TEST_F(QuestsTest, ADoubleClickCollectsOnceAndARestartRemembersIt)
{
	const std::string id = FinishFirst();
	const int64_t coins = Coins();
	const SentEvents sent;
	Open();

	wire->Hold(kClaim);
	Press("claimBtn");
	Click("claimBtn");
	// Nothing is booked ahead of the reply: the coins stay as they were while the claim is held.
	EXPECT_EQ(Coins(), coins);
	wire->Release();
	CloseReveal();
	EXPECT_EQ(wire->CountOf(kClaim), 1);
	EXPECT_TRUE(IsShown("waitingObject") && !IsShown("claimBtn"));
	EXPECT_EQ(sent.CountOf("CompleteQuest"), 1);
	ExpectCoins(coins + CoinsFor(id));

	QuitAndStartAgain();
	Open();
	EXPECT_TRUE(IsShown("waitingObject") && !IsShown("claimBtn"));
	ExpectCoins(coins + CoinsFor(id));
}

TEST_F(QuestsTest, ALostReplyAndALeftScreenKeepTheReward)
{
	const LogCapture log;
	const std::string id = FinishFirst();
	int64_t coins = Coins();
	Open();

	wire->LoseReplies(kClaim);
	Press("claimBtn");
	WaitUntil([] { return IsShown("rightButton"); });
	// The connection has to work before the retry is pressed, or a second failure would be logged
	// and the count below would be 2.
	wire->Mend();
	Press("rightButton");
	CloseReveal();
	WaitUntil([] { return IsShown("waitingObject"); });
	EXPECT_EQ(log.Count("Failed claiming quest! "), 1);
	// The expected sum moves on inside the check, so that the wait at the end starts from a total
	// that includes the daily reward.
	EXPECT_EQ(Coins(), coins += CoinsFor(id));

	const std::string weekly = FinishFirst(QuestPeriod::Weekly);
	GoBack();
	Open();
	EXPECT_EQ(Find<Text>("weeklyTab/badge/text").PlainText(), "1");
	Press("weeklyTab");
	EXPECT_FALSE(IsShown("weeklyTab/badge"));
	EXPECT_TRUE(ShowsText("replaced in 2 days"));
	wire->Hold(kClaim);
	Press("claimBtn");
	// Leaving with the claim still held means that the reply finds no board to update, yet the
	// coins must arrive.
	GoBack();
	wire->Release();
	WaitUntil([&] { return Coins() != coins; });
	ExpectCoins(coins + CoinsFor(weekly));
}

TEST_F(QuestsTest, YesterdaysQuestIsSwappedAfterAQuestionAndADoneOneReplacedAtOnce)
{
	FinishFirst();
	Open();
	EXPECT_FALSE(IsShown("binBtn"));
	Press("claimBtn");
	CloseReveal();

	// The day turns while the screen is open.
	PassDay();
	// The claimed quest now offers a new one and the unfinished ones offer the bin, which was
	// hidden on the day they were given.
	WaitUntil([] { return IsShown("newBtn") && IsShown("binBtn"); });
	const Orvel::ActiveQuests before = Active();
	Press("newBtn");
	WaitUntil([] { return !IsShown("newBtn") && !IsBusy(); });
	EXPECT_FALSE(Active().Find(before.DailyQuests[0].Id));

	Press("binBtn");
	PressKey(Key::Escape);
	EXPECT_TRUE(IsOnScreen(MenuNames::Quests) && !IsShown("binConfirmPanel"));
	Wait(1s);
	Press("binBtn");
	Press("binCancelledBtn");
	// This one request came from replacing the claimed quest. Neither Escape nor the cancel button
	// sent another.
	EXPECT_EQ(wire->CountOf(kReroll), 1);
	Press("binBtn");
	Press("binConfirmedBtn");
	WaitUntil([] { return !IsBusy(); });
	EXPECT_EQ(wire->CountOf(kReroll), 2);
	EXPECT_FALSE(Active().Find(before.DailyQuests[1].Id));
	EXPECT_TRUE(Active().Find(before.DailyQuests[2].Id));
}

TEST_F(QuestsTest, WithoutQuestsTheBoardStaysEmptyUntilTheyCanBeHad)
{
	const LogCapture log;
	wire->Fail("quests/get");
	Press("questsBtn");
	WaitForScreen(MenuNames::Quests);
	// Declines the retry, which leaves the board open without quests.
	Press("leftButton");
	EXPECT_EQ(Find<Text>("newQuestTimerTxt").PlainText(), "...");
	EXPECT_TRUE(IsShown("emptyNote") && !IsShown("quest"));
	EXPECT_EQ(log.Count("Failed loading quests! "), 1);

	wire->Mend();
	GoBack();
	Open();
	EXPECT_TRUE(ShowsText("Claimed quests are replaced in "));
}

TEST_F(QuestsTest, TimeLeftIsToldInDaysAndHours)
{
	// Whole days are split off first: 51h 4min 5s is 2 days and 03:04:05. Below 24 hours the day
	// part is dropped, and a negative span shows as zero in the row while the sentence changes.
	const std::tuple<TimeSpan, std::string, std::string> cases[] = {
		{51h + 4min + 5s, "2 days\n03:04:05", "Claimed quests are replaced in 2 days, 03:04:05"},
		{26h, "1 day\n02:00:00", "Claimed quests are replaced in 1 day, 02:00:00"},
		{24h - 1s, "23:59:59", "Claimed quests are replaced in 23:59:59"},
		{-1s, "00:00:00", "Claimed quests can be replaced"},
	};
	for (const auto& [left, inRow, onScreen] : cases) {
		EXPECT_EQ(QuestButton::GetDisplayCountdown(left), inRow);
		EXPECT_EQ(Quests::GetLocalizedTimer(left), onScreen);
	}
}
