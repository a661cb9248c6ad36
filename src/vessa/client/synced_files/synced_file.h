#pragma once

#include "vessa/client/conflicts.h"
#include "vessa/client/files/file.h"
#include "vessa/client/logging/logger.h"

namespace Vessa {
class VessaAccount;
}

namespace Vessa::Client {

// Has at most one account, for good.
class IVessaAccountHolder {
public:
	virtual std::shared_ptr<VessaAccount> GetVessaAccount() const = 0;

	// Ends when the holder has stored the account and synced with it.
	virtual Task<> SetVessaAccount(std::shared_ptr<VessaAccount> newVessaAccount) = 0;

protected:
	~IVessaAccountHolder() = default;
};

// A save file that is kept in step with a copy elsewhere. It knows what has changed and asks the game; a derived class does the
// travelling. Its owner runs one sync at a time.
class SyncedFile : public KeptByTasks {
public:
	// Where something of an account's is set aside.
	using KeptStorage = std::function<std::shared_ptr<IStorage>(const std::string& vessaID)>;

	explicit SyncedFile(std::unique_ptr<FileBase> baseFile);
	virtual ~SyncedFile() = default;

	FileBase& LocalFile() const { return *file; }
	void SetVessaAccountHolder(const IVessaAccountHolder* newHolder) { holder = newHolder; }

	void Save();
	Task<> Sync();

	// Also true of a file that was never written.
	bool IsInCloud() const { return !file->header.guid || savesInCloud == saves; }

	// Whether the first sync found the cloud's copy damaged where the device had no save, and began afresh.
	bool IsLostInCloud() const { return isLostInCloud; }

	// Sets the save aside, unless the cloud is known to have it. The account's next sync on this device takes it back.
	void KeepUnsyncedProgress(const std::string& vessaID) const;

	// The same for the save of an account that was signed in before. What is saved next begins afresh.
	void GiveUpTo(const std::string& vessaID);

	// From now on nothing is written or sent. A sync that is under way fails with TaskCancelled, and questions are withdrawn.
	void Deactivate();

	// Without handlers, the local save wins a conflict and an administrator's is taken.
	std::function<void(const UntypedDataConflict&)> OnDataConflict;
	std::function<void(DataInvalid)> OnDataInvalid;
	KeptStorage keptStorage;

	// For what is left of a damaged copy in the cloud.
	KeptStorage damagedStorage;

	Event<> CheckingEtagEvent;
	Event<> SyncingDataEvent;
	const std::shared_ptr<Logger> logger = std::make_shared<Logger>();

protected:
	struct SyncContext {
		bool isFirstSync = false;
		Task<> resolveTask;

		// Null while nobody is signed in.
		std::shared_ptr<VessaAccount> account;
	};

	virtual Task<> SyncWithRemote(SyncContext context) = 0;

	// True for the remote save.
	Task<bool> EmitDataConflict(const UntypedDataConflict& conflict);
	Task<> EmitDataInvalid(const SyncContext& context);

	// Call after every wait.
	void ThrowIfDeactivated() const;

	const std::unique_ptr<FileBase> file;

	// Counts this run's saves, so that one made during an upload is not taken for uploaded.
	int64_t saves = 0;
	int64_t savesUploaded = 0;

	// Also counts an upload that the cloud did not need.
	std::optional<int64_t> savesInCloud;

	bool isLostInCloud = false;

private:
	Task<> TakeBackKeptProgress(SyncContext context);

	const IVessaAccountHolder* holder = nullptr;
	std::optional<Question> lastQuestion;
	bool isFirstSync = true;
	bool deactivated = false;
};

} // namespace Vessa::Client
