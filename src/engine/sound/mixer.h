#pragma once

#include "engine/core/task.h"
#include "engine/sound/audio_clip.h"

// The sound device. While it is closed the game is silent, and otherwise behaves the same.
namespace Mixer {

// False, with a warning in the log, when there is no device.
bool Open();
void Close();
bool IsOpen();

} // namespace Mixer

// One clip sounding on the mixer, until it ends or the voice is destroyed.
class Voice {
public:
	// The volume runs from 0 to 1, the pan from -1 (left) to 1.
	struct Level {
		bool operator==(const Level&) const = default;

		float volume = 1;
		float pan = 0;
	};

	// Null when the mixer is closed or full, or cannot decode the clip.
	static std::unique_ptr<Voice> Start(std::shared_ptr<AudioClip> clip, bool loop, Level level);

	// Decodes the clip on a worker, so that its first play holds up no frame. Nothing while the mixer is closed.
	static Task<> DecodeAhead(std::shared_ptr<AudioClip> clip);

	Voice(const Voice&) = delete;
	~Voice();

	void SetLevel(Level newLevel);

	const bool loops;

private:
	Voice(std::shared_ptr<AudioClip> clip, bool loops) : loops(loops), clip(std::move(clip)) {}
	friend void Mixer::Close();

	bool StartStream();
	bool StartOnChannel();
	void ApplyLevel() const;
	void Halt();

	std::shared_ptr<AudioClip> clip;
	Level level;
	int channel = -1;
};
