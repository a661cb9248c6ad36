#pragma once

#include "vessa/endpoints/endpoint.h"

namespace Vessa {

struct StorageOptionsModel {
	MaybeText metadata;
	bool isPublic = true;
	bool compress = false;
	bool decode = false;
	bool reducedRedundancy = false;
	MillisecondsSpan expiresIn = TimeSpan(1h);
	std::string render = "plain";
	std::string contentType = "text/plain";
	bool ostrel = false;

	FIELDS(metadata, isPublic, compress, decode, reducedRedundancy, expiresIn, render, contentType, ostrel)
};

// A file in the cloud. It has its data only when that was asked for.
struct StorageModel {
	bool success = false;
	std::string filename;
	MaybeText data;
	std::string url;
	std::string etag;
	std::optional<StorageOptionsModel> storageOptions;

	FIELDS(success, filename, data, url, etag, storageOptions)
};

// The metadata of a cloud save. The id is that of the save file that wrote it last.
struct StorageMetadataModel {
	std::string deviceID;

	FIELDS(deviceID)
};

struct Storage_Save : EndpointBase {
	enum class Buffered { No, Yes };

	Task<StorageModel> Call(const std::string& filename, const std::string& data, const StorageOptionsModel& options = {},
		Buffered buffered = Buffered::Yes) const;
};

// The data does not match its entity tag. Since replies are signed, it was damaged before it was sent.
struct DamagedFileException : InvalidResponseException {
	DamagedFileException(const std::string& url, StorageModel file)
		: InvalidResponseException(url, "etag validation failed"), file(std::move(file))
	{}

	StorageModel file;
};

// Fails with a DamagedFileException.
struct Storage_Load : EndpointBase {
	enum class Wanted { MetaOnly, Body };

	Task<StorageModel> Call(const std::string& filename, const std::string& owner, Wanted wanted = Wanted::MetaOnly) const;
};

constexpr TimeSpan kTemporaryFileLife = std::chrono::days(14);

struct Storage_SaveTemp : EndpointBase {
	Task<> Call(const std::string& id, const std::string& filename, const std::string& data,
		TimeSpan expiresIn = kTemporaryFileLife) const;
};

struct Storage_SaveTransient : EndpointBase {
	Task<> Call(const std::string& filename, const std::string& data, TimeSpan expiresIn = kTemporaryFileLife) const;
};

} // namespace Vessa
