/*
 * Plays a film made from a template together with a sound track, and keeps its own clock to tell
 * when it ends. Load must bring the film before IsPrepared is true; OnUpdate then counts from Play
 * until the given seconds are over.
 */
#include "app/splash/video_player.h"

#include "common/assets/resource_loader.h"

Task<> AnimationPlayer::Load()
{
	screen->Object().SetActive(false);
	try {
		speaker->clip = co_await ResourceLoader::LoadAsync(soundTrack).GetTask();
		if (Exists())
			film = co_await ResourceLoader::InstantiateAsync(TemplateReference(url), &screen->Object());
	} catch (const AssetError& error) {
		onError(error.what());
	}
	// After a failed load the film is still null, so onError is not followed by onPrepared.
	if (film)
		onPrepared();
}

void AnimationPlayer::Play()
{
	playing = true;
	screen->Object().SetActive(true);
	speaker->Play();
}

void AnimationPlayer::Stop()
{
	playing = false;
	screen->Object().SetActive(false);
	speaker->Stop();
}

void AnimationPlayer::SetSound(float volume, bool mute)
{
	speaker->volume = volume;
	speaker->mute = mute;
}

// The last picture stays after the end.
void AnimationPlayer::OnUpdate()
{
	if (!playing)
		return;
	time += Clock::DeltaTime();
	if (time < seconds)
		return;
	playing = false;
	onEnd();
}

REGISTER_KINDS(AnimationPlayer);
