#pragma once

#include "engine/graphics/bitmap.h"

#include <memory>

struct FT_FaceRec_;
struct hb_font_t;

// The white picture of one glyph; left and top say where it lies from the pen, in pixels with y upwards.
struct GlyphBitmap {
	Bitmap bitmap;
	int left = 0;
	int top = 0;
};

// One font file.
class FontFile {
public:
	// Throws std::runtime_error when the file is no font.
	explicit FontFile(const std::string& path);
	FontFile(const FontFile&) = delete;
	~FontFile();

	bool Has(char32_t character) const;

	hb_font_t* shaper = nullptr;
	FT_FaceRec_* outlines = nullptr;
	float unitsPerEm = 1;
};

// A font file in one style. A family without a bold file has its glyphs thickened. One without an italic stays upright: scripts
// that know no italics look wrong when they are slanted.
struct FontFace {
	bool operator==(const FontFace&) const = default;

	// All in pixels: the size of the em, a shift to the right, and the width of a border around the shape.
	GlyphBitmap Rasterise(uint32_t glyph, float size, float shift, float border) const;

	const FontFile* file = nullptr;
	bool thickened = false;
};

// A named list of font families: each character comes from the first that has it.
// Fonts are described in content/fonts/fonts.json and last as long as the process.
class Font {
public:
	struct Family;

	// Null when there is no such font. The empty name stands for the default font.
	static const Font* Find(std::string_view name);
	static const Font& Default();

	// The reader's language, such as "ja". It settles the forms of characters that several languages share.
	static void SetLanguage(std::string tag);
	static const std::string& Language();

	FontFace FaceFor(char32_t character, bool bold, bool italic, std::string_view language) const;

	std::string name;
	std::vector<Family*> families;
};
