/*
 * Reads a library of typed asset entries from JSON, checks lookup and typed access, and splits an
 * asset's name from its type.
 */
#include "spare/tools/asset_library.h"

#include <gtest/gtest.h>

namespace {

TEST(AssetLibrary, FindsEntriesAndKnowsTheirTypes)
{
	const auto library = FromJsonText<AssetLibrary<int>>(R"({"groups": [
		{"entries": [{"guidRef": "crate", "type": "Template"}]}, {"entries": [{"guidRef": "a.svg", "type": "Sprite", "flags": 4}, {}]}]})");
	EXPECT_EQ(library.FindEntry(SpriteReference("a.svg"))->flags, 4);
	// An empty reference finds nothing, even though the library holds an entry without a guid.
	EXPECT_FALSE(library.FindEntry(SpriteReference()));
	EXPECT_EQ(library.AllEntries().front()->AsTemplate(), TemplateReference("crate"));
	EXPECT_THROW(library.AllEntries().front()->AsSprite(), std::logic_error);
	// A guid may occur only once, and a repeat already fails while the library is being read.
	EXPECT_THROW(
		FromJsonText<AssetLibrary<int>>(R"({"groups": [{"entries": [{"guidRef": "a"}, {"guidRef": "a"}]}]})"), JsonError);
}

TEST(AssetLibrary, AnAssetsNameFollowsTheFirstComma)
{
	// Only the first comma separates, so later ones stay in the name. Without a comma there is no
	// name at all.
	EXPECT_EQ(AssetName("Sprite,crate,old"), "crate,old");
	EXPECT_EQ(AssetName("crate"), std::nullopt);
	EXPECT_EQ(AssetName(""), std::nullopt);
}

} // namespace
