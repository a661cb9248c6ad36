#pragma once

#include "engine/scene/scene_object.h"
#include "engine/sound/mixer.h"

// Plays one clip at a time. The clock's real time says when it ends, so it behaves alike with and without a mixer.
// Its settings may be changed while it plays; another clip counts from the next Play.
class AudioSource : public Component {
public:
	// Starts from the beginning, after the delay in seconds. Does nothing without a clip, or while not running.
	void Play(float delay = 0);
	void Stop();

	// Also while it waits for a delayed start.
	bool IsPlaying() const;

	// What reaches the listener now.
	Voice::Level HeardLevel() const;

	std::shared_ptr<AudioClip> clip;
	float volume = 1;
	bool mute = false;
	bool loop = false;

	// How much the position counts, from 0 to 1. That share fades evenly between the two distances.
	float spatialBlend = 0;
	float minDistance = 1;
	float maxDistance = 5;

	FIELDS(volume, mute, loop, spatialBlend, minDistance, maxDistance)

protected:
	void OnLateUpdate() override;
	void OnDisable() override { Stop(); }

private:
	void StartVoiceWhenDue();

	std::shared_ptr<AudioClip> playing;
	std::unique_ptr<Voice> voice;
	bool voiceIsDue = false;

	// In real time; a loop moves the end on with every round.
	double startTime = 0;
	double endTime = 0;
};

// Where the sources are heard from: the last one enabled, and without any the world's origin.
class AudioListener : public Component {
protected:
	void OnEnable() override;
	void OnDisable() override;
};
