/*
 * Checks typed preference objects against the key store beneath them, by writing through one and
 * reading through the other.
 */
#include "engine/system/preferences.h"
#include "spare/tools/player_prefs.h"

#include <gtest/gtest.h>

namespace {

TEST(PlayerPrefs, EachKindIsOnDiskWhenItsWriteReturns)
{
	PlayerPrefInt volume("volume", 7);
	EXPECT_EQ(volume.Value(), 7);
	EXPECT_FALSE(volume.Exists());
	// 7 is already the value in use, as the default, so this must be written because the key is
	// missing.
	volume.SetValue(7);
	PlayerPrefBool("hints").SetValue(true);
	PlayerPrefFloat("speed").SetValue(1.5f);
	PlayerPrefString("name").SetValue("Ann");

	Preferences::Reload();
	EXPECT_EQ(PlayerPrefInt("volume").Value(), 7);
	EXPECT_EQ(Preferences::GetInt("hints"), 1);
	EXPECT_EQ(PlayerPrefFloat("speed").Value(), 1.5f);
	EXPECT_EQ(PlayerPrefString("name").Value(), "Ann");
}

TEST(PlayerPrefs, AFlagIsAnyIntegerAboveZero)
{
	// The default is the opposite of the expected flag, so a right answer can only come from the
	// stored integer.
	for (const auto& [stored, flag] : {std::pair(5, true), {0, false}, {-1, false}}) {
		Preferences::SetInt("hints", stored);
		EXPECT_EQ(PlayerPrefBool("hints", !flag).Value(), flag) << stored;
	}
}

TEST(PlayerPrefs, ReadsOnceAndWritesTheSameValueOnlyWhenTheKeyIsGone)
{
	// NaN is unequal even to itself, so a plain comparison would take the second SetValue for a
	// change and overwrite the 9.
	for (const float value : {2.0f, std::numeric_limits<float>::quiet_NaN()}) {
		PlayerPrefFloat speed("speed");
		speed.SetValue(value);
		Preferences::SetFloat("speed", 9);
		EXPECT_NE(speed.Value(), 9);
		speed.SetValue(value);
		EXPECT_EQ(Preferences::GetFloat("speed"), 9);

		Preferences::DeleteKey("speed");
		speed.SetValue(value);
		EXPECT_TRUE(speed.Exists());
	}
}

} // namespace
