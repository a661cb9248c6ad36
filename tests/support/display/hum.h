#pragma once

// For tests that listen to the real mixer.

#include <atomic>
#include <string>

// A WAV file that holds one level throughout, so that the mixer's output shows the volume.
std::string HumFile(float seconds);

// Opens the mixer on a device that plays to nobody, and listens to it.
class MixerEar {
public:
	MixerEar();
	~MixerEar();

	// Waits until each side is at that share of a hum's level; false when that does not happen.
	bool Hears(float leftShare, float rightShare) const;

	// The same, for any sound that is more than faint.
	bool HearsSomething() const;

private:
	std::atomic<int> left = 0, right = 0, buffers = 0;
};
