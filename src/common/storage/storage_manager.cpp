/*
 * Keeps values as files, one per key, in a folder named after the manager. The turns table
 * remembers the latest asynchronous operation on each file, so that a read can be shared and a new
 * read knows whether it follows unfinished work. Calls that change files drop or replace the turns
 * concerned, while the order on disk is left to the store.
 */
#include "common/storage/storage_manager.h"

#include "common/basics/strings.h"
#include "engine/system/byte_text.h"

#include <system_error>

namespace {

using Store = std::shared_ptr<IFileIO>;

void RequireKey(const std::string& key, const std::string& parameter = "key")
{
	if (key.empty())
		throw std::invalid_argument(parameter + " can't be null or empty!");
}

// Key "a/b" in folder "saves" gives "saves/a_b". Key "a_b" gives the same path, so the two share
// one file.
std::string FileOfKey(const std::string& folder, const std::string& key)
{
	return folder + "/" + FileIO::ReplaceInvalidFileNameChars(key, '_');
}

// The parameters are values because the coroutine can outlive the caller's arguments. An empty key
// is found inside it, so that failure arrives through the task and is not thrown by the call.
// Absent bytes mean deletion.
Task<> StartWrite(Store store, std::string folder, std::string key, std::optional<Bytes> bytes)
{
	RequireKey(key);
	const std::string file = FileOfKey(folder, key);
	if (!bytes)
		co_return co_await store->FileDeleteAsync(file);
	// The store does not make the folder when it writes, so it has to exist first.
	store->CreateDirectory(folder);
	co_await store->WriteAllBytesAsync(file, std::move(*bytes));
}

Task<std::optional<Bytes>> StartRead(Store store, std::string file, bool followsOthers)
{
	// Behind other operations the question would block, so there only the read tells whether there is a file.
	if (!followsOthers && !store->FileExists(file))
		co_return std::nullopt;
	try {
		co_return co_await store->ReadAllBytesAsync(file);
	} catch (const std::system_error& error) {
		// Only a missing file counts as no value. Other failures go on to the caller.
		if (error.code() != std::errc::no_such_file_or_directory)
			throw;
	}
	co_return std::nullopt;
}

} // namespace

Bytes StorageFormat::Encode(const std::string& text) const
{
	return encode ? encode(text) : Bytes(text.begin(), text.end());
}

std::string StorageFormat::Decode(const Bytes& bytes) const
{
	return decode ? decode(bytes) : std::string(AsText(bytes));
}

StorageManager::StorageManager(const std::string& name, Store storageInterface, StorageFormat format)
	: name(FileIO::ReplaceInvalidFileNameChars(name, '_')), storageInterface(std::move(storageInterface)),
	  format(std::move(format))
{
	// These tests see the name as it was given, because the parameter hides the member in this
	// body.
	if (Strings::IsBlank(name))
		throw std::invalid_argument("name can't be null or whitespace!");

	// A purge would empty the root, or the folder above it.
	if (name == "." || name == "..")
		throw std::invalid_argument("'" + name + "' names no folder of its own");
}

void StorageManager::WriteBytes(const std::optional<Bytes>& bytes, const std::string& key)
{
	if (!bytes)
		return Delete(key);
	RequireKey(key);
	// Without this, a later GetBytesAsync could join a read that began before this write and
	// return the old bytes.
	turns->erase(GetFilePath(key));
	storageInterface->CreateDirectory(name);
	storageInterface->WriteAllBytes(GetFilePath(key), *bytes);
}

Task<> StorageManager::WriteBytesAsync(std::optional<Bytes> bytes, const std::string& key)
{
	const Task<> write = StartWrite(storageInterface, name, key, std::move(bytes));
	// Replaces the whole turn, including a read that is still running, so that later readers start
	// their own and see this write.
	TakeTurn(GetFilePath(key), {write});
	return write;
}

std::optional<Bytes> StorageManager::GetBytes(const std::string& key)
{
	if (!Exists(key))
		return std::nullopt;
	return storageInterface->ReadAllBytes(GetFilePath(key));
}

Task<std::optional<Bytes>> StorageManager::GetBytesAsync(const std::string& key)
{
	const std::string file = GetFilePath(key);
	const Turn last = LastTurn(file);
	// An unfinished read is still the latest turn only if nothing has changed the file through
	// this manager since, so a second caller can have the same task.
	if (last.read && !last.read->IsDone())
		return *last.read;

	const auto read = StartRead(storageInterface, file, !last.operation.IsDone());
	// The read stands in the turn twice: as the operation that later calls follow, and as the
	// result that other readers may share.
	TakeTurn(file, {read, read});
	return read;
}

bool StorageManager::Exists(const std::string& key) const
{
	return storageInterface->FileExists(GetFilePath(key));
}

void StorageManager::Delete(const std::string& key)
{
	RequireKey(key);
	turns->erase(GetFilePath(key));
	storageInterface->FileDelete(GetFilePath(key));
}

bool StorageManager::Move(const std::string& sourceKey, const std::string& destinationKey)
{
	RequireKey(sourceKey, "sourceKey");
	RequireKey(destinationKey, "destinationKey");
	if (!Exists(sourceKey))
		return false;
	// The content changes under both keys, so a running read of either must not be shared any
	// more.
	turns->erase(GetFilePath(sourceKey));
	turns->erase(GetFilePath(destinationKey));
	storageInterface->FileMove(GetFilePath(sourceKey), GetFilePath(destinationKey));
	return true;
}

std::vector<std::string> StorageManager::Keys() const
{
	// Sorts by creation time, oldest first, and files of equal time keep the order of the listing.
	// The keys are file names, so one written as "a/b" comes back as "a_b".
	std::multimap<DateTime, std::string> byAge;
	for (const std::string& key : storageInterface->FilesInDirectory(name, false))
		byAge.emplace(storageInterface->GetCreationTime(GetFilePath(key)), key);

	std::vector<std::string> keys;
	for (const auto& [time, key] : byAge)
		keys.push_back(key);
	return keys;
}

void StorageManager::PurgeAllFiles()
{
	// Reads begun before the purge must not serve callers who ask after it.
	turns->clear();
	storageInterface->CleanDirectory(name);
}

Task<> StorageManager::PurgeAllFilesAsync()
{
	turns->clear();
	return storageInterface->CleanDirectoryAsync(name);
}

std::string StorageManager::GetFilePath(const std::string& key) const
{
	return FileOfKey(name, key);
}

StorageManager::Turn StorageManager::LastTurn(const std::string& file) const
{
	const auto last = turns->find(file);
	// A file without an entry gets a default Turn, which has no read to share.
	return last == turns->end() ? Turn() : last->second;
}

void StorageManager::TakeTurn(const std::string& file, Turn turn)
{
	(*turns)[file] = turn;
	// Sweeps out whatever is done and does not erase this file by name, since a newer operation
	// may have taken its place by then. The callback holds the table itself and not the manager.
	turn.operation.WhenDone(
		[turns = turns] { std::erase_if(*turns, [](const auto& entry) { return entry.second.operation.IsDone(); }); });
}
