#pragma once

#include "engine/graphics/graphic.h"
#include "engine/text/text_box.h"
#include "engine/ui/layout.h"

class TextLayout;
struct ShapedText;

// Shows a UTF-8 text in any script, in the interface or in the world. Its settings may be changed at any time.
// Lengths and points are in the object's own space; offsets count the text's bytes, tags included.
class Text : public Graphic, public ContentSize {
public:
	Text();
	~Text() override;

	const std::string& GetText() const { return text; }
	virtual void SetText(std::string value) { text = std::move(value); }

	// All of it, without the tags and in its natural order.
	std::string PlainText() const;

	float PreferredWidth() const override;
	float PreferredHeight(float width) const override;

	// What a reader would count: no tags, and a letter with its marks as one.
	int CharacterCount() const;
	int LineCount() const;

	// The size after shrinking.
	float FittedFontSize() const;

	// Whether it runs over its rectangle, or has lost its end to fit.
	bool Overflows() const;

	// The caret before that offset: as high as its line, and without width.
	Rect CaretAt(int offset) const;
	int OffsetAt(Vector2 point) const;
	std::vector<Rect> SelectionRects(int firstOffset, int endOffset) const;

	void Draw(Painter& painter, const Rect& rect) override;
	void AfterRead(JsonReader& reader) override;

	// A name in content/fonts/fonts.json; empty for the default.
	std::string font;
	float fontSize = 20;

	// Above zero, the text shrinks as far as this to fit its rectangle.
	float minFontSize = 0;

	// What does not fit the rectangle gives way to an ellipsis. A text that may shrink does so without being told.
	bool ellipsis = false;

	bool bold = false;
	bool italic = false;
	TextAlignment alignment = TextAlignment::Left;
	VerticalAlignment verticalAlignment = VerticalAlignment::Middle;
	float lineSpacing = 1;
	bool wrap = true;

	// Whether tags are obeyed; see markup.h.
	bool richText = true;

	// Says that the text is stored last code point first, tags and all. It is turned back before anything else, and
	// its paragraphs run from right to left. Arabic in its natural order needs no flag.
	bool rightToLeft = false;

	// OpenType features to switch on, such as "liga".
	std::vector<std::string> fontFeatures;

	// Unless negative, only so many characters show; the others keep their room.
	int visibleCharacters = -1;

	float outlineWidth = 0;
	Color outlineColor = Color::kBlack;
	Vector2 shadowOffset;
	Color shadowColor = Color::kBlack.WithAlpha(0.6f);

	FIELDS_WITH_BASE(Graphic, text, font, fontSize, minFontSize, ellipsis, bold, italic, alignment, verticalAlignment,
		lineSpacing, wrap, richText, rightToLeft, fontFeatures, visibleCharacters, outlineWidth, outlineColor, shadowOffset,
		shadowColor)

private:
	struct Cache;

	const ShapedText& Shaped() const;
	TextBox BoxFor(const Rect& rect) const;
	const TextLayout& LaidOut() const;
	const TextLayout& LaidOut(const Rect& rect) const;
	void Shorten(const TextLayout& whole) const;

	std::string text;
	std::unique_ptr<Cache> cache;
};
