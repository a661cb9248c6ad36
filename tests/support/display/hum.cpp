/*
 * Makes a sound of constant level and measures what the mixer turns it into. SDL's callback notes
 * the start of each mixed buffer on the audio thread, and the test's thread polls those atomics.
 */
#include "support/display/hum.h"

#include "engine/sound/mixer.h"
#include "support/support.h"

#include <SDL.h>
#include <SDL_mixer.h>
#include <cstring>

namespace {

constexpr int16_t kLoudness = 16000;

} // namespace

std::string HumFile(float seconds)
{
	constexpr uint32_t kRate = 44100;
	const uint32_t samples = uint32_t(seconds * kRate);
	std::string wav;
	const auto put = [&wav](std::string_view tag, auto... values) {
		// Each value takes as many bytes as its type, so the int16_t casts below are part of the
		// format.
		wav += tag;
		(wav.append(reinterpret_cast<const char*>(&values), sizeof values), ...);
	};
	// The size counts what follows it: 4 for WAVE, 24 for the format, 10 for the note and 8 for
	// the data header make 46, plus the samples.
	put("RIFF", 46 + 2 * samples);
	put("WAVEfmt ", 16, int16_t(1), int16_t(1), kRate, 2 * kRate, int16_t(2), int16_t(16));
	put("note", 2, int16_t(0));
	put("data", 2 * samples);
	const size_t firstSample = wav.size();
	wav.resize(firstSample + 2 * samples);
	for (char* sample = wav.data() + firstSample; sample != wav.data() + wav.size(); sample += 2)
		std::memcpy(sample, &kLoudness, 2);
	return wav;
}

MixerEar::MixerEar()
{
	// The driver is chosen when the audio opens, so the hint must come first.
	SDL_SetHintWithPriority(SDL_HINT_AUDIODRIVER, "dummy", SDL_HINT_OVERRIDE);
	EXPECT_TRUE(Mixer::Open());
	const auto listen = [](void* self, Uint8* bytes, int) {
		auto& ear = *static_cast<MixerEar*>(self);
		ear.left = reinterpret_cast<int16_t*>(bytes)[0];
		ear.right = reinterpret_cast<int16_t*>(bytes)[1];
		++ear.buffers;
	};
	Mix_SetPostMix(listen, this);
}

MixerEar::~MixerEar()
{
	// The callback holds a pointer to this object and must be gone before the object is.
	Mix_SetPostMix(nullptr, nullptr);
	Mixer::Close();
}

bool MixerEar::Hears(float leftShare, float rightShare) const
{
	const auto near = [](int level, float share) { return std::abs(float(level) / kLoudness - share) < 0.02f; };
	const int before = buffers;
	// The first new buffer may have been begun before the call, so it takes a second one.
	return PollUntil([&] { return buffers > before + 1 && near(left, leftShare) && near(right, rightShare); });
}

bool MixerEar::HearsSomething() const
{
	const int before = buffers;
	return PollUntil([&] { return buffers > before + 1 && std::abs(left) > 500; });
}
