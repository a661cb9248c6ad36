#pragma once

#include "engine/scene/scene.h"
#include "engine/sound/audio_source.h"

#include <algorithm>

// Whether something plays that lies in content/sounds and begins with this name.
inline bool IsHeard(const std::string& name)
{
	return std::ranges::any_of(Scenes::FindAll<AudioSource>(),
		[&](const AudioSource* source) { return source->IsPlaying() && source->clip->name.starts_with("sounds/" + name); });
}
