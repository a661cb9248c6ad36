/*
 * Keeps the shaping and the layouts of a text object up to date, and answers from them for sizes,
 * carets, selections and drawing. Shaped compares the present settings with those it last used,
 * and on a difference drops the layouts and shapes anew. LaidOut builds on it for one rectangle
 * and, where the text overflows and is limited, searches for the longest beginning that fits with
 * an ellipsis.
 */
#include "engine/text/text.h"

#include "engine/core/log.h"
#include "engine/text/text_drawing.h"

#include <unicode/uchar.h>
#include <unicode/unistr.h>

REGISTER_KINDS(Text);

// Shaping and layout are slow, so both are kept together with what they were made from.
struct Text::Cache {
	using Settings = std::tuple<std::string, std::string, std::string, std::vector<std::string>, float, bool, bool, bool, bool>;

	Settings settings;
	std::optional<ShapedText> shaped;

	// As it is drawn, and as the interface's layout measures it.
	std::optional<TextLayout> shown, unwrapped, measured;

	// Drawn instead of a text that is too long.
	std::optional<ShapedText> shortened;
	std::optional<TextLayout> shortenedShown;
};

namespace {

const TextLayout& Refreshed(std::optional<TextLayout>& layout, const ShapedText& shaped, const TextBox& box)
{
	// The box alone cannot tell that the text has changed, so callers pass Shaped(), which clears
	// these layouts first.
	if (!layout || layout->box != box)
		layout.emplace(shaped, box);
	return *layout;
}

const Font& FontNamed(const std::string& name)
{
	if (const Font* font = Font::Find(name))
		return *font;
	EngineLog::ErrorOnce("There is no font named " + name);
	return Font::Default();
}

// The units before that one, less the spaces at their end, and an ellipsis in the style of the last.
StyledText CutBefore(StyledText text, int unit)
{
	while (unit > 0 && u_isWhitespace(text.units[unit - 1]))
		--unit;
	// When nothing is left before the cut, the ellipsis takes the style of the first unit.
	const int style = text.styleOfUnit[std::max(unit - 1, 0)];
	text.units.replace(unit, text.units.npos, u"…");
	text.styleOfUnit.resize(unit);
	text.styleOfUnit.push_back(style);
	// Keeps the offset at the cut for the ellipsis, and the source's end: 11 units cut at 5 have
	// 12 offsets, of which 7 remain for 6 units. The cut must lie before the last unit's end.
	text.sourceOffsets.erase(text.sourceOffsets.begin() + unit + 1, text.sourceOffsets.end() - 1);
	return text;
}

} // namespace

Text::Text() : cache(std::make_unique<Cache>()) {}

// Cache is complete only here, and unique_ptr needs that to delete it.
Text::~Text() = default;

void Text::AfterRead(JsonReader& reader)
{
	if (!Font::Find(font))
		reader.Fail("there is no font named " + font);
}

std::string Text::PlainText() const
{
	const std::u16string& units = Shaped().text.units;
	std::string plain;
	return icu::UnicodeString(units.data(), int(units.size())).toUTF8String(plain);
}

const ShapedText& Text::Shaped() const
{
	// Must give the same values in the same order as Cache::Settings. Wrapping and alignment are
	// absent, because a change in them calls for a new layout but no new shaping.
	const auto settings = std::tie(text, font, Font::Language(), fontFeatures, fontSize, bold, italic, richText, rightToLeft);
	if (cache->shaped && cache->settings == settings)
		return *cache->shaped;

	// shortenedShown may stay, as LaidOut drops it whenever it makes shown anew.
	cache->shown.reset();
	cache->unwrapped.reset();
	cache->measured.reset();
	cache->settings = settings;
	StyledText styled = StyledText::Parse(rightToLeft ? ReverseCodePoints(text) : text, {richText, fontSize, bold, italic});
	return cache->shaped.emplace(std::move(styled), FontNamed(font), ShapingOptions{rightToLeft, fontFeatures});
}

TextBox Text::BoxFor(const Rect& rect) const
{
	return {rect, fontSize, minFontSize, lineSpacing, wrap, alignment, verticalAlignment};
}

const TextLayout& Text::LaidOut() const
{
	return LaidOut(Object().LocalRect());
}

const TextLayout& Text::LaidOut(const Rect& rect) const
{
	const ShapedText& shaped = Shaped();
	if (!cache->shown || cache->shown->box != BoxFor(rect)) {
		cache->shortenedShown.reset();
		cache->shown.emplace(shaped, BoxFor(rect));
	}

	// A rectangle without size only says where the text stands.
	const bool limited = (ellipsis || minFontSize > 0) && !rect.IsEmpty();
	// A single cluster leaves nothing to cut, and Shorten needs at least one.
	if (!limited || shaped.clusters.size() < 2 || !cache->shown->Overflows())
		return *cache->shown;
	if (!cache->shortenedShown)
		Shorten(*cache->shown);
	return *cache->shortenedShown;
}

// Each try is shaped anew, because letters that join change their form at the cut.
void Text::Shorten(const TextLayout& whole) const
{
	TextBox box = whole.box;
	// The tries keep the size that the whole text was given and may not shrink further.
	box.fontSize = whole.fontSize;
	box.minFontSize = 0;
	const auto keep = [&](int clusters) -> const TextLayout& {
		StyledText cut = CutBefore(whole.shaped.text, whole.shaped.clusters[clusters].firstUnit);
		cache->shortened.emplace(std::move(cut), FontNamed(font), ShapingOptions{rightToLeft, fontFeatures});
		return cache->shortenedShown.emplace(*cache->shortened, box);
	};

	// Halves the range between a count that fits and one that does not. With 8 clusters of which 5
	// fit, it tries 4, 6 and 5. Zero is taken to fit untried, so at worst the ellipsis stands
	// alone.
	int fitting = 0, tooMany = int(whole.shaped.clusters.size());
	while (fitting + 1 < tooMany) {
		const int middle = (fitting + tooMany) / 2;
		(keep(middle).Overflows() ? tooMany : fitting) = middle;
	}
	// The last try may have been one that overflowed, so the best is made again.
	keep(fitting);
}

bool Text::Overflows() const
{
	// Brings shown up to date. It holds the whole text, so one that was shortened still counts as
	// overflowing.
	LaidOut();
	return !Object().LocalRect().IsEmpty() && cache->shown->Overflows();
}

float Text::PreferredWidth() const
{
	// minFontSize stays 0 here, so the width is that of the text before shrinking.
	return Refreshed(cache->unwrapped, Shaped(), {.fontSize = fontSize, .wrap = false}).size.x;
}

float Text::PreferredHeight(float width) const
{
	const TextBox box = {.rect = {.width = width}, .fontSize = fontSize, .lineSpacing = lineSpacing, .wrap = wrap};
	return Refreshed(cache->measured, Shaped(), box).size.y;
}

int Text::CharacterCount() const
{
	return int(Shaped().clusters.size());
}

int Text::LineCount() const
{
	return int(LaidOut().lines.size());
}

float Text::FittedFontSize() const
{
	return LaidOut().fontSize;
}

Rect Text::CaretAt(int offset) const
{
	return LaidOut().CaretAt(offset);
}

int Text::OffsetAt(Vector2 point) const
{
	return LaidOut().OffsetAt(point);
}

std::vector<Rect> Text::SelectionRects(int firstOffset, int endOffset) const
{
	return LaidOut().RectsBetween(firstOffset, endOffset);
}

void Text::Draw(Painter& painter, const Rect& rect)
{
	if (text.empty() || color.a <= 0)
		return;
	const TextLayout& layout = LaidOut(rect);
	const size_t characters = visibleCharacters < 0 ? SIZE_MAX : size_t(visibleCharacters);
	const auto faded = [this](Color coat) { return coat.WithAlpha(coat.a * color.a); };
	const float border = std::max(outlineWidth, 0.f);
	// Goes from back to front: shadow, outline, then the text itself. The shadow gets the
	// outline's border too, so it matches the outlined letters.
	if (shadowOffset != Vector2{})
		DrawText(painter, layout, {faded(shadowColor), true, shadowOffset, border, characters});
	if (border > 0)
		DrawText(painter, layout, {faded(outlineColor), true, {}, border, characters});
	DrawText(painter, layout, {.color = color, .characters = characters});
}
