/*
 * Checks the way from markup to styled text, from there to shaped clusters and glyphs, and on to
 * lines, carets and selection rectangles. Setting takes a source through all these steps in its
 * constructor and turns the result back into UTF-8, so that expectations can be written as
 * readable strings. Three kinds of position meet here: styles and clusters refer to UTF-16 units,
 * lines and items to clusters, and carets to bytes of UTF-8.
 */
#include "engine/text/text_layout.h"
#include "support/support.h"

#include <set>
#include <unicode/unistr.h>

namespace {

using Lines = std::vector<std::string>;

std::string ToUtf8(std::u16string_view units)
{
	std::string text;
	return icu::UnicodeString(units.data(), int(units.size())).toUTF8String(text);
}

// A text set at size 10 in a box whose top left corner is the origin.
struct Setting {
	Setting(std::string_view source, TextBox box = {.wrap = false})
		: shaped(StyledText::Parse(source, {.fontSize = 10}), Font::Default()), layout(shaped, Sized(box))
	{}

	// Leaves wrap at its default, so that the text breaks at this width.
	Setting(std::string_view source, float width) : Setting(source, {.rect = {.width = width}}) {}

	// The box gets the same size that Parse was given, so shaping and layout agree.
	static TextBox Sized(TextBox box)
	{
		box.fontSize = 10;
		return box;
	}

	std::string TextOf(int begin, int end) const
	{
		// Gives the first unit of a cluster. The index one past the last cluster gives the length
		// of the text, so an end works like a begin.
		const auto unitOf = [&](size_t cluster) {
			return cluster < shaped.clusters.size() ? shaped.clusters[cluster].firstUnit : shaped.text.units.size();
		};
		return ToUtf8(shaped.text.units.substr(unitOf(begin), unitOf(end) - unitOf(begin)));
	}

	Lines AsLines() const
	{
		Lines lines;
		for (const TextLayout::Line& line : layout.lines)
			lines.push_back(TextOf(line.begin, line.end));
		return lines;
	}

	// Sorting by x gives the order seen on screen, which differs from the stored order in
	// right-to-left text.
	std::string FromLeftToRight() const
	{
		auto items = layout.items;
		std::ranges::sort(items, {}, &TextLayout::Item::x);
		std::string text;
		for (const TextLayout::Item& item : items)
			text += TextOf(item.cluster, item.cluster + 1);
		return text;
	}

	uint32_t GlyphOf(int cluster) const { return shaped.GlyphsOf(shaped.clusters[cluster]).back().id; }

	// The order of these two matters: members are initialised as declared, and layout is built
	// from shaped.
	const ShapedText shaped;
	const TextLayout layout;
};

TEST(MarkupTest, TagsNestAndCloseInAnyOrder)
{
	const StyledText text =
		StyledText::Parse(R"(<b>a<color=#ff0000>b<color=blue>c</color></b>d</color><u><link="card 7">e</u>f</link>)"
						  R"(<size=30><alpha=#00>g<size=50%>h<size=+5>i)",
			{.fontSize = 20});
	ASSERT_EQ(text.units, u"abcdefghi");

	// Letters a to i stand at units 0 to 8. Closing b after the inner colour ends bold after c but
	// leaves d red, because only the innermost colour was closed.
	EXPECT_TRUE(text.StyleAt(2).bold && !text.StyleAt(3).bold);
	EXPECT_EQ(text.StyleAt(2).color, (Color{0, 0, 1}));
	EXPECT_EQ(text.StyleAt(3).color, (Color{1, 0, 0}));
	EXPECT_EQ(text.StyleAt(4).color, std::nullopt);
	EXPECT_TRUE(text.StyleAt(4).underline && !text.StyleAt(5).underline);
	EXPECT_EQ(text.StyleAt(8).alpha, 0);
	// Sizes become factors of the font size 20: 30 gives 1.5, 50% gives 0.5, and +5 makes 25,
	// which is 1.25.
	EXPECT_EQ((std::array{text.StyleAt(6).scale, text.StyleAt(7).scale, text.StyleAt(8).scale}), (std::array{1.5f, 0.5f, 1.25f}));
}

TEST(MarkupTest, WhatIsNoTagIsText)
{
	// Unknown tags and tags with a bad value stay visible. A closing tag with nothing open
	// vanishes, both br and a Windows line break become one newline, and a broken byte becomes
	// U+FFFD.
	const std::pair<std::string, std::string> cases[] = {{"1 < 2 <b>and</b> 3 > 2", "1 < 2 and 3 > 2"}, {"<wink><", "<wink><"},
		{"<color=nope><size=><alpha=#0>", "<color=nope><size=><alpha=#0>"}, {"</b>a<br>b\r\n<>", "a\nb\n<>"},
		{"a\xff😀", "a\uFFFD😀"}};
	for (const auto& [source, shown] : cases)
		EXPECT_EQ(ToUtf8(StyledText::Parse(source).units), shown);
	EXPECT_EQ(StyledText::Parse("<b>", {.tags = false}).units, u"<b>");
}

TEST(ShapingTest, EveryScriptHasItsGlyphsInEveryStyle)
{
	for (const std::string tags : {"", "<b>", "<i>", "<b><i>"}) {
		const Setting setting(tags + "Żółć ğ ệ Ёж مرحبا ﻣﺮﺣﺒﺎ น้ำผึ้ง ひらがな カード 한국어 简体 繁體 ★→\u00a0…");
		for (const ShapedText::Cluster& cluster : setting.shaped.clusters) {
			// Glyph 0 is what a font shows for a character it lacks.
			for (const ShapedText::Glyph& glyph : setting.shaped.GlyphsOf(cluster))
				EXPECT_NE(glyph.id, 0) << tags << " unit " << cluster.firstUnit;
		}
	}
}

TEST(ShapingTest, ArabicJoinsAlsoAcrossColoursAndKeepsItsNumbers)
{
	const Setting word("ببب"), coloured("ب<color=red>ب</color>ب");
	// The first, middle, last and lone forms of the letter are four different glyphs.
	EXPECT_EQ(std::set({word.GlyphOf(0), word.GlyphOf(1), word.GlyphOf(2), Setting("ب").GlyphOf(0)}).size(), 4);
	EXPECT_EQ(coloured.GlyphOf(1), word.GlyphOf(1));

	// The letters run from right to left while 12 keeps its digits in order. In the next check the
	// Latin letters come first, so the whole line runs from left to right.
	EXPECT_EQ(Setting("اب 12 جد!").FromLeftToRight(), "!دج 12 با");
	EXPECT_EQ(Setting("OK اب").FromLeftToRight(), "OK با");
}

TEST(ShapingTest, SharedCharactersTakeTheFormOfTheLanguage)
{
	const auto fileOf = [](std::string_view text) { return Setting(text).shaped.clusters.front().face.file; };
	const FontFile* chinese = fileOf("直");
	// The kana after the shared character marks the text as Japanese.
	const FontFile* japanese = fileOf("直す");
	EXPECT_NE(chinese, japanese);
	Font::SetLanguage("ja");
	EXPECT_EQ(fileOf("直"), japanese);
	// A digit that follows kana takes the same face in italics as in upright text.
	EXPECT_EQ(Setting("<i>カ1").shaped.clusters.back().face, Setting("カ1").shaped.clusters.back().face);
	Font::SetLanguage("zh-Hant");
	EXPECT_EQ(fileOf("直す"), chinese);
}

TEST(TextLayoutTest, BreaksLinesAsEachLanguageDoes)
{
	// A line keeps the space or newline it ends with, and a newline at the very end opens an empty
	// line. A word too wide for the box is broken, and even width 0 gets one character on each
	// line. A no-break space holds 1 000 together, and 3 moves down with hits.
	const struct {
		std::string text;
		float width;
		Lines lines;
	} cases[] = {
		{"one two three", 45, {"one two ", "three"}},
		{"a\n\nb\n", 45, {"a\n", "\n", "b\n", ""}},
		{"mmmmm", 20, {"mm", "mm", "m"}},
		{"ab", 0, {"a", "b"}},
		{"x 1\u00a0000", 28, {"x ", "1\u00a0000"}},
		{"敵ヒーローに5ダメージ。", 75, {"敵ヒーローに", "5ダメージ。"}},
		{"登場時：体力を得る。", 55, {"登場時：", "体力を", "得る。"}},
		{"嵐のひょうころ", 55, {"嵐の", "ひょうころ"}},
		{"あとでお試しください。", 85, {"あとで", "お試しください。"}},
		{"報酬を受け取って", 60, {"報酬を", "受け取って"}},
		{"対戦が終了すると、味方として戻る。", 60, {"対戦が", "終了すると、", "味方として", "戻る。"}},
		{"ภาษาไทยง่าย", 27, {"ภาษา", "ไทย", "ง่าย"}},
		{"별이 빛나는", 42, {"별이 ", "빛나는"}},
		{"원숭이 12마리", 46, {"원숭이 ", "12마리"}},
		{"Deal 3 hits", 38, {"Deal ", "3 hits"}},
		{"اب جد", 20, {"اب ", "جد"}},
	};
	for (const auto& [text, width, lines] : cases)
		EXPECT_EQ(Setting(text, width).AsLines(), lines);
}

TEST(TextLayoutTest, ChineseWordsStayWholeUnlessTheDictionaryKnowsBetter)
{
	Font::SetLanguage("zh-Hant");
	// At size 10 a line of 42 holds four of these characters. The middle word has three, so it
	// cannot share a line with either neighbour of two without being broken.
	EXPECT_EQ(Setting("獲得噗靈素傷害", 42).AsLines(), (Lines{"獲得", "噗靈素", "傷害"}));
}

TEST(TextLayoutTest, CentredLinesAreEvenAndKeepTheirNumber)
{
	const std::string text = "aa bb cc dd ee\nff, gg hh";
	// This width just holds four pairs. Filling the first line would leave ee alone on the second,
	// whereas three and two are expected, still in three lines altogether.
	const float width = Setting("aa bb cc dd").layout.size.x;
	EXPECT_EQ(Setting(text, width).AsLines(), (Lines{"aa bb cc ", "dd ee\n", "ff, gg hh"}));
	const TextBox centred = {.rect = {.width = width}, .alignment = TextAlignment::Center};
	EXPECT_EQ(Setting(text, centred).AsLines(), (Lines{"aa bb cc ", "dd ee\n", "ff, gg hh"}));
	EXPECT_EQ(Setting("On aa, bb cc", centred).AsLines(), (Lines{"On aa, ", "bb cc"}));
}

TEST(TextLayoutTest, AlignsAndShrinksIntoItsBox)
{
	const Rect rect = {0, 0, 100, 50};
	const Setting corner(
		"ab  ", {.rect = rect, .alignment = TextAlignment::Right, .verticalAlignment = VerticalAlignment::Bottom});
	// The caret after ab stands on the right edge, so spaces at the end of a line do not count in
	// the alignment. Height 0 is the bottom, because y grows upwards.
	EXPECT_NEAR(corner.layout.CaretAt(2).x, 100, 0.01);
	EXPECT_NEAR(corner.layout.CaretAt(2).y, 0, 0.01);

	const std::string word = "Unabbreviatable";
	const float width = Setting(word).layout.size.x;
	// A word must fit a box of exactly its own measured width and not be broken by rounding.
	EXPECT_EQ(Setting(word, width).AsLines(), Lines{word});

	// Half the width needs half the size, so 10 becomes 5. In the tiny box below, the size stops
	// at the minimum of 8 although the word still does not fit.
	const Setting shrunk(word, {.rect = {0, 0, width / 2, 50}, .minFontSize = 2});
	EXPECT_EQ(shrunk.AsLines(), Lines{word});
	EXPECT_NEAR(shrunk.layout.fontSize, 5, 0.1);
	EXPECT_EQ(Setting(word, {.rect = {0, 0, 1, 1}, .minFontSize = 8}).layout.fontSize, 8);
}

TEST(TextLayoutTest, CaretsAndPointsAgree)
{
	const Setting latin("fié\nЖ😀");
	// Offsets count bytes: é fills 2 to 4, Ж fills 5 to 7 and the emoji ends at 11. Only the
	// boundaries between characters are tried.
	for (const int offset : {0, 1, 2, 4, 5, 7, 11})
		EXPECT_EQ(latin.layout.OffsetAt(latin.layout.CaretAt(offset).Center()), offset);
	// A point far above and to the right belongs to the end of the first line, before its newline.
	EXPECT_EQ(latin.layout.OffsetAt({999, 999}), 4);
	EXPECT_EQ(latin.layout.RectsBetween(1, 7).size(), 2);

	const Setting arabic("ابج");
	// In right-to-left text the caret starts at the right edge and ends at the left.
	EXPECT_NEAR(arabic.layout.CaretAt(0).x, arabic.layout.size.x, 0.01);
	EXPECT_NEAR(arabic.layout.CaretAt(6).x, 0, 0.01);
	EXPECT_EQ(arabic.layout.RectsBetween(0, 6).size(), 1);

	const Setting empty("");
	// An empty text still has a caret with the height of a line.
	EXPECT_EQ(empty.layout.CaretAt(0).height, 13);
	EXPECT_EQ(empty.layout.OffsetAt({5, 5}), 0);
}

} // namespace
