#pragma once

#include "vessa/client/account_controller.h"
#include "vessa/client/local_storage/saved_identity.h"
#include "vessa/client/timing/timers.h"
#include "vessa/vessa_account.h"

namespace Vessa::Client {

// One player on this device, apart from the type of the save. It backs the save up to the cloud, and holds the account's one play
// session, from its first backup until it is deactivated. The factory makes it.
class PlayerBase : public IVessaAccountHolder, public KeptByTasks {
public:
	virtual ~PlayerBase() { Deactivate(); }

	void Initialise(std::shared_ptr<Api> api, std::shared_ptr<const PlayerOptions> playerOptions,
		std::shared_ptr<SyncedFile> data, std::unique_ptr<File<SavedIdentity>> identity,
		std::shared_ptr<VessaAccount> vessaAccount);

	// The account's id, or the device's while there is none.
	const std::string& ID() const { return account && !account->id.empty() ? account->id : NoVessaID(); }
	const std::string& NoVessaID() const { return vessa->NoVessaID(); }

	Api& GetVessa() const { return *vessa; }
	VessaAccountController& AccountController() const { return *accountController; }

	std::shared_ptr<VessaAccount> GetVessaAccount() const override { return account; }
	Task<> SetVessaAccount(std::shared_ptr<VessaAccount> newVessaAccount) override;

	// Writes the local file.
	virtual void Save();

	// Syncs and claims the play session, after the backup that is under way.
	Task<> Backup();

	// The same without waiting, for the player service's first sync.
	Task<> ManualBackup(CancellationToken canceller = {});

	// Whether the save was found damaged in every copy, and nothing has come in its place.
	bool HasLostSave() const { return dataFile->LocalFile().IsLost(); }

	// Whether the cloud's copy was damaged too, or the device never had one, and a fresh save has begun.
	bool HasLostSaveInCloud() const { return dataFile->IsLostInCloud(); }

	// Whether the cloud is known to have all that was saved.
	bool IsBackedUp() const { return dataFile->IsInCloud(); }

	// For good: nothing is saved, sent or raised any more.
	void Deactivate();
	bool IsDeactivated() const { return deactivated; }

	// Logs out. Progress that the cloud may lack is kept for the account's next sign-in.
	void WipeAndDeactivate();

	void SetUntypedDataConflictAction(std::function<void(const UntypedDataConflict&)> action)
	{
		dataFile->OnDataConflict = std::move(action);
	}
	void SetDataInvalidAction(std::function<void(DataInvalid)> action) { dataFile->OnDataInvalid = std::move(action); }

	// Without one, this device takes the play session over.
	void SetPlaySessionConflictAction(std::function<void(PlaySessionConflict)> action)
	{
		onPlaySessionConflict = std::move(action);
	}

	Event<> CheckingPlaySessionEvent;
	Event<> CheckPlaySessionDoneEvent;
	Event<> CheckingEtagEvent;
	Event<> BackupStartedEvent;
	Event<> BackupDoneEvent;

	// What a listener of the others threw, or what failed unseen: a scheduled check, unless it was the network, or the writing of
	// the identity file.
	Event<std::exception_ptr> ErrorEvent;

	const std::shared_ptr<Logger> logger = std::make_shared<Logger>();

protected:
	// The account that the save belongs to. Nothing while whoever signs in may have it.
	virtual MaybeText OwnerOfSave() const { return {}; }

	const PlayerOptions& Options() const { return *options; }

	std::shared_ptr<SyncedFile> dataFile;

private:
	Task<> ScheduledCheckAndBackup(bool needToBackup, int32_t counter);
	Task<> ActuallyBackup();
	Task<> SetPlaySession();
	Task<SetPlaySessionResponse> CheckPlaySession(bool overrideRemote);

	// True when there was a conflict, and this device is to play.
	Task<bool> CheckWhetherPlayingOnAnotherDevice(Task<> resolveTask);

	void SaveIdentity(const VessaAccount& changed);
	void TriggerEvent(const Event<>& event);
	void ReportError(std::exception_ptr error);
	void ThrowExceptionIfDeactivated() const;

	std::shared_ptr<Api> vessa;
	std::shared_ptr<const PlayerOptions> options;
	std::shared_ptr<VessaAccount> account;
	std::shared_ptr<VessaAccountController> accountController;
	std::unique_ptr<File<SavedIdentity>> identityFile;
	std::optional<BackupTimer> autoBackupTimer;
	std::function<void(PlaySessionConflict)> onPlaySessionConflict;
	std::optional<PlaySessionConflict> lastConflict;
	Task<> backupInProgress;
	bool deactivated = false;
};

// The base of the game's own player. TData is the content of its save.
template <class TData>
class Player : public PlayerBase {
public:
	// Nothing until the game has put a first save in. Changing it does not save, and a sync may replace it.
	std::optional<TData>& Data() const { return static_cast<File<TData>&>(dataFile->LocalFile()).content; }

	void SetDataConflictAction(DataConflict<TData>::Handler action)
	{
		SetUntypedDataConflictAction(DataConflict<TData>::Adapt(std::move(action)));
	}
};

} // namespace Vessa::Client
