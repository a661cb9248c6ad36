#include "engine/text/text.h"

#include "engine/core/log.h"
#include "engine/text/text_drawing.h"

REGISTER_KINDS(Text);

// Shaping and layout are slow, so both are kept together with what they were made from.
struct Text::Cache {
	using Settings = std::tuple<std::string, std::string, std::string, std::vector<std::string>, float, bool, bool, bool, bool>;

	Settings settings;
	std::optional<ShapedText> shaped;

	// As it is drawn, and as the interface's layout measures it.
	std::optional<TextLayout> shown, unwrapped, measured;
};

namespace {

const TextLayout& Refreshed(std::optional<TextLayout>& layout, const ShapedText& shaped, const TextBox& box)
{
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

} // namespace

Text::Text() : cache(std::make_unique<Cache>()) {}

Text::~Text() = default;

void Text::AfterRead(JsonReader& reader)
{
	if (!Font::Find(font))
		reader.Fail("there is no font named " + font);
}

const ShapedText& Text::Shaped() const
{
	const auto settings = std::tie(text, font, Font::Language(), fontFeatures, fontSize, bold, italic, richText, rightToLeft);
	if (cache->shaped && cache->settings == settings)
		return *cache->shaped;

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
	return Refreshed(cache->shown, Shaped(), BoxFor(rect));
}

float Text::PreferredWidth() const
{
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

std::optional<std::string> Text::LinkAt(Vector2 point) const
{
	const TextStyle* style = LaidOut().StyleAt(point);
	return style ? style->link : std::nullopt;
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
	if (shadowOffset != Vector2{})
		DrawText(painter, layout, {faded(shadowColor), true, shadowOffset, border, characters});
	if (border > 0)
		DrawText(painter, layout, {faded(outlineColor), true, {}, border, characters});
	DrawText(painter, layout, {.color = color, .characters = characters});
}
