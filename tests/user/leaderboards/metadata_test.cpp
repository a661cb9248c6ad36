/*
 * Tests the text form of leaderboard metadata, where semicolons part the entries and the first
 * comma ends the key. The builder is tested first, then the typed metadata on top of that form.
 * The builder throws on a repeated key, while the typed reading falls back to defaults.
 */
#include "settings/leaderboard_metadata.h"
#include "support/support.h"

#include <gmock/gmock.h>

using Metadata = BossBattleLeaderboardMetadata;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

TEST(MetadataBuilder, KeepsEntriesInOrderAndDropsEmptyOnes)
{
	MetadataBuilder builder("a;b,c,d;;e,;f,1");
	EXPECT_EQ(builder.Get("b"), "c,d");
	// An entry with a comma but no value is found as empty text; "a", without a comma, is not an
	// entry.
	EXPECT_EQ(builder.Get("e"), "");
	EXPECT_EQ(builder.Get("a"), std::nullopt);

	builder.Set("b", -4);
	// A value of 0 keeps the entry out of the text, while -4 is written in b's old place.
	builder.Set("e", 0);
	EXPECT_EQ(builder.ToString(), "b,-4;f,1");
	EXPECT_EQ(MetadataBuilder().ToString(), std::nullopt);
	EXPECT_THROW(builder.Set("", 1), std::invalid_argument);
	EXPECT_THROW(MetadataBuilder("ts,1;ts,2"), std::invalid_argument);
}

TEST(LeaderboardMetadata, TheTimeStampIsReadFromEitherForm)
{
	EXPECT_EQ(Metadata::GetTimeStamp("av,1;ts,250"), 250);
	EXPECT_EQ(Metadata::GetTimeStamp("ts,0"), 0);
	EXPECT_EQ(Metadata::GetTimeStamp(R"(  {"timeStamp": 250})"), 250);
	// A time stamp of 0 counts in the list form, as above, but in JSON it means that there is
	// none.
	for (const char* text : {"", " ", "ts,abc", "av,1", "ts,1;ts,2", "{", "{}", R"({"timeStamp": 0})", R"({"timeStamp": []})"})
		EXPECT_EQ(Metadata::GetTimeStamp(text), Metadata::kNoTimeStamp) << text;
}

TEST(LeaderboardMetadata, WhatIsWrittenIsReadBack)
{
	Metadata metadata = {.avatarId = CosmeticId::AvatarHarrowThink, .medals = {{5, 2}, {7, 1}}};
	// The stamp is in whole milliseconds and is cut, not rounded: 250,900 microseconds become 250.
	metadata.SetDate(DateTime::FromUnixTime(250'900us));
	ASSERT_EQ(metadata.Write(), "av,13;ts,250;medals,5:2#7:1");

	EXPECT_EQ(Metadata::Read(metadata.Write()).Write(), metadata.Write());
	EXPECT_EQ((Metadata{{.timeStamp = 9}, CosmeticId::NoCosmetic}).Write(), "ts,9");
}

TEST(LeaderboardMetadata, WhatCannotBeReadKeepsItsDefault)
{
	// The third would be an avatar if it were cut to the width of an id.
	for (const char* text : {"av,21", "av,x", "av,65549", "av,13;av,13", "medals,#"}) {
		// 65549 is 65536 + 13, so 16 bits would keep 13, the id of AvatarHarrowThink.
		EXPECT_EQ(Metadata::Read(text).avatarId, CosmeticId::AvatarBaseScout) << text;
		EXPECT_THAT(Metadata::Read(text).medals, IsEmpty()) << text;
	}
	// Medals are dropped one by one: x:1 and 8:8 go, and the entries around them stay.
	EXPECT_THAT(Metadata::Read("medals,5:2#x:1#7:3#8:8").medals, ElementsAre(MedalCountData{5, 2}, MedalCountData{7, 3}));
}

} // namespace
