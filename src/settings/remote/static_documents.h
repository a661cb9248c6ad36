#pragma once

#include "engine/core/task.h"
#include "vessa/utils/values.h"

#include <any>

// A document on the content server, and what it is read as.
struct StorageFile {
	// Makes a shared_ptr<const T> of a JSON object.
	using DataType = std::any (*)(const Vessa::JsonValue&);

	template <class T>
	static StorageFile Of(std::string dataFolder, std::string fileName)
	{
		return {std::move(dataFolder), std::move(fileName),
			[](const Vessa::JsonValue& json) { return std::any(std::make_shared<const T>(json.As<T>())); }};
	}

	template <class T>
	static StorageFile Of(std::string dataFolder, int32_t fileNumber)
	{
		return Of<T>(std::move(dataFolder), std::to_string(fileNumber));
	}

	// Throws std::invalid_argument when one is empty.
	StorageFile(std::string dataFolder, std::string fileName, DataType dataType);

	// "folder/file"
	std::string Id() const { return dataFolder + '/' + fileName; }

	std::string dataFolder;
	std::string fileName;
	DataType dataType;
};

// Downloads the service's read-only JSON documents, and shares one object for each among all readers. The device keeps a copy
// of each download, which serves while the server is out of reach.
namespace StorageDataFetcher {

// A failure is logged either way.
enum class OnFailure { Throw, GoOn };

// Downloads what has no object yet, or an object older than the settings' cache life.
Task<> UpdateCache(StorageFile file, OnFailure onFailure);

// In one request if the settings allow it, whose copy is kept under the key; else four at a time.
Task<> UpdateCache(std::vector<StorageFile> files, std::string fileSystemCacheKey, OnFailure onFailure);

void ClearCache(const std::string& dataFolder, const std::string& fileName);

Task<std::any> GetObject(StorageFile file);

// The object that there is, however old; only without one is the document downloaded. Null when that is no JSON object.
template <class T>
Task<std::shared_ptr<const T>> Get(std::string dataFolder, std::string fileName)
{
	const std::any object = co_await GetObject(StorageFile::Of<T>(dataFolder, fileName));
	const auto* typed = std::any_cast<std::shared_ptr<const T>>(&object);
	co_return typed ? *typed : nullptr;
}

// The text of a download, which may have come scrambled. Throws ScrambleError.
std::string TextOf(const std::string& body);

} // namespace StorageDataFetcher
