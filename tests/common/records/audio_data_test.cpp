/*
 * Checks when a voice line counts as purchased and how audio records are sorted into music and
 * sounds. Ownership comes either from a list passed in or from a hook shared by all records, and
 * the lists are built from a data store.
 */
#include "common/records/audio_data.h"

#include "engine/content/data_store.h"
#include "support/support.h"

namespace {

TEST(AudioData, IsPurchasedOnlyForItsOwnVoicePack)
{
	constexpr CosmeticId kPack = CosmeticId::AltVoiceHarrow01;
	constexpr CosmeticId kOther = CosmeticId::AltVoiceLunet01;
	const std::vector everything = {kPack, kOther, CosmeticId::NoCosmetic};
	AudioData standard;
	AudioData line;
	line.cosmeticId = kPack;

	EXPECT_TRUE(line.IsPurchased(kPack, everything));
	EXPECT_FALSE(line.IsPurchased(kOther, everything));
	EXPECT_FALSE(line.IsPurchased(kPack, std::vector{kOther}));
	// A record without a voice pack does not count as purchased, even when NoCosmetic is among the
	// owned items.
	EXPECT_FALSE(standard.IsPurchased(CosmeticId::NoCosmetic, everything));

	EXPECT_FALSE(line.IsPurchased(kPack)) << "nobody is signed in";
	// The form without a list asks this hook.
	AudioData::playerOwnsCosmetic = [](CosmeticId) { return true; };
	EXPECT_TRUE(line.IsPurchased(kPack));
	EXPECT_FALSE(standard.IsPurchased(CosmeticId::NoCosmetic));
}

TEST(AudioDataList, KeepsMusicApartFromSounds)
{
	DataStore store;
	store.LoadText(R"({
		"Click": {"kind": "Audio", "uniqueId": 4, "audioClips": "click.wav"},
		"Waltz": {"kind": "Audio", "uniqueId": 5, "audioType": "Music"}
	})");
	const AudioDataList list = AudioDataList::Of(store);

	EXPECT_EQ(list.GetSoundAudioDataFromId(4)->audioClips, std::vector{AudioClipReference("click.wav")});
	EXPECT_EQ(list.GetMusicAudioDataFromName("Waltz")->uniqueId, 5);
	// Looking in the wrong group gives null, although the record exists.
	EXPECT_EQ(list.GetSoundAudioDataFromName("Waltz"), nullptr);
	EXPECT_EQ(list.GetMusicAudioDataFromId(4), nullptr);
}

} // namespace
