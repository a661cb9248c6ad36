/*
 * Gives audio tests a sound manager that works on generated clips and a small set of records
 * instead of the shipped ones. The constructor writes the clips, installs the chosen store and
 * loads the records; Start then builds the manager from them, and the helpers read its slots to
 * tell what is playing. EitherStore does both steps and runs its tests once with each store.
 */
#pragma once

#include "audio/audio.h"
#include "common/assets/test_assets.h"
#include "engine/content/data_store.h"
#include "support/display/fixture.h"
#include "support/display/hum.h"

// The sound manager over a few entries of its own. A clip's name says how many seconds it lasts.
class AudioFixture : public DisplayTest {
protected:
	// The delayed store takes 3 frames for a clip, and 90 for slow6.wav.
	explicit AudioFixture(AssetStore store = AssetStore::Packaged)
	{
		// Whole seconds, so that Track can tell the pieces apart by their length alone.
		for (const int seconds : {1, 2, 3, 4, 5})
			assets.Write(std::to_string(seconds) + ".wav", HumFile(float(seconds)));
		assets.Write("slow6.wav", HumFile(6));
		// Exists but holds no audio, unlike missing.wav, which is never written.
		assets.Write("broken.wav", "no sound");
		assets.Write("dawn.wav", HalfSilent(HumFile(30)));
		assets.Install(store, {{"slow6.wav", 90}});
		// An entry takes over what it does not set itself from the one it extends. Second so has
		// the three clips of Any, and its trackNumber 1, counted from 0, picks 2.wav; the 3 of
		// Beyond lies past the end.
		records.LoadText(R"({
			"@Fx": {"kind": "Audio", "audioClips": "1.wav"},
			"Click": {"extends": "@Fx", "uniqueId": 7},
			"Hum": {"extends": "@Fx", "volume": 0.8, "looping": true},
			"Late": {"extends": "@Fx", "delay": 0.5},
			"Rare": {"extends": "@Fx", "playChance": 0.25},
			"Resting": {"extends": "@Fx", "limitTimer": 10},
			"Any": {"extends": "@Fx", "audioClips": ["1.wav", "2.wav", "3.wav"]},
			"Second": {"extends": "Any", "trackNumber": 1},
			"Beyond": {"extends": "Any", "trackNumber": 3},
			"Clipless": {"kind": "Audio"},
			"Unaddressed": {"extends": "@Fx", "audioClips": [""]},
			"Missing": {"extends": "@Fx", "audioClips": "missing.wav"},
			"Broken": {"extends": "@Fx", "audioClips": "broken.wav"},
			"Greeting": {"extends": "@Fx", "audioType": "Voice", "volume": 0.6, "looping": true},
			"PackGreeting": {"extends": "Greeting", "audioClips": "2.wav", "cosmeticId": "AltVoiceHarrow01"},

			"@Music": {"kind": "Audio", "audioType": "Music"},
			"Three": {"extends": "@Music", "audioClips": "3.wav"},
			"Four": {"extends": "@Music", "audioClips": "4.wav"},
			"Five": {"extends": "@Music", "audioClips": "5.wav"},
			"Slow": {"extends": "@Music", "audioClips": "slow6.wav"},
			"Jingle": {"extends": "@Music", "audioClips": "1.wav"},
			"Lost": {"extends": "@Music", "audioClips": "missing.wav"},
			"Theme": {"extends": "@Music", "audioClips": "2.wav", "volume": 0.8, "looping": true},
			"Dawn": {"extends": "@Music", "audioClips": "dawn.wav", "looping": true}
		})");
		records.Install();
	}

	// Kept out of the constructor, so a test can prepare things before the manager exists.
	void Start() { root = Audio::Init(AudioDataList::Of(records)); }
	// Five frames cover the 3 that the delayed store needs for a clip, but not the 90 of
	// slow6.wav.
	void AwaitLoads() { Step(5); }

	const AudioData* Entry(std::string_view name) const { return &records.Get<AudioData>(name); }
	static AudioSource& Slot(int number) { return Find<AudioSource>("Sound Slot " + std::to_string(number)); }
	static AudioSource& Music() { return Find<AudioSource>("Music Slot"); }

	// The length of the piece that is playing, or 0.
	static int Track() { return Music().IsPlaying() ? int(Music().clip->length) : 0; }

	int SoundsPlaying() const
	{
		// Counts all playing sources below the root and takes the music off again: with music and
		// two sounds that is 3 - 1 = 2.
		return int(std::ranges::count_if(root->FindAllBelow<AudioSource>(), &AudioSource::IsPlaying)) - Music().IsPlaying();
	}

	static std::string HalfSilent(std::string wav)
	{
		// The first 64 bytes stay, so the file can still be read as a clip. From there to the
		// middle all is zeroed, which leaves a clip of 30 seconds silent for about 15. The file
		// must be at least 128 bytes long, or the range would run backwards.
		constexpr size_t kHeader = 64;
		std::fill(wav.begin() + kHeader, wav.begin() + std::ptrdiff_t(wav.size() / 2), '\0');
		return wav;
	}

	TestAssets assets;
	DataStore records;
	Ref<SceneObject> root;
};

// A started manager, once with each store.
class EitherStore : public AudioFixture, public testing::WithParamInterface<AssetStore> {
protected:
	// The test framework sets the parameter before it builds the fixture, so the constructor may
	// already read it.
	EitherStore() : AudioFixture(GetParam()) { Start(); }
};

// The empty first argument gives the suite no prefix, and the last one names each test after its
// store.
#define WITH_EITHER_STORE(Suite) \
	INSTANTIATE_TEST_SUITE_P( \
		, Suite, testing::Values(AssetStore::Packaged, AssetStore::Delayed), testing::PrintToStringParamName())
