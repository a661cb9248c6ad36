/*
 * Downloads one address, asking the server only for what is newer than a known copy. The plain
 * loader turns the status into a result or an exception. The storage-backed one builds on it: a
 * copy from the device supplies the tag when the caller has none, and is the answer when the
 * network fails. Trouble with reading or keeping that copy does not spoil a good download.
 */
#include "vessa/client/caching/data_loaders.h"

#include "engine/core/log.h"
#include "engine/system/crypto.h"
#include "vessa/client/files/storage.h"
#include "vessa/utils/texture_material.h"

namespace Vessa::Client {
namespace {

// Its data is Base64.
struct StoredCopy {
	std::string data;
	MaybeText etag;

	FIELDS(Required(data), etag)
};

} // namespace

Task<DataAndEtag> HttpDataLoader::Get(std::string, std::optional<DataAndEtag> existing)
{
	// The known copy's tag goes along, so that the server can answer 304 without a body.
	HttpResponse response = co_await transport->Get(url, existing ? existing->etag : std::nullopt);
	if (response.statusCode == 200)
		co_return DataAndEtag{std::move(response.data), std::move(response.etag)};
	// A 304 with no copy to fall back on ends as a NetworkException below.
	if (response.statusCode == 304 && existing)
		co_return *existing;
	if (response.statusCode == 404)
		throw NotFoundException(url, response.statusCode);
	throw NetworkException(url, "status " + std::to_string(response.statusCode));
}

LocalStorageBackedHttpDataLoader::LocalStorageBackedHttpDataLoader(
	std::string url, std::shared_ptr<ILocalKeyValueStorage> storage)
	: HttpDataLoader(std::move(url)), storage(std::move(storage))
{}

LocalStorageBackedHttpDataLoader::LocalStorageBackedHttpDataLoader(std::string url, const std::string& storageRootPath)
	: HttpDataLoader(std::move(url)), storage(std::make_shared<FileKeyValueStorage>("www-cache", storageRootPath))
{}

Task<DataAndEtag> LocalStorageBackedHttpDataLoader::Get(std::string dataKey, std::optional<DataAndEtag> existing)
{
	// Loaded even when the caller brings a copy, because the comparison below needs to know what
	// is on the device.
	const auto localCopy = LoadCopy(dataKey);
	if (!existing)
		existing = localCopy;
	try {
		DataAndEtag download = co_await HttpDataLoader::Get(dataKey, existing);
		// After a 304 for the stored copy both are equal, and the write is saved. A tag that
		// changed alone is stored too.
		if (download != localCopy)
			StoreCopy(dataKey, download);
		co_return download;
	} catch (const NetworkException&) {
		// Without any copy the network's own exception goes on to the caller.
		if (!existing)
			throw;
	}
	co_return *existing;
}

std::optional<DataAndEtag> LocalStorageBackedHttpDataLoader::LoadCopy(const std::string& dataKey) const
try {
	const MaybeText scrambled = storage->Load(dataKey);
	if (!scrambled)
		return std::nullopt;
	// The layers come off in turn: the scrambling, the JSON, then the Base64 of the data.
	const auto copy = JsonValue::Parse(TextureMaterial::Change(*scrambled)).As<StoredCopy>();
	return DataAndEtag{std::string(AsText(DecodeBase64(copy.data, dataKey))), copy.etag};
} catch (const std::runtime_error&) {
	// The next download replaces it.
	return std::nullopt;
}

// std::system_error derives from std::runtime_error, so its handler must stay first, or a disk
// failure would pass without a warning.
void LocalStorageBackedHttpDataLoader::StoreCopy(const std::string& dataKey, const DataAndEtag& download) const
try {
	// Runs before Save, so a throw leaves the older copy in place.
	if (checkBeforeKeeping)
		checkBeforeKeeping(download.data);
	storage->Save(dataKey, TextureMaterial::change(ToJsonText(StoredCopy{ToBase64(AsBytes(download.data)), download.etag})));
} catch (const std::system_error& failure) {
	// A full disk does not make the download any worse.
	EngineLog::Warning(failure.what());
} catch (const std::runtime_error&) {
	// Whoever reads the download will meet the same fault.
}

void RequireJson(const std::string& data)
{
	// The parsed value is dropped; only the exception for bad JSON matters.
	JsonValue::Parse(TextureMaterial::Plain(data));
}

} // namespace Vessa::Client
