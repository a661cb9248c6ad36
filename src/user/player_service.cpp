#include "user/player_service.h"

#include "common/basics/debug.h"
#include "common/basics/exceptions.h"
#include "common/basics/task_extensions.h"
#include "orvel/config.h"
#include "settings/application.h"
#include "settings/document/sku_settings.h"
#include "settings/game_time.h"
#include "user/game.h"
#include "user/removed_accounts.h"
#include "vessa/client/synced_files/vessa_synced_file.h"

namespace User {
namespace {

constexpr TimeSpan kSaveInterval = 500ms;
constexpr TimeSpan kLongestPauseAfterFailure = 30s;
constexpr int kServerSignInFailed = 9;

// Ends when the next attempt may begin. After a failure there is a pause, twice as long each time; gives its length.
Task<TimeSpan> PauseAfter(Task<> attempt, TimeSpan lastPause)
{
	co_await WhenAny({attempt});
	if (!attempt.Failure())
		co_return kSaveInterval;
	const TimeSpan pause = std::min(lastPause * 2, kLongestPauseAfterFailure);
	co_await Delay(pause);
	co_return pause;
}

// Inside the call. Fails when the save is still to be written.
Task<> WriteSave(ZuvPlayer& player)
{
	player.SaveNow();
	if (player.IsPendingSave)
		throw std::runtime_error("The save is still to be written");
	co_return;
}

DateTime TimeOfSave(const std::any& content)
{
	const auto* save = std::any_cast<std::optional<PlayerSaveData>>(&content);
	return save && *save ? (*save)->timeStamp : DateTime();
}

void InitializeOrvel(Ref<PlayerService> service)
{
	const auto session = [service] {
		const auto player = service ? service->GetPlayer() : nullptr;
		return player && player->HasVessaAccount() ? player->GetVessaAccount()->SessionID() : std::string();
	};
	Orvel::Config::Initialize({.AppId = QMApplication::APP_ID,
		.SkuId = QMApplication::SKU_ID,
		.GetServerTime = ZuvTimeUtil::OnlineTime,
		.GetVessaSession = session,
		.Environment = QMApplication::Current().ENVIRONMENT,
		.Log = [](const std::string&) {},
		.LogWarning = [](const std::string&) {},
		.LogError = [](const std::string& message) { QMDebug::LogErrorTag("Orvel", message); }});
}

// Only a server's own build has a token to sign in with.
Vessa::TokenPtr GetServerAuth()
{
	throw Vessa::NotImplementedException();
}

} // namespace

void PlayerService::OnCreate()
{
	Configure();
	PlayerServiceBase::OnCreate();
	Factory().syncedFileFactory = [](std::unique_ptr<Vessa::Client::FileBase>& file) {
		return std::make_shared<Vessa::Client::VessaSyncedFile>(std::move(file), TimeOfSave);
	};
	SetDataConflictAction([](Vessa::Client::DataConflict<PlayerSaveData> conflict) {
		if (Game* game = Game::Instance())
			game->HandleConflictAsync(std::move(conflict));
	});

	// The notice gets no answer: the save is replaced by the first sync after the restart, when nothing is using it.
	SetDataInvalidAction([this](const Vessa::Client::DataInvalid&) { RestartGameAsync(); });
	ErrorEvent.Add([this](std::exception_ptr failure) { LogOnce("The player's files or play session:", failure); });
	logger->info.Subscribe([](const std::string& lines) { QM_VERBOSE(QMDebug::LogTag("Vessa", lines)); });
	InitializeOrvel(this);
	RemovedAccounts::WipeWhatIsLeft(SignedInID());
	SaveRoutine();
}

// The next tries would only repeat it. A lost connection is nobody's fault.
void PlayerService::LogOnce(std::string_view what, std::exception_ptr failure)
{
	const std::string text = fmt::format("{} {}", what, FullTextOf(failure));
	if (!loggedFailures.insert(text).second)
		return;
	try {
		std::rethrow_exception(failure);
	} catch (const TaskCancelled&) {
	} catch (const Vessa::NetworkException&) {
		QM_VERBOSE(QMDebug::LogWarning(text));
	} catch (...) {
		QMDebug::LogError(text);
	}
}

void PlayerService::Configure()
{
	const PlayerSettings& settings = SkuSettings::Current().settings;
	const bool hasPeriod = settings.dataBackupPeriodSeconds > 0;
	const bool hasChecks = settings.playSessionChecksPerBackup >= 0;
	configuration = {.appID = QMApplication::APP_ID,
		.skuID = QMApplication::SKU_ID,
		.skuSignature = Vessa::Deployment::Current().skuSignature,
		.playerSaveFileName = PLAYER_SAVE_FILE_NAME,
		.playSessionChecksPerBackup = hasChecks ? settings.playSessionChecksPerBackup : PLAY_SESSION_CHECKS_PER_BACKUP,
		.autoBackupPeriodSeconds = hasPeriod ? settings.dataBackupPeriodSeconds : DATA_BACKUP_PERIOD_SECONDS,
		.environment = QMApplication::Current().ENVIRONMENT,
		.storageStrategy = QMApplication::Current().StorageStrategy,
		.ignoreUnreadableFiles = settings.saveFile.ignoreCorrupted,
		.noVessaIDOverride = QMApplication::NoVessaId(),
		.rawHashForV2ProviderConfirmations = Vessa::Deployment::Current().providerHash};
}

Task<std::shared_ptr<ZuvPlayer>> PlayerService::LoadAndInitializePlayer()
{
	// The load reads the files, and stops the player who may still have something to put in them.
	WritePendingSave();
	const auto player = co_await Load();
	if (player->HasVessaAccount())
		RemovedAccounts::NoteAnAccount();
	if (QMApplication::Current().IsDedicatedServer && !player->HasVessaAccount())
		co_await SignInAsServer(player);
	co_return player;
}

Task<> PlayerService::SignInAsServer(std::shared_ptr<ZuvPlayer> player)
{
	try {
		const Vessa::TokenPtr token = GetServerAuth();
		co_await player->AccountController().LoginToAuthProvider(token, Vessa::Client::VessaAccountController::SignUp::No);
		if (!player->HasVessaAccount())
			throw std::runtime_error("No Vessa account with ID " + token->PrimaryIdentifier() + '?');
	} catch (...) {
		QMDebug::LogErrorFormat("Failed signing in to Vessa account! {}", FullTextOf(std::current_exception()));
		if (Game* game = Game::Instance())
			game->Quit(kServerSignInFailed);
	}
}

Task<> PlayerService::SaveRoutine()
{
	Task<TimeSpan> writing = TaskFromResult(kSaveInterval);
	Task<TimeSpan> reading = writing;
	Task<TimeSpan> syncing = writing;
	bool hasToldOfFailure = false;
	while (Exists()) {
		co_await Delay(kSaveInterval);
		co_await EndOfFrame();
		const auto player = GetPlayer();
		if (!player)
			continue;

		if (player->IsPendingSave && writing.IsDone()) {
			writing = PauseAfter(WriteSave(*player), writing.Result());
			if (player->IsPendingSave && !hasToldOfFailure)
				SaveFailedEvent();
			hasToldOfFailure = player->IsPendingSave;
		}

		// Whoever asked for the wallets has been told of the failure, and will not ask again.
		if (player->IsPendingWallets && reading.IsDone())
			reading = PauseAfter(player->MakeUpForFailedReading(), reading.Result());

		// One at a time, or those that gather behind a slow service would all be let loose when it answers. What a sync sends is
		// the file, so it waits for a write that is still to succeed.
		if (player->IsPendingSync && !player->IsPendingSave && syncing.IsDone())
			syncing = PauseAfter(SyncOrLeavePending(player), syncing.Result());
	}
}

// Unlike SyncNow(false), it also fails.
Task<> PlayerService::SyncOrLeavePending(std::shared_ptr<ZuvPlayer> player)
{
	try {
		co_await player->SyncNow(true);
	} catch (const std::exception& failure) {
		if (dynamic_cast<const Vessa::InternetException*>(&failure))
			player->Sync();

		// Unloading ends a sync, which the next load makes up for.
		if (!player->IsDeactivated())
			LogOnce("The save did not reach the cloud:", std::current_exception());
		throw;
	}
}

void PlayerService::WritePendingSave() const
{
	if (const auto player = GetPlayer(); player && player->IsPendingSave)
		player->SaveNow();
}

Task<> PlayerService::FlushSaveAndSync()
{
	WritePendingSave();
	const auto player = GetPlayer();
	if (!player || !player->IsPendingSync)
		co_return;
	try {
		co_await player->SyncNow(false);
	} catch (...) {
		// Unloading ends a sync, which the next load makes up for.
		if (!player->IsDeactivated())
			throw;
	}
}

Task<bool> PlayerService::FlushBeforeLeaving(TimeSpan timeLimit)
{
	WritePendingSave();
	const auto player = GetPlayer();
	if (!player || !player->HasVessaAccount())
		co_return true;

	// The game runs on meanwhile, and may change the save again.
	const TimeSpan deadline = Clock::RealTimeSpan() + timeLimit;
	try {
		while (!player->IsBackedUp() && Clock::RealTimeSpan() < deadline) {
			co_await TaskExtensions::WithTimeout(player->SyncNow(true), deadline - Clock::RealTimeSpan());
			WritePendingSave();
		}
	} catch (...) {
		WritePendingSave();
		player->Sync();
	}
	co_return player->IsBackedUp() && !player->IsPendingSave;
}

void PlayerService::StartFlush()
{
	TaskExtensions::RunAsync(FlushSaveAndSync());
}

Task<> PlayerService::RestartGameAsync()
{
	// Never inside the sync that has raised the notice.
	do
		co_await NextFrame();
	while (Exists() && Game::Instance() && Game::Instance()->IsIngame());
	if (Exists() && Game::Instance())
		Game::Instance()->RestartGameAsync();
}

void PlayerService::Unload()
{
	WritePendingSave();
	PlayerServiceBase::Unload();
}

void PlayerService::LogOut()
{
	WritePendingSave();

	RemovedAccounts::NoteAnAccount();

	// A failed load leaves no player, but all of its files.
	ZuvPlayer::TryClearWalletCacheStorage(GetPlayer() ? GetPlayer()->ID() : SignedInID());
	try {
		RemoveCurrentPlayer();
	} catch (...) {
		// Where progress cannot be set aside nothing is deleted, and the player stays signed in.
		QMDebug::LogErrorFormat("Error logging out! {}", FullTextOf(std::current_exception()));
	}
	RemovedAccounts::WipeWhatIsLeft(SignedInID());
	Orvel::Config::Reset();
}

std::string PlayerService::SignedInID() const
try {
	const auto identity = LoadPlayerIdentityFile();
	return identity->content ? identity->content->vessaID.value_or("") : "";
} catch (const std::system_error&) {
	// Not even the folder can be made.
	return {};
}

void PlayerService::OnDestroy()
{
	Unload();
}

void PlayerService::OnApplicationPause(bool paused)
{
	if (paused)
		StartFlush();
}

void PlayerService::OnApplicationFocus(bool focused)
{
	if (!focused)
		StartFlush();
}

void PlayerService::OnApplicationQuit()
{
	StartFlush();
}

} // namespace User
