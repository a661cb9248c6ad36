#include "audio/clip_cache.h"

#include "common/assets/resource_loader.h"
#include "common/random/random.h"

Task<AudioClipPtr> ClipCache::Get(const AudioData& entry, int trackNumber)
{
	const int count = static_cast<int>(entry.audioClips.size());
	if (count == 0 || trackNumber >= count)
		co_return nullptr;
	const LoadHandle<AudioClipPtr> load = LoadOnce(entry.audioClips[trackNumber < 0 ? GlobalRandom().Next(count) : trackNumber]);
	co_await load.Ended();
	co_return load.Result();
}

const LoadHandle<AudioClipPtr>& ClipCache::LoadOnce(const AudioClipReference& reference)
{
	const auto [load, isNew] = loads.try_emplace(reference.AssetGUID);
	try {
		if (isNew)
			load->second = ResourceLoader::LoadAsync(reference);
	} catch (const AssetError&) {
		// An unknown address. The empty handle that stays gives no clip, as a failed one does.
	}
	return load->second;
}
