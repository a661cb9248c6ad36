/*
 * Shows what a player may meet while the game starts, signs in or saves: the splash, downloads,
 * the title, conflicts and error popups. Rows for the title and loading stop at the title, while
 * those about saves go on to the main menu first. Failures are mostly built by hand, as an
 * exception, a conflict or a failing request, and given to the code that reports them.
 * OverMainMenu covers the popups that need nothing but a call.
 */
#include "app/start_problem.h"
#include "app/startup_settings.h"
#include "common/localisation/text_of.h"
#include "engine/system/folder_lock.h"
#include "engine/system/user_folders.h"
#include "menus/every_screen/every_screen.h"
#include "menus/framework/menu_manager.h"
#include "menus/startup/data_conflict.h"
#include "menus/startup/initial_loading_ui.h"
#include "settings/game_time.h"
#include "user/game.h"
#include "user/zuv_player.h"

namespace {

void OpenSplash(EveryScreen& game)
{
	// Has to be set before the game starts, since the splash is the first thing it shows.
	StartupSettings::Current().showsSplash = true;
	game.StartGame();
	game.Wait(1s);
}

// The loading screen replaces the title, and the reference is good only while that screen stays
// open.
InitialLoadingUI& OpenLoading(EveryScreen& game)
{
	game.BootToTitle();
	return *game.WaitFor(
		MenuManager::Instance()->OpenMenu<InitialLoadingUI>(MenuNames::InitialLoadingUI, nullptr, {.unloadCurrentScene = true}));
}

void OpenDownload(EveryScreen& game)
{
	InitialLoadingUI& screen = OpenLoading(game);
	screen.SetProgressBarVisible(true);
	// The figures agree: 50 of 125 megabytes is 0.4. Progress is given in bytes, while the box
	// below takes plain megabytes.
	screen.SetProgress(0.4f, 50 * kBytesInMegabyte, 125 * kBytesInMegabyte);
	screen.ShowDownloadConfirmBox(true, 125);
}

void OpenUpdate(EveryScreen& game)
{
	OpenLoading(game).ShowSoftUpdate();
}

void OpenSignedInTitle(EveryScreen& game)
{
	game.BootToTitle();
	game.SignIn(game.SignUp("Marigold"));
	// Not awaited here; the wait for the title below covers it. The restart comes after the
	// sign-in, so the title is seen by an account that is already known.
	Game::Instance()->RestartGameAsync();
	game.WaitForScreen(MenuNames::Title);
}

void OpenQuit(EveryScreen& game)
{
	game.BootToTitle();
	game.PressKey(Key::Escape);
}

void OpenStarterPackWait(EveryScreen& game)
{
	game.BootToTitle();
	const LocalizationManager& texts = LocalizationManager::Instance();
	// The transition screen must have loaded before it can be given a message.
	game.WaitFor(MenuManager::Instance()->LoadTransitionScreen());
	MenuManager::Instance()->SetTransitionMessage(
		texts.GetText("InternetException") + '\n' + texts.GetText("Cover.NoStarterPack"));
	game.Wait(7s);
}

void OpenSaveConflict(EveryScreen& game)
{
	game.BootToMainMenu();
	SaveConflict conflict = {Vessa::Client::DataConflictBase(Task<>()), game.Save(), game.Save()};
	conflict.isFirstSync = true;
	// An extra deck and the ages tell the two sides apart: the local save is 75 hours old, or
	// three days and three hours, the remote one 12 minutes.
	conflict.localData->savedDecks.emplace_back();
	conflict.localData->timeStamp = ZuvTimeUtil::OnlineTime() - 75h;
	conflict.remoteData->timeStamp = ZuvTimeUtil::OnlineTime() - 12min;
	Game::Instance()->HandleConflictAsync(conflict);
}

void OpenUnsyncedLogOut(EveryScreen& game)
{
	game.BootToMainMenu();
	// Set after the boot, which still needs the storage to answer. With the load failing, the sync
	// cannot finish, and so logging out has unsynced progress to ask about.
	game.wire->Fail("storage/load");
	game.Player().SaveAndSync();
	Game::Instance()->LogoutAndRestartGameAsync();
}

void OpenStartProblem(EveryScreen& game, std::exception_ptr problem)
{
	game.BootToTitle();
	// Takes any exception pointer, so a problem can be shown without its cause having to occur.
	ShowStartProblem(problem);
	game.WaitUntil(MenuPopups::IsPopupActive);
}

void OpenFolderInUse(EveryScreen& game)
{
	OpenStartProblem(game, std::make_exception_ptr(FolderInUse("")));
}

void OpenFullFolder(EveryScreen& game)
{
	// Redirected before the problem is shown, so that a path of this length is in force by then.
	// No disk is filled: the error is merely constructed.
	UserFolders::Redirect(UserFolders::Persistent() + "/with/a/rather/long/path");
	OpenStartProblem(game, std::make_exception_ptr(std::system_error(std::make_error_code(std::errc::no_space_on_device))));
}

// What to show is a template argument, so each use becomes a plain function with no state. A
// lambda passed here therefore cannot capture anything.
template <auto show>
void OverMainMenu(EveryScreen& game)
{
	game.BootToMainMenu();
	show();
}

} // namespace

SCREEN_ROWS(Startup, {"Splash", "splash", OpenSplash}, {"Download", "InitialLoadingUI", OpenDownload},
	{"Update", "InitialLoadingUI", OpenUpdate}, {"Title", "TitleScreen", &EveryScreen::BootToTitle},
	{"TitleSignedIn", "TitleScreen", OpenSignedInTitle}, {"Quit", "quitPopup", OpenQuit},
	{"StarterPackWait", "Transition", OpenStarterPackWait}, {"SaveConflict", "dataConflict", OpenSaveConflict},
	{"UnsyncedLogOut", "genericPopup", OpenUnsyncedLogOut}, {"FolderInUse", "genericPopup", OpenFolderInUse},
	{"FolderFull", "genericPopup", OpenFullFolder},
	{"SaveFailed", "genericPopup",
		OverMainMenu<[] { MenuPopups::ShowOkPopup(TextOf("SaveFailed.Title"), TextOf("SaveFailed.Body")); }>},
	{"SaveLost", "genericPopup",
		OverMainMenu<[] { MenuPopups::ShowOkPopup(TextOf("SaveLost.Title"), TextOf("SaveLost.Body")); }>},
	{"SaveLostInCloud", "genericPopup",
		OverMainMenu<[] { MenuPopups::ShowOkPopup(TextOf("SaveLost.Title"), TextOf("SaveLost.CloudBody")); }>},
	{"NewerSave", "genericPopup", OverMainMenu<User::DataConflict::ShowUpdatePopup>},
	{"Rating", "genericPopup", OverMainMenu<MenuPopups::ShowRateGamePopup>},
	{"SessionConflict", "genericPopup", OverMainMenu<[] { MenuPopups::ShowSingleSessionConflict(); }>});
