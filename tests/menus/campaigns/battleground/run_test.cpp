// Whole runs by pointer: from the choice of a deck over drops, talks and matches to the chest, with restarts in between.

#include "common/random/random.h"
#include "data/game_data.h"
#include "engine/input/pointer.h"
#include "menus/campaigns/battleground/battleground_test.h"
#include "menus/campaigns/battleground/lancers_battleground.h"
#include "menus/framework/menu_manager.h"
#include "simulation/match.h"
#include "user/wallets/currency_manager.h"
#include "user/zuv_player.h"

#include <gmock/gmock.h>

using testing::Contains;
using testing::ElementsAre;

namespace {

constexpr const char* kPurchase = "bank/purchase/item";
// The number under which the deck that StartRun takes is listed in wonDecks and claimedWonDecks.
constexpr int kLongWatch = 1;

class BattlegroundRunTest : public BattlegroundTest {
protected:
	static int Coins() { return Player().PlayerCurrencyManager->GetCurrency("DuziviRudid"); }

	// The screen as it is after the last match of a run.
	void ArriveAtTheEnd()
	{
		// A run has the steps 0 to 7, so 8 stands for all of them won. Clearing stageSeen makes
		// this count as a new arrival, and the screen has to be opened again to take up the
		// changed run.
		Run().currentStepIndex = 8;
		Run().stageSeen = false;
		GiveOnService({{"Currencies", {{"Claim_LB_TheLongWatch", 1}}}});
		OpenAgain();
		Press("talkingHeads/skipButton");
		WaitUntil([] { return IsShown("winPopup"); });
	}
};

TEST_F(BattlegroundRunTest, AMatchLeadsToTheNextStepAndARestartLosesNothing)
{
	BootToMainMenu();
	Press("playBtn");
	Press("adventureToggle");
	Press("lancersAdventureMode");
	Press("talkingHeads/skipButton");
	Press("heroPicker/confirmBtn");
	// One crate of each kind comes before the first match, which makes one item, one potion and a
	// 25th card for the deck of 24.
	EXPECT_EQ(Arrive(), "icp");
	EXPECT_EQ(Run().itemIds.size() + Run().potionIds.size(), 2u);
	EXPECT_EQ(Run().chosenDeck->GetCardCount(), 25);

	QuitAndStartAgain();
	Open();
	// The drop was taken in full before the restart, so nothing of it may come a second time.
	EXPECT_EQ(Arrive(), "");
	EXPECT_EQ(Run().chosenDeck->GetCardCount(), 25);

	const std::vector<std::string> steps = Run().currentSteps;
	Fight(Ending::Win);
	EXPECT_EQ(Run().currentStepIndex, 1);
	QuitAndStartAgain();
	Open();
	EXPECT_EQ(Arrive(), "cc");
	// The steps are rolled once for a run. Equal names after a restart and a won match show that
	// they were saved and not rolled anew.
	EXPECT_EQ(Run().currentSteps, steps);

	Fight(Ending::Loss);
	// A loss costs one of the three lives and leaves the run on the same step, whose drop has
	// already been taken.
	EXPECT_EQ(Arrive(), "");
	EXPECT_EQ(Run().lives, 2);
	EXPECT_EQ(Run().currentStepIndex, 1);
}

TEST_F(BattlegroundRunTest, TheWholeRunIsWonAndItsChestOpened)
{
	BootToMainMenu();
	StartRun();
	std::vector<std::string> came;
	for (int step = 0; step < 8; ++step) {
		came.push_back(Arrive());
		Fight(Ending::Win);
	}
	// One string for each of the eight steps. The letter "i" occurs four times in them, which is
	// the 4 in the bag's "Items: 1 of 4".
	EXPECT_THAT(came, ElementsAre("icp", "cc", "tcp", "ic", "tccp", "ic", "tccp", "tic"));

	Press("talkingHeads/skipButton");
	const int coins = Coins();
	// Holding the purchase keeps the screen in its waiting state long enough to look at it. The
	// reveal can be closed only after the release below.
	wire->Hold(kPurchase);
	Press("claimRewardsBtn");
	Wait(500ms);
	SaveScreenshot("claiming_the_prize");
	const SceneObject& sign = Find("claiming/sign");
	// The first hit is the topmost widget at that point, so anything drawn over the sign would
	// take its place.
	EXPECT_EQ(Pointer::InterfaceHits(ScriptedPlayer::PositionOf(sign)).front(), &sign) << "The news hide that it takes a while";
	wire->Release();
	CloseReveal();
	WaitForScreen(MenuNames::MainMenu);
	EXPECT_EQ(Coins(), coins + 300);
	EXPECT_TRUE(Run().claimedWonDecks.contains(kLongWatch));

	// The next run has the drops, but no talks on the way.
	StartRun();
	EXPECT_EQ(Arrive(), "icp");
	// Index 2 gave "tcp" in the first run. With the campaign completed the same arrival gives
	// "cp".
	Run().currentStepIndex = 2;
	Run().stageSeen = false;
	OpenAgain();
	EXPECT_EQ(Arrive(), "cp");
}

// In the middle of drops and talks, before and after matches.
TEST_F(BattlegroundRunTest, QuittingAtAnyPointNeitherLosesNorDoublesAnything)
{
	BootToMainMenu();
	StartRun();
	// A fixed seed makes the restarts fall at the same points whenever the test runs.
	Random random(5);
	int cards = 24;
	// The cards in the drops of the first five steps, so the deck grows from 24 to 25, 27, 28, 29
	// and 31.
	for (const int cardsOfDrop : {1, 2, 1, 1, 2}) {
		// The comma waits before each look at the screen, so that a crate or talk has time to
		// appear. The limit of 80 ends the loop if the match cannot be reached.
		for (int presses = 0; presses < 80 && !(Wait(400ms), CanFight()); ++presses) {
			if (random.Next(5) == 0) {
				QuitAndStartAgain();
				Open();
			} else {
				Press(IsShown("talkingHeads") ? "talkingHeads/skipButton" : "rollerPanel/confirmBtn");
			}
		}
		// The sum is carried on inside the expectation. A drop that was lost or taken twice
		// through a restart would show here as a wrong count.
		EXPECT_EQ(Run().chosenDeck->GetCardCount(), cards += cardsOfDrop);
		Fight(Ending::Win);
		if (random.Bool()) {
			QuitAndStartAgain();
			Open();
		}
	}
	// Steps 1 and 4 bring an item, and steps 1, 3 and 5 a potion.
	EXPECT_EQ(Run().itemIds.size(), 2u);
	EXPECT_EQ(Run().potionIds.size(), 3u);
	EXPECT_EQ(Run().currentStepIndex, 5);
}

TEST_F(BattlegroundRunTest, AFailedClaimIsMadeLaterFromTheDecksTile)
{
	const LogCapture log;
	BootToMainMenu();
	StartRun();
	Arrive();
	ArriveAtTheEnd();
	const int coins = Coins();
	// Here the purchase itself fails, so nothing is paid. The run still ends, and the deck is kept
	// in wonDecks until its chest is claimed.
	wire->Fail(kPurchase);
	Press("claimRewardsBtn");
	Press("purchaseFailed/confirm");
	WaitForScreen(MenuNames::MainMenu);
	EXPECT_TRUE(Run().wonDecks.contains(kLongWatch));

	// This time the bank pays, but its reply is lost.
	wire->Mend();
	wire->LoseReplies(kPurchase);
	Open();
	Press("talkingHeads/skipButton");
	Press("claimRewardBtn");
	Press("purchaseFailed/confirm");
	wire->Mend();
	QuitAndStartAgain();
	// The 300 coins are there although the claim looked like a failure to the player. The next
	// claim has to hand out the reward without paying again, which the same sum at the end shows.
	EXPECT_EQ(Coins(), coins + 300);
	Open();
	Press("talkingHeads/skipButton");
	Press("claimRewardBtn");
	Press("summary/confirmButton");
	EXPECT_TRUE(Run().claimedWonDecks.contains(kLongWatch));
	EXPECT_FALSE(IsShown("claimRewardBtn"));
	EXPECT_EQ(Coins(), coins + 300);
}

TEST_F(BattlegroundRunTest, ARunThatIsWonWhileTheBankIsSilentKeepsItsChest)
{
	const LogCapture log;
	BootToMainMenu();
	StartRun();
	Arrive();
	// The balances cannot be read when the end of the run is reached, so the player leaves without
	// claiming. The deck's tile has to offer the chest once the bank answers again.
	wire->Fail("bank/balances");
	ArriveAtTheEnd();
	PressKey(Key::Escape);
	WaitForScreen(MenuNames::MainMenu);
	wire->Mend();
	const int coins = Coins();
	Open();
	Press("talkingHeads/skipButton");
	Press("claimRewardBtn");
	CloseReveal();
	EXPECT_EQ(Coins(), coins + 300);
	EXPECT_FALSE(IsShown("claimRewardBtn"));
}

TEST_F(BattlegroundRunTest, ARunWithoutLivesEndsAndTheNextOneStartsAfresh)
{
	BootToMainMenu();
	StartRun();
	Arrive();
	Fight(Ending::Win);
	Arrive();
	// With a single life left, the next loss ends the run.
	Run().lives = 1;
	// The pops count towards a deck that needs 40 of them, so the popup has progress to show.
	Give({{"Stats", {{"LBPopWithHarrow", 8}}}});
	Fight(Ending::Loss);
	EXPECT_TRUE(IsShown("losePopup/progressTab"));
	EXPECT_EQ(Find<QM_TextUI>("matchesWon").GetText(), "Matches won: 1 of 8");
	Press("losePopup/resetRunBtn");
	WaitForScreen(MenuNames::MainMenu);
	// The reset empties the chosen deck and restores the three lives, and the next run begins with
	// the full first drop.
	EXPECT_FALSE(Run().chosenDeck);
	EXPECT_EQ(Run().lives, 3);
	StartRun();
	EXPECT_EQ(Arrive(), "icp");
}

TEST_F(BattlegroundRunTest, ClosingTheGameInAMatchCostsNoLife)
{
	BootToMainMenu();
	StartRun();
	Arrive();
	Press("playBtn");
	// The match is left at the mulligan, before it has a result, so the run must stand as it did
	// before playBtn.
	PlayToMulligan();
	QuitAndStartAgain();
	Open();
	EXPECT_EQ(Run().lives, 3);
	EXPECT_TRUE(CanFight());
}

TEST_F(BattlegroundRunTest, ItemsWorkInTheMatchAndADrunkPotionIsGone)
{
	BootToMainMenu();
	StartRun();
	Arrive();
	Press("playBtn");
	PlayToMulligan();
	EXPECT_THAT(RulesOfMatch().playerInfos[0].matchEffectIds, Contains(MatchEffectId{*Run().itemIds.begin()}));
	Hero& hero = *RulesOfMatch().GetPlayer(0).hero;
	// Taking the consumable off the hero stands for drinking it. The first drop gave one potion,
	// so the run's set must be empty after the match.
	hero.RemoveConsumable(*hero.consumables.at(0));
	PlayMatch(Ending::Win);
	EXPECT_TRUE(Run().potionIds.empty());
}

TEST_F(BattlegroundRunTest, GivingUpDuringADropLeavesNothingOfIt)
{
	BootToMainMenu();
	StartRun();
	// This takes the item and leaves the card crate open, so the run is given up with the drop
	// half taken.
	Press("rollerPanel/confirmBtn");
	// The confirmation is called directly, without going through the buttons that lead to it.
	Find<LancersBattleground>(kScreen).confirmReset->onClick();
	Wait(1s);
	EXPECT_TRUE(IsShown("losePopup"));
	EXPECT_FALSE(IsShown("rollerPanel"));
	EXPECT_TRUE(Run().itemIds.empty());
	Press("losePopup/resetRunBtn");
	WaitForScreen(MenuNames::MainMenu);
	StartRun();
	EXPECT_EQ(Arrive(), "icp");
}

TEST_F(BattlegroundRunTest, DropsAndTalksComeOneAfterTheOtherAndOnlyOnce)
{
	BootToMainMenu();
	// Only postSteps is replaced, and the rest comes from the shipped campaign. The static keeps
	// the installed data alive after the test returns.
	static const GameData busyArrival(R"({"LancersBattleground": {"extends": "LancersBattleground", "postSteps": [
		{"kind": "LancersCampaignStepInfo", "stepEndSequence": [
			{"kind": "SupplyDropOption", "cardChoices": 1}, {"kind": "SupplyDropOption", "itemChoices": 1},
			{"kind": "SupplyDropOption"},
			{"kind": "DialogueStep", "dialogueData": "TalkOfRust"}, {"kind": "DialogueStep", "dialogueData": "TalkOfBiscuits"}
		]}
	]}})",
		GameData::Shipped());
	busyArrival.Install();
	StartRun();
	// The two crates come in the order of the list, the crate without choices is passed over, and
	// the two talks follow.
	EXPECT_EQ(Arrive(), "citt");
	OpenAgain();
	EXPECT_EQ(Arrive(), "");
}

} // namespace
