/*
 * Plays the feats screen through its buttons while `wire` holds, drops or fails the services'
 * replies. Ten won games are put on the services' side during set-up, which leaves two feats to
 * collect, as the badge says. The tests compare what the player sees (rows, badge, coins) with the
 * claims that were sent, and a restart tells a stored result from one that was merely displayed.
 */
#include "menus/quests/feats.h"

#include "menus/framework/menu_names.h"
#include "support/game/game_test.h"
#include "support/game/sent_events.h"
#include "user/wallets/currency_manager.h"
#include "user/zuv_player.h"

#include <gmock/gmock.h>

namespace {

constexpr const char* kClaim = "achievements/claim";

class FeatsTest : public GameTest {
protected:
	void SetUp() override
	{
		BootToMainMenu();
		GiveOnService({{"Stats", {{"WinGame", 10}}}});
	}

	void Open()
	{
		Press("featsBtn");
		WaitForScreen(MenuNames::Feats);
		Press("progressionFeatsToggle");
		WaitUntil([] { return IsShown("feat"); });
	}

	// The ids in the order on the screen.
	static std::vector<std::string> Shown()
	{
		std::vector<std::string> ids;
		for (const FeatSelectButton* row : Find("Feats").FindAllBelow<FeatSelectButton>()) {
			if (row->Object().IsActiveInHierarchy())
				ids.push_back(row->featId);
		}
		return ids;
	}

	void CloseReveal()
	{
		Press("summary/confirmButton");
		WaitUntil([] { return !IsShown("rewardPanel"); });
	}

	static std::string Badge() { return Find<Text>("progressionFeatsToggle/badge/text").PlainText(); }
	static int64_t Coins() { return Player().PlayerCurrencyManager->GetCurrency("DuziviRudid"); }
};

} // namespace

TEST_F(FeatsTest, AFeatIsCollectedOnceAndStaysSoAfterARestart)
{
	const SentEvents sent;
	Open();
	EXPECT_EQ(Badge(), "2");
	EXPECT_THAT(Shown(),
		testing::ElementsAre(
			"FirstLantern", "TalkOfTheQuay", "HarbourLegend", "OffTheFerry", "FamiliarFace", "OldSalt", "UpTheRigging"));
	const int64_t coins = Coins();

	// The held reply keeps the first claim under way while the second click comes in, so a button
	// that still reacted would send a second claim.
	wire->Hold(kClaim);
	Press("collectFeatReward");
	Click("collectFeatReward");
	wire->Release();
	CloseReveal();
	EXPECT_EQ(wire->CountOf(kClaim), 1);
	EXPECT_EQ(sent.CountOf("CompleteFeat"), 1);
	EXPECT_EQ(Badge(), "1");
	const int64_t paid = Coins() - coins;
	EXPECT_GT(paid, 0);

	QuitAndStartAgain();
	EXPECT_EQ(Coins(), coins + paid);
	EXPECT_EQ(Find<Text>("featsPip/text").PlainText(), "1");
	Open();
	// A collected feat moves from the head of the list to its end, so TalkOfTheQuay now comes
	// first.
	EXPECT_EQ(Shown().front(), "TalkOfTheQuay");
	EXPECT_EQ(Shown().back(), "FirstLantern");
}

TEST_F(FeatsTest, AClaimWhoseReplyWasLostIsShownAtTheNext)
{
	const LogCapture log;
	Open();
	const int64_t coins = Coins();
	wire->LoseReplies(kClaim);
	Press("collectFeatReward");
	Press("purchaseFailed/confirm");
	EXPECT_EQ(log.Count("Failed claiming feat! "), 1);
	// Without a reply the game still counts the feat as uncollected; repeating the claim brings
	// the badge down and shows the reward.
	EXPECT_EQ(Badge(), "2");

	wire->Mend();
	Press("collectFeatReward");
	WaitUntil([] { return Badge() == "1"; });
	EXPECT_GT(Coins(), coins);
	CloseReveal();
}

TEST_F(FeatsTest, AFailedLoadIsToldAndCanBeRepeated)
{
	const LogCapture log;
	wire->Fail("bank/balances");
	Press("featsBtn");
	Press("purchaseFailed/confirm");
	EXPECT_EQ(log.Count("Failed loading feats! Error: "), 1);
	EXPECT_FALSE(IsShown("feat"));

	wire->Mend();
	Press("backButton");
	WaitForScreen(MenuNames::MainMenu);
	Open();
}
