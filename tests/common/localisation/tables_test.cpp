/*
 * Checks the parts beneath the localisation manager that need no running screen: finding a
 * language from its tags, reading XML tables, shortening resource paths and telling the direction
 * of a text. Each is a plain function from input to result.
 */
#include "common/localisation/language.h"
#include "common/localisation/scripts.h"
#include "common/localisation/table_files.h"
#include "support/support.h"

namespace {

using namespace LanguageEnumUtils;
using namespace LocalizationUtils;
using enum Language;

TEST(LanguageTest, TagsLeadToLanguagesAndBack)
{
	// Case does not matter. A script outranks the country, so zh with tw and Hans is Simplified,
	// and a country without its own variant falls back to the plain language, as fr with be does.
	const std::tuple<const char*, const char*, const char*, Language, const char*> cases[] = {
		{"ES", "Mx", "", Spanish_LATAM, "es-419"},
		{"es", "us", "", Spanish, "es"},
		{"fr", "ca", "", French_Canadian, "fr-CA"},
		{"fr", "be", "", French, "fr"},
		{"pt", "br", "", Portuguese_Brazil, "pt-BR"},
		{"zh", "", "", ChineseSimplified, "zh-Hans"},
		{"zh", "tw", "", ChineseTraditional, "zh-Hant"},
		{"zh", "tw", "Hans", ChineseSimplified, "zh-Hans"},
		{"zh", "cn", "hant", ChineseTraditional, "zh-Hant"},
		{"zh-hant", "", "", ChineseTraditional, "zh-Hant"},
		{"vi", "", "", Vietnamese, "vi"},
		{"nb", "", "", Unknown, ""},
		{"", "", "", Unknown, ""},
	};
	for (const auto& [code, country, variant, language, tag] : cases) {
		EXPECT_EQ(GetLanguageFromBCP47(code, country, variant), language) << code << '-' << country;
		EXPECT_EQ(IETFTag(language), tag);
	}
	EXPECT_EQ(IETFTag(MonkeyCipher), "");
	EXPECT_EQ(Convert(6), ChineseSimplified);
	EXPECT_EQ(Convert(41), ChineseTraditional);
	EXPECT_EQ(Convert(43), Unknown);
}

TEST(TableFilesTest, XmlKeepsInnerTagsAndUnescapesTwice)
{
	// The first "tags" entry wins over the later one. Entries without a key or text are dropped,
	// as are elements not called T. The key shows both rounds of unescaping: a&amp;amp;b becomes
	// a&amp;b and then a&b.
	const TextTable table = ReadTable(R"(<?xml version="1.0"?><Any>
		<Group><T id="tags"><b>Two</b> <i>words</i></T></Group>
		<T id="tags">late</T> <T>no key</T> <T id="empty"/> <Other id="other">x</Other>
		<T id="a&amp;amp;b">&lt;color=#f00&gt;salt &amp;amp; &amp;lt;pepper\nmill</T></Any>)");
	EXPECT_EQ(table, (TextTable{{"tags", "<b>Two</b> <i>words</i>"}, {"a&b", "<color=#f00>salt & <pepper\nmill"}}));
	EXPECT_THROW(ReadTable("<?xml version=\"1.0\"?><T id=\"a\"><b>open</T>"), std::runtime_error);
}

TEST(TableFilesTest, AResourcesAddressLosesItsFolderAndOnlyItsLastExtension)
{
	// The last Resources folder counts, in any case; a path without one stays whole, extension
	// included.
	EXPECT_EQ(ResourcesLocation("Game/Resources/x/RESOURCES/Fonts.asset/Title.asset"), "Fonts.asset/Title");
	EXPECT_EQ(ResourcesLocation("Game/Resources/Texts/en"), "Texts/en");
	EXPECT_EQ(ResourcesLocation("texts/en.csv"), "texts/en.csv");
}

TEST(ScriptsTest, TheFirstLetterOutsideTagsDecidesTheDirection)
{
	for (const char* text : {"نعم", "<b><color=#fff>نعم</color></b> OK", "12 + {0} نعم"})
		EXPECT_TRUE(IsRTLString(text)) << text;
	// Digits and punctuation decide nothing, and letters between angle brackets count as a tag.
	for (const char* text : {"OK نعم", "", "١٢؟", "<نعم>", "ไทย"})
		EXPECT_FALSE(IsRTLString(text)) << text;
}

} // namespace
