/*
 * Loads audio components from scene descriptions and checks their effect on the sound manager: the
 * updater that frees the limiter, the volume sliders, the sound of a drag and the events of an
 * animation. Each test runs with the packaged and the delayed store, so frames are stepped before
 * a newly requested clip is expected to play.
 */
#include "audio/audio_components.h"

#include "audio/audio_fixture.h"
#include "engine/animation/animator.h"
#include "engine/ui/slider.h"

namespace {

using AudioComponentsTest = EitherStore;

WITH_EITHER_STORE(AudioComponentsTest);

TEST_P(AudioComponentsTest, TheFirstUpdaterStaysAndDrivesTheLimiter)
{
	LoadObjects(R"({"name": "first", "AudioUpdater": {}})");
	LoadObjects(R"({"name": "second", "AudioUpdater": {}})");
	EXPECT_EQ(AudioUpdater::GetAudioUpdater()->Object().name, "first");
	// The whole second object goes, not just its component.
	EXPECT_EQ(Scenes::FindObject("second"), nullptr);

	// Two clicks in the same frame make one sound. The frames stepped by AwaitLoads let the
	// updater free the limiter, so the next pair adds one more.
	for (const int expected : {1, 2}) {
		Audio::PlayClick();
		Audio::PlayClick();
		AwaitLoads();
		EXPECT_EQ(SoundsPlaying(), expected);
	}
}

TEST_P(AudioComponentsTest, SlidersShowAndSetTheirOwnVolume)
{
	Audio::VoiceVolume.Set(0.9f);
	LoadInterface(R"(
		{"name": "fx", "template": "widgets/volume_slider"},
		{"name": "voice", "template": "widgets/volume_slider", "type": "Voice"},
		{"name": "music", "template": "widgets/volume_slider", "type": "Music"})");
	EXPECT_EQ(Find<Slider>("voice").Value(), 0.9f);

	Find<Slider>("fx").SetValue(0.4f);
	Find<Slider>("voice").SetValue(0.3f);
	Find<Slider>("music").SetValue(0.2f);
	EXPECT_EQ((std::vector{Audio::SoundVolume.Get(), Audio::VoiceVolume.Get(), Audio::MusicVolume.Get()}),
		(std::vector{0.4f, 0.3f, 0.2f}));
	// The slot plays at 0.3 times the setting, here 0.2 * 0.3 = 0.06.
	EXPECT_FLOAT_EQ(Music().volume, 0.06f);
}

TEST_P(AudioComponentsTest, ADraggedSliderSoundsOnceUntilItIsLetGoOrHidden)
{
	LoadInterface(R"({"name": "fx", "template": "widgets/volume_slider", "PlaySoundOnDrag": {"sound": "Hum"}})");
	Click("fx");
	AwaitLoads();
	// A click without a drag leaves nothing sounding, even after its clip has had time to load.
	EXPECT_EQ(SoundsPlaying(), 0);

	player.Press();
	AwaitLoads();
	for (const float right : {100.f, 200.f})
		player.MoveTo(PositionOf("fx") + Vector2{right, 0});
	// Two moves within one drag still make a single sound.
	EXPECT_EQ(SoundsPlaying(), 1);
	EXPECT_EQ(Slot(1).volume, 1);
	player.Release();
	EXPECT_EQ(SoundsPlaying(), 0);

	Hover("fx");
	player.Press();
	// No wait for loading is needed, as the first drag has already loaded the clip.
	EXPECT_EQ(SoundsPlaying(), 1);
	// The button is still held here. Hum loops, so without this stop it would go on after its
	// slider is gone.
	Find("fx").SetActive(false);
	EXPECT_EQ(SoundsPlaying(), 0);
}

TEST_P(AudioComponentsTest, AnimationEventsPlayEntriesAndTheOwnClip)
{
	LoadObjects(R"({"name": "bell", "AudioSource": {}, "AnimationAudio": {"audioSource": ".", "clip": "4.wav"},
		"Animator": {"controller": {"idle": [
			{"event": "PlaySound", "text": "Second", "delay": 0.2}, {"event": "PlaySoundNoInit", "delay": 0.4}]}}})");
	// Muted sounds still run, so they can be counted below.
	Audio::MuteSound(true);
	// Goes past both events, at 0.2 and 0.4 seconds, while the clips they started are still
	// playing.
	Wait(600ms);
	// Counts only the sound from the entry, since the bell's own source does not lie below the
	// manager.
	EXPECT_EQ(SoundsPlaying(), 1);

	const AudioSource& own = Find<AudioSource>("bell");
	ASSERT_TRUE(own.IsPlaying());
	EXPECT_EQ(std::tuple(own.clip->length, own.volume, own.mute), std::tuple(4.f, 0.5f, true));
}

} // namespace
