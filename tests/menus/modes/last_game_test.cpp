/*
 * Checks which past game the main menu's replay button offers and where pressing it leads. Played
 * records a game, and Offered has the menu build its texts anew and returns the name on the
 * button. Records pile up within a test, so an expectation also rests on the earlier calls: when
 * the newest kind cannot be played now, an older one shows through. Levels, settings and campaigns
 * change in between to open or close kinds.
 */
#include "common/localisation/localization_manager.h"
#include "menus/hub/last_game_played_button.h"
#include "menus/modes/modes_test.h"
#include "support/game/mode_setup.h"

namespace {

using enum GameType;
using testing::ElementsAre;

class LastGameTest : public ModesTest {
protected:
	// Gives what the button then offers.
	std::string Played(GameType gameType, CampaignId campaign = CampaignId::NoCampaign)
	{
		Save().lastPlayedGames.SetLastGamePlayed(gameType, campaign);
		return Offered();
	}

	std::string Offered()
	{
		LocalizationManager::Instance().OnLanguageChanged();
		Wait(1s);
		// An empty string means that no button is shown, so the text is read only when there is
		// one.
		return IsShown("replayBtn") ? TextOf("gameModeText") : "";
	}
};

TEST_F(LastGameTest, OffersTheNewestKindThatCanBePlayedNow)
{
	EXPECT_EQ(Offered(), "");
	EXPECT_EQ(Played(RankedDuel), "Duel");
	AddTestCampaigns();
	EXPECT_EQ(Played(Tutorial, CampaignId::Campaign4), "Duel") << "the content lacks that campaign";
	EXPECT_EQ(Played(Tutorial, CampaignId::Campaign1), "Deckhand");
	EXPECT_EQ(Played(RankedSeason), "Deckhand") << "below its level";
	ReachLevel(5);
	EXPECT_EQ(Offered(), "Ranked");
	EXPECT_EQ(Played(BossBattle), "Boss battle");
	EXPECT_EQ(Played(DailyChallenge), "Daily challenge");

	// The wallet now names today's challenge as played, so the offer falls back to the boss battle
	// recorded just before it.
	Give({{"DailyChallenge", {{"DailyChallengeIndex", DailyChallengeButton::GetChallengeId()}}}});
	EXPECT_EQ(Offered(), "Boss battle");
	EditSettings([](Sku& sku) { sku.events.clear(); });
	EXPECT_EQ(Played(PrivateMatch), "Private match");
	// From the newest back, private match, daily challenge, boss battle and ranked are all closed
	// by now, which leaves the lesson. The duel is older still.
	EditSettings([](Sku& sku) { sku.serverSettings.disableMultiplayer = true; });
	EXPECT_EQ(Offered(), "Deckhand");
}

TEST_F(LastGameTest, GoesOnWithTheLessonsThatAreNotPassed)
{
	AddTestCampaigns();
	CompleteCampaign(*this, CampaignId::Campaign1);
	EXPECT_EQ(Played(Tutorial, CampaignId::Campaign1), "Kite Courier");
	EXPECT_EQ(TextOf("replayBtn/caption"), "Continue");
	CompleteCampaign(*this, CampaignId::Campaign2);
	CompleteCampaign(*this, CampaignId::Campaign3);
	// With nothing left to go on to, the button returns to the recorded campaign.
	EXPECT_EQ(Offered(), "Deckhand");
	EXPECT_EQ(TextOf("replayBtn/caption"), "Play again");
}

TEST_F(LastGameTest, LeadsStraightThereWithTheGameModesOnTheWayBack)
{
	Played(RankedDuel);
	DoubleClick("replayBtn");
	WaitForScreen(MenuNames::DeckSelect);
	EXPECT_THAT(Stack(), ElementsAre("MainMenu", "GameModes", "DeckSelect"));
	EXPECT_FALSE(MenuManager::Instance()->IsMenuOpened(MenuNames::MainMenu));
	PressFor("editDeckBtn", MenuNames::CardCollection);
	PressFor("doneButton", MenuNames::DeckSelect);
	PressFor("backButton", MenuNames::GameModes);
	PressFor("backButton", MenuNames::MainMenu);

	ReachLevel(3);
	Save().lastPlayedGames.joinMatch = true;
	EXPECT_EQ(Played(PrivateMatch), "Private match");
	PressFor("replayBtn", MenuNames::GameModes);
	EXPECT_TRUE(IsShown("joinPrivateMatchPopup"));
}

TEST_F(LastGameTest, OnAScreenLeftOpenLeadsToTheSeasonThatHasBegunMeanwhile)
{
	ReachLevel(5);
	EXPECT_EQ(Played(RankedSeason), "Ranked");
	// Offered is not called after the clock moves, so the press meets the button as it was built
	// in the old season.
	PassTime(28 * 24h);
	Wait(1s);
	PressFor("replayBtn", MenuNames::Ranked);
	EXPECT_TRUE(Find<Button>("playButton").IsInteractable());
}

TEST_F(LastGameTest, ARefusedOpeningLeavesNothingOnTheStack)
{
	Played(RankedDuel);
	MenuManager::Instance()->IsShowingDataConflict = true;
	Press("replayBtn");
	EXPECT_THAT(Stack(), ElementsAre("MainMenu"));
	MenuManager::Instance()->IsShowingDataConflict = false;
	PressFor("replayBtn", MenuNames::DeckSelect);
}

} // namespace
