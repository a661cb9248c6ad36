/*
 * Checks sound effects and voices from the request to what the mixer puts out, together with their
 * limits, volumes and saved settings. SoundsTest runs on either store and awaits the loads before
 * it looks at the slots, while the AudioTest cases call Start themselves and find a sound in its
 * slot at once. Slots count from 1 and fill in the order of the plays, so the tests tell sounds
 * apart by slot number. The settings belong to Audio and not to a single sound, so a change
 * reaches sounds that already play.
 */
#include "audio/audio_fixture.h"
#include "engine/sound/sound_device.h"
#include "engine/system/preferences.h"

#include <set>

namespace {

using Audio::AudioType;
using SoundsTest = EitherStore;
using AudioTest = AudioFixture;

WITH_EITHER_STORE(SoundsTest);

TEST_P(SoundsTest, TakesTheFirstFreeSlotAndCutsNothingOff)
{
	Audio::Play("Late", {}, 1);
	Audio::Play(7, {0, 2, 0}, 2);
	// With the two above this makes 51 plays for 50 slots, so the one with id 51 is dropped.
	for (Audio::AudioId id = 3; id <= 51; ++id)
		Audio::Play("Hum", {}, id);
	AwaitLoads();
	EXPECT_EQ(SoundsPlaying(), 50);
	EXPECT_EQ(Audio::GetAudioSource(50), &Slot(50));
	EXPECT_EQ(Audio::GetAudioClip(51), nullptr);
	EXPECT_EQ(Audio::GetAudioClip(1), Audio::GetAudioClip(2)) << "a clip is loaded once";
	EXPECT_EQ(Slot(1).spatialBlend, 0);
	// 0.5 * 0.8125 = 0.40625: a quarter of the level does not depend on the position, the rest is
	// heard at 0.75 from there.
	EXPECT_FLOAT_EQ(Slot(2).HeardLevel().volume, 0.5f * (0.25f + 0.75f * 0.75f));

	// The first began half a second late.
	Wait(1100ms);
	Audio::Play("Click", {}, 52);
	EXPECT_EQ(Audio::GetAudioSource(52), &Slot(2));
	// The play before in this slot had a position, and nothing of it may stick to the click.
	EXPECT_EQ(Slot(2).spatialBlend, 0);
	Wait(500ms);
	EXPECT_FALSE(Slot(1).IsPlaying());
}

TEST_P(SoundsTest, WhatCannotBePlayedIsDropped)
{
	const LogCapture log;
	// The second round repeats each failure, yet broken.wav is reported only once.
	for (int round = 0; round < 2; ++round) {
		for (const char* name : {"Unknown", "Three", "Clipless", "Unaddressed", "Beyond", "Missing", "Broken"})
			Audio::Play(name);
		Audio::Play(12345);
		Audio::PlayFromAudioData(nullptr);
		AwaitLoads();
	}
	EXPECT_EQ(SoundsPlaying(), 0);
	EXPECT_EQ(log.Count("broken.wav"), 1);
	EXPECT_TRUE(log.Messages(LogSeverity::Exception).empty());
}

TEST_P(SoundsTest, StoppingReachesPlaysThatAreStillLoading)
{
	Audio::Play("Hum");
	for (const Audio::AudioId id : {1, 2, 3})
		Audio::Play("Hum", {}, id);
	// Cancels the load of id 1. The two calls with kNoAudioId must not take the Hum without an id
	// for a match, so three of the four are left.
	Audio::StopSound(1);
	Audio::StopSound(Audio::kNoAudioId);
	Audio::StopSoundLoop(Audio::kNoAudioId);
	AwaitLoads();
	EXPECT_EQ(SoundsPlaying(), 3);
	EXPECT_TRUE(Slot(1).loop);

	Audio::StopSoundLoop(2);
	EXPECT_FALSE(Audio::GetAudioSource(2)->IsPlaying() || Audio::GetAudioSource(2)->loop);
	EXPECT_EQ(SoundsPlaying(), 2);

	Audio::Play("Second");
	Audio::StopSounds();
	AwaitLoads();
	EXPECT_EQ(SoundsPlaying(), 0);
}

TEST_P(SoundsTest, VolumesAndMutesReachTheirOwnKindAndDoNotCompound)
{
	Audio::MuteVoice(true);
	Audio::Play("Hum");
	Audio::Play("Greeting");
	AwaitLoads();
	const auto heard = [] { return std::pair(Slot(1).HeardLevel().volume, Slot(2).HeardLevel().volume); };
	// Both settings start at 0.5, so Hum with its 0.8 gives 0.4. Greeting would give 0.3, but the
	// mute was set before it began and still holds.
	EXPECT_EQ(heard(), std::pair(0.4f, 0.f));

	Audio::MuteVoice(false);
	Audio::MuteSound(true);
	EXPECT_EQ(heard(), std::pair(0.f, 0.3f));

	Audio::MuteSound(false);
	// Passes through 0 on purpose: each level is worked out anew from the entry's 0.8, so 0.25
	// gives 0.2. Scaling the current level would leave it at 0 for good.
	for (const float volume : {0.5f, 0.f, 0.25f})
		Audio::SetSoundVolume(volume, AudioType::Fx);
	EXPECT_EQ(heard(), std::pair(0.2f, 0.3f));
	Audio::SetSoundVolume(1, AudioType::Voice);
	EXPECT_EQ(heard(), std::pair(0.2f, 0.6f));

	Audio::PlayClick();
	EXPECT_EQ(Slot(3).volume, 0.25f);

	Audio::SoundVolume.Set(1);
	Audio::MuteSound(false);
	EXPECT_EQ(heard(), std::pair(0.8f, 0.6f)) << "a mute applies the stored volume";
}

TEST_P(SoundsTest, AnEntryRestsForItsLimitAndOneUpdateMore)
{
	// Asks twice within one update. The result is 2 without the limiter, 1 if the entry is free,
	// and 0 if it still rests.
	const auto playsHeard = [this](const char* name) {
		Audio::StopSounds();
		Audio::Play(name);
		Audio::Play(name);
		AwaitLoads();
		return SoundsPlaying();
	};
	EXPECT_EQ(playsHeard("Second"), 2) << "the limiter is off until its first update";
	Audio::UpdateAudioLimiter();
	EXPECT_EQ(playsHeard("Resting"), 1);
	EXPECT_EQ(playsHeard("Click"), 1);
	// Resting is asked for at each update and refused ten times, then heard at the eleventh. So a
	// refused play does not prolong the rest.
	for (int update = 1; update <= 11; ++update) {
		Audio::UpdateAudioLimiter();
		EXPECT_EQ(playsHeard("Click"), 1);
		EXPECT_EQ(playsHeard("Resting"), update == 11) << update;
	}
	Audio::ClearAudioLimiters();
	EXPECT_EQ(playsHeard("Resting"), 2);
}

TEST_P(SoundsTest, AnEffectIsSofterWhileItStillSounds)
{
	for (const char* name : {"Hum", "Hum", "Late", "Greeting", "Greeting"})
		Audio::Play(name);
	AwaitLoads();
	// Only the second Hum is softened. Late is another entry and keeps its full 0.5, and the two
	// Greetings are voices, which stay equal.
	EXPECT_LT(Slot(2).volume, 0.8f * Slot(1).volume);
	EXPECT_EQ(Slot(3).volume, 0.5f);
	EXPECT_EQ(Slot(4).volume, Slot(5).volume);

	// A new volume has to keep the softening of the second Hum, not reset both to the same level.
	const float share = Slot(2).volume / Slot(1).volume;
	Audio::SetSoundVolume(1, AudioType::Fx);
	EXPECT_FLOAT_EQ(Slot(2).volume / Slot(1).volume, share);

	Audio::StopSounds();
	// With nothing sounding any more, Hum is back at its own 0.8, now at a setting of 1.
	Audio::Play("Hum");
	AwaitLoads();
	EXPECT_EQ(Slot(1).volume, 0.8f);
}

TEST_P(SoundsTest, OutlivesScenesAndIsSilentOnceDestroyed)
{
	Audio::Play("Hum");
	// Changes the scene while Hum is still loading.
	LoadObjects("");
	AwaitLoads();
	EXPECT_EQ(SoundsPlaying(), 1);

	Audio::Play("Second");
	Audio::PlayMusicFromPlaylist({Entry("Three")});
	// Comes while Second and the playlist are still loading. The wait below gives them time to
	// arrive, and they must not bring back a source.
	Audio::DestroyAudio();
	Audio::PlayClick();
	Audio::FadeMusic();
	Wait(3s);
	EXPECT_TRUE(Scenes::FindAll<AudioSource>().empty());
	EXPECT_EQ(Audio::Init({}), nullptr);
}

TEST_F(AudioTest, DrawsForTheChanceAndTheClip)
{
	Start();
	int heard = 0;
	std::set<float> any, second;
	for (int i = 0; i < 200; ++i) {
		Audio::Play("Any");
		Audio::Play("Second");
		// Comes last, so that a Rare which is not drawn does not shift the slots of the other two.
		Audio::Play("Rare");
		any.insert(Slot(1).clip->length);
		second.insert(Slot(2).clip->length);
		heard += Slot(3).IsPlaying();
		Audio::StopSounds();
	}
	EXPECT_EQ(any, (std::set<float>{1, 2, 3}));
	EXPECT_EQ(second, std::set<float>{2});
	// A chance of one in four gives 50 of 200 with a standard deviation of about 6, so 20 leaves
	// more than three of them on either side.
	EXPECT_NEAR(heard, 50, 20);
}

TEST_F(AudioTest, ALineOfAVoicePackNeedsThePack)
{
	Start();
	// The clip of Greeting lasts one second and that of PackGreeting two, so the length shows
	// which line was played.
	const VoiceLines lines = {Entry("Greeting"), Entry("PackGreeting"), Entry("Greeting"), nullptr};
	const std::vector<CosmeticId> none, pack = {CosmeticId::AltVoiceHarrow01};
	const struct {
		int asked;
		std::optional<std::span<const CosmeticId>> active;
		bool owned;
		int played;
	} cases[] = {{1, pack, false, 1}, {1, none, true, 0}, {1, std::nullopt, true, 1}, {1, std::nullopt, false, 0},
		{2, pack, true, 0}, {3, pack, true, 0}, {4, pack, true, 0}};
	// A given list of active cosmetics decides alone, and ownership counts only without one. Index
	// 2 repeats the first entry, 3 is null and 4 lies past the end: all three give 0.
	for (const auto& each : cases) {
		SCOPED_TRACE(&each - cases);
		AudioData::playerOwnsCosmetic = [owned = each.owned](CosmeticId) { return owned; };
		EXPECT_EQ(Audio::PlayFromAudioDataList(lines, {}, 9, each.asked, each.active), each.played);
		EXPECT_EQ(Slot(1).clip->length, 1 + each.played);
		Audio::StopSounds();
	}

	// The last case left playerOwnsCosmetic answering yes, so the draw may take the pack's line as
	// well.
	std::set<int> drawn;
	for (int i = 0; i < 40; ++i)
		drawn.insert(Audio::PlayFromAudioDataList(lines));
	EXPECT_EQ(drawn, (std::set{0, 1}));
	EXPECT_EQ(Audio::PlayFromAudioDataList({}), -1);
}

TEST_F(AudioTest, SettingsAreReadOnceAndSavedOnlyWhenChanged)
{
	Preferences::SetFloat("Voice Volume", 0.9f);
	Preferences::SetInt("Sound Muted", 2);
	Preferences::SetInt("Music Muted", 1);
	EXPECT_EQ(Audio::VoiceVolume.Get(), 0.9f);
	EXPECT_FALSE(Audio::SoundMuted.Get());
	// Comes after the first read, so it goes unseen, and the save below writes 0.9 over it.
	Preferences::SetFloat("Voice Volume", 0.1f);

	Audio::SoundVolume.Set(0.5f);
	Audio::SetMusicVolume(0.2f);
	Audio::SaveAudioPrefs();
	EXPECT_FALSE(Preferences::HasKey("Sound Volume")) << "one was no change, and the other came before Init";

	// A single real change makes the save write all the keys. Sound Muted was 2, which reads as
	// not muted, and is therefore saved as 0.
	Audio::MuteOpponentEmotes(true);
	Audio::SaveAudioPrefs();
	Preferences::Reload();
	for (const auto& [key, volume] : {std::pair("Sound Volume", 0.5f), {"Voice Volume", 0.9f}, {"Music Volume", 0.5f}})
		EXPECT_EQ(Preferences::GetFloat(key), volume) << key;
	for (const auto& [key, muted] : {std::pair("Sound Muted", 0), {"Voice Muted", 0}, {"Music Muted", 1}, {"Emote Muted", 1}})
		EXPECT_EQ(Preferences::GetInt(key, -1), muted) << key;

	Start();
	EXPECT_TRUE(Music().mute);
	// Emotes start out heard, although their mute was saved as 1.
	EXPECT_FALSE(Audio::EmotesMuted.Get());
}

TEST_F(AudioTest, IsHeardThroughTheMixer)
{
	const MixerEar ear;
	const auto hears = [&](float share) {
		Step();
		return ear.Hears(share, share);
	};
	Start();
	Audio::SetMusicVolume(1);
	Audio::PlayMusic("Theme");
	EXPECT_TRUE(hears(0.24f));
	Audio::Play("Hum");
	// The mixer adds up the sources: Theme at 0.3 * 0.8 and Hum at 0.8 * 0.5.
	EXPECT_TRUE(hears(0.24f + 0.4f));
	Audio::SetSoundVolume(0.25f, AudioType::Fx);
	EXPECT_TRUE(hears(0.24f + 0.2f));
	Audio::MuteSound(true);
	EXPECT_TRUE(hears(0.24f));

	Audio::FadeMusic();
	Wait(500ms);
	EXPECT_TRUE(hears(0.12f));
	Wait(500ms);
	EXPECT_TRUE(hears(0));
}

TEST_F(AudioTest, MusicGoesOnWhereItWasLeft)
{
	const MixerEar ear;
	Start();
	Audio::SetMusicVolume(1);
	Audio::PlayMusic("Dawn");
	// Carries Dawn past its silent first half, so that its sound tells where it resumes.
	Wait(16s);
	Audio::FadeMusic();
	Wait(2s);
	EXPECT_TRUE(ear.Hears(0, 0));

	// By the mixer's own time the first half would still be silent.
	Audio::PlayMusic("Dawn");
	Wait(1s);
	EXPECT_TRUE(ear.Hears(0.3f, 0.3f));

	Audio::FadeMusic();
	Wait(2s);
	Audio::PlayMusicFromPlaylist({Entry("Dawn")});
	Wait(1s);
	EXPECT_TRUE(ear.Hears(0, 0)) << "a playlist counts on whole pieces";
}

TEST_F(AudioTest, MusicIsBackWithTheSoundDevice)
{
	const MixerEar before;
	Start();
	Audio::SetMusicVolume(1);
	Audio::PlayMusic("Theme");
	Step();
	EXPECT_TRUE(before.Hears(0.24f, 0.24f));

	Mixer::LoseDevice();
	Step();
	EXPECT_FALSE(Mixer::IsOpen());
	Mixer::Update();
	// Listens only from here on, once the update has followed the loss of the device.
	const MixerEar after;
	Wait(1s);
	EXPECT_TRUE(after.Hears(0.24f, 0.24f));
}

} // namespace
