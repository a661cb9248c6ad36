#include "vessa/client/synced_files/synced_file.h"

#include "vessa/vessa_account.h"

namespace Vessa::Client {

SyncedFile::SyncedFile(std::unique_ptr<FileBase> baseFile) : file(std::move(baseFile))
{
	// Under its old GUID, a backup would pass for newer than the remote copy and replace it without a question.
	if (file->FellBack())
		file->header.guid = Guid::NewGuid();
}

void SyncedFile::Save()
{
	file->Save();
	++saves;
}

Task<> SyncedFile::Sync()
{
	const TaskCompletionSource<> resolved;
	const SyncContext context = {.isFirstSync = std::exchange(isFirstSync, false),
		.resolveTask = resolved.GetTask(),
		.account = holder ? holder->GetVessaAccount() : nullptr};
	try {
		co_await TakeBackKeptProgress(context);
		ThrowIfDeactivated();
		co_await SyncWithRemote(context);
	} catch (...) {
		resolved.SetResult();
		throw;
	}
	resolved.SetResult();
}

void SyncedFile::KeepUnsyncedProgress(const std::string& vessaID) const
{
	if (!keptStorage || IsInCloud())
		return;

	// One that is still waiting was never taken back, so what is here instead is not the account's progress.
	const auto kept = file->MakeSibling(keptStorage(vessaID));
	kept->Load(IfUnreadable::StartAfresh);
	if (!kept->header.guid)
		kept->CopyFrom(*file);
}

void SyncedFile::GiveUpTo(const std::string& vessaID)
{
	KeepUnsyncedProgress(vessaID);
	file->WipeWithHeader();
	saves = savesUploaded = 0;
	savesInCloud.reset();
}

Task<> SyncedFile::TakeBackKeptProgress(SyncContext context)
{
	if (!keptStorage || !context.account)
		co_return;
	const auto kept = file->MakeSibling(keptStorage(context.account->id));
	kept->Load(IfUnreadable::StartAfresh);
	if (!kept->header.guid)
		co_return;

	// After the first sync, the game is using the save that this replaces.
	if (!context.isFirstSync)
		co_await EmitDataInvalid(context);
	ThrowIfDeactivated();

	// It brings its own GUID back, so the sync can tell whether another device has played since.
	file->CopyFrom(*kept);
	++saves;
	kept->Wipe();
}

void SyncedFile::Deactivate()
{
	deactivated = true;
	holder = nullptr;
	OnDataConflict = nullptr;
	OnDataInvalid = nullptr;
	CheckingEtagEvent.Clear();
	SyncingDataEvent.Clear();
	if (lastQuestion)
		lastQuestion->Withdraw();
}

Task<bool> SyncedFile::EmitDataConflict(const UntypedDataConflict& conflict)
{
	// A copy, since the handler may deactivate this file.
	const auto handler = OnDataConflict;
	if (!handler) {
		logger->Log(LogLevel::TRACE, "SyncedFile:: -> no data conflict event, using local by default");
		return TaskFromResult(false);
	}
	logger->Log(LogLevel::TRACE, "SyncedFile:: -> emitting data conflict event to client");
	lastQuestion = conflict;
	handler(conflict);
	return conflict.WhenAnswered();
}

Task<> SyncedFile::EmitDataInvalid(const SyncContext& context)
{
	const auto handler = OnDataInvalid;
	if (!handler) {
		logger->Log(LogLevel::TRACE, "SyncedFile:: -> no data invalid event, proceeding by default");
		return {};
	}
	logger->Log(LogLevel::TRACE, "SyncedFile:: -> emitting data invalid event to client");
	const DataInvalid notice(context.resolveTask);
	lastQuestion = notice;
	handler(notice);
	return notice.WhenAnswered();
}

void SyncedFile::ThrowIfDeactivated() const
{
	if (deactivated)
		throw TaskCancelled();
}

} // namespace Vessa::Client
