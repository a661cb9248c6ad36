/*
 * Fetches static documents, parses each with its file's dataType and keeps the object in memory
 * under the file's id. UpdateCache starts downloads, singly or many in one request, and notes the
 * task in the document's ObjectCache; GetObject starts one if need be, waits for the task in the
 * entry and returns the object. When no answer comes, DownloadText falls back on a stored copy.
 * HandleFailure logs what goes wrong and decides whether the caller hears of it.
 */
#include "settings/remote/static_documents.h"

#include "common/basics/debug.h"
#include "common/basics/exceptions.h"
#include "common/basics/strings.h"
#include "engine/core/global_state.h"
#include "engine/net/web.h"
#include "engine/system/user_folders.h"
#include "settings/application.h"
#include "settings/document/sku_settings.h"
#include "vessa/client/caching/data_loaders.h"
#include "vessa/utils/texture_material.h"

StorageFile::StorageFile(std::string folder, std::string name, DataType type)
	: dataFolder(std::move(folder)), fileName(std::move(name)), dataType(type)
{
	// Tests the members, because the parameters have been moved from by now.
	if (dataFolder.empty())
		throw std::invalid_argument("'dataFolder' cannot be null or empty");
	if (fileName.empty())
		throw std::invalid_argument("'fileName' cannot be null or empty");
	if (!dataType)
		throw std::invalid_argument("'dataType' cannot be null");
}

namespace StorageDataFetcher {
namespace {

using Vessa::JsonValue;

// Limits a request, and also how long GetObject waits for a download under way.
constexpr TimeSpan kDownloadTimeout = 10s;
constexpr int kMostDownloadsAtOnce = 4;

// What is known of one document.
struct ObjectCache {
	bool IsCurrent() const
	{
		// An entry without an object is not current however new it is, so a document that came
		// empty is asked for again.
		return object.has_value() && ZuvTimeUtil::OnlineTime() - creationTime < SkuSettings::Current().settings.skuCacheLife;
	}

	void Fill(std::string_view text, StorageFile::DataType dataType)
	{
		// A text that does not begin with a brace clears the object. If parsing throws, the old
		// object and its time both stay, since neither has been assigned yet.
		object = text.starts_with('{') ? dataType(JsonValue::Parse(text)) : std::any();
		creationTime = ZuvTimeUtil::OnlineTime();
	}

	std::any object;
	DateTime creationTime;

	// The latest. It may bring other documents as well.
	Task<> download;
};

// A download keeps its entry, also when that is cleared meanwhile.
std::map<std::string, std::shared_ptr<ObjectCache>> cache;
const GlobalState reset([] { cache.clear(); });

std::shared_ptr<ObjectCache> EntryOf(const StorageFile& file)
{
	// Asking is enough to create an entry, so the callers need no check for null.
	auto& entry = cache[file.Id()];
	if (!entry)
		entry = std::make_shared<ObjectCache>();
	return entry;
}

std::string UrlOf(std::string_view path)
{
	return Vessa::GetUriForPriorityCdn(QMApplication::Current().ENVIRONMENT, path);
}

Task<std::string> DownloadText(std::string url, std::string storageKey)
{
	using namespace Vessa::Client;
	const auto copies = std::make_shared<FileKeyValueStorage>(
		"www-cache/" + ToString(QMApplication::Current().ENVIRONMENT), UserFolders::Persistent());
	const auto loader = std::make_shared<LocalStorageBackedHttpDataLoader>(url, copies);
	loader->SetUp(Vessa::ContentEncoding::ANY, Vessa::ContentEncoding::ANY, kDownloadTimeout);
	loader->checkBeforeKeeping = RequireJson;
	try {
		co_return TextOf((co_await loader->Get(storageKey)).data);
	} catch (const Vessa::InternetException&) {
		// The loader falls back only when no answer came, not when the server has lost the document.
		const auto copy = loader->LoadCopy(storageKey);
		// Without a copy, the bare throw passes on the InternetException that is being handled.
		if (!copy)
			throw;
		co_return TextOf(copy->data);
	}
}

// For a handler. A document that was damaged on its way counts as an empty one, and fails nobody.
void HandleFailure(const std::string& what, OnFailure onFailure)
{
	// Works only inside a catch block: elsewhere there is no current exception, and the bare throw
	// below would end the program. A failure that is swallowed here leaves the entry with what it
	// had.
	const std::exception_ptr failure = std::current_exception();
	QMDebug::LogErrorFormat("[StorageDataFetcher] @ UpdateCache for {}\n\n{}", what, FullTextOf(failure));
	if (onFailure == OnFailure::Throw && !MessageOf(failure).starts_with("bad CRC"))
		throw;
}

Task<> DownloadOne(StorageFile file, std::shared_ptr<ObjectCache> entry, OnFailure onFailure)
{
	const std::string url = UrlOf(fmt::format("storage/static/appdocs/{}/{}", QMApplication::APP_ID, file.Id()));
	try {
		const std::string text = co_await DownloadText(url, file.dataFolder + '-' + file.fileName);
		// Trimmed because Fill judges by the first character.
		entry->Fill(Strings::Trim(text), file.dataType);
	} catch (...) {
		HandleFailure(url, onFailure);
	}
}

Task<> DownloadFewAtOnce(std::vector<StorageFile> files, OnFailure onFailure)
{
	std::vector<Task<>> updates;
	for (const StorageFile& file : files) {
		// With six files, four start and the fifth waits, frame by frame, until one is done. Files
		// that are still current return a finished task and take up no place.
		while (std::ranges::count(updates, false, &Task<>::IsDone) >= kMostDownloadsAtOnce)
			co_await NextFrame();
		updates.push_back(UpdateCache(file, onFailure));
	}
	co_await WhenAll(updates);
}

std::string UrlOfSeveral(const std::vector<StorageFile>& files)
{
	Vessa::Texts ids;
	// Folder and name are escaped separately, so that the slash and the commas that join them
	// remain separators.
	for (const StorageFile& file : files)
		ids.push_back(Web::EscapeUrl(file.dataFolder) + '/' + Web::EscapeUrl(file.fileName));
	return fmt::format("{}?appid={}&files={}", UrlOf("storage/static/multi"), QMApplication::APP_ID, Strings::Join(ids, ","));
}

Task<> DownloadTogether(std::vector<StorageFile> files, std::string storageKey, OnFailure onFailure)
{
	const std::string url = UrlOfSeveral(files);
	OrderedMap<std::string, Vessa::MaybeText> texts;
	try {
		const JsonValue reply = JsonValue::Parse(co_await DownloadText(url, storageKey));
		// The "data" field is itself a JSON text, hence the second parse. It maps ids to the texts
		// of documents, which Fill parses in turn.
		texts = JsonValue::Parse(reply.Require("data").As<std::string>()).As<decltype(texts)>();
	} catch (...) {
		// If this returns, texts is still empty and the loop below does nothing.
		HandleFailure(url, onFailure);
	}

	for (const auto& [id, text] : texts) {
		// Caught for each document, so that unless failures are to be thrown, one bad document
		// does not keep the others from being filled.
		try {
			const auto file = std::ranges::find(files, id, &StorageFile::Id);
			if (file == files.end())
				throw JsonError("The reply holds a document that was not asked for");
			EntryOf(*file)->Fill(text.value_or(""), file->dataType);
		} catch (...) {
			HandleFailure(id, onFailure);
		}
	}
}

} // namespace

Task<> UpdateCache(StorageFile file, OnFailure onFailure)
{
	const auto entry = EntryOf(file);
	if (entry->IsCurrent())
		return {};
	// The task is kept in the entry as well, where GetObject sees that a download is running.
	return entry->download = DownloadOne(std::move(file), entry, onFailure);
}

Task<> UpdateCache(std::vector<StorageFile> files, std::string fileSystemCacheKey, OnFailure onFailure)
{
	// On this path fileSystemCacheKey goes unused, because DownloadOne makes a key from folder and
	// name.
	if (files.size() <= 1 || !SkuSettings::Current().settings.useMultiDownloads)
		return DownloadFewAtOnce(std::move(files), onFailure);

	std::erase_if(files, [](const StorageFile& file) { return EntryOf(file)->IsCurrent(); });
	if (files.empty())
		return {};
	const Task<> download = DownloadTogether(files, std::move(fileSystemCacheKey), onFailure);
	// All entries share the one task, so GetObject for any of these files waits for the whole
	// reply.
	for (const StorageFile& file : files)
		EntryOf(file)->download = download;
	return download;
}

void ClearCache(const std::string& dataFolder, const std::string& fileName)
{
	// Must be built just as StorageFile::Id builds it, or the entry would stay. A running download
	// is not stopped.
	cache.erase(dataFolder + '/' + fileName);
}

Task<std::any> GetObject(StorageFile file)
{
	const auto entry = EntryOf(file);
	// Age is not checked: an object past its life is returned as it is, and only UpdateCache or
	// ClearCache brings a newer one.
	if (!entry->object.has_value() && entry->download.IsDone())
		co_await UpdateCache(file, OnFailure::Throw);

	// The failure of somebody else's download is theirs to handle.
	const TimeSpan start = Clock::RealTimeSpan();
	// Also waits when an object is there, so that a running refresh can replace it. After ten
	// seconds the caller gets what the entry holds, which may be the old object or an empty
	// std::any.
	while (!entry->download.IsDone() && Clock::RealTimeSpan() - start < kDownloadTimeout)
		co_await NextFrame();
	co_return entry->object;
}

std::string TextOf(const std::string& body)
{
	return Vessa::TextureMaterial::Plain(body);
}

} // namespace StorageDataFetcher
