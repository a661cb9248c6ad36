/*
 * Draws one Text on a small display and judges the captured picture. No stored images are needed:
 * a test compares two captures that must be equal or different, or counts the pixels of a pure
 * colour. Settings are changed directly on the text, and the next PixelsOf sets the value and
 * captures the result, so changes have to come before it.
 */
#include "engine/graphics/renderer.h"
#include "engine/text/markup.h"
#include "engine/text/text.h"
#include "support/display/fixture.h"

#include <random>

namespace {

class TextTest : public DisplayTest {
protected:
	TextTest() : DisplayTest({.size = {640, 360}})
	{
		LoadInterface(R"({"name": "text", "size": [600, 300], "Text": {"fontSize": 80}})");
		text = Find<Text>("text");
	}

	std::vector<Pixel> PixelsOf(std::string value)
	{
		text->SetText(std::move(value));
		return Capture().pixels;
	}

	// Counts exact, opaque matches only, so the blended pixels at the edges of letters are left
	// out.
	static ptrdiff_t Count(const std::vector<Pixel>& pixels, uint32_t rgb)
	{
		return std::ranges::count(pixels, Pixel{uint8_t(rgb >> 16), uint8_t(rgb >> 8), uint8_t(rgb), 255});
	}

	Ref<Text> text;
};

TEST_F(TextTest, OnlyATextThatKeepsToItsRectangleEndsInAnEllipsis)
{
	const std::string tooLong = "One <color=#ff0000>two</color>\nthree\nfour\nfive";
	// At font size 80 this height has room for one line, so the four lines must end up looking
	// like the first with an ellipsis.
	text->Object().SetSize({600, 110});
	const auto cut = PixelsOf("One <color=#ff0000>two…</color>"), whole = PixelsOf(tooLong);
	EXPECT_EQ(text->LineCount(), 4);
	text->ellipsis = true;
	EXPECT_TRUE(PixelsOf(tooLong) == cut);
	// A height of 0 sets no limit, so nothing is cut even with the ellipsis on.
	text->Object().SetSize({600, 0});
	EXPECT_TRUE(PixelsOf(tooLong) == whole);

	text->ellipsis = text->wrap = false;
	// A minimum size also keeps a text to its rectangle, even with the ellipsis off. Forty letters
	// at size 40 are far wider than 300, yet the caret after the last must lie between 110 and
	// 150. PlainText still gives all forty.
	text->minFontSize = 40;
	text->Object().SetSize({300, 10});
	text->SetText(std::string(40, 'm'));
	EXPECT_EQ(text->FittedFontSize(), 40);
	EXPECT_NEAR(text->CaretAt(40).x, 130, 20);
	EXPECT_EQ(text->PlainText(), std::string(40, 'm'));
}

TEST_F(TextTest, ReversedTextWithTheFlagLooksLikeTheNaturalOne)
{
	const std::string natural = "لديك <b>12</b> <color=#ff0000>بطاقة</color>!";
	const auto expected = PixelsOf(natural);
	// Makes sure that red letters were really drawn, so that the comparison below is not one of
	// blank pictures.
	EXPECT_GT(Count(expected, 0xff0000), 50);
	EXPECT_TRUE(PixelsOf(ReverseCodePoints(natural)) != expected);

	// The value set next is the same as before, so the flag alone has to bring about a new layout.
	text->rightToLeft = true;
	EXPECT_TRUE(PixelsOf(ReverseCodePoints(natural)) == expected);
}

TEST_F(TextTest, HiddenCharactersKeepTheirRoom)
{
	text->alignment = TextAlignment::Center;
	const auto byTag = PixelsOf("<b>Ro</b>l<alpha=#00>ling");
	// The text is centred, so leaving the last letters out moves the others. Hiding them must not.
	EXPECT_TRUE(PixelsOf("<b>Ro</b>l") != byTag);

	// Tags do not count as characters: the three shown are R, o and l, and the total is 7.
	text->visibleCharacters = 3;
	EXPECT_TRUE(PixelsOf("<b>Ro</b>lling") == byTag);
	EXPECT_EQ(text->CharacterCount(), 7);
}

TEST_F(TextTest, OutlineShadowAndUnderlineShow)
{
	const auto plain = Count(PixelsOf("Hi"), 0xffffff);
	EXPECT_GT(Count(PixelsOf("<u>Hi</u>"), 0xffffff), plain + 50);

	text->outlineWidth = 6;
	text->outlineColor = {1, 0, 0};
	// Moves the shadow well away from the letters, which would otherwise cover part of it.
	text->shadowOffset = {0, -100};
	text->shadowColor = {0, 0, 1};
	const auto pixels = PixelsOf("<color=#00ff00>Hi");
	// The outline lies beneath the letters and takes none of their pixels. The shadow fills more
	// than twice their area because it follows the outline too.
	EXPECT_EQ(Count(pixels, 0x00ff00), plain);
	EXPECT_GT(Count(pixels, 0xff0000), plain);
	EXPECT_GT(Count(pixels, 0x0000ff), 2 * plain);
}

TEST_F(TextTest, StaysSharpWhenEnlargedAndItsCacheStaysBounded)
{
	text->fontSize = 10;
	text->alignment = TextAlignment::Center;
	Find("text").localScale = {40, 40, 40};
	const auto pixels = PixelsOf("H");
	const auto white = Count(pixels, 0xffffff);
	// What is neither white nor black is a blended edge. A glyph enlarged from a small picture
	// would have wide ones.
	EXPECT_LT(std::ssize(pixels) - white - Count(pixels, 0), white / 3);

	Renderer& renderer = application.GetRenderer();
	Find("text").localScale = {90, 90, 90};
	size_t mostPages = 0;
	// Characters from 0 to z in two weights make 150 very large glyphs, more than the cache may
	// keep.
	for (char letter = '0'; letter <= 'z'; ++letter) {
		for (const std::string tag : {"", "<b>"}) {
			text->SetText(tag + letter);
			renderer.Paint();
			mostPages = std::max(mostPages, renderer.glyphs.PageCount());
		}
	}
	// Reaching exactly this number shows that the cache did fill up and was then held at its
	// bound.
	EXPECT_EQ(mostPages, GlyphCache::kMostPages + 1);
	Find("text").localScale = {40, 40, 40};
	// The H has to look the same after so many other glyphs went through the cache.
	EXPECT_TRUE(PixelsOf("H") == pixels);
}

TEST_F(TextTest, ShowsAnyJumbleOfBrokenBytesTagsAndDirections)
{
	// Holds cut and stray UTF-8 bytes, half a surrogate pair, direction marks and malformed tags.
	// The zero byte needs the length constructor, since a literal would end at it.
	const std::string pieces[] = {"\xff", "\xe2\x82", "\x80", "\xed\xa0\x80", std::string(1, '\0'), "\r", "\n", "\t", " ", "<",
		">", "<b>", "</b>", "<u>", "<size=nan>", "<size=1e38%>", "<size=-99>", "<color=#", "<alpha=#g0>", "<link=\">", "<br>",
		"\u202e", "\u2067", "\u2029", "\u200d", "\u0301", "مر", "12", "น้ำ", "한", "😀", "word"};
	// The generator keeps its default seed, so each run makes the same jumbles and a failure can
	// be repeated.
	std::mt19937 dice;
	for (int round = 0; round < 300; ++round) {
		std::string jumble;
		for (int count = round % 12; count > 0; --count)
			jumble += pieces[dice() % std::size(pieces)];
		text->SetText(jumble);
		// The sizes repeat every 7 rounds and the number of pieces every 12, so 84 rounds pair
		// each length with each size.
		text->fontSize = std::array{12.f, 0.f, -1.f}[round % 7 % 3];
		text->rightToLeft = dice() % 2;
		text->Object().SetSize({dice() % 3 * 40.f, 40});
		application.GetRenderer().Paint();

		const int end = static_cast<int>(jumble.size());
		EXPECT_LE(text->OffsetAt(text->CaretAt(end).Center()), end) << testing::PrintToString(jumble);
		// A sum is finite only if both parts are, so one check covers width and height.
		EXPECT_TRUE(std::isfinite(text->PreferredWidth() + text->PreferredHeight(40))) << testing::PrintToString(jumble);
	}
}

TEST_F(TextTest, FollowsItsSettings)
{
	text->SetText("See this.");
	const float width = text->PreferredWidth();
	// Ten less than the needed width forces a second line.
	EXPECT_FLOAT_EQ(text->PreferredHeight(width - 10), 2 * text->PreferredHeight(width));
	// Nothing is painted between the change and the measurement, so measuring must itself notice
	// the new size.
	text->fontSize = 40;
	EXPECT_FLOAT_EQ(text->PreferredWidth(), width / 2);
	text->font = "Title";
	EXPECT_NE(text->PreferredWidth(), width / 2);

	EXPECT_THROW(LoadInterface(R"({"name": "text", "Text": {"font": "Nonesuch"}})"), SceneError);
}

} // namespace
