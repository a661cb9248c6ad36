// ZuvGame once it runs: loading the player, restarting and quitting.

#include "app/zuv_game.h"

#include "analytics/attribution/attribution_manager.h"
#include "app/startup_settings.h"
#include "audio/audio.h"
#include "common/basics/task_extensions.h"
#include "common/localisation/text_of.h"
#include "engine/app/application.h"
#include "engine/input/focus.h"
#include "menus/framework/menu_manager.h"
#include "menus/startup/data_conflict.h"
#include "menus/store/harbour_cinema.h"
#include "settings/application.h"
#include "simbridge/client/client_bridge.h"
#include "simbridge/server/server_session.h"
#include "user/ad_handler.h"
#include "user/name_cache.h"
#include "user/player_service.h"

#include <utility>

namespace {

// How long a restart lets a screen finish loading or unloading.
constexpr TimeSpan kLongestChangeOfScreens = 3s;

void ReportIncompatibleSave(const std::optional<DottedVersion>& version)
{
	// A debug build reports nothing.
	if (!QMApplication::Current().IsDebug)
		User::DataConflict::ReportIncompatibleDataVersion(version, User::DataConflict::Occasion::Play);
}

enum class LeavingChoice { Stay, TryAgain, Leave };

// Says what would be left behind.
Task<LeavingChoice> AskAboutLeaving(std::string title, std::string body, std::string leave)
{
	// Stay is the answer if the popup ends without either button. The choice is shared with the
	// buttons' callbacks, so it lives as long as any of them.
	const auto choice = std::make_shared<LeavingChoice>(LeavingChoice::Stay);
	co_await MenuPopups::Ask({.title = std::move(title),
								 .body = std::move(body),
								 .right = {TextOf("TryAgain"), [choice] { *choice = LeavingChoice::TryAgain; }},
								 .left = {std::move(leave), [choice] { *choice = LeavingChoice::Leave; }}},
		{.cannotWait = true});
	co_return *choice;
}

bool HasLostSession(const std::shared_ptr<ZuvPlayer>& player)
{
	return player && player->HasVessaAccount() && player->GetVessaAccount()->SessionWasRejected();
}

} // namespace

// The player.

Task<std::shared_ptr<ZuvPlayer>> ZuvGame::LoadPlayer()
{
	const Task<std::shared_ptr<ZuvPlayer>> loading = playerService->LoadAndInitializePlayer();
	// Waits for the end of the load without taking its result, so that a failure can be looked at
	// below instead of being thrown here.
	co_await WhenAny({loading});
	if (const std::exception_ptr failure = loading.Failure())
		co_return Instance() == this ? co_await ExplainFailedLoad(failure) : nullptr;
	// A restart may have begun during the wait; this object then no longer speaks for the game and
	// gives no player.
	if (Instance() != this)
		co_return nullptr;

	const std::shared_ptr<ZuvPlayer> player = loading.Result();
	if (!player->Data().IsFromNewerGame())
		co_return player;
	ReportIncompatibleSave(player->Data().savedByGameVersion);
	// A dedicated server shows no popup and goes on with the player even though the save is newer.
	if (QMApplication::Current().IsDedicatedServer)
		co_return player;

	// Playing on behind the popup would write over the newer save.
	playerService->Unload();
	co_await User::DataConflict::ShowUpdatePopup();
	co_return nullptr;
}

// Gives no player for an invalid session, and otherwise passes the failure on.
Task<std::shared_ptr<ZuvPlayer>> ZuvGame::ExplainFailedLoad(std::exception_ptr failure)
{
	if (QMApplication::Current().IsDedicatedServer)
		std::rethrow_exception(failure);

	// Unreadable JSON and a later password count as signs of a newer game and leave this true. An
	// exception of any other type is not caught here and goes straight to the caller, without a
	// popup.
	bool isFromNewerGame = true;
	try {
		std::rethrow_exception(failure);
	} catch (const JsonError&) {
	} catch (const Vessa::Client::LaterPasswordException&) {
	} catch (const Vessa::InvalidSessionException&) {
		isFromNewerGame = false;
	}

	if (isFromNewerGame) {
		ReportIncompatibleSave(std::nullopt);
		co_await User::DataConflict::ShowUpdatePopup();
		// The caller gets the failure only once the popup has ended.
		std::rethrow_exception(failure);
	}
	co_await OnInvalidSession();
	co_return nullptr;
}

void ZuvGame::LoadAdHandler(const std::string& userId)
{
	// A store without an entry gives null, and the handler then gets an empty account.
	const AdAccount* account = StartupSettings::Current().rewardedVideos.Find(QMApplication::Current().Store);
	adHandler = std::make_shared<::AdHandler>(account ? *account : AdAccount(), std::make_unique<HarbourCinema>());
	adHandler->InitializeAdsSdk(userId);
}

void ZuvGame::HandleConflictAsync(Vessa::Client::DataConflict<PlayerSaveData> conflict)
{
	TaskExtensions::RunAsync(User::DataConflict::HandleConflictAsync(std::move(conflict)), TaskExceptionHandling::Throw);
}

// The match.

bool ZuvGame::IsIngame() const
{
	return menuManager && menuManager->IsIngame();
}

Task<> ZuvGame::CleanUpServerAndBridge()
{
	// Emptying the members first makes a second call harmless while the first still waits for the
	// server. The bridge is stopped before the server it talks to.
	if (const auto bridge = std::exchange(Bridge, nullptr))
		bridge->Stop();
	if (const auto server = std::exchange(Server, nullptr))
		co_await server->ShutDown();
}

// Leaving.

void ZuvGame::RestartGameAsync()
{
	TaskExtensions::RunAsync(Restart(Account::Keep), TaskExceptionHandling::Throw);
}

void ZuvGame::LogoutAndRestartGameAsync()
{
	// While an earlier log-out is still syncing or asking, further calls are ignored.
	if (Instance() == this && loggingOut.IsDone())
		TaskExtensions::RunUnlessCancelled(loggingOut = SyncAndLogOut());
}

Task<> ZuvGame::SyncAndLogOut()
{
	co_await menuManager->LoadTransitionScreen();
	// Starts as TryAgain so that the first round syncs without asking. If that sync fails and the
	// player chooses TryAgain, the next round syncs once more; Stay lifts the transition screen
	// and ends here; Leave ends the loop and goes on to the restart.
	for (LeavingChoice choice = LeavingChoice::TryAgain; choice != LeavingChoice::Leave;) {
		// The player may take long to answer, and a restart from elsewhere may have come first.
		if (Instance() != this)
			co_return;
		if (choice == LeavingChoice::Stay)
			co_return co_await menuManager->UnloadTransitionScreen();

		// No try can succeed once the service has ended the session.
		if (!playerService || co_await playerService->FlushBeforeLeaving() || Instance() != this || HasLostSession(Player()))
			break;
		// Reached only when the sync failed while this game is still current and its session has
		// not been rejected.
		choice = co_await AskAboutLeaving(TextOf("LogOut.UnsyncedTitle"), TextOf("LogOut.UnsyncedBody"), TextOf("LogOut.Anyway"));
	}
	co_await Restart(Account::LogOut);
}

Task<> ZuvGame::OnInvalidSession()
{
	// The task is kept so that a caller who comes while the popup is open waits for the same one.
	// It is replaced only when it is done.
	if (Instance() == this && tellingOfInvalidSession.IsDone())
		tellingOfInvalidSession = TellAndLogOut();
	return tellingOfInvalidSession;
}

// Also a popup that went with its screen ends in the log-out: the session is of no more use.
Task<> ZuvGame::TellAndLogOut()
{
	co_await MenuPopups::ShowOkPopup(
		TextOf("DEZ.Error"), TextOf("LoggedOutMessage"), {}, {.canBackgroundAndEscKeyClosePopup = false});
	// Started without waiting for it, so those who wait for OnInvalidSession go on when the popup
	// ends and not after the whole restart.
	TaskExtensions::RunAsync(Restart(Account::LogOut), TaskExceptionHandling::Throw);
}

Task<> ZuvGame::Restart(Account account)
{
	if (Instance() != this)
		co_return;
	// From here on Instance() is no longer this object. A second Restart returns at once, and a
	// load still under way in LoadPlayer gives no player.
	ClearInstance();
	ending.Cancel();

	// Nothing that fails here may leave the game half taken apart.
	co_await TaskExtensions::Await(CleanUpServerAndBridge(), TaskExceptionHandling::LogError);
	// Logging out or unloading is guarded, so an exception from it does not keep the steps below
	// from running.
	if (playerService)
		FrameLoop::Guarded([&] { account == Account::LogOut ? playerService->LogOut() : playerService->Unload(); });
	if (account == Account::LogOut)
		PlayerNameCache::ClearCache();

	// Measured in real time, so slowed or paused game time cannot stretch the limit. A change of
	// screens that hangs holds the restart up for three seconds at most; after that the menus are
	// unloaded anyway.
	const TimeSpan end = Clock::RealTimeSpan() + kLongestChangeOfScreens;
	while (menuManager && menuManager->IsLoadingOrUnloadingMenu() && Clock::RealTimeSpan() < end)
		co_await NextFrame();
	if (menuManager)
		co_await menuManager->UnloadAll();

	// Scenes change between frames, never under the feet of the button that asked.
	co_await NextFrame();
	// This component may have been destroyed during the frame, and its members must then not be
	// touched.
	if (!Exists())
		co_return;
	if (menuManager)
		menuManager->Destroy();
	MenuPopups::OnGameRestarted();
	AttributionManager::StopSdk();
	Audio::FadeMusic();
	// Loading "Main" as the single scene replaces what is open and brings a new ZuvGame, which
	// starts from the beginning.
	Scenes::Load(kSceneName, LoadMode::Single);
}

void ZuvGame::Quit(int exitCode)
{
	Application::Current().Quit(exitCode);
}

Task<> ZuvGame::TellOfFailedSave()
{
	// Holds the message back until the match is over. The wait also ends when this object is gone,
	// which is why both are tested again before the popup.
	co_await TaskExtensions::WaitUntil([this] { return !Exists() || !IsIngame(); });
	if (Exists() && Instance() == this)
		co_await MenuPopups::ShowOkPopup(TextOf("SaveFailed.Title"), TextOf("SaveFailed.Body"));
}

bool ZuvGame::FlushBeforeQuit(Application& application, IfUnsaved ifUnsaved)
{
	// Without a player service there is nothing to save.
	if (!PlayerService())
		return true;

	// What is still being typed counts.
	Focus::Give(nullptr);
	const Task<bool> flush = PlayerService()->FlushBeforeLeaving();

	// The game runs on meanwhile, and must not invite the player to begin anything.
	const Ref<MenuManager> menus = MenuManager::Instance();
	if (menus && !flush.IsDone())
		TaskExtensions::RunUnlessCancelled(menus->LoadTransitionScreen());
	// This is a plain function and cannot await, so it runs the frames itself; without them the
	// flush would not get any further.
	while (!flush.IsDone()) {
		if (menus)
			menus->SetTransitionMessage(TextOf("Cover.BackingUp"));
		application.RunFrame();
	}

	// What counts is whether a save is still pending, not what the flush returned. Player() is
	// asked anew because frames have run since the start. With IfUnsaved::Quit the answer is true
	// even if progress is lost.
	if (ifUnsaved == IfUnsaved::Quit || !Player() || !Player()->IsPendingSave)
		return true;
	// Takes the backing-up message away before the question appears.
	if (menus)
		menus->SetTransitionMessage("");
	const Task<LeavingChoice> asking =
		AskAboutLeaving(TextOf("SaveFailed.Title"), TextOf("QuitGame.UnsavedBody"), TextOf("QuitGame.Anyway"));
	while (!asking.IsDone())
		application.RunFrame();
	// Another try begins from the top, with a new flush and, if needed, a new question.
	if (asking.Result() == LeavingChoice::TryAgain)
		return FlushBeforeQuit(application, ifUnsaved);
	if (asking.Result() == LeavingChoice::Leave)
		return true;
	// The player stays: the cover is lifted again, and false tells the caller not to quit.
	if (menus)
		TaskExtensions::RunUnlessCancelled(menus->UnloadTransitionScreen());
	return false;
}

void ZuvGame::OnApplicationQuit()
{
	// Only starts the shutdown; nothing here waits for it to end.
	if (Server)
		TaskExtensions::RunAsync(Server->ShutDown());
}
