#pragma once

#include "common/assets/asset_types.h"
#include "common/assets/load_handle.h"
#include "common/records/audio_data.h"

#include <map>

// Loads each clip once and keeps it. One that failed to load is not tried again.
class ClipCache {
public:
	static constexpr int kRandomTrack = -1;

	// The entry's clip of that number; any negative number picks one at random. Never fails: gives null instead.
	Task<AudioClipPtr> Get(const AudioData& entry, int trackNumber);

private:
	const LoadHandle<AudioClipPtr>& LoadOnce(const AudioClipReference& reference);

	std::map<std::string, LoadHandle<AudioClipPtr>> loads;
};
