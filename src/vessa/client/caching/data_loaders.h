#pragma once

#include "vessa/client/caching/key_value_storage.h"
#include "vessa/net/http_request_factory.h"

namespace Vessa::Client {

// A download, and the tag by which the server can tell that it is still current.
struct DataAndEtag {
	bool operator==(const DataAndEtag&) const = default;

	std::string data;
	MaybeText etag;
};

// Own a loader by a shared_ptr, and it lasts as long as its downloads.
class IDataLoader : public KeptByTasks {
public:
	virtual ~IDataLoader() = default;

	// The existing copy is the answer when the server has no newer one.
	virtual Task<DataAndEtag> Get(std::string dataKey, std::optional<DataAndEtag> existing = {}) = 0;
};

// Downloads one address, whatever the key. 404 is a NotFoundException; any other refusal is a NetworkException.
class HttpDataLoader : public IDataLoader {
public:
	explicit HttpDataLoader(std::string url) : url(std::move(url)) {}

	void SetUp(ContentEncoding request, ContentEncoding response, TimeSpan timeout)
	{
		transport->SetUp(request, response, timeout);
	}
	Task<DataAndEtag> Get(std::string dataKey, std::optional<DataAndEtag> existing = {}) override;

private:
	const std::string url;
	const std::shared_ptr<HttpRequestFactory> transport = std::make_shared<HttpRequestFactory>();
};

// Also keeps the last download on the device, scrambled, and serves that when the network fails.
class LocalStorageBackedHttpDataLoader : public HttpDataLoader {
public:
	LocalStorageBackedHttpDataLoader(std::string url, std::shared_ptr<ILocalKeyValueStorage> storage);
	LocalStorageBackedHttpDataLoader(std::string url, const std::string& storageRootPath);

	Task<DataAndEtag> Get(std::string dataKey, std::optional<DataAndEtag> existing = {}) override;

	// Nothing when there is none, or only a damaged one.
	std::optional<DataAndEtag> LoadCopy(const std::string& dataKey) const;

	// A download for which this throws is handed over, but not kept. It would take the place of a good copy, and with its tag
	// the server would call it current for ever.
	std::function<void(const std::string& data)> checkBeforeKeeping;

private:
	void StoreCopy(const std::string& dataKey, const DataAndEtag& download) const;

	const std::shared_ptr<ILocalKeyValueStorage> storage;
};

// A check for a download that is JSON, scrambled or not.
void RequireJson(const std::string& data);

} // namespace Vessa::Client
