/*
 * Plays the account pages inside the running game, from boot to title or lobby. Each test starts
 * the game, opens the account screen with an age or with a player who is signed in, then presses
 * and types until another screen comes up. The wire can make a chosen service path fail or keep it
 * waiting, and has to be mended or released before later steps that need that path. Where a test
 * quits and boots again, it looks at what the first run left behind.
 */
#include "menus/startup/account_screen.h"

#include "engine/graphics/screen.h"
#include "engine/system/files.h"
#include "engine/system/user_folders.h"
#include "engine/ui/drop_down.h"
#include "engine/ui/toggle.h"
#include "menus/framework/menu_manager.h"
#include "settings/document/sku_settings.h"
#include "support/game/game_test.h"
#include "support/services/stored_file.h"
#include "user/game.h"
#include "user/player_service.h"
#include "user/zuv_player.h"
#include "vessa/client/local_storage/player_storage_paths.h"

namespace {

// The account pages inside the whole game.
class AccountScreen : public GameTest {
protected:
	// Needs the title on screen. Nothing is clicked before typing, so the age field must have the
	// keyboard as soon as the screen is up.
	void OpenFromTitle(const std::string& age, std::string_view button = "playBtn")
	{
		Press(button);
		WaitForScreen(MenuNames::AccountManagement);
		player.Type(age);
		PressKey(Key::Enter);
	}

	// As the options do.
	void OpenSignedIn()
	{
		BootToTitle();
		SignIn(SignUp("Ann"));
		WaitFor(MenuManager::Instance()->OpenMenu(MenuNames::AccountManagement, nullptr, {.unloadCurrentScene = true}));
	}

	void WaitForObject(std::string_view path)
	{
		WaitUntil(path, [&] { return IsShown(path); });
	}
};

TEST_F(AccountScreen, ANewPlayerSignsUpAndIsKnownAtTheNextStart)
{
	BootToTitle();
	OpenFromTitle("27");
	Press("agreeBtn");
	// Agreeing opens the email form at once with the new account chosen. Escape goes back to the
	// choice of providers, from where "Email" leads to the form again.
	EXPECT_TRUE(Find<Toggle>("newAccountToggle").IsOn());
	PressKey(Key::Escape);
	Press("Email");
	player.Type("ann@example.org");
	PressKey(Key::Tab);
	Clipboard::Set("rope ladder");
	player.PressKeys({Key::Control, Key::V});
	PressKey(Key::Tab);
	player.Type("Annabel");
	PressKey(Key::Enter);
	// The wait ends at whichever screen comes first, and the flag keeps whether that was the
	// title. Waiting for the lobby alone would pass even if the title came up in between.
	bool hasSeenTitle = false;
	WaitUntil([&] { return (hasSeenTitle |= IsOnScreen(MenuNames::Title)) || IsOnScreen(MenuNames::Lobby); });
	EXPECT_FALSE(hasSeenTitle);
	WaitForScreen(MenuNames::Lobby);
	WaitForText("Annabel");
	EXPECT_TRUE(Save().hasPurchasedInitialPack);

	QuitGame();
	BootToTitle();
	EXPECT_TRUE(ShowsText("Annabel"));
	// Signing in with the same words shows that the pasted password arrived whole, with its blank.
	EXPECT_FALSE(SignInAgain({.email = "ann@example.org", .password = "rope ladder"}).session.empty());
}

TEST_F(AccountScreen, AChildSeesTheRecoveryCodeUntilItIsWrittenDownAlsoWhenTheFirstSyncFails)
{
	BootToTitle();
	OpenFromTitle("9");
	const LogCapture log;
	wire->Fail("storage/load");
	Press("createNewBtn");
	WaitForText("You're signed in");
	wire->Mend();
	PressKey(Key::Escape);

	const Vessa::UserModel& user = Player().GetVessaAccount()->Info();
	EXPECT_THAT(user.recoveryCode, testing::StartsWith(user.shortCode + "-"));
	// A copy, because the reference above points into a player that does not outlive QuitGame.
	const std::string code = user.recoveryCode;
	EXPECT_EQ(Find<Text>("codeBox/code").GetText(), code);

	// The game ends before "finishButton" is pressed, so the code does not count as written down
	// and the next Play must show it again instead of going to the lobby.
	QuitGame();
	BootToTitle();
	Press("playBtn");
	WaitForText(code);
	WaitForScreen(MenuNames::AccountManagement);
	PressKey(Key::Escape);
	Press("finishButton");
	WaitForScreen(MenuNames::Lobby);

	// Taken while the game still runs, since the files are read after it has quit.
	const auto passwords = Game::PlayerService()->Options()->passwordGeneratorForPlayerSaves;
	QuitGame();
	const std::string folder = UserFolders::Persistent() + "/vessa/PRODUCTION/current";
	for (const std::string& name : Files::ListFiles(folder)) {
		// Goes by the beginning of the name, so files with something after it are searched for the
		// code as well.
		if (name.starts_with(Vessa::Client::kIdentityFileName))
			EXPECT_THAT(JsonInFile(Files::Join(folder, name), passwords), Not(testing::HasSubstr(code))) << name;
	}
	BootToTitle();
	Press("playBtn");
	WaitForScreen(MenuNames::Lobby);
}

TEST_F(AccountScreen, ASignInThatPlayDidNotBeginEndsAtTheTitle)
{
	BootToTitle();
	OpenFromTitle("9");
	PressKey(Key::Escape);
	// The first Escape leads from the consent page back to the age, the second leaves the screen.
	PressKey(Key::Escape);
	WaitForScreen(MenuNames::Title);

	OpenFromTitle("9", "playedBeforeBtn");
	Press("createNewBtn");
	Press("finishButton");
	WaitForScreen(MenuNames::Title);
	// A late move to the lobby would be missed by a check made right on arrival, so it gets three
	// seconds to happen.
	Wait(3s);
	EXPECT_TRUE(IsOnScreen(MenuNames::Title));
}

TEST_F(AccountScreen, TheSettingsDocumentSaysWhoIsAChild)
{
	BootToTitle();
	Sku sku = SkuSettings::Current();
	// Starts the section from its defaults with a limit of 17. The limit is inclusive, so typing
	// exactly 17 tells it from a strict comparison.
	sku.settings.accountManagement.emplace().ChildMaxAgeInclusive = 17;
	SkuSettings::SetInstance(std::make_shared<Sku>(sku));
	OpenFromTitle("17");
	EXPECT_TRUE(IsShown("childConsentPanel"));
}

TEST_F(AccountScreen, OneEscapeClosesOneThing)
{
	OpenSignedIn();
	Press("supportBtn");
	Press("submitBtn");
	MenuPopups::ShowOkPopup("The game's own", "popup");
	Wait(1s);
	// The front popup comes first: the game's own was opened last and lies over the one that
	// submitting an empty message raised. If one Escape closed both, the second round would find
	// "accountPopup" gone.
	for (const char* shown : {"genericPopup", "accountPopup"}) {
		EXPECT_TRUE(IsShown(shown)) << shown;
		PressKey(Key::Escape);
		Wait(1s);
		EXPECT_FALSE(IsShown(shown)) << shown;
	}

	// Three Escapes follow: one closes the list, one leaves the support page, one leaves the
	// screen. The last must not also raise the question about quitting at the title.
	Press("reasonDropdown");
	ASSERT_TRUE(Find<DropDown>("reasonDropdown").IsOpen());
	PressKey(Key::Escape);
	EXPECT_FALSE(Find<DropDown>("reasonDropdown").IsOpen());
	PressKey(Key::Escape);
	EXPECT_TRUE(IsShown("accountInfoPanel"));
	PressKey(Key::Escape);
	WaitForScreen(MenuNames::Title);
	EXPECT_FALSE(IsShown("quitPopup"));
}

TEST_F(AccountScreen, ANewNameReachesTheTitleAndALogOutForgetsIt)
{
	OpenSignedIn();
	Press("newNameInputField");
	player.Type("Skipper");
	PressKey(Key::Enter);
	WaitUntil([] { return ZuvAccountManagementScreen::DisplayNameOverride == "Skipper"; });

	Press("logoutBtn");
	Press("okBtn");
	WaitForObject("playedBeforeBtn");
	WaitForScreen(MenuNames::Title);
	// The override is static and outlives the screen, so a log out has to empty it, or the next
	// player would be greeted as Skipper.
	EXPECT_EQ(ZuvAccountManagementScreen::DisplayNameOverride, "");
	EXPECT_FALSE(ShowsText("Skipper"));

	// Whoever presses Play here has an account.
	OpenFromTitle("27");
	Press("agreeBtn");
	Press("Email");
	// On a first start the same age and consent end with "newAccountToggle" on.
	EXPECT_TRUE(Find<Toggle>("signInAccountToggle").IsOn());
}

TEST_F(AccountScreen, APlayerWhoStaysAfterAFailedBackupCanStillLogOut)
{
	BootToMainMenu();
	WaitFor(MenuManager::Instance()->OpenMenu(MenuNames::AccountManagement, nullptr, {.unloadCurrentScene = true}));
	const LogCapture log;
	wire->Fail("storage/save/buffer");
	Player().SaveAndSync();
	Press("logoutBtn");
	Press("okBtn");
	WaitForObject("genericPopup");
	PressKey(Key::Escape);
	WaitForScreen(MenuNames::AccountManagement);

	wire->Mend();
	// Escape declined to go on without the backup but left the confirmation open, so "okBtn" works
	// without "logoutBtn" being pressed again.
	Press("okBtn");
	WaitForObject("playedBeforeBtn");
}

TEST_F(AccountScreen, ARestartDuringASignInLeavesNobodySignedIn)
{
	const TestAccount ann = SignUp("Ann");
	BootToTitle();
	OpenFromTitle("27", "playedBeforeBtn");
	Press("agreeBtn");
	Press("Email");
	player.Type(ann.email);
	PressKey(Key::Tab);
	player.Type(ann.password);
	wire->Hold("user/login/plove");
	PressKey(Key::Enter);
	// The restart must fall between the request and its reply. Without this wait it could come
	// before the login was sent, and the late reply would not be tested.
	WaitUntil([&] { return wire->held == 1; });

	Game::Instance()->RestartGameAsync();
	WaitForScreen(MenuNames::Title);
	wire->Release();
	Wait(1s);
	EXPECT_FALSE(WaitFor(Game::Instance()->LoadPlayer())->HasVessaAccount());
}

} // namespace
