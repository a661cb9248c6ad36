#pragma once

#include "common/storage/file_io.h"
#include "common/storage/serialisers.h"

#include <map>

// How a value becomes the bytes of its file, and back. Without the two functions the bytes are the text's UTF-8.
struct StorageFormat {
	template <class T>
	Bytes ToBytes(const T& value) const
	{
		return Encode(serialiser->Serialise(value));
	}

	template <class T>
	std::optional<T> FromBytes(const std::optional<Bytes>& bytes) const
	{
		return bytes ? std::optional(serialiser->Deserialize<T>(Decode(*bytes))) : std::nullopt;
	}

	Bytes Encode(const std::string& text) const;
	std::string Decode(const Bytes& bytes) const;

	std::function<std::string(const Bytes&)> decode;
	std::function<Bytes(const std::string&)> encode;
	std::shared_ptr<const IStorageManagerSerialiser> serialiser = std::make_shared<StorageManagerJsonSerialiser>();
};

// Values on the device, as one file for each key in one folder. Keys that differ only in slashes and underscores share
// a file. Writing nothing deletes; reading a key without a file gives nothing.
//
// The operations on one key, blocking or not, take effect in the order of their calls, and may outlive the storage.
// A damaged file makes every read throw until the key is written or deleted.
class StorageManager {
public:
	// Throws std::invalid_argument for a blank name, as every change does for an empty key.
	StorageManager(const std::string& name, std::shared_ptr<IFileIO> storageInterface, StorageFormat format = {});
	virtual ~StorageManager() = default;

	template <class T>
	void Write(const T& obj, const std::string& key)
	{
		WriteBytes(format.ToBytes(obj), key);
	}

	template <class T>
	void Write(const std::optional<T>& obj, const std::string& key)
	{
		obj ? Write(*obj, key) : WriteBytes(std::nullopt, key);
	}

	// Stores the value as it is at the call.
	template <class T>
	Task<> WriteAsync(const T& obj, const std::string& key)
	{
		const Task<> written = WriteBytesAsync(format.ToBytes(obj), key);
		co_await written;
	}

	template <class T>
	Task<> WriteAsync(const std::optional<T>& obj, const std::string& key)
	{
		return obj ? WriteAsync(*obj, key) : WriteBytesAsync(std::nullopt, key);
	}

	template <class T>
	std::optional<T> Get(const std::string& key)
	{
		return format.FromBytes<T>(GetBytes(key));
	}

	template <class T>
	Task<std::optional<T>> GetAsync(std::string key)
	{
		const StorageFormat keptFormat = format;
		const std::optional<Bytes> bytes = co_await GetBytesAsync(key);
		co_return keptFormat.FromBytes<T>(bytes);
	}

	virtual void WriteBytes(const std::optional<Bytes>& bytes, const std::string& key);
	virtual Task<> WriteBytesAsync(std::optional<Bytes> bytes, const std::string& key);
	virtual std::optional<Bytes> GetBytes(const std::string& key);

	// Reads with no write between them share one reading of the file.
	virtual Task<std::optional<Bytes>> GetBytesAsync(const std::string& key);

	bool Exists(const std::string& key) const;
	void Delete(const std::string& key);

	// False when the source has no file. Throws when the destination has one.
	bool Move(const std::string& sourceKey, const std::string& destinationKey);

	// The names of the files, the oldest first.
	std::vector<std::string> Keys() const;

	void PurgeAllFiles();

	// Comes after every operation that was called before it, and before every later one.
	Task<> PurgeAllFilesAsync();

protected:
	std::string GetFilePath(const std::string& key) const;

	const std::string name;
	const std::shared_ptr<IFileIO> storageInterface;

private:
	// The newest operation on a file, until it ends or a blocking change comes after it.
	struct Turn {
		Task<> operation;
		std::optional<Task<std::optional<Bytes>>> read;
	};

	Turn LastTurn(const std::string& file) const;
	void TakeTurn(const std::string& file, Turn turn);

	const StorageFormat format;
	const std::shared_ptr<std::map<std::string, Turn>> turns = std::make_shared<std::map<std::string, Turn>>();
};
