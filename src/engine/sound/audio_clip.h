#pragma once

#include <memory>
#include <stdexcept>
#include <string>

struct Mix_Chunk;

// A sound that cannot be read.
struct SoundError : std::runtime_error {
	using std::runtime_error::runtime_error;
};

// The contents of a WAV or Ogg Vorbis file. Nothing is decoded until a real mixer plays it.
class AudioClip {
public:
	// A file in the content. Throws when it is missing, and SoundError when it is no sound.
	static std::shared_ptr<AudioClip> Load(const std::string& path);

	AudioClip(std::string name, std::string bytes);

	const std::string name;
	const std::string bytes;

	// In seconds.
	const float length;

private:
	friend class Voice;

	std::shared_ptr<Mix_Chunk> decoded;
};
