#pragma once

#include "vessa/client/synced_files/synced_file.h"
#include "vessa/endpoints/storage.h"

namespace Vessa::Client {

// Syncs with the account's cloud storage. The cloud's copy carries the GUID of the file that wrote it last: when that is ours,
// ours is the newer one; when it is another's, the game must choose.
class VessaSyncedFile : public SyncedFile {
public:
	NESTED_ENUM(SyncOutcome, int32_t, NOTHING, UPLOAD, DOWNLOAD, OVERWRITE, CONFLICT);

	// Says when a save was written, which its content knows.
	using AgeReader = std::function<DateTime(const std::any& content)>;

	explicit VessaSyncedFile(std::unique_ptr<FileBase> baseFile, AgeReader timeOf = {});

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

	// Whether the cloud's copy was written by this file, but after the save that this run began with: that one was put back from
	// somewhere, or the disk has lost the last writes.
	bool IsBehind(const StorageModel& remote) const;

	// Has the game choose, and stores the remote save if it says so.
	Task<> ResolveSyncConflict(StorageModel remote, SyncContext context);

	const AgeReader timeOf;

	// When the save was written that this run began with. Nothing once the cloud's copy may be this run's own.
	std::optional<DateTime> timeAtLoad;
};

} // namespace Vessa::Client
