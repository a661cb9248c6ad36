#include "common/storage/storage_manager.h"

#include "common/basics/strings.h"
#include "engine/system/byte_text.h"

namespace {

using Store = std::shared_ptr<IFileIO>;

void RequireKey(const std::string& key, const std::string& parameter = "key")
{
	if (key.empty())
		throw std::invalid_argument(parameter + " can't be null or empty!");
}

// How the operation ends is its caller's business.
Task<> EndOf(const Task<>& operation)
{
	return WhenAny({operation});
}

std::string FileOfKey(const std::string& folder, const std::string& key)
{
	return folder + "/" + FileIO::ReplaceInvalidFileNameChars(key, '_');
}

Task<> WriteAfter(Task<> earlier, Store store, std::string folder, std::string key, std::optional<Bytes> bytes)
{
	RequireKey(key);
	co_await EndOf(earlier);
	if (!bytes) {
		store->FileDelete(FileOfKey(folder, key));
		co_return;
	}
	store->CreateDirectory(folder);
	const Task<> written = store->WriteAllBytesAsync(FileOfKey(folder, key), std::move(*bytes));
	co_await written;
}

Task<std::optional<Bytes>> ReadAfter(Task<> earlier, Store store, std::string file)
{
	co_await EndOf(earlier);
	if (!store->FileExists(file))
		co_return std::nullopt;
	const Task<Bytes> read = store->ReadAllBytesAsync(file);
	co_return co_await read;
}

Task<> PurgeAfter(std::vector<Task<>> earlier, Store store, std::string folder)
{
	for (const Task<>& operation : earlier)
		co_await EndOf(operation);
	store->CleanDirectory(folder);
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
	storageInterface->CreateDirectory(name);
	storageInterface->WriteAllBytes(GetFilePath(key), *bytes);
}

Task<> StorageManager::WriteBytesAsync(std::optional<Bytes> bytes, const std::string& key)
{
	const std::string file = GetFilePath(key);
	const Task<> write = WriteAfter(LastTurn(file).operation, storageInterface, name, key, std::move(bytes));
	TakeTurn(file, {write});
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
	if (last.read && !last.read->IsDone())
		return *last.read;

	const auto read = ReadAfter(last.operation, storageInterface, file);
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
	storageInterface->FileDelete(GetFilePath(key));
}

bool StorageManager::Move(const std::string& sourceKey, const std::string& destinationKey)
{
	RequireKey(sourceKey, "sourceKey");
	RequireKey(destinationKey, "destinationKey");
	if (!Exists(sourceKey))
		return false;
	storageInterface->FileMove(GetFilePath(sourceKey), GetFilePath(destinationKey));
	return true;
}

std::vector<std::string> StorageManager::Keys() const
{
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
	storageInterface->CleanDirectory(name);
}

Task<> StorageManager::PurgeAllFilesAsync()
{
	std::vector<Task<>> earlier;
	for (const auto& [file, turn] : *turns)
		earlier.push_back(turn.operation);
	return PurgeAfter(std::move(earlier), storageInterface, name);
}

std::string StorageManager::GetFilePath(const std::string& key) const
{
	return FileOfKey(name, key);
}

StorageManager::Turn StorageManager::LastTurn(const std::string& file) const
{
	const auto last = turns->find(file);
	return last == turns->end() ? Turn() : last->second;
}

void StorageManager::TakeTurn(const std::string& file, Turn turn)
{
	(*turns)[file] = turn;
	turn.operation.WhenDone(
		[turns = turns] { std::erase_if(*turns, [](const auto& entry) { return entry.second.operation.IsDone(); }); });
}
