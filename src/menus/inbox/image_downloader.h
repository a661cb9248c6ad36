#pragma once

#include "engine/core/fields.h"
#include "engine/graphics/sprite.h"

// A downloaded picture as the device keeps it.
struct ImageCache {
	std::optional<std::string> Etag;
	std::optional<std::string> B64ImageData;

	// In milliseconds since 1970.
	int64_t CreationTime = 0;

	FIELDS(Etag, B64ImageData, CreationTime)
};

// Fetches banners from the content server, a few at a time. A copy on the device serves for five minutes, and after that for as
// long as the server says that it is still right.
namespace ImageDownloader {

// Fails with NetworkException, PictureError, TaskCancelled, or std::invalid_argument for a source that names no file.
Task<Sprite> LoadSpriteFromCache(std::string imageSource, CancellationToken cancelled = {});

// A source is a whole address or a name under the settings' prefix. "{{RES}}" in it stands for the quality, "{{locale}}" for the
// language.
std::string GetFinalUrl(std::string_view imageSource);

// "LOW", "HIGH" or "ULTRA".
std::string_view GetImageQualityForDevice(int displayWidth);

} // namespace ImageDownloader
