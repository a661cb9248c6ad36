#include "common/storage/file_io.h"

#include "common/basics/exceptions.h"
#include "engine/core/global_state.h"
#include "engine/system/files.h"
#include "engine/system/user_folders.h"
#include "engine/system/workers.h"

#include <algorithm>
#include <system_error>

namespace {

std::shared_ptr<IFileIO> defaultPersistentStorage;
std::shared_ptr<IFileIO> defaultTemporaryStorage;
const GlobalState reset([] { defaultPersistentStorage = defaultTemporaryStorage = nullptr; }, GlobalState::Stage::Foundation);

DateTime TimeOf(const std::string& file, DateTime FileFacts::* time)
{
	const auto facts = Files::FactsOf(file);
	return facts ? *facts.*time : DateTime::FromDate(std::chrono::year(1601) / 1 / 1);
}

template <class T>
Task<T> Transfer(std::function<T()> job, CancellationToken cancellationToken)
{
	cancellationToken.ThrowIfCancellationRequested();
	co_return co_await FileWorker().Run(std::move(job));
}

} // namespace

std::string DefaultFileIO::ResolvePath(const std::string& path) const
{
	return Files::Join(rootFolder, path);
}

std::string DefaultFileIO::ResolveWhenIdle(const std::string& path) const
{
	FileWorker().WaitUntilIdle();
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
	const std::string folder = ResolveWhenIdle(path);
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

std::vector<std::string> DefaultFileIO::FilesInDirectory(const std::string& path, bool recursive)
{
	return Files::ListFiles(ResolvePath(path), recursive);
}

int64_t DefaultFileIO::GetFileSize(const std::string& path)
{
	if (const auto facts = Files::FactsOf(ResolvePath(path)))
		return facts->size;
	throw std::system_error(std::make_error_code(std::errc::no_such_file_or_directory), ResolvePath(path));
}

DateTime DefaultFileIO::GetCreationTime(const std::string& path)
{
	return TimeOf(ResolvePath(path), &FileFacts::created);
}

DateTime DefaultFileIO::GetLastAccessTime(const std::string& path)
{
	return TimeOf(ResolvePath(path), &FileFacts::accessed);
}

DateTime DefaultFileIO::GetLastWriteTime(const std::string& path)
{
	return TimeOf(ResolvePath(path), &FileFacts::written);
}

void DefaultFileIO::SetLastAccessTime(const std::string& path, DateTime time)
{
	Files::SetLastAccessTime(ResolveWhenIdle(path), time);
}

bool DefaultFileIO::FileExists(const std::string& path)
{
	return Files::FileExists(ResolvePath(path));
}

void DefaultFileIO::FileMove(const std::string& sourcePath, const std::string& destinationPath)
{
	Files::Move(ResolveWhenIdle(sourcePath), ResolvePath(destinationPath));
}

void DefaultFileIO::FileDelete(const std::string& path)
{
	Files::Delete(ResolveWhenIdle(path));
}

Bytes DefaultFileIO::ReadAllBytes(const std::string& path)
{
	return Files::Read(ResolveWhenIdle(path));
}

Task<Bytes> DefaultFileIO::ReadAllBytesAsync(const std::string& path, CancellationToken cancellationToken)
{
	return Transfer<Bytes>([file = ResolvePath(path)] { return Files::Read(file); }, cancellationToken);
}

void DefaultFileIO::WriteAllBytes(const std::string& path, const Bytes& bytes)
{
	Files::Write(ResolveWhenIdle(path), bytes);
}

Task<> DefaultFileIO::WriteAllBytesAsync(const std::string& path, Bytes bytes, CancellationToken cancellationToken)
{
	return Transfer<void>([file = ResolvePath(path), bytes = std::move(bytes)] { Files::Write(file, bytes); }, cancellationToken);
}

std::shared_ptr<IFileIO> FileIO::DefaultPersistentStorage()
{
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
	constexpr char invalidFileNameChars[] = {'/', '\0'};
	for (const char invalid : invalidFileNameChars)
		std::ranges::replace(filename, invalid, replace);
	return filename;
}
