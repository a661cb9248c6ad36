/*
 * Reads a listing of downloadable files with its versions, and takes variant names from bundle
 * names.
 */
#include "spare/tools/content_listing.h"

#include <gtest/gtest.h>

namespace {

TEST(ContentListing, ReadsItsOwnFilesAndThoseOfEachVersion)
{
	auto listing = FromJsonText<DlcModel>(R"({"files": [{"Key": "cards.hd", "Size": 12}],
		"versions": {"1.2": {"manifest": {"bundles": {"cards": {"hash": "ab", "crc": 4294967295}}}}}})");
	EXPECT_EQ(listing.files.at(0).Size, 12);
	// This is the highest 32-bit unsigned value, so a signed 32-bit field could not hold it.
	EXPECT_EQ(listing.versions["1.2"].manifest.bundles["cards"].crc, 4294967295u);
}

TEST(ContentListing, AVariantIsWhatFollowsTheLastDot)
{
	EXPECT_EQ(AssetBundleUtilities::GetVariantNameFromBundle("cards.hd.low"), "low");
	// A name without a dot has no variant, which differs from an empty one.
	EXPECT_EQ(AssetBundleUtilities::GetVariantNameFromBundle("cards"), std::nullopt);
}

} // namespace
