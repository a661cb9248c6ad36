#include "engine/sound/mixer.h"

#include "engine/core/global_state.h"
#include "engine/core/log.h"
#include "engine/sound/pulse_audio.h"
#include "engine/sound/sound_device.h"
#include "engine/system/workers.h"

#include <SDL.h>
#include <SDL_mixer.h>
#include <algorithm>
#include <array>
#include <atomic>
#include <cmath>
#include <dlfcn.h>
#include <future>
#include <thread>
#include <utility>

using std::chrono::steady_clock;

namespace {

constexpr int kChannels = 64;
constexpr int kSampleRate = 44100;

// With half of it, a busy machine is heard to stutter.
constexpr int kBufferSamples = 2048;

// A sound that ends at once clicks, so what is stopped dies away within a fiftieth of a second. The channel is free when the
// mixer has surely passed that.
constexpr int kReleaseSamples = kSampleRate / 50;
constexpr int kReleaseMilliseconds = 250;

constexpr std::chrono::seconds kTimeBetweenLooks(3);

// Enough for any sound server that answers at all. One that does so later is heard from then on.
constexpr std::chrono::seconds kPatienceAtTheStart(1);

// SDL closes a device when the sound server has taken what was left, which one that stands still never does.
constexpr std::chrono::seconds kPatienceAtTheEnd(2);

// One clip at a time can be decoded while it plays; that spares a piece of music a long wait and much memory.
constexpr float kShortestStreamedSeconds = 20;

enum class Device { Missing, Open, Closing };
std::atomic<Device> device = Device::Missing;
int openings = 0;

// When to look for a missing device again.
steady_clock::time_point nextLook;

std::array<Voice*, kChannels> voiceOnChannel = {};

// Kept for as long as they sound; those that were decoded ahead belong to their clips too. Never destroyed: when the process
// ends, SDL may still be closing the device.
auto& chunkOnChannel = *new std::array<std::shared_ptr<Mix_Chunk>, kChannels>;

// Of each channel that was stopped, the samples until it is silent. Only the mixer's thread touches them then.
std::array<int, kChannels> releaseLeft = {};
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

// SDL keeps the driver that it has once chosen, and that of PulseAudio knows only the server that it was started with. A new one
// tells of every device that is there as if it had just come. SDL 3 prefers that of PipeWire, which does not notice a restart.
void RestartDriver()
{
	if (SDL_WasInit(SDL_INIT_AUDIO))
		SDL_QuitSubSystem(SDL_INIT_AUDIO);
	SDL_SetHint(SDL_HINT_AUDIODRIVER, "pulseaudio");
	SDL_InitSubSystem(SDL_INIT_AUDIO);
	SDL_FlushEvent(SDL_AUDIODEVICEADDED);
}

bool PlaysByPulseAudio()
{
	const char* drivers = SDL_GetHint(SDL_HINT_AUDIODRIVER);
	return !drivers || std::string_view(drivers).find("pulse") != std::string_view::npos;
}

// Without one, SDL_GetError says why. The format is fixed, so that decoded clips stay good when the device is opened again.
void LookForDevice(std::chrono::seconds patience = {})
{
	const PulseAudio server = PlaysByPulseAudio() ? AskPulseAudio(patience) : PulseAudio::Absent;
	if (server == PulseAudio::Silent) {
		SDL_SetError("the sound server does not answer");
		return;
	}
	if (server == PulseAudio::Ready)
		RestartDriver();
	if (server == PulseAudio::WithoutOutput) {
		SDL_SetError("PulseAudio has no output");
	} else if (Mix_OpenAudioDevice(kSampleRate, AUDIO_S16SYS, 2, kBufferSamples, nullptr, 0) == 0) {
		Mix_AllocateChannels(kChannels);
		device = Device::Open;
		++openings;
	}
	nextLook = steady_clock::now() + kTimeBetweenLooks;
}

void CloseDevice()
{
	std::packaged_task<void()> close([] {
		Mix_CloseAudio();
		SDL_QuitSubSystem(SDL_INIT_AUDIO);
		device = Device::Missing;
	});
	const std::future<void> closed = close.get_future();
	device = Device::Closing;
	std::thread(std::move(close)).detach();
	closed.wait_for(kPatienceAtTheEnd);
}

// Runs on the mixer's thread.
void DieAway(int channel, void* bytes, int length, void*)
{
	int& left = releaseLeft[channel];
	auto* sample = static_cast<int16_t*>(bytes);
	for (const int16_t* end = sample + length / sizeof *sample; sample < end; sample += 2) {
		for (int side = 0; side < 2; ++side)
			sample[side] = int16_t(sample[side] * left / kReleaseSamples);
		left = std::max(left - 1, 0);
	}
}

void Release(int channel)
{
	if (!Mix_Playing(channel))
		return;
	releaseLeft[channel] = kReleaseSamples;
	Mix_RegisterEffect(channel, DieAway, nullptr, nullptr);
	Mix_ExpireChannel(channel, kReleaseMilliseconds);
}

int FindFreeChannel()
{
	int free = -1;
	for (int channel = kChannels; channel-- > 0;) {
		if (voiceOnChannel[channel] || Mix_Playing(channel))
			continue;
		chunkOnChannel[channel] = nullptr;
		free = channel;
	}
	return free;
}

} // namespace

bool Mixer::Open()
{
	SilenceAlsa();
	if (device == Device::Missing)
		LookForDevice(kPatienceAtTheStart);
	if (!IsOpen())
		EngineLog::Warning(std::string("Playing without sound: ") + SDL_GetError());
	return IsOpen();
}

void Mixer::Close()
{
	nextLook = {};
	if (!IsOpen())
		return;
	for (Voice* voice : voiceOnChannel) {
		if (voice)
			voice->Halt();
	}
	if (streamingVoice)
		streamingVoice->Halt();

	// One of them may be decoding.
	Workers().WaitUntilIdle();
	CloseDevice();
}

bool Mixer::IsOpen()
{
	return device == Device::Open;
}

int Mixer::Opening()
{
	return openings;
}

void Mixer::SkipMusicTo(float seconds)
{
	if (streamingVoice)
		Mix_SetMusicPosition(seconds);
}

void Mixer::LoseDevice()
{
	if (!IsOpen())
		return;

	// SDL's driver stays. Another would take the device from under the server that is about to come back.
	SDL_InitSubSystem(SDL_INIT_AUDIO);
	Close();
}

void Mixer::DeviceArrived()
{
	nextLook = {};
}

void Mixer::Update()
{
	if (device == Device::Missing && steady_clock::now() >= nextLook)
		LookForDevice();
}

std::unique_ptr<Voice> Voice::Start(std::shared_ptr<AudioClip> clip, bool loop, Level level)
{
	if (!Mixer::IsOpen())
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
	if (!Mixer::IsOpen() || clip->decoded || clip->length >= kShortestStreamedSeconds)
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

	const int free = FindFreeChannel();
	if (free < 0) {
		SDL_SetError("all channels are in use");
		return false;
	}
	channel = free;
	voiceOnChannel[channel] = this;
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
		Release(channel);
		voiceOnChannel[std::exchange(channel, -1)] = nullptr;
	}
}
