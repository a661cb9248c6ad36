/*
 * Plays the poster of the daily challenge through claiming, playing and the change of day, while
 * the wire to the service fails, holds or counts requests. Win() describes a player who has won
 * today and not yet claimed. Opening the game modes screen then sends the claim by itself, so a
 * test reads the coins and sets up the wire before it opens the screen. What came of the claim
 * shows in the coins, the count of purchase requests and the objects on the poster.
 */
#include "common/time/timer.h"
#include "menus/modes/modes_test.h"
#include "user/wallets/currency_manager.h"
#include "user/wallets/daily_challenge_manager.h"

namespace {

constexpr const char* kPurchase = "bank/purchase/item";

class DailyChallengeButtonTest : public ModesTest {
protected:
	void SetUp() override
	{
		ModesTest::SetUp();
		ReachLevel(3);
	}

	static Vessa::Wallets Win()
	{
		// The token is what can be claimed and the index says which challenge it belongs to. With
		// the index alone the poster shows as claimed already.
		return {{"DailyChallenge", {{"DCRewardToken", 1}, {"DailyChallengeIndex", DailyChallengeButton::GetChallengeId()}}}};
	}

	static int Coins() { return Player().PlayerCurrencyManager->GetCurrency("DuziviRudid"); }
};

TEST_F(DailyChallengeButtonTest, AFailedClaimSaysWhyAndADoubleClickThenClaimsOnce)
{
	const LogCapture log;
	Give(Win());
	const int coins = Coins();
	// Has to come before the screen opens, because opening it sends the claim.
	wire->Fail(kPurchase);
	OpenModes(GameType::DailyChallenge);
	WaitForText("The purchase failed");
	PressKey(Key::Escape);
	Wait(1s);
	ASSERT_TRUE(IsShown("claimObject"));

	wire->Mend();
	// Counted after the failed attempt, so the double click has to add exactly one request of its
	// own.
	const int requests = wire->CountOf(kPurchase);
	DoubleClick("dailyChallengeMode");
	Wait(2s);
	EXPECT_EQ(wire->CountOf(kPurchase), requests + 1);
	EXPECT_GT(Coins(), coins);
	EXPECT_TRUE(IsOnScreen(MenuNames::GameModes));
}

TEST_F(DailyChallengeButtonTest, PlayingItFromTheMainMenuTakesTheCoverOffItsPoster)
{
	Save().unlockedGameModes = {};
	Save().seenGameModes = {};
	DailyChallengeButton::PlayDailyChallenge(DailyChallengeButton::GetChallengeId());
	WaitForScreen(MenuNames::Lobby);
	Press("backButton");
	WaitForScreen(MenuNames::MainMenu);
	OpenModes(GameType::DailyChallenge);
	EXPECT_FALSE(ShowsText("Click to unlock"));
}

TEST_F(DailyChallengeButtonTest, ThereIsNoneWhereverItIsStartedWhileItIsSwitchedOff)
{
	Sku settings = SkuSettings::Current();
	settings.DailyChallenge.isActive = false;
	SkuSettings::SetInstance(std::make_shared<Sku>(settings));
	DailyChallengeButton::PlayDailyChallenge(DailyChallengeButton::GetChallengeId());
	WaitForText("There is no challenge today");
}

TEST_F(DailyChallengeButtonTest, ATokenThatAnotherDeviceHasClaimedVanishesWithoutAWord)
{
	const LogCapture log;
	Give(Win());
	// Takes the token away on the service alone: the game still believes in the one from Win() and
	// tries to claim it.
	GiveOnService({{"DailyChallenge", {{"DCRewardToken", -1}}}});
	OpenModes(GameType::DailyChallenge);
	Wait(2s);
	EXPECT_FALSE(MenuPopups::IsPopupActive());
	EXPECT_TRUE(IsShown("claimedObject"));
	EXPECT_EQ(TextOf("wins/value"), "1/1");
}

TEST_F(DailyChallengeButtonTest, MidnightBringsTheNextOneToAScreenLeftOpen)
{
	Give({{"DailyChallenge", {{"DailyChallengeIndex", DailyChallengeButton::GetChallengeId()}}}});
	OpenModes(GameType::DailyChallenge);
	ASSERT_TRUE(IsShown("claimedObject"));
	PassTime(24h);
	// Passing the time is not enough; the game also has to fetch the server's new time.
	WaitFor(QMTimer::RefreshServerDateTime(ZuvTimeUtil::GetServerTime({.forceRefresh = true})));
	Wait(1s);
	EXPECT_FALSE(IsShown("claimedObject"));
	EXPECT_TRUE(IsShown("playObject"));
	PressFor("backButton", MenuNames::MainMenu);
	EXPECT_TRUE(IsShown("dailyChallengeBtn") && !IsShown("dailyChallengeTick"));
}

TEST_F(DailyChallengeButtonTest, LeavingDuringTheClaimKeepsTheReward)
{
	Give(Win());
	const int coins = Coins();
	wire->Hold(kPurchase);
	OpenModes(GameType::DailyChallenge);
	// Without this wait the player could leave before the claim is sent, and the test would not
	// cover a reply that comes to a closed screen.
	WaitUntil([&] { return wire->held > 0; });
	PressFor("backButton", MenuNames::MainMenu);
	wire->Release();
	Wait(2s);
	EXPECT_GT(Coins(), coins);
	EXPECT_FALSE(Player().PlayerDailyChallengeManager->HasDailyChallengeToken());
}

TEST_F(DailyChallengeButtonTest, SaysSoWhenItIsOffOrThereIsNothingToDraw)
{
	const LogCapture log;
	OpenModes(GameType::DailyChallenge);
	EditSettings([](Sku& sku) { sku.DailyChallenge.isActive = false; });
	Click("dailyChallengeMode");
	EXPECT_TRUE(IsShown("dailyChallengeMode/unavailableObject"));

	EditSettings([](Sku& sku) {
		sku.DailyChallenge.isActive = true;
		// The challenge is on but has no map to draw, so the press must end in a popup and leave
		// the challenge unseen.
		sku.DailyChallenge.randomMap.clear();
	});
	Press("dailyChallengeMode");
	WaitUntil(MenuPopups::IsPopupActive);
	EXPECT_EQ(log.Count("No valid maps found"), 1);
	EXPECT_EQ(Save().seenDailyChallengeId, 0);
	EXPECT_TRUE(IsOnScreen(MenuNames::GameModes));
}

} // namespace
