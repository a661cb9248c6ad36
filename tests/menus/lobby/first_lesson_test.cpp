/*
 * Takes a new account from the title through the tutorial's dialogue in the lobby into its first
 * match, also when matchmaking or the game server fails on the way. PlayAsNewPlayer brings the
 * game as far as the lobby, and WinLesson takes it from the start of the match to the end. Faults
 * on the wire are set before the first of these or between the two, and that order decides which
 * request they meet. The last test drives the dialogue box without a match.
 */
#include "common/localisation/localization_manager.h"
#include "data/game_data.h"
#include "ingame_ui/screen/in_game_ui.h"
#include "menus/framework/menu_manager.h"
#include "menus/lobby/lobby_test.h"
#include "settings/setups/prepared_match.h"
#include "simulation/match/match_simulator.h"
#include "support/game/lesson_records.h"
#include "user/game.h"
#include "user/zuv_player.h"

namespace {

// A base of its own, so that the records outlast the game.
struct LessonRecords {
	const GameData records{kLessonRecords, GameData::Shipped()};
};

// LessonRecords has to stay the first base: bases are built in this order and destroyed in
// reverse, so a swap would destroy the records before the LobbyTest part.
class FirstLesson : protected LessonRecords, public LobbyTest {
protected:
	void PlayAsNewPlayer()
	{
		BootToTitle();
		records.Install();
		startsWithTutorial = true;
		SignIn(SignUp());
		Press("playBtn");
		WaitForScreen(MenuNames::Lobby);
	}

	void Tap() { player.Click({640, 400}); }
	static TalkingHeads& Box() { return Find<TalkingHeads>("talkingHeads"); }
	// Asks for the text and for the end of its typing, so a line that is still running does not
	// count as said.
	static bool Says(std::string_view key)
	{
		return !Box().textBox->textStarted && Box().textBox->GetText() == LocalizationManager::Instance().GetText(key);
	}

	void WinLesson()
	{
		WaitForScreen(MenuNames::InGameUI);
		// The condition also acts: it confirms the opening hand as soon as that can be pressed,
		// since the first turn waits behind it.
		WaitUntil("the first turn", [this] {
			if (CanPress("confirmHandBtn"))
				Click("confirmHandBtn");
			return CanPress("endTurnBtn");
		});
		EXPECT_EQ(InGameUI::Instance()->Match().playerHero, HeroId::Solenne);
		EXPECT_EQ(RulesOfMatch().playerInfos[0].deck.heroId, HeroId::Solenne);
		EXPECT_EQ(RulesOfMatch().playerInfos[0].deck.Cards, LessonDeck(HeroId::Solenne).Cards);
		Press("endTurnBtn");
		WaitUntil("the end", [] { return CanPress("exitBtn"); });
		EXPECT_TRUE(Player().HasCompletedCampaignStep(CampaignId::Campaign1, CampaignStepId::StarterCampaign1_Step1));
	}
};

} // namespace

TEST_F(FirstLesson, LeadsFromTheTitleThroughItsDialogueIntoAHostedMatch)
{
	PlayAsNewPlayer();
	const std::vector<std::string> stack = MenuManager::Instance()->SceneNames();
	// Compares just the four topmost scenes, which needs a stack of at least four.
	EXPECT_THAT(std::vector(stack.end() - 4, stack.end()), testing::ElementsAre("MainMenu", "GameModes", "Campaign1", "Lobby"));
	EXPECT_FALSE(MenuManager::Instance()->IsMenuOpened(MenuNames::Title));

	WaitUntil([] { return Says("Harrow.Description"); });
	for (const char* line : {"Pyralis.Description", "Solenne.Description"}) {
		// The first tap starts the next line, which is still being typed; the second completes it.
		Tap();
		EXPECT_FALSE(Says(line));
		Tap();
		EXPECT_TRUE(Says(line));
	}
	Wait(15s);
	EXPECT_TRUE(IsOnScreen(MenuNames::Lobby));
	Tap();
	EXPECT_TRUE(IsShown("processing"));
	WinLesson();
	EXPECT_FALSE(Game::Instance()->Server);
}

TEST_F(FirstLesson, BeginsWhenTheMatchComesAfterASkip)
{
	wire->Hold("matchmaking/create");
	PlayAsNewPlayer();
	Press("skipButton");
	Wait(3s);
	wire->Release();
	WinLesson();
}

TEST_F(FirstLesson, GoesOnInProcessWhenTheGameServerLetsItDown)
{
	PlayAsNewPlayer();
	// The offer proves that the game server was reached, so the restart breaks a standing
	// connection and not a search.
	WaitForOffer();
	RestartServices();
	Press("skipButton");
	WinLesson();
	EXPECT_TRUE(Game::Instance()->Server);
}

TEST_F(FirstLesson, GoesOnInProcessWhenTheGameServerNeverAnswers)
{
	// Nobody accepts or writes at this listener, so a connection can be made but no message
	// follows.
	UseOwnServer();
	PlayAsNewPlayer();
	Press("skipButton");
	WinLesson();
	EXPECT_TRUE(Game::Instance()->Server);
}

TEST_F(FirstLesson, GoesOnInProcessWhenTheGameServerRefusesTheConnection)
{
	UseOwnServer();
	// The answers already name the old port. The new listener is built while the old one still
	// holds that port, so it gets another, and the old one then refuses.
	listener = TcpListener(0, "127.0.0.1");
	PlayAsNewPlayer();
	Press("skipButton");
	WaitUntil("a match of its own", [] { return static_cast<bool>(Game::Instance()->Server); }, 4s);
	WinLesson();
}

TEST_F(FirstLesson, GivesWayToTheMainMenuWhenNoMatchComes)
{
	wire->Fail("matchmaking/create");
	PlayAsNewPlayer();
	Press("skipButton");
	ExpectNothingLeftBehind();
}

TEST_F(FirstLesson, HasADialogueBoxThatCompletesOnceAndMayGoStraightOn)
{
	BootToTitle();
	records.Install();
	TalkingHeads& box = *LoadInterface(R"({"template": "kit/talking_heads"})").Find<TalkingHeads>(Search::IncludeInactive);
	int completed = 0;
	box.dialogueCompleted.Add([&] {
		// Without the count, each completion would start a further dialogue. Here the first Skip
		// makes it 1 and restarts the box, the second makes it 2, and the extra EndDialogue must
		// leave it at 2.
		if (++completed == 1)
			box.StartDialogue(kLessonDialogue);
	});
	box.StartDialogue(kLessonDialogue);

	// The click on Skip must neither hide the second dialogue nor hurry its first line.
	Press("skipButton");
	EXPECT_TRUE(IsShown("talkingHeads") && box.textBox->textStarted);
	Press("skipButton");
	box.EndDialogue();
	EXPECT_EQ(completed, 2);
	EXPECT_FALSE(IsShown("talkingHeads"));
}
