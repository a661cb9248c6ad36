#include "vessa/client/synced_files/vessa_synced_file.h"

#include "common/text/format.h"
#include "engine/core/log.h"
#include "engine/system/byte_text.h"
#include "vessa/vessa_account.h"

namespace Vessa::Client {
namespace {

using enum LogLevel;

std::string TextOf(const std::optional<Guid>& guid)
{
	return guid ? guid->ToString() : "";
}

std::optional<Guid> DeviceIDIn(const std::string& metadata)
{
	const Guid& admin = Deployment::Current().adminGuid;
	if (metadata.find(admin.ToString()) != metadata.npos)
		return admin;
	try {
		return Guid::Parse(JsonValue::Parse(metadata).As<StorageMetadataModel>().deviceID);
	} catch (const JsonError&) {
		return std::nullopt;
	}
}

} // namespace

VessaSyncedFile::VessaSyncedFile(std::unique_ptr<FileBase> baseFile, AgeReader timeOf)
	: SyncedFile(std::move(baseFile)), timeOf(std::move(timeOf))
{
	if (this->timeOf && file->header.guid)
		timeAtLoad = this->timeOf(file->CopyOfContent());
}

Task<> VessaSyncedFile::SyncWithRemote(SyncContext context)
{
	logger->Log(TRACE, "VessaSyncedFile:: Syncing {0}...", context.isFirstSync ? "(first)" : "");
	if (!context.account) {
		logger->Log(TRACE, "VessaSyncedFile:: -> no Vessa account, sync done.");
		co_return;
	}

	const std::optional<Guid> remoteID = co_await GetRemoteDeviceID(context);
	logger->Log(
		INFO, "VessaSyncedFile:: -> comparing device IDs - remote {0}, local {1}", TextOf(remoteID), TextOf(file->header.guid));
	const SyncOutcome outcome = FindSyncOutcome(remoteID, context.isFirstSync);
	logger->Log(INFO, "VessaSyncedFile:: -> sync will {0}", outcome);
	if (outcome == SyncOutcome::OVERWRITE)
		co_await EmitDataInvalid(context);
	if (outcome != SyncOutcome::NOTHING && outcome != SyncOutcome::UPLOAD) {
		const StorageModel remote = co_await LoadFromRemote(context);

		// Asked again, since a device without a save may have made its first one meanwhile.
		const bool isConflict = FindSyncOutcome(remoteID, context.isFirstSync) == SyncOutcome::CONFLICT;

		// A download whose own upload was lost leaves two equal saves.
		if (isConflict && file->IsStored() && remote.data == file->GetBinary())
			logger->Log(INFO, "VessaSyncedFile:: -> both hold the same");
		else if (!isConflict && !TakeOver(remote, context))
			co_return;
		else if (isConflict)
			co_await ResolveSyncConflict(remote, context);
	} else if (outcome == SyncOutcome::UPLOAD && remoteID && timeAtLoad) {
		const StorageModel remote = co_await LoadFromRemote(context);
		ThrowIfDeactivated();
		if (IsBehind(remote))
			co_await ResolveSyncConflict(remote, context);
	}

	// Also after a download, so that the cloud's copy carries this file's GUID.
	if (outcome != SyncOutcome::NOTHING)
		co_await SendToRemote(context);
	logger->Log(TRACE, "VessaSyncedFile:: -> sync complete");
}

VessaSyncedFile::SyncOutcome VessaSyncedFile::FindSyncOutcome(std::optional<Guid> remote, bool firstSync) const
{
	const std::optional<Guid>& local = file->header.guid;

	// Until an upload has succeeded, nobody knows what an earlier run left unsent.
	if (local == remote)
		return saves != savesUploaded || !IsInCloud() ? SyncOutcome::UPLOAD : SyncOutcome::NOTHING;
	if (!remote)
		return SyncOutcome::UPLOAD;
	if (!local)
		return SyncOutcome::DOWNLOAD;
	if (remote == Deployment::Current().adminGuid)
		return firstSync ? SyncOutcome::DOWNLOAD : SyncOutcome::OVERWRITE;
	return SyncOutcome::CONFLICT;
}

Task<std::optional<Guid>> VessaSyncedFile::GetRemoteDeviceID(SyncContext context)
{
	CheckingEtagEvent();
	ThrowIfDeactivated();
	const StorageModel remote = co_await context.account->storage_Load.Call(file->Name(), context.account->id);
	ThrowIfDeactivated();
	co_return DeviceIDIn(remote.storageOptions ? remote.storageOptions->metadata.value_or("") : "");
}

Task<StorageModel> VessaSyncedFile::LoadFromRemote(SyncContext context)
{
	ThrowIfDeactivated();
	logger->Log(TRACE, "VessaSyncedFile:: -> loading from remote...");
	try {
		co_return co_await context.account->storage_Load.Call(file->Name(), context.account->id, Storage_Load::Wanted::Body);
	} catch (const DamagedFileException& damage) {
		// Reading the content will show whether anything of it can be used.
		co_return damage.file;
	}
}

Task<> VessaSyncedFile::SendToRemote(SyncContext context)
{
	SyncingDataEvent();
	ThrowIfDeactivated();

	// What travels is the stored copy. Where that was damaged, an older one would go in its place.
	if (file->header.guid && !file->IsStored())
		Save();

	timeAtLoad.reset();
	const int64_t before = saves;
	const StorageOptionsModel options = {
		.metadata = ToJsonText(StorageMetadataModel{TextOf(file->header.guid)}), .isPublic = false};
	try {
		const StorageModel stored = co_await context.account->storage_Save.Call(file->Name(), file->GetBinary(), options);
		savesUploaded = before;
		logger->Log(TRACE, "VessaSyncedFile:: -> uploaded, etag is now {0}", stored.etag);
	} catch (const InvalidRequestException& refusal) {
		if (refusal.type != "ERR_STORAGE_FILE_IDENTICAL")
			throw;
		logger->Log(DEBUG, "VessaSyncedFile:: -> uploaded, but remote was already identical");
	}
	savesInCloud = before;
}

void VessaSyncedFile::SaveToLocal(const StorageModel& remote)
{
	ThrowIfDeactivated();
	if (!remote.data)
		throw InvalidResponseException(remote.url, "the cloud's copy of " + file->Name() + " came without its data");
	logger->Log(DEBUG, "VessaSyncedFile:: -> saving {0} bytes to local with etag {1}...", remote.data->size(), remote.etag);
	file->ReloadFromBinary(*remote.data);
	logger->Log(TRACE, "VessaSyncedFile:: -> deserialised remote data & saved to local storage");
}

bool VessaSyncedFile::TakeOver(const StorageModel& remote, const SyncContext& context)
try {
	SaveToLocal(remote);
	return true;
} catch (const DamagedCopy& damage) {
	return GoOnWithout(remote, context, damage);
} catch (const FormatException& damage) {
	return GoOnWithout(remote, context, damage);
}

bool VessaSyncedFile::GoOnWithout(const StorageModel& damaged, const SyncContext& context, const std::exception& damage)
{
	EngineLog::ErrorOnce("The cloud's copy of " + file->Name() + " is damaged. " + damage.what());
	const bool hasSave = file->header.guid.has_value();
	if (!hasSave && !context.isFirstSync)
		return false;

	if (damagedStorage) {
		const auto left = AsBytes(*damaged.data);
		damagedStorage(context.account->id)->Write({left.begin(), left.end()});
	}
	if (!hasSave) {
		Save();
		isLostInCloud = true;
	}
	return true;
}

bool VessaSyncedFile::IsBehind(const StorageModel& remote) const
try {
	return remote.data && !remote.data->empty() && timeOf(file->DecodeContent(*remote.data)) > *timeAtLoad;
} catch (const std::exception&) {
	// What cannot be read is replaced, as it always is by the file that wrote it.
	return false;
}

Task<> VessaSyncedFile::ResolveSyncConflict(StorageModel remote, SyncContext context)
{
	logger->Log(INFO, "VessaSyncedFile:: -> sync produced data conflict");
	UntypedDataConflict conflict(context.resolveTask);
	conflict.isFirstSync = context.isFirstSync;
	conflict.localData = file->CopyOfContent();
	try {
		if (remote.data && !remote.data->empty())
			conflict.remoteData = file->DecodeContent(*remote.data);
	} catch (const std::exception&) {
		conflict.remoteDataError = std::current_exception();
	}

	const bool useRemote = co_await EmitDataConflict(conflict);
	logger->Log(INFO, "VessaSyncedFile:: -> resolving data conflict with {0} data", useRemote ? "remote" : "local");

	// The answer may have taken a whole match, and it says nothing about what another device has sent meanwhile.
	ThrowIfDeactivated();
	const StorageModel present = co_await context.account->storage_Load.Call(file->Name(), context.account->id);
	ThrowIfDeactivated();
	if (present.etag != remote.etag)
		throw NetworkException(remote.url, "the cloud's copy of " + file->Name() + " has changed since the question");
	if (useRemote)
		SaveToLocal(remote);
}

} // namespace Vessa::Client
