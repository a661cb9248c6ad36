#pragma once

#include "vessa/client/synced_files/synced_file.h"
#include "vessa/endpoints/storage.h"

namespace Vessa::Client {

// Syncs with the account's cloud storage. The cloud's copy carries the GUID of the file that wrote it last: when that is ours,
// ours is the newer one; when it is another's, the game must choose.
class VessaSyncedFile : public SyncedFile {
public:
	NESTED_ENUM(SyncOutcome, int32_t, NOTHING, UPLOAD, DOWNLOAD, OVERWRITE, CONFLICT);

	using SyncedFile::SyncedFile;

private:
	Task<> SyncWithRemote(SyncContext context) override;

	SyncOutcome FindSyncOutcome(std::optional<Guid> remote, bool firstSync) const;
	Task<std::optional<Guid>> GetRemoteDeviceID(SyncContext context);
	Task<StorageModel> LoadFromRemote(SyncContext context);
	Task<> SendToRemote(SyncContext context);
	void SaveToLocal(const StorageModel& remote);

	// Where the cloud's copy is damaged, it is set aside. The device's save stays, or a fresh one begins. False when that has to
	// wait for the first sync of the next load, since only then can the game tell the player.
	bool TakeOver(const StorageModel& remote, const SyncContext& context);
	bool GoOnWithout(const StorageModel& damaged, const SyncContext& context, const std::exception& damage);

	// True for the remote save.
	Task<bool> ResolveSyncConflict(const StorageModel& remote, const SyncContext& context);
};

} // namespace Vessa::Client
