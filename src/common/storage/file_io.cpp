/*
 * Does file operations below a root folder and keeps those on overlapping paths in the order of
 * their calls. An asynchronous call goes through StartTransfer, which notes its work in the shared
 * list of transfers and hands it to the file worker. Blocking calls other than DirectoryExists and
 * CreateDirectory go through ResolveInTurn, which first finishes the listed work that touches
 * their path, in the calling thread if nobody has begun it.
 */
#include "common/storage/file_io.h"

#include "common/basics/exceptions.h"
#include "engine/core/global_state.h"
#include "engine/system/files.h"
#include "engine/system/user_folders.h"
#include "engine/system/workers.h"

#include <algorithm>
#include <filesystem>
#include <future>
#include <system_error>
#include <utility>

namespace {

std::shared_ptr<IFileIO> defaultPersistentStorage;
std::shared_ptr<IFileIO> defaultTemporaryStorage;
const GlobalState reset([] { defaultPersistentStorage = defaultTemporaryStorage = nullptr; }, GlobalState::Stage::Foundation);

// The pointer to member picks which of the file's times is wanted, so the fallback for a missing
// file stands in one place.
DateTime TimeOf(const std::string& file, DateTime FileFacts::* time)
{
	const auto facts = Files::FactsOf(file);
	return facts ? *facts.*time : DateTime::FromDate(std::chrono::year(1601) / 1 / 1);
}

// The work is done once, by the thread that first waits for it: the file worker, or a blocking call that needs it sooner.
using Work = std::shared_future<void>;

struct Transfer {
	std::string path;
	Work work;
};

// Of all stores, since two may have the same root. The oldest comes first.
std::vector<Transfer> transfers;

// With a slash at the end, a path begins with that of every folder around it.
std::string Comparable(const std::string& path)
{
	// "data/save" becomes "data/save/", which is no prefix of "data/save2/", so neighbours with
	// similar names do not wait for each other. Normalising also makes "data//x/../save" equal to
	// "data/save".
	return std::filesystem::path(path + "/").lexically_normal();
}

// On the path itself, on a folder around it, or on anything in it.
std::vector<Work> UnfinishedWorkOn(const std::string& path)
{
	// Asking with a zero wait does not start deferred work. Such work reports itself as deferred,
	// not ready, and so stays in the list.
	std::erase_if(transfers, [](const Transfer& transfer) { return transfer.work.wait_for(0s) == std::future_status::ready; });
	const std::string wanted = Comparable(path);
	std::vector<Work> found;
	for (const Transfer& transfer : transfers) {
		// Tested both ways: emptying "saves" has to wait for a write to "saves/a", and a write to
		// "saves/a" for the emptying of "saves".
		if (transfer.path.starts_with(wanted) || wanted.starts_with(transfer.path))
			found.push_back(transfer.work);
	}
	return found;
}

// How each ends is the business of whoever asked for it.
void Finish(const std::vector<Work>& works)
{
	// Runs the work here if no thread has begun it, and otherwise blocks until it is done. Unlike
	// get, wait does not rethrow the work's failure.
	for (const Work& work : works)
		work.wait();
}

Task<> StartTransfer(std::string path, std::function<void(const std::string&)> job, CancellationToken cancellationToken = {})
{
	// The only look at the token. A call cancelled by now leaves nothing in the list, and once
	// listed the work will run.
	cancellationToken.ThrowIfCancellationRequested();

	// The work lets go of its bytes and its forerunners as soon as it is done.
	const Work work = std::async(std::launch::deferred, [path, earlier = UnfinishedWorkOn(path), job = std::move(job)]() mutable {
		// The forerunners were gathered when this work was made, so it waits only for older ones,
		// and no two works can wait for each other.
		Finish(std::exchange(earlier, {}));
		std::exchange(job, {})(path);
	});
	// Listed after the search for forerunners above, or the work would find itself and wait for
	// its own end.
	transfers.push_back({Comparable(path), work});
	// If a blocking call has already run the work, get returns at once. Either way it rethrows a
	// failure, which thus reaches whoever awaits the task.
	co_await FileWorker().Run([work] { work.get(); });
}

void Clean(const std::string& folder)
{
	// Only system errors are gathered until the end. Another kind of exception leaves the loop at
	// once.
	std::vector<std::exception_ptr> failures;
	for (const std::string& name : Files::ListEverything(folder)) {
		try {
			Files::DeleteWithContents(Files::Join(folder, name));
		} catch (const std::system_error&) {
			failures.push_back(std::current_exception());
		}
	}
	if (!failures.empty())
		throw AggregateException(std::move(failures));
}

} // namespace

std::string DefaultFileIO::ResolvePath(const std::string& path) const
{
	return Files::Join(rootFolder, path);
}

std::string DefaultFileIO::ResolveInTurn(const std::string& path) const
{
	// A failed earlier transfer does not stop this call. Its error stays with its own task.
	Finish(UnfinishedWorkOn(ResolvePath(path)));
	return ResolvePath(path);
}

bool DefaultFileIO::DirectoryExists(const std::string& path)
{
	return Files::FolderExists(ResolvePath(path));
}

void DefaultFileIO::CreateDirectory(const std::string& path)
{
	Files::CreateFolder(ResolvePath(path));
}

void DefaultFileIO::CleanDirectory(const std::string& path)
{
	Clean(ResolveInTurn(path));
}

Task<> DefaultFileIO::CleanDirectoryAsync(const std::string& path)
{
	return StartTransfer(ResolvePath(path), Clean);
}

std::vector<std::string> DefaultFileIO::FilesInDirectory(const std::string& path, bool recursive)
{
	return Files::ListFiles(ResolveInTurn(path), recursive);
}

int64_t DefaultFileIO::GetFileSize(const std::string& path)
{
	if (const auto facts = Files::FactsOf(ResolveInTurn(path)))
		return facts->size;
	throw std::system_error(std::make_error_code(std::errc::no_such_file_or_directory), ResolvePath(path));
}

DateTime DefaultFileIO::GetCreationTime(const std::string& path)
{
	return TimeOf(ResolveInTurn(path), &FileFacts::created);
}

DateTime DefaultFileIO::GetLastAccessTime(const std::string& path)
{
	return TimeOf(ResolveInTurn(path), &FileFacts::accessed);
}

DateTime DefaultFileIO::GetLastWriteTime(const std::string& path)
{
	return TimeOf(ResolveInTurn(path), &FileFacts::written);
}

void DefaultFileIO::SetLastAccessTime(const std::string& path, DateTime time)
{
	Files::SetLastAccessTime(ResolveInTurn(path), time);
}

bool DefaultFileIO::FileExists(const std::string& path)
{
	return Files::FileExists(ResolveInTurn(path));
}

void DefaultFileIO::FileMove(const std::string& sourcePath, const std::string& destinationPath)
{
	// Both paths are waited for before the move begins, and it does not matter which argument is
	// evaluated first.
	Files::Move(ResolveInTurn(sourcePath), ResolveInTurn(destinationPath));
}

void DefaultFileIO::FileDelete(const std::string& path)
{
	Files::Delete(ResolveInTurn(path));
}

Task<> DefaultFileIO::FileDeleteAsync(const std::string& path)
{
	return StartTransfer(ResolvePath(path), Files::Delete);
}

Bytes DefaultFileIO::ReadAllBytes(const std::string& path)
{
	return Files::Read(ResolveInTurn(path));
}

Task<Bytes> DefaultFileIO::ReadAllBytesAsync(const std::string& path, CancellationToken cancellationToken)
{
	// Shared between this coroutine and the job, which may run on another thread. The bytes are
	// moved out only after the transfer has ended, when nothing writes to them any more.
	const auto bytes = std::make_shared<Bytes>();
	co_await StartTransfer(
		ResolvePath(path), [bytes](const std::string& file) { *bytes = Files::Read(file); }, cancellationToken);
	co_return std::move(*bytes);
}

void DefaultFileIO::WriteAllBytes(const std::string& path, const Bytes& bytes)
{
	Files::Write(ResolveInTurn(path), bytes);
}

Task<> DefaultFileIO::WriteAllBytesAsync(const std::string& path, Bytes bytes, CancellationToken cancellationToken)
{
	// The job owns the bytes, so the caller need not keep them until the write is done.
	return StartTransfer(
		ResolvePath(path), [bytes = std::move(bytes)](const std::string& file) { Files::Write(file, bytes); }, cancellationToken);
}

std::shared_ptr<IFileIO> FileIO::DefaultPersistentStorage()
{
	// Made on first use. After a reset the next call asks for the folder again and makes a new
	// store.
	if (!defaultPersistentStorage)
		defaultPersistentStorage = std::make_shared<DefaultFileIO>(UserFolders::Persistent());
	return defaultPersistentStorage;
}

std::shared_ptr<IFileIO> FileIO::DefaultTemporaryStorage()
{
	if (!defaultTemporaryStorage)
		defaultTemporaryStorage = std::make_shared<DefaultFileIO>(UserFolders::Temporary());
	return defaultTemporaryStorage;
}

std::string FileIO::ReplaceInvalidFileNameChars(std::string filename, char replace)
{
	// An array and not a string literal, in which the NUL would be hard to tell from the
	// terminator.
	constexpr char invalidFileNameChars[] = {'/', '\0'};
	for (const char invalid : invalidFileNameChars)
		std::ranges::replace(filename, invalid, replace);
	return filename;
}
