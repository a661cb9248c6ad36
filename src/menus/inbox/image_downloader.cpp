/*
 * Turns an image source into a sprite. The source is expanded to an address, the last part of its
 * path becomes the storage key, and a shared ticket limits how many loads run together. A stored
 * copy that is young enough is used without a request; an older one offers its ETag, and a 304
 * answer hands its bytes back. What the request yields is decoded, stored with a new time and
 * returned. A failed request reaches the caller, whereas an unreadable copy only costs a full
 * download.
 */
#include "menus/inbox/image_downloader.h"

#include "common/basics/debug.h"
#include "common/basics/strings.h"
#include "common/localisation/localization_manager.h"
#include "common/text/unicode.h"
#include "engine/app/application.h"
#include "engine/core/global_state.h"
#include "engine/net/web.h"
#include "engine/system/byte_text.h"
#include "engine/system/crypto.h"
#include "engine/system/device.h"
#include "settings/application.h"
#include "settings/document/sku_settings.h"
#include "settings/remote/storage_factory.h"
#include "vessa/errors/errors.h"

#include <fmt/format.h>

namespace ImageDownloader {
namespace {

constexpr long kMaxImageLoads = 4;
constexpr TimeSpan MaxDownloadWaitTime = 30s;
constexpr TimeSpan ImageCacheTime = 5min;

// Each load in progress holds a copy.
std::shared_ptr<char> loadTicket = std::make_shared<char>();
// Copies of the old ticket keep only the old object alive, so loads still running no longer count
// against the new one.
const GlobalState reset([] { loadTicket = std::make_shared<char>(); });

struct Download {
	std::string data;
	std::optional<std::string> etag;
};

bool IsFullUrl(std::string_view toCheck)
{
	const std::string lower = Unicode::ToLower(toCheck);
	return lower.starts_with("http://") || lower.starts_with("https://");
}

// The address comes from outside, and the key names a file.
std::string CacheKeyOf(const std::string& url)
{
	// "a/b.png?v=2" gives "b.png". Without a slash, rfind returns npos, and adding one wraps to 0,
	// so the whole path is the key.
	const std::string path = url.substr(0, url.find_first_of("?#"));
	const std::string key = path.substr(path.rfind('/') + 1);
	if (key.empty() || key == "." || key == "..")
		throw std::invalid_argument(url + " names no picture");
	return key;
}

int64_t MillisecondsNow()
{
	return Clock::UtcNow().UnixTime() / 1ms;
}

struct Stored {
	ImageCache record;
	std::string data;
	std::shared_ptr<const Picture> picture;
};

// A damaged copy counts as none, or the server would call it current for ever.
Task<Stored> ReadStored(std::shared_ptr<StorageManager> storage, std::string cacheKey)
try {
	Stored stored = {.record = (co_await storage->GetAsync<ImageCache>(cacheKey)).value_or(ImageCache())};
	stored.data = AsText(FromBase64(stored.record.B64ImageData.value_or("")).value_or(Bytes()));
	if (!stored.data.empty())
		stored.picture = Picture::FromBytes(stored.data);
	co_return stored;
} catch (const std::exception& error) {
	QMDebug::LogError(fmt::format("The stored picture {} cannot be read: {}", cacheKey, error.what()));
	// The record goes too, so no ETag of the damaged copy is sent and a whole picture is asked
	// for.
	co_return Stored();
}

Task<Download> DownloadData(std::string url, CancellationToken cancelled, Download cached)
{
	// Both are needed: an ETag without its bytes would earn a 304 and leave nothing to return.
	const bool hasCache = !cached.data.empty() && !cached.etag.value_or("").empty();
	WebRequest request = {.url = url, .timeout = MaxDownloadWaitTime};
	request.headers.Set(
		"User-Agent", Unicode::ToLower(fmt::format("hexfall-{}-{}", AppFacts::kPlatform, QMApplication::VersionText())));
	if (hasCache)
		request.headers.Set("If-None-Match", *cached.etag);

	const TimeSpan start = Clock::RealTimeSpan();
	const WebResponse response = co_await Web::Send(std::move(request), cancelled);
	if (hasCache && response.status == 304)
		co_return cached;
	if (response.IsSuccess() && !response.body.empty())
		co_return {.data = response.body, .etag = response.headers.Get("Etag")};

	if (response.IsSuccess())
		throw Vessa::NetworkException(url, "No data downloaded!");
	// No reply after 30 seconds is reported as a timeout. A connection lost after 2 seconds falls
	// through to "ConnectionError", and a 404 to "ProtocolError".
	if (!response.HasReply() && Clock::RealTimeSpan() - start >= MaxDownloadWaitTime)
		throw Vessa::NetworkException(url, fmt::format("Exceeded {}s while downloading: {} ", MaxDownloadWaitTime / 1s, url));
	const char* result = response.HasReply() ? "ProtocolError" : "ConnectionError";
	throw Vessa::NetworkException(url, fmt::format("result: {} | responseCode: {}", result, response.status));
}

Task<Sprite> LoadImage(std::string url, std::string cacheKey, CancellationToken cancelled)
{
	const auto storage = StorageManagerFactory::CreateStorageManager(StoragePath::ImageBanners);
	const Stored stored = co_await ReadStored(storage, cacheKey);
	cancelled.ThrowIfCancellationRequested();
	// Both sides are in milliseconds. Five minutes are 300000, so a copy exactly that old still
	// serves, and one a millisecond older is checked with the server.
	if (stored.picture && stored.record.CreationTime >= MillisecondsNow() - ImageCacheTime / 1ms)
		co_return Sprite(stored.picture);

	// Decoded first, so that what is no picture is not kept.
	const Download fresh = co_await DownloadData(url, cancelled, {.data = stored.data, .etag = stored.record.Etag});
	const Sprite sprite(Picture::FromBytes(fresh.data));
	// After a 304 these are the old bytes, written again for the new CreationTime, which spares
	// the next five minutes a request.
	const ImageCache record = {
		.Etag = fresh.etag, .B64ImageData = ToBase64(AsBytes(fresh.data)), .CreationTime = MillisecondsNow()};
	co_await storage->WriteAsync(record, cacheKey);
	cancelled.ThrowIfCancellationRequested();
	co_return sprite;
}

} // namespace

Task<Sprite> LoadSpriteFromCache(std::string imageSource, CancellationToken cancelled)
{
	const std::string url = GetFinalUrl(imageSource);
	const std::string cacheKey = CacheKeyOf(url);
	// The global itself holds one reference, so three loads give a count of 4 and let a fourth in,
	// while four give 5 and make the next one wait.
	while (loadTicket.use_count() > kMaxImageLoads) {
		co_await NextFrame();
		cancelled.ThrowIfCancellationRequested();
	}
	// Nothing is awaited between the last check and this copy. It stays in the coroutine's frame
	// until the load ends, and is released on failure too.
	const auto ticket = loadTicket;
	co_return co_await LoadImage(url, cacheKey, cancelled);
}

std::string GetFinalUrl(std::string_view imageSource)
{
	// The prefix is joined first, so placeholders in it are replaced as well.
	std::string url = (IsFullUrl(imageSource) ? "" : SkuSettings::Current().settings.imageUrlPrefix) + std::string(imageSource);
	url = Strings::Replace(url, "{{RES}}", GetImageQualityForDevice(Application::Current().DesktopSize().width));
	return Strings::Replace(url, "{{locale}}", ToString(LocalizationManager::Instance().ActiveLanguage()));
}

std::string_view GetImageQualityForDevice(int displayWidth)
{
	// 1023 is still "LOW", 1024 to 2047 are "HIGH", and 2048 is "ULTRA".
	return displayWidth < 1024 ? "LOW" : displayWidth < 2048 ? "HIGH" : "ULTRA";
}

} // namespace ImageDownloader
