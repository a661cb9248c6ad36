/*
 * Ties the save, the identity file, the account and the backup timer together for one player.
 * Initialise has to come first, since the other methods use what it sets. Backup and the scheduled
 * check share backupInProgress, so that a check joins a running backup instead of starting its
 * own. Tasks may still be waiting when the player is deactivated, which is why the flag is tested
 * again after several waits.
 */
#include "vessa/client/player.h"

#include "engine/core/log.h"

namespace Vessa::Client {
namespace {

using enum LogLevel;

// A claim outlasts the pause between two checks by this much.
constexpr TimeSpan kPlaySessionMargin = 30s;

} // namespace

void PlayerBase::Initialise(std::shared_ptr<Api> api, std::shared_ptr<const PlayerOptions> playerOptions,
	std::shared_ptr<SyncedFile> data, std::unique_ptr<File<SavedIdentity>> identity, std::shared_ptr<VessaAccount> vessaAccount)
{
	logger->Log(TRACE, "Player:: Initialise()...");
	vessa = std::move(api);
	options = std::move(playerOptions);
	identityFile = std::move(identity);
	autoBackupTimer.emplace(options, std::bind_front(&PlayerBase::ScheduledCheckAndBackup, this));

	dataFile = std::move(data);
	dataFile->logger->SetParent(logger);
	dataFile->SetVessaAccountHolder(this);
	// Raised through TriggerEvent, so that what a listener throws goes to ErrorEvent and not into
	// the sync.
	dataFile->CheckingEtagEvent.Add([this] { TriggerEvent(CheckingEtagEvent); });
	dataFile->SyncingDataEvent.Add([this] { TriggerEvent(BackupStartedEvent); });

	account = std::move(vessaAccount);
	if (account)
		logger->Log(DEBUG, "Player:: initialising new player with Vessa Account - name: \"{0}\", ID: \"{1}\"",
			account->DisplayName(), account->id);
	else
		logger->Log(DEBUG, "Player:: initialising new player with no Vessa Account");

	accountController = std::make_shared<VessaAccountController>(vessa, *this);
	accountController->logger->SetParent(logger);
	accountController->VessaAccountModifiedEvent.Add(std::bind_front(&PlayerBase::SaveIdentity, this));
}

Task<> PlayerBase::SetVessaAccount(std::shared_ptr<VessaAccount> newVessaAccount)
{
	if (!newVessaAccount)
		throw std::invalid_argument("newVessaAccount");
	if (account)
		throw InvalidOperationException("Player::loadVessaAccount - vessaAccount is already defined");
	ThrowExceptionIfDeactivated();

	// The save of an account whose identity file was lost.
	if (const MaybeText owner = OwnerOfSave(); owner && owner != newVessaAccount->id) {
		logger->Log(INFO, "Player:: keeping the save on this device for its own account");
		// Has to happen before the account is set and synced. Otherwise the save of account A
		// would be synced under account B.
		dataFile->GiveUpTo(*owner);
	}

	logger->Log(DEBUG, "Player:: adding new Vessa Account...");
	account = std::move(newVessaAccount);
	// Stored ahead of the sync, so the sign-in is kept even if the backup fails.
	SaveIdentity(*account);
	logger->Log(DEBUG, "Player:: syncing with new Vessa Account...");
	return Backup();
}

void PlayerBase::Save()
{
	ThrowExceptionIfDeactivated();
	logger->Log(TRACE, "Player:: saving...");
	dataFile->Save();
	logger->Log(TRACE, "Player:: -> saved Data");
}

Task<> PlayerBase::Backup()
{
	// A loop, because several callers may wait for the same backup. When it ends, the first to
	// wake starts its own, and the next finds that one running and waits again.
	while (!backupInProgress.IsDone())
		co_await WhenAny({backupInProgress});
	ThrowExceptionIfDeactivated();

	// A copy, since the next backup may have replaced it by the time that this one goes on.
	const Task<> backup = backupInProgress = ManualBackup();
	co_await backup;
}

Task<> PlayerBase::ManualBackup(CancellationToken canceller)
{
	// Stopped for the duration, so that no scheduled check falls due in the middle of this backup.
	autoBackupTimer->Cancel();
	autoBackupTimer->ResetCounter();
	std::exception_ptr failure;
	try {
		co_await ActuallyBackup();
		// A sync that is already done stays done; cancelling here only prevents the claim.
		canceller.ThrowIfCancellationRequested();
		co_await SetPlaySession();
	} catch (...) {
		failure = std::current_exception();
	}
	// The failure is held until the timer runs again, so one failed backup does not end the
	// scheduled ones. Only cancellation leaves the timer stopped.
	if (!canceller.IsCancellationRequested())
		autoBackupTimer->Start();
	if (failure)
		std::rethrow_exception(failure);
}

void PlayerBase::Deactivate()
{
	// The flag is set before anything else, for tasks that are still running. A second call, such
	// as the destructor's, ends here, and so does one on a player that was never initialised.
	if (std::exchange(deactivated, true) || !accountController)
		return;
	// Logged before the parent is let go, or the parent would not get it.
	logger->Log(INFO, "Player:: deactivating!");
	logger->SetParent(nullptr);

	onPlaySessionConflict = nullptr;
	if (lastConflict)
		lastConflict->Withdraw();
	for (Event<>* event :
		{&CheckingPlaySessionEvent, &CheckPlaySessionDoneEvent, &CheckingEtagEvent, &BackupStartedEvent, &BackupDoneEvent})
		event->Clear();
	ErrorEvent.Clear();

	accountController->Deactivate();
	dataFile->Deactivate();
	autoBackupTimer->Deactivate();
}

void PlayerBase::WipeAndDeactivate()
{
	// The account stays set after this, so its ID is still there for keeping the progress, which
	// must happen before the wipe.
	Deactivate();
	if (account)
		dataFile->KeepUnsyncedProgress(account->id);

	// The save goes first: without its identity, the next account to sign in would take it for its own.
	dataFile->LocalFile().Wipe();
	identityFile->Wipe();
}

Task<> PlayerBase::ScheduledCheckAndBackup(bool needToBackup, int32_t counter)
{
	logger->Log(TRACE, "Player:: -> scheduled check #{0}, checkPlaySession={1} backup={2}", counter,
		options->IsPlaySessionEnabled(), needToBackup);
	// Reaches the conflict handler by way of the check. It completes after the takeover's backup
	// and claim, and also when one of them failed.
	const TaskCompletionSource<> resolved;
	try {
		// Goes ahead of the backup, so that a conflict with another device is answered before this
		// one syncs.
		const bool forceBackup = co_await CheckWhetherPlayingOnAnotherDevice(resolved.GetTask());
		if (needToBackup || forceBackup) {
			const Task<> backup = backupInProgress.IsDone() ? backupInProgress = ActuallyBackup() : backupInProgress;
			co_await backup;
		}
		if (forceBackup) {
			autoBackupTimer->ResetCounter();
			// The check itself asked without overriding. Only now, with the sync done, is the
			// session taken from the other device.
			co_await SetPlaySession();
		}
		logger->Log(TRACE, "Player:: -> scheduled check #{0} done", counter);
	} catch (const NetworkException&) {
		// The next check tries again.
	} catch (...) {
		logger->Log(INFO, "Player:: -> error during autoCheckAndBackup: {0}", MessageOf(std::current_exception()));
		ReportError(std::current_exception());
	}
	resolved.SetResult();
	// Failures were caught above, so the next check is scheduled after them too.
	autoBackupTimer->Start();
}

Task<> PlayerBase::ActuallyBackup()
{
	// Returns quietly, since a check that began earlier may get here after deactivation.
	if (deactivated)
		co_return;
	co_await dataFile->Sync();
	TriggerEvent(BackupDoneEvent);
}

Task<> PlayerBase::SetPlaySession()
{
	// The session that a deactivated player would claim with may be the next player's by now.
	if (deactivated || !options->IsPlaySessionEnabled() || !account)
		return {};
	return CheckPlaySession(true);
}

Task<SetPlaySessionResponse> PlayerBase::CheckPlaySession(bool overrideRemote)
{
	// With a period of 60 s the claim lasts 90 s, so a check that is up to 30 s late still finds
	// it standing.
	const TimeSpan duration = autoBackupTimer->Period() + kPlaySessionMargin;
	logger->Log(TRACE, "Player:: -> setting play session online for {0}s...", duration);
	return account->user_CheckAndSetPlaySession.Call(duration, "test", overrideRemote);
}

Task<bool> PlayerBase::CheckWhetherPlayingOnAnotherDevice(Task<> resolveTask)
{
	if (!options->IsPlaySessionEnabled() || !account) {
		logger->Log(TRACE, "Player:: -> not checking play session");
		co_return false;
	}

	logger->Log(TRACE, "Player:: Checking play session...");
	TriggerEvent(CheckingPlaySessionEvent);
	const SetPlaySessionResponse claim = co_await CheckPlaySession(false);
	// The player may have been deactivated during the call. The scheduled check catches this, and
	// by then ErrorEvent has no listeners.
	ThrowExceptionIfDeactivated();
	TriggerEvent(CheckPlaySessionDoneEvent);
	if (claim.success) {
		logger->Log(TRACE, "Player:: -> play session set ok");
		co_return false;
	}
	// The claim in the way is this account's own, made under an earlier session ID. It is replaced
	// without raising a conflict.
	if (account->HasPreviouslyUsedSessionID(claim.otherSession->sessionID)) {
		logger->Log(DEBUG, "session ID has changed (same as previous)");
		co_await SetPlaySession();
		co_return false;
	}

	logger->Log(DEBUG, "Player:: -> found a play session conflict");
	// A copy, because the handler may deactivate the player, which clears the member while it is
	// being called.
	if (const auto handler = onPlaySessionConflict) {
		logger->Log(TRACE, "Player:: -> emitting play session conflict event to client");
		handler(lastConflict.emplace(resolveTask));
		co_await lastConflict->WhenAnswered();
	} else {
		logger->Log(INFO, "Player:: -> the play session conflict is unhandled");
	}
	logger->Log(TRACE, "Player:: -> play session check complete.");
	co_return true;
}

void PlayerBase::SaveIdentity(const VessaAccount& changed)
try {
	SavedIdentity identity = identityFile->content.value_or(SavedIdentity());
	// True only when the account has no code any more and the file still had one. The exchange
	// runs only in the first case, so a code still in use is not dropped.
	const bool forgetsCode = changed.Info().recoveryCode.empty() && std::exchange(identity.recoveryCode, std::nullopt);
	// Mixing in stands first, so it also takes place when only the code is to be forgotten.
	if (!identity.MixInPropertiesFrom(changed.GetModel()) && !forgetsCode)
		return logger->Log(TRACE, "Player:: -> identity file not changed");
	identityFile->SetContentAndSave(std::move(identity));

	// The first save has left the code in the copy beside the file.
	if (forgetsCode)
		identityFile->Save();
	logger->Log(TRACE, "Player:: -> saved updated identity file");
} catch (const std::system_error& failure) {
	// On a full disk the player can still sign in and play. The next change, or the next load, tries again.
	logger->Log(INFO, "Player:: -> error saving identity file: {0}", failure.what());
	ReportError(std::current_exception());
}

void PlayerBase::TriggerEvent(const Event<>& event)
try {
	// A throwing listener must not break off the sync or check that raised the event.
	event();
} catch (...) {
	ReportError(std::current_exception());
}

void PlayerBase::ReportError(std::exception_ptr error)
try {
	ErrorEvent(error);
} catch (...) {
	// There is nobody left to tell.
}

void PlayerBase::ThrowExceptionIfDeactivated() const
{
	if (deactivated)
		throw InvalidOperationException("Player:: already deactivated");
}

} // namespace Vessa::Client
