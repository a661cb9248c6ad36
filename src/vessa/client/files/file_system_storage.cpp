/*
 * Keeps the copies of a save as files on the device, with one class for each way of keeping older
 * ones. CreateStorage picks the class. Two of them share StagingStorage, which writes the new copy
 * beside the main file, lets the subclass keep the old one, and only then swaps the new one in.
 * WatchedCopy remembers what was found damaged, so that it is neither read again nor kept as a
 * backup.
 */
#include "vessa/client/files/file_system_storage.h"

#include "common/basics/strings.h"
#include "engine/core/global_state.h"
#include "engine/core/log.h"
#include "engine/core/task.h"
#include "engine/system/files.h"
#include "vessa/errors/errors.h"

#include <algorithm>
#include <filesystem>
#include <map>

namespace fs = std::filesystem;

namespace Vessa::Client {
namespace {

FileSystemStorage::Factory genericStorageOverride;
const GlobalState reset([] { genericStorageOverride = nullptr; });

// Replaces the extension instead of adding to it: save.dat with .bak becomes save.bak. Files in
// one folder must therefore differ in more than their extension to have side files of their own.
std::string WithEnding(const std::string& path, const char* ending)
{
	return fs::path(path).replace_extension(ending);
}

std::string FolderOf(const std::string& path)
{
	return fs::absolute(path).parent_path();
}

// A copy that will be out of reach at every start is as damaged as an empty one.
Bytes ReadCopy(const std::string& path)
try {
	return Files::Read(path);
} catch (const std::system_error& failure) {
	constexpr std::errc kLasting[] = {std::errc::io_error, std::errc::permission_denied, std::errc::no_such_device_or_address};
	// Other errors may pass, so they end the read. Counting them as damage would let an older copy
	// take over. The lasting ones give empty bytes, in which FileFormat::Read finds no header and
	// throws DamagedCopy.
	if (std::ranges::none_of(kLasting, [&](std::errc lasting) { return failure.code() == lasting; }))
		throw;
	EngineLog::ErrorOnce(failure.what());
	return {};
}

bool Offer(const std::string& path, const IStorage::Reader& reader)
{
	return Files::FileExists(path) && reader(path, ReadCopy(path));
}

bool TryRename(const std::string& from, const std::string& to)
{
	std::error_code failure;
	fs::rename(from, to, failure);
	return !failure;
}

// A copy that is not read again once it was found damaged, and never takes the place of another.
struct WatchedCopy {
	bool IsUsable() const { return !isKnownCorrupt && Files::FileExists(path); }

	bool OfferTo(const IStorage::Reader& reader)
	{
		if (!IsUsable())
			return false;
		// When the read throws, the flag stays as it was, so an error that may pass does not mark
		// the copy as damaged.
		isKnownCorrupt = !reader(path, ReadCopy(path));
		return !isKnownCorrupt;
	}

	std::string path;
	bool isKnownCorrupt = false;
};

class BasicStrategy : public FileSystemStorage {
public:
	explicit BasicStrategy(const std::string& filePath) : FileSystemStorage(filePath) {}

	bool ReadFirstSound(const Reader& reader) override { return Offer(filePath, reader); }
	void Write(const Bytes& copy) override { Files::Write(filePath, copy); }
};

// Has the new copy whole on the disk before it touches the old one.
class StagingStorage : public FileSystemStorage {
public:
	explicit StagingStorage(const std::string& filePath) : FileSystemStorage(filePath) {}

	void Write(const Bytes& copy) override
	{
		const std::string staged = WithEnding(filePath, kStaged);
		Files::Write(staged, copy);
		// A main file known to be damaged is not kept, as it could push out a sound backup.
		if (main.IsUsable())
			KeepMainFile();
		try {
			Files::Replace(staged, filePath);
		} catch (const std::system_error&) {
			Files::Delete(staged);
			throw;
		}
		main.isKnownCorrupt = false;
	}

protected:
	// Does its best: the write goes on without a backup.
	virtual void KeepMainFile() = 0;

	WatchedCopy main{filePath};
	const std::string backupPath = WithEnding(filePath, kBackup);
};

class ReplaceOnDisposeStrategy : public StagingStorage {
public:
	using StagingStorage::StagingStorage;

	bool ReadFirstSound(const Reader& reader) override
	{
		// The backup is offered only once the main file was found damaged; if that is merely
		// missing, the answer is that there is no copy. OfferTo sets the flag that the right-hand
		// side tests, so the order matters.
		return main.OfferTo(reader) || (main.isKnownCorrupt && Offer(backupPath, reader));
	}

private:
	// A second name for the same bytes, so that there is no moment without a main file.
	void KeepMainFile() override
	{
		std::error_code ignored;
		// A hard link cannot be made over an existing name, so the old backup goes first. When the
		// main file is replaced afterwards, its former bytes live on under the backup's name.
		fs::remove(backupPath, ignored);
		fs::create_hard_link(filePath, backupPath, ignored);
	}
};

class TimedBackupStrategy : public StagingStorage, public KeptByTasks {
public:
	using StagingStorage::StagingStorage;

	bool ReadFirstSound(const Reader& reader) override
	{
		return main.OfferTo(reader) || replaced.OfferTo(reader) || Offer(backupPath, reader);
	}

	void Wipe() override
	{
		// A settling that still waits then finds its number outdated and leaves the disk alone.
		++backupTimerID;
		StagingStorage::Wipe();
	}

private:
	static constexpr TimeSpan kBackupDelay = 15s;

	void KeepMainFile() override
	{
		if (!TryRename(filePath, replaced.path))
			return;
		replaced.isKnownCorrupt = false;
		// Each kept copy takes a new number, so only the last of a burst settles. Writes at 0, 10
		// and 20 s take 1, 2 and 3. The waits that end at 15 and 25 s find the number at 3 and do
		// nothing; the one that ends at 35 s moves .tmp to .bak.
		SettleBackup(++backupTimerID);
	}

	Task<> SettleBackup(int64_t id)
	{
		co_await Delay(kBackupDelay);
		if (id == backupTimerID && replaced.IsUsable())
			TryRename(replaced.path, backupPath);
	}

	WatchedCopy replaced{WithEnding(filePath, kReplaced)};
	int64_t backupTimerID = 0;
};

class RevisionStrategy : public FileSystemStorage {
public:
	explicit RevisionStrategy(const std::string& filePath) : FileSystemStorage(filePath) {}

	bool ReadFirstSound(const Reader& reader) override
	{
		const auto revisions = Revisions();
		for (auto newest = revisions.rbegin(); newest != revisions.rend(); ++newest) {
			const std::string& path = newest->second;
			// An empty revision is passed over without reaching the reader, so it is not reported
			// as damage.
			if (Files::FactsOf(path).value_or(FileFacts()).size > 0 && Offer(path, reader))
				return true;
		}
		return Offer(filePath, reader);
	}

	void Write(const Bytes& copy) override
	{
		const auto revisions = Revisions();
		const int64_t next = revisions.empty() ? 0 : revisions.rbegin()->first + 1;
		Files::Write(filePath + kSuffix + std::to_string(next), copy);
		// Old revisions go only after the new one is written. With next at 7, numbers up to 3 are
		// deleted and 4 to 7 stay, which makes four with the new one.
		for (const auto& [number, path] : revisions) {
			if (number <= next - kRevisionsKept)
				Files::Delete(path);
		}
	}

	void Wipe() override
	{
		for (const std::string& name : Files::ListEverything(folder)) {
			if (name.starts_with(Name))
				Files::Delete(Files::Join(folder, name));
		}
	}

private:
	static constexpr const char* kSuffix = ".rev_";
	static constexpr int kRevisionsKept = 4;

	std::map<int64_t, std::string> Revisions() const
	{
		const std::string prefix = Name + kSuffix;
		// Sorted by number and not by name, so that 10 comes after 9. A file whose ending does not
		// parse as a number is left out.
		std::map<int64_t, std::string> revisions;
		for (const std::string& name : Files::ListFiles(folder)) {
			if (const auto number =
					name.starts_with(prefix) ? Strings::Parse<uint32_t>(name.substr(prefix.size())) : std::nullopt)
				revisions[*number] = Files::Join(folder, name);
		}
		return revisions;
	}

	const std::string folder = FolderOf(filePath);
};

} // namespace

FileSystemStorage::FileSystemStorage(const std::string& filePath) : IStorage(fs::path(filePath).filename()), filePath(filePath)
{
	Files::CreateFolder(FolderOf(filePath));
}

std::shared_ptr<IStorage> FileSystemStorage::CreateStorage(const std::string& filePath, Strategy strategy)
{
	switch (strategy) {
	case Strategy::TimedBackup:
		return std::make_shared<TimedBackupStrategy>(filePath);
	case Strategy::ReplaceOnDispose:
		return std::make_shared<ReplaceOnDisposeStrategy>(filePath);
	case Strategy::Revisions:
		return std::make_shared<RevisionStrategy>(filePath);
	case Strategy::ClientDefined:
		if (auto storage = genericStorageOverride ? genericStorageOverride(filePath) : nullptr)
			return storage;
		throw InvalidOperationException("The host has defined no storage for " + filePath);
	default:
		return std::make_shared<BasicStrategy>(filePath);
	}
}

void FileSystemStorage::SetGenericStorageOverride(Factory factory)
{
	genericStorageOverride = std::move(factory);
}

// Numbered revisions are not among these files, so RevisionStrategy has a Wipe of its own.
void FileSystemStorage::DeleteWithSideFiles(const std::string& filePath)
{
	// The oldest first, so that a crash halfway does not bring one of them back.
	for (const char* ending : {kBackup, kReplaced, kStaged})
		Files::DeleteWithRemains(WithEnding(filePath, ending));
	Files::DeleteWithRemains(filePath);
}

} // namespace Vessa::Client
