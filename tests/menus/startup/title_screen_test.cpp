/*
 * Follows the way from the title screen into the game: the first start of a new player, later
 * starts, lost connections, sessions that are held elsewhere or have ended, accounts to be
 * removed, and saves that are missing, damaged, older or too new. BootSignedIn gives an account
 * that has not played yet, while BootToMainMenu goes through the whole start. Tests about saves
 * quit after that, change what lies on the disk or in the services, and press play again. The last
 * test checks where the tutorial leads.
 */
#include "menus/startup/title_screen.h"

#include "data/game_data.h"
#include "engine/system/files.h"
#include "engine/system/user_folders.h"
#include "menus/common/open_records.h"
#include "menus/framework/menu_manager.h"
#include "menus/startup/stand_in_screens.h"
#include "support/game/game_test.h"
#include "support/game/sent_events.h"
#include "user/ad_handler.h"
#include "user/game.h"
#include "user/removed_accounts.h"
#include "user/zuv_player.h"
#include "vessa/client/files/file_codec.h"

#include <gmock/gmock.h>

using testing::ElementsAre;
using testing::HasSubstr;

namespace {

constexpr const char* kPurchase = "bank/purchase/item";
constexpr const char* kTooNew = "saved by a newer version";

class Title : public GameTest {
protected:
	void BootSignedIn()
	{
		BootToTitle();
		SignIn(SignUp("Mira"));
	}

	static std::string SavePath() { return UserFolders::Persistent() + "/vessa/PRODUCTION/current/Profile.save"; }
};

} // namespace

TEST_F(Title, PlayReadiesANewPlayerOnceAndTheNextStartKnowsThem)
{
	BootSignedIn();
	Press("playBtn");
	// Neither a second press nor Escape may disturb a start that is under way. A second start
	// could show as another entry in the scene names below.
	Find<Button>("playBtn").Click();
	PressKey(Key::Escape);
	EXPECT_FALSE(IsShown("quitPopup"));
	WaitForScreen(MenuNames::MainMenu);
	EXPECT_THAT(MenuManager::Instance()->SceneNames(), ElementsAre(MenuNames::MainMenu));
	EXPECT_EQ(Player().GetDecks(ZuvPlayer::DeckFilter::Valid).size(), 1);
	EXPECT_EQ(Save().selectedEmotes.size(), 8);
	EXPECT_TRUE(Save().hasPurchasedInitialPack && Save().hasPurchasedAdventurePack && Save().hasSeenTutorial);
	EXPECT_NE(Game::AdHandler(), nullptr);

	// Stored as true so that the next start has something to reset; the last line of the test
	// checks it.
	Save().hasWonLastGame = true;
	Player().Save();
	QuitGame();
	// Emptied so that the loop below sees the requests of the second start alone. None of them may
	// mention a pack, since the starter packs are bought once.
	wire->calls.clear();
	BootToTitle();
	EXPECT_EQ(Find<Text>("loginName").GetText(), "Mira");
	EXPECT_THAT(Find<Text>("copyrightText").GetText(), testing::ContainsRegex(R"(\.1922 / .* \w+$)"));
	PlayToMainMenu();
	for (const TestWire::Call& call : wire->calls)
		EXPECT_THAT(call.data, testing::Not(HasSubstr("Pack"))) << call.path;
	EXPECT_EQ(Save().savedDecks.size(), 1);
	EXPECT_FALSE(Save().hasWonLastGame);
}

TEST_F(Title, BothButtonsLeadToTheAccountScreenWithoutAnAccountAndEscapeAsksToQuit)
{
	BootToTitle();
	for (const char* button : {"playBtn", "playedBeforeBtn"}) {
		Press(button);
		WaitForScreen(MenuNames::AccountManagement);
		Press("backButton");
		WaitForScreen(MenuNames::Title);
	}

	// Escape opens the question, closes it and opens it again, which leaves it open for the button
	// below.
	for (const bool shown : {true, false, true}) {
		PressKey(Key::Escape);
		EXPECT_EQ(IsShown("quitPopup"), shown);
	}
	Press("quitPopup/okButton");
	EXPECT_EQ(application.ExitCode(), 0);
}

TEST_F(Title, AFailureIsToldAndPlayWorksAgain)
{
	BootSignedIn();
	const LogCapture log;
	wire->Refuse("user/online/singleSession", "ERR_API_IS_NOT_AVAILABLE");
	Press("playBtn");
	Press("genericPopup/rightButton");
	// The report on the clipboard names the failure but must leave out the session's id, for its
	// text may be passed on.
	EXPECT_THAT(Clipboard::Get(), HasSubstr("Failed loading player! Caught "));
	EXPECT_THAT(Clipboard::Get(), testing::Not(HasSubstr(Player().GetVessaAccount()->SessionID())));
	WaitForScreen(MenuNames::Title);

	wire->Mend();
	PlayToMainMenu();
}

TEST_F(Title, AStarterPackWhoseReplyWasLostIsAskedForAgainAndCountsOnce)
{
	BootSignedIn();
	const LogCapture log;
	wire->Fail(kPurchase);
	Press("playBtn");
	Wait(10s);
	// About one request a second: the game neither gives up nor floods the services.
	EXPECT_THAT(wire->CountOf(kPurchase), testing::AllOf(testing::Ge(8), testing::Le(12)));
	EXPECT_TRUE(ShowsText("The connection was lost. Your starter cards have not arrived"));

	wire->Mend();
	// The purchase now goes through, but its reply is lost, so the game asks again for what it
	// already has. One valid deck at the end shows that the pack counted once.
	wire->LoseReplies(kPurchase);
	Wait(3s);
	wire->Mend();
	WaitForScreen(MenuNames::MainMenu);
	EXPECT_EQ(Player().GetDecks(ZuvPlayer::DeckFilter::Valid).size(), 1);
}

TEST_F(Title, ACoverThatStaysLongSaysSo)
{
	BootSignedIn();
	wire->Hold("user/online/singleSession");
	Press("playBtn");
	// After 3 seconds the note would be too early; after 3 + 4 = 7 it has to be there.
	Wait(3s);
	EXPECT_FALSE(ShowsText("longer than usual"));
	Wait(4s);
	EXPECT_TRUE(ShowsText("longer than usual"));
	wire->Release();
	WaitForScreen(MenuNames::MainMenu);
}

TEST_F(Title, ASessionThatIsHeldElsewhereIsAskedForEveryThreeSecondsAtMost)
{
	BootSignedIn();
	int refusals = 0;
	wire->intercept = [&](const TestWire::Call& call) -> std::optional<WebResponse> {
		// An empty result lets the wire answer as usual. That holds for other paths, for requests
		// made before there is a player, and for those after the second refusal.
		if (call.path != "user/online/singleSession" || !Game::Player() || refusals == 2)
			return std::nullopt;
		++refusals;
		return TestWire::Signed(R"({"online": {"currentSessionIsActive": false, "sessionID": "another"}})");
	};
	Press("playBtn");
	WaitForText("playing on another device");
	PressKey(Key::Escape);
	Press("rightButton");
	// The retry is pressed, but three seconds have not passed since the first request, so no
	// second one may have gone out yet.
	Wait(2s);
	EXPECT_EQ(refusals, 1);
	Press("rightButton");
	WaitForScreen(MenuNames::MainMenu);
}

TEST_F(Title, ASessionThatHasEndedLogsOut)
{
	BootSignedIn();
	const LogCapture log;
	wire->Refuse("user/current", "ERR_SESSION_INVALID");
	Press("playBtn");
	WaitForText("You have been signed out");
	Press("rightButton");
	WaitForScreen(MenuNames::Title);
	EXPECT_TRUE(IsShown("logIn"));
	// An ended session is an ordinary way out and must not be logged as a crash.
	EXPECT_EQ(log.Count("GAME CRASHED"), 0);
}

TEST_F(Title, WhoeverComesBackToAnAccountThatIsToBeRemovedMayKeepIt)
{
	// As if another device had taken it back.
	BootSignedIn();
	// The note is on this device alone, while the services know of no removal. Once they have told
	// the account's status, the note has to go and play goes on without a question.
	RemovedAccounts::Note(account.id, 24h);
	wire->Hold("user/consent/status");
	Press("playBtn");
	Wait(1s);
	wire->Release();
	WaitForScreen(MenuNames::MainMenu);
	EXPECT_FALSE(RemovedAccounts::IsNoted(account.id));

	// This time the services know of the removal too, so the player is asked. Keeping the account
	// must lift it there and delete the note here.
	Get(account, "user/delete", {{"confirmation", account.password}});
	RemovedAccounts::Note(account.id, 24h);
	QuitGame();
	BootToTitle();
	Press("playBtn");
	WaitForText("This account is to be deleted");
	Press("genericPopup/rightButton");
	WaitForScreen(MenuNames::MainMenu);
	EXPECT_EQ(Get(account, "user/consent/status")["accountFlaggedForRemoval"], false);
	EXPECT_FALSE(RemovedAccounts::IsNoted(account.id));
}

TEST_F(Title, NobodyPlaysWithoutTheSaveThatOnlyTheCloudHas)
{
	BootToMainMenu();
	// Marks the save that goes to the cloud, so the end of the test can tell it from one begun
	// afresh.
	Save().gameIndex = 41;
	Player().SaveAndSync();
	MoveToDevice("new");
	BootToTitle();
	SignIn(account);
	QuitGame();
	// The device still knows the account but has no save of it, and the next line keeps it from
	// loading the cloud's. Starting anyway would begin a new save, which could later compete with
	// the real one.
	Files::DeleteWithContents(UserFolders::Persistent() + "/vessa/PRODUCTION/current/Profile.save");
	const LogCapture log;
	wire->Fail("storage/load");
	BootToTitle();
	Press("playBtn");
	WaitForText("connection");
	Press("genericPopup/rightButton");

	wire->Mend();
	PlayToMainMenu();
	EXPECT_EQ(Save().gameIndex, 41);
}

TEST_F(Title, AnOlderSaveThatWasPutBackDoesNotReplaceTheCloudsUnasked)
{
	BootToMainMenu();
	Wait(2s);
	const Bytes older = Files::Read(SavePath());
	Save().savedDecks.at(0).deckName = "Later";
	Player().SaveAndSync();
	QuitGame();

	// The file from before the renaming is put back while the game is closed. The start has to
	// notice that the cloud holds something else and ask.
	Files::Write(SavePath(), older);
	BootToTitle();
	Press("playBtn");
	Press("remoteDataInfo/selectBtn");
	WaitForScreen(MenuNames::MainMenu);
	EXPECT_EQ(Save().savedDecks.at(0).deckName, "Later");
}

TEST_F(Title, ASaveOfANewerGameIsLeftUntouched)
{
	BootToMainMenu();
	Wait(2s);
	Save().savedByGameVersion = DottedVersion{{99, 0}};
	// The qualified call goes past ZuvPlayer's own Save, so that version 99.0 reaches the file as
	// it was set.
	Player().PlayerBase::Save();
	const Bytes before = Files::Read(SavePath());
	QuitGame();

	const SentEvents sent;
	BootToTitle();
	Press("playBtn");
	WaitForText(kTooNew);
	PressKey(Key::Escape);
	// Neither Escape nor half a minute of waiting may take the message away; its button is the way
	// out, and it quits the game.
	Wait(30s);
	EXPECT_TRUE(ShowsText(kTooNew));
	Press("rightButton");
	EXPECT_EQ(application.ExitCode(), 0);
	EXPECT_EQ(Game::Player(), nullptr);
	EXPECT_EQ(sent.Named("dataversionmissm").at(0)["dataversion"], "99.0");
	QuitGame();
	// Read again after the game has quit, so that a write on the way out would be noticed as well.
	EXPECT_EQ(Files::Read(SavePath()), before);
}

TEST_F(Title, ASaveUnderALaterPasswordAsksForAnUpdateAndStays)
{
	using namespace Vessa::Client;
	constexpr int kHeader = 44;
	BootToMainMenu();
	QuitGame();
	// The test needs more versions here than the game's own generator has. Should the game reach
	// eight, this number has to grow.
	const auto later = std::make_shared<PasswordGenerator>(std::vector<PasswordGenerator::Version>(8, [] { return "new"; }));
	Bytes save = Files::Read(SavePath());
	// Keeps the beginning of the file as the game wrote it and replaces what follows with contents
	// under the later password.
	save.resize(kHeader);
	std::ranges::copy(FileCodec::Encode("{}", later), std::back_inserter(save));
	Files::Write(SavePath(), save);

	const LogCapture log;
	BootToTitle();
	Press("playBtn");
	WaitForText(kTooNew);
	Step();
	EXPECT_EQ(log.Count("Failed loading player!"), 1);
	QuitGame();
	EXPECT_EQ(Files::Read(SavePath()), save);
}

TEST_F(Title, ALostSaveWithoutACopyIsToldOfAndBegunAfresh)
{
	// No save reaches the cloud, so the account has no copy to fall back on.
	wire->Fail("storage/save/buffer");
	BootToMainMenu();
	QuitGame();
	const std::filesystem::path folder = std::filesystem::path(SavePath()).parent_path();
	for (const std::string& name : Files::ListFiles(folder)) {
		// Empties each file whose name begins with Profile, so that nothing kept beside the save
		// under that name can restore it.
		if (name.starts_with("Profile"))
			Files::Write(folder / name, {});
	}

	const LogCapture log;
	wire->Mend();
	BootToTitle();
	Press("playBtn");
	WaitForText("your account has no copy of it");
	Press("rightButton");
	WaitUntil([] { return Player().IsSetUp() && Player().GetDecks(ZuvPlayer::DeckFilter::Valid).size() == 1; });
	EXPECT_EQ(log.Count("Profile.save is damaged"), 1);
}

TEST_F(Title, TheTutorialOpensOverTheWayBack)
{
	// Must be set before the boot, so that the new account begins with the tutorial.
	startsWithTutorial = true;
	BootSignedIn();
	const StandInScreens standIns;
	standIns.Add(MenuNames::Lobby);
	standIns.Add(MenuNames::TutorialCampaign);
	// Adds a tutorial of one step to the shipped data: Harrow with 7 health against Pyralis with a
	// deck of two cards. The checks of the match below use these values.
	const GameData withTutorial(R"({
		"StarterCampaign1_Step1": {"kind": "StarterCampaignLevelStep", "playerHeroDataId": "Harrow", "opponentHeroDataId": "Pyralis",
			"playerVariableOverrides": {"MaxHealth": 7}, "opponentDeck": {"heroId": "Pyralis", "cards": {"Deckhand": 2}}},
		"Campaign1": {"kind": "Campaign", "campaignSteps": ["StarterCampaign1_Step1"]}})",
		GameData::Shipped());
	const auto wayBack = [] { return MenuManager::Instance()->SceneNames(); };
	const auto playTo = [&](const char* scene) {
		Press("playBtn");
		WaitForScreen(scene);
		// The title can still be loaded when the new screen is already there, and would then stand
		// in the list that wayBack returns.
		WaitUntil([] { return !Scenes::FindLoaded(MenuNames::Title); });
	};

	playTo(MenuNames::Lobby);
	// The menus through which a player would have come lie below the lobby, although none of them
	// was opened by hand.
	EXPECT_THAT(wayBack(), ElementsAre("InitialLoadingUI", "MainMenu", "GameModes", "Campaign1", "Lobby"));
	// The cast to a reference throws if the lobby was given another kind of data, which fails the
	// test.
	const auto& match = dynamic_cast<const TutorialLobbyMenuData&>(*Find<StandInScreen>("screen").data);
	EXPECT_EQ(match.playerOne.vessaId, account.id);
	EXPECT_EQ(match.playerOne.deck.heroId, HeroId::Harrow);
	EXPECT_EQ(match.playerOne.heroVariableOverrides, (VariableMap{{VariableId::MaxHealth, 7}}));
	EXPECT_TRUE(match.playerTwo.isAIControlled);
	EXPECT_EQ(match.playerTwo.deck.GetCardCount(), 2);
	EXPECT_TRUE(match.gameInfo.IsTutorial());

	Save().tutorialGroup = PlayerSaveData::TutorialGroup::LOCKED_TUTORIAL;
	// With its single step done, the locked tutorial leads to the campaign's screen instead of the
	// lobby.
	Save().tutorialSaveData.CompleteStep(CampaignStepId::StarterCampaign1_Step1);
	Game::Instance()->RestartGameAsync();
	WaitForScreen(MenuNames::Title);
	playTo(MenuNames::TutorialCampaign);
	EXPECT_THAT(wayBack(), ElementsAre("InitialLoadingUI", "MainMenu", "GameModes", "Campaign1"));

	// Once a game of another kind was the last one played, the start leads to the main menu again.
	Save().lastPlayedGames.SetLastGamePlayed(GameType::FakeRankedDuel, CampaignId::NoCampaign);
	Player().Save();
	Game::Instance()->RestartGameAsync();
	WaitForScreen(MenuNames::Title);
	playTo(MenuNames::MainMenu);
}
