#pragma once

#include "common/records/asset_references.h"
#include "engine/sound/audio_source.h"
#include "engine/ui/canvas_group.h"

// Plays a film on its object.
class VideoPlayer : public Component {
public:
	// Ends in onPrepared or in onError, perhaps inside the call.
	virtual void Prepare() = 0;
	virtual void Play() = 0;
	virtual void Stop() = 0;

	virtual bool IsPrepared() const = 0;
	virtual bool IsPlaying() const = 0;

	// In seconds from the start.
	virtual double Time() const = 0;

	// For all of its sound.
	virtual void SetSound(float volume, bool mute) = 0;
	virtual void SetAlpha(float alpha) = 0;

	std::string url;

	Event<> onPrepared;
	Event<> onEnd;
	Event<const std::string&> onError;

	FIELDS(url)
};

// A film that the engine draws itself. The url names a template, whose animator begins when it is shown.
class AnimationPlayer : public VideoPlayer {
public:
	void Prepare() override { Load(); }
	void Play() override;
	void Stop() override;
	bool IsPrepared() const override { return film != nullptr; }
	bool IsPlaying() const override { return playing; }
	double Time() const override { return time; }
	void SetSound(float volume, bool mute) override;
	void SetAlpha(float alpha) override { screen->alpha = alpha; }

	float seconds = 0;
	AudioClipReference soundTrack;
	Ref<CanvasGroup> screen;
	Ref<AudioSource> speaker;

	FIELDS_WITH_BASE(VideoPlayer, seconds, soundTrack, screen, speaker)

protected:
	void OnUpdate() override;

private:
	Task<> Load();

	Ref<SceneObject> film;
	double time = 0;
	bool playing = false;
};
