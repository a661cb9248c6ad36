#include "engine/sound/mixer.h"

#include "engine/core/global_state.h"
#include "engine/core/log.h"
#include "engine/system/workers.h"

#include <SDL.h>
#include <SDL_mixer.h>
#include <algorithm>
#include <array>
#include <cmath>
#include <dlfcn.h>
#include <utility>

namespace {

constexpr int kChannels = 64;
constexpr int kSampleRate = 44100;
constexpr int kBufferSamples = 1024;

// One clip at a time can be decoded while it plays; that spares a piece of music a long wait and much memory.
constexpr float kShortestStreamedSeconds = 20;

bool isOpen = false;
std::array<Voice*, kChannels> voiceOnChannel = {};

// Kept for as long as they sound; those that were decoded ahead belong to their clips too.
std::array<std::shared_ptr<Mix_Chunk>, kChannels> chunkOnChannel;
Voice* streamingVoice = nullptr;
Mix_Music* stream = nullptr;

const GlobalState reset(Mixer::Close);

SDL_RWops* Reader(const AudioClip& clip)
{
	return SDL_RWFromConstMem(clip.bytes.data(), int(clip.bytes.size()));
}

std::shared_ptr<Mix_Chunk> Decode(const AudioClip& clip)
{
	return {Mix_LoadWAV_RW(Reader(clip), SDL_TRUE), Mix_FreeChunk};
}

// Where there is no sound device, ALSA writes eight lines of its own to the terminal. SDL_GetError says the same in one.
void IgnoreAlsa(const char*, int, const char*, int, const char*, ...) {}

void SilenceAlsa()
{
	if (const auto setHandler =
			reinterpret_cast<int (*)(decltype(&IgnoreAlsa))>(dlsym(RTLD_DEFAULT, "snd_lib_error_set_handler")))
		setHandler(IgnoreAlsa);
}

} // namespace

bool Mixer::Open()
{
	if (isOpen)
		return true;
	SilenceAlsa();

	// The format is fixed, so that decoded clips stay good when the device is opened again.
	isOpen = Mix_OpenAudioDevice(kSampleRate, AUDIO_S16SYS, 2, kBufferSamples, nullptr, 0) == 0;
	if (isOpen)
		Mix_AllocateChannels(kChannels);
	else
		EngineLog::Warning(std::string("Playing without sound: ") + SDL_GetError());
	return isOpen;
}

void Mixer::Close()
{
	if (!isOpen)
		return;
	for (Voice* voice : voiceOnChannel) {
		if (voice)
			voice->Halt();
	}
	if (streamingVoice)
		streamingVoice->Halt();

	// One of them may be decoding.
	Workers().WaitUntilIdle();
	Mix_CloseAudio();
	SDL_QuitSubSystem(SDL_INIT_AUDIO);
	isOpen = false;
}

bool Mixer::IsOpen()
{
	return isOpen;
}

std::unique_ptr<Voice> Voice::Start(std::shared_ptr<AudioClip> clip, bool loop, Level level)
{
	if (!isOpen)
		return nullptr;
	const bool streamed = clip->length >= kShortestStreamedSeconds && !streamingVoice;
	std::unique_ptr<Voice> voice(new Voice(std::move(clip), loop));
	voice->level = level;
	if ((streamed && voice->StartStream()) || voice->StartOnChannel())
		return voice;
	EngineLog::ErrorOnce("Cannot play " + voice->clip->name + ": " + SDL_GetError());
	return nullptr;
}

Task<> Voice::DecodeAhead(std::shared_ptr<AudioClip> clip)
{
	if (!isOpen || clip->decoded || clip->length >= kShortestStreamedSeconds)
		co_return;
	const std::shared_ptr<Mix_Chunk> decoded = co_await Workers().Run([clip] { return Decode(*clip); });
	if (!clip->decoded)
		clip->decoded = decoded;
}

Voice::~Voice()
{
	Halt();
}

void Voice::SetLevel(Level newLevel)
{
	if (std::exchange(level, newLevel) != newLevel)
		ApplyLevel();
}

bool Voice::StartStream()
{
	stream = Mix_LoadMUS_RW(Reader(*clip), SDL_TRUE);
	if (!stream)
		return false;
	streamingVoice = this;
	ApplyLevel();
	if (Mix_PlayMusic(stream, loops ? -1 : 1) != 0)
		Halt();
	return streamingVoice == this;
}

bool Voice::StartOnChannel()
{
	const std::shared_ptr<Mix_Chunk> chunk = clip->decoded ? clip->decoded : Decode(*clip);
	if (!chunk)
		return false;

	const auto free = std::ranges::find(voiceOnChannel, nullptr);
	if (free == voiceOnChannel.end()) {
		SDL_SetError("all channels are in use");
		return false;
	}
	*free = this;
	channel = int(free - voiceOnChannel.begin());
	chunkOnChannel[channel] = chunk;
	ApplyLevel();
	return Mix_PlayChannel(channel, chunk.get(), loops ? -1 : 0) == channel;
}

void Voice::ApplyLevel() const
{
	const int volume = int(std::lround(std::clamp(level.volume, 0.0f, 1.0f) * MIX_MAX_VOLUME));
	const auto side = [](float share) { return uint8_t(255 * std::clamp(share, 0.0f, 1.0f)); };
	if (streamingVoice == this) {
		Mix_VolumeMusic(volume);
	} else if (channel >= 0) {
		Mix_Volume(channel, volume);
		Mix_SetPanning(channel, side(1 - level.pan), side(1 + level.pan));
	}
}

void Voice::Halt()
{
	if (streamingVoice == this) {
		Mix_FreeMusic(std::exchange(stream, nullptr));
		streamingVoice = nullptr;
	} else if (channel >= 0) {
		Mix_HaltChannel(channel);
		chunkOnChannel[channel] = nullptr;
		voiceOnChannel[std::exchange(channel, -1)] = nullptr;
	}
}
