/*
 * Walks through the game modes screen: which tab it opens on, what its posters show, and when a
 * press leads on. The record passed to OpenModes picks the tab, and a press on an open poster
 * writes its game type back into that record, so that returning finds the same tab. A poster whose
 * level is reached still has a cover, which the first click takes off and which stays off in the
 * save. Tests change the save, the wallets or the settings and then look at the open screen or
 * open it anew.
 */
#include "menus/modes/modes_test.h"
#include "support/game/mode_setup.h"
#include "user/wallets/xp_manager.h"

namespace {

using testing::ElementsAre;
using GameModesTest = ModesTest;

TEST_F(GameModesTest, OpensOnTheTabOfTheGameType)
{
	const std::pair<GameType, std::string> cases[] = {{GameType::Tutorial, "campaign"}, {GameType::Training, "challenge"},
		{GameType::DailyChallenge, "challenge"}, {GameType::Adventure, "adventure"}, {GameType::BossBattle, "multiplayer"},
		{GameType::None, "multiplayer"}};
	// GameType::None belongs to no tab and stands for the fallback, which is multiplayer.
	for (const auto& [gameType, tab] : cases) {
		OpenModes(gameType);
		EXPECT_TRUE(IsShown(tab + "Tab") && Find<Toggle>(tab + "Toggle").IsOn()) << ToString(gameType);
	}
}

TEST_F(GameModesTest, ComesBackToTheTabOfThePosterThatWasPressed)
{
	AddTestCampaigns();
	OpenModes(GameType::Tutorial);
	OpenModes(GameType::DailyChallenge);
	Press("multiplayerToggle");
	Wait(500ms);
	EXPECT_TRUE(IsShown("duelGameMode/newObject")) << "for the whole of the first visit";
	DoubleClick("duelGameMode");
	WaitForScreen(MenuNames::DeckSelect);
	// The screen was opened twice and the poster clicked twice, yet each screen may be on the
	// stack only once.
	EXPECT_THAT(Stack(), ElementsAre("MainMenu", "GameModes", "DeckSelect"));

	PressFor("backButton", MenuNames::GameModes);
	EXPECT_TRUE(IsShown("multiplayerTab"));
	EXPECT_FALSE(IsShown("duelGameMode/newObject"));
	Press("adventureToggle");
	EXPECT_TRUE(IsShown("lunetsAdventureMode/newObject")) << "no other tab has shown it";

	// A shortcut presses no poster, so here the tab has to be remembered from the toggle alone.
	for (const std::string tab : {"campaign", "multiplayer", "challenge", "adventure"}) {
		Press(tab + "Toggle");
		PressFor("questsBtn", MenuNames::Quests);
		PressFor("backButton", MenuNames::GameModes);
		EXPECT_TRUE(IsShown(tab + "Tab")) << "from a shortcut";
	}
}

TEST_F(GameModesTest, TwoCalmPressesOnBackCloseTwoScreens)
{
	PressFor("playBtn", MenuNames::GameModes);
	PressFor("storeBtn", MenuNames::Store);
	Wait(500ms);
	// Taken once, on the store screen. The second click goes to the same spot and meets the back
	// button of the game modes screen.
	const Vector2 back = PositionOf("backButton");
	player.Click(back);
	// Long enough apart to count as two presses, unlike a DoubleClick, which must act only once.
	Wait(450ms);
	player.Click(back);
	WaitForScreen(MenuNames::MainMenu);
}

TEST_F(GameModesTest, APosterNamesItsLevelAndIsUnlockedWithOneClickOnceThatIsReached)
{
	const auto record = OpenModes(GameType::FakeRankedDuel);
	EXPECT_EQ(TextOf("rankedGameMode/levelLockedText"), "Unlocks at level 5");
	EXPECT_EQ(TextOf("privateMatchGameMode/levelLockedText"), "Unlocks at level 3");
	EXPECT_FALSE(IsShown("joinPrivateMatchButton"));
	Click("rankedGameMode");
	Click("bossBattleGameMode");
	// A press on a locked poster must not even change the record, or the screen would come back to
	// another tab.
	EXPECT_EQ(record->gameType, GameType::FakeRankedDuel);

	// Reaches the level but leaves the covers on, so the posters can be unlocked by clicks below.
	ReachLevel(5, Covers::On);
	// Sent by hand to tell the open screen of the new level; the join button has to appear without
	// opening it again.
	Messaging<User::PlayerXPManager::PlayerLevelChanged>::Send(true, {}, {});
	EXPECT_TRUE(IsShown("joinPrivateMatchButton"));
	OpenModes(GameType::FakeRankedDuel);
	// The two are the ranked and the boss battle posters. Each click below takes one off, and at
	// zero the badge goes away.
	EXPECT_EQ(TextOf("multiplayerToggle/badge/text"), "2");
	EXPECT_EQ(TextOf("challengeToggle/badge/text"), "1");

	DoubleClick("rankedGameMode");
	Wait(1s);
	// The second click of the pair must not start the mode that the first has just unlocked.
	EXPECT_TRUE(IsOnScreen(MenuNames::GameModes));
	EXPECT_FALSE(IsShown("rankedGameMode/lockedAnimator"));
	EXPECT_EQ(TextOf("multiplayerToggle/badge/text"), "1");

	// Leaving while the cover comes off keeps the unlock.
	Click("bossBattleGameMode");
	PressFor("backButton", MenuNames::MainMenu);
	// Only a new start shows that the unlock was saved and not merely remembered by the screen.
	QuitAndStartAgain();
	OpenModes(GameType::FakeRankedDuel);
	EXPECT_FALSE(IsShown("lockedAnimator") || IsShown("multiplayerToggle/badge"));
}

TEST_F(GameModesTest, WithoutLevelLocksAllIsOpenAndWithoutMultiplayerNoDuelStarts)
{
	OpenModes(GameType::RankedDuel);
	EditSettings([](Sku& sku) { sku.settings.enableLevelLockedProgression = false; });
	EXPECT_FALSE(IsShown("lockedAnimator"));

	EditSettings([](Sku& sku) { sku.serverSettings.disableMultiplayer = true; });
	EXPECT_TRUE(IsShown("duelGameMode/unavailableObject"));
	EXPECT_TRUE(IsShown("rankedGameMode/comingSoonObject") && IsShown("bossBattleGameMode/comingSoonObject"));
	Click("duelGameMode");
	Click("rankedGameMode");
	// Gives a screen that wrongly opens the time to appear before the check.
	Wait(1s);
	EXPECT_TRUE(IsOnScreen(MenuNames::GameModes));
}

TEST_F(GameModesTest, AsksForACodeOnArrivalOnlyOnceAndOnlyWhenUnlocked)
{
	const auto arrive = [&] {
		const auto record = std::make_shared<GameModesMenuData>(GameType::PrivateMatch);
		record->joinPrivateGame = true;
		WaitFor(MenuManager::Instance()->OpenMenu(MenuNames::GameModes, record, {.unloadCurrentScene = true}));
		Wait(500ms);
		return IsShown("joinPrivateMatchPopup");
	};
	// The first arrival is below level 3, where private matches are locked, so the wish to join is
	// passed over.
	EXPECT_FALSE(arrive());
	PressFor("backButton", MenuNames::MainMenu);
	ReachLevel(3);
	ASSERT_TRUE(arrive());

	PressKey(Key::Escape);
	Wait(1s);
	EXPECT_TRUE(IsOnScreen(MenuNames::GameModes));
	PressFor("duelGameMode", MenuNames::DeckSelect);
	PressFor("backButton", MenuNames::GameModes);
	// Coming back finds the same record on the stack, so the wish in it must have been used up by
	// the first popup.
	EXPECT_FALSE(IsShown("joinPrivateMatchPopup"));
}

TEST_F(GameModesTest, ACampaignWaitsForTheOneBeforeItAndThenForAClick)
{
	AddTestCampaigns();
	// One of two acts done: enough to count as begun, not enough to open the second campaign.
	Player().CompleteCampaignStep(CampaignId::Campaign1, CampaignStepId::Act1);
	OpenModes(GameType::Tutorial);
	EXPECT_EQ(TextOf("starterCampaign1Mode/completion/value"), "1/2");
	EXPECT_FALSE(IsShown("starterCampaign1Mode/newObject")) << "it has begun";
	EXPECT_EQ(TextOf("starterCampaign2Mode/levelLockedText"), "First finish Deckhand");
	EXPECT_FALSE(IsShown("starterCampaign4Mode")) << "it has no record";

	CompleteCampaign(*this, CampaignId::Campaign1);
	// Opened with another game type, so that the Tutorial expected below can only come from
	// pressing the poster.
	const auto record = OpenModes(GameType::Adventure);
	Press("campaignToggle");
	EXPECT_TRUE(IsShown("starterCampaign1Mode/tick"));
	// The first press only takes the cover off; it takes the second one to play.
	Press("starterCampaign2Mode");
	Wait(1s);
	EXPECT_TRUE(Save().unlockedGameModes.HasUnlockedGame(CampaignId::Campaign2));
	EXPECT_TRUE(IsOnScreen(MenuNames::GameModes));
	Press("starterCampaign2Mode");
	EXPECT_EQ(record->gameType, GameType::Tutorial);

	CompleteCampaign(*this, CampaignId::Campaign2);
	// Progress without any click on the poster: a campaign that has begun needs no cover.
	Player().CompleteCampaignStep(CampaignId::Campaign3, CampaignStepId::Act1);
	OpenModes(GameType::Tutorial);
	EXPECT_FALSE(ShowsText("Click to unlock")) << "it was begun from the main menu";
}

TEST_F(GameModesTest, NothingPromisesWhatIsSwitchedOff)
{
	ReachLevel(3, Covers::On);
	Give({{"Stats", {{"WinGame", 1000}}}});
	const auto shown = [this] {
		OpenModes(GameType::Adventure);
		Wait(1s);
		std::vector<std::string> names;
		for (const char* name : {"featsPip", "storePip", "challengeToggle/badge"}) {
			if (IsShown(name))
				names.push_back(name);
		}
		return names;
	};
	// All three have to show first, or their absence later would prove nothing.
	EXPECT_EQ(shown().size(), 3);
	EditSettings([](Sku& sku) {
		sku.AchievementsSettings->IsEnabled = sku.DailyStore->IsEnabled = sku.DailyChallenge.isActive = false;
		// Writes the settings out and reads them back, so that the screen gets them as parsing
		// leaves them.
		sku = *Sku::Parse(ToJsonText(sku));
	});
	EXPECT_THAT(shown(), ElementsAre());
}

TEST_F(GameModesTest, EachAdventureCountsItsOwnProgress)
{
	AddTestCampaigns();
	Save().lunetSaveData.totalCompletedSteps = {"Act1"};
	Save().lancersBattlegroundSaveData.claimedWonDecks = {1, 2};
	OpenModes(GameType::Adventure);
	EditSettings([](Sku& sku) {
		const auto feat = [](int wins, const char* screen) {
			return Orvel::AchievementDetails{.StatKeys = {"WinGame"}, .RequiredScore = wins, .DisplayScreen = screen};
		};
		// One win finishes Done but not Open, and Elsewhere belongs to another screen and is not
		// counted, which makes 1/2.
		sku.AchievementsSettings->Achievements = {{"Done", feat(1, "LancersBattleground")},
			{"Open", feat(9, "LancersBattleground")}, {"Elsewhere", feat(1, "Default")}};
	});
	Give({{"Stats", {{"WinGame", 1}}}});
	// Leaving the tab and coming back lets the posters count again after the changes above.
	Press("campaignToggle");
	Press("adventureToggle");
	EXPECT_EQ(TextOf("lunetsAdventureMode/completion/value"), "1/2");
	EXPECT_EQ(TextOf("lancersAdventureMode/completion/value"), "2/2");
	EXPECT_EQ(TextOf("missions/value"), "1/2");
	EXPECT_FALSE(IsShown("missions/tick"));

	EditSettings([](Sku& sku) { sku.AchievementsSettings->Achievements.clear(); });
	EXPECT_EQ(TextOf("missions/value"), "0/0");
	// With nothing to achieve, 0/0 counts as finished.
	EXPECT_TRUE(IsShown("missions/tick"));

	EditSettings([](Sku& sku) { sku.settings.adventureLevelRequirement = 7; });
	EXPECT_EQ(TextOf("lunetsAdventureMode/levelLockedText"), "Unlocks at level 7");
}

} // namespace
