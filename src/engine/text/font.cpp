/*
 * Picks a font file for each character and draws single glyphs as white bitmaps. One FontLibrary,
 * built from fonts.json at first use, owns the families, the fonts and the opened files, and the
 * other types hold plain pointers into it. Font::FaceFor walks a font's families and asks HarfBuzz
 * whether a file has the character; the FontFace it returns then renders glyphs through FreeType.
 */
#include "engine/text/font.h"

#include "engine/core/fields.h"
#include "engine/core/global_state.h"
#include "engine/core/log.h"
#include "engine/core/paths.h"

#include <cmath>
#include <filesystem>
#include <ft2build.h>
#include <hb.h>
#include <map>

#include FT_FREETYPE_H
#include FT_OUTLINE_H
#include FT_STROKER_H

// The files of one design, by name; only the regular one is needed.
struct Font::Family {
	std::string regular, bold, italic, boldItalic;

	// When set, texts in other languages use the family only as a last resort.
	std::string language;

	FIELDS(Required(regular), bold, italic, boldItalic, language)
};

namespace {

constexpr float kThickeningPerEm = 0.03f;

std::string readerLanguage;
const GlobalState reset([] { readerLanguage.clear(); });

FT_Library FreeType()
{
	static const FT_Library library = [] {
		FT_Library started = nullptr;
		FT_Init_FreeType(&started);
		return started;
	}();
	return library;
}

FT_Pos ToFixed(float pixels)
{
	// FreeType counts in 64ths of a pixel: 1.5 becomes 96.
	return std::lround(pixels * 64);
}

// The content file's fonts, and their files, each opened when a character first asks for it.
class FontLibrary {
public:
	static FontLibrary& Get()
	{
		static FontLibrary library;
		return library;
	}

	const FontFile* Open(const std::string& name)
	{
		const auto [entry, isNew] = files.try_emplace(name);
		// A file that was not found stays in the map as null, so the folders are searched and the
		// warning is logged only once for each name.
		if (isNew)
			entry->second = Search(name);
		return entry->second.get();
	}

	struct Description {
		std::vector<std::string> folders;
		std::map<std::string, Font::Family> families;
		std::map<std::string, std::vector<std::string>> fonts;
		std::string defaultFont;

		FIELDS(folders, families, fonts, Named("default", defaultFont))
	};

	Description description;
	std::map<std::string, Font, std::less<>> fonts;

private:
	FontLibrary()
	{
		const std::string path = ContentPath("fonts/fonts.json");
		description = FromJsonText<Description>(ReadWholeFile(path), JsonReader(path));
		for (const auto& [name, familyNames] : description.fonts) {
			fonts[name].name = name;
			for (const std::string& familyName : familyNames) {
				if (!description.families.contains(familyName))
					throw JsonError(path + ": no family is named " + familyName);
				// The pointer stays good because the nodes of a map do not move, and the
				// description is complete before the first address is taken.
				fonts[name].families.push_back(&description.families[familyName]);
			}
		}
		if (!fonts.contains(description.defaultFont))
			throw JsonError(path + ": the default is not among the fonts");
	}

	std::unique_ptr<FontFile> Search(const std::string& name) const
	{
		// The order of the folders counts: the first that has the file wins.
		for (const std::string& folder : description.folders) {
			const auto path = std::filesystem::path(ContentPath("fonts")) / folder / name;
			if (std::filesystem::exists(path))
				return std::make_unique<FontFile>(path);
		}
		EngineLog::Warning("The font file " + name + " is not installed");
		return nullptr;
	}

	std::map<std::string, std::unique_ptr<FontFile>> files;
};

// Falls back from the closest file to the regular one. When both styles are wanted but there is no
// file for both, a bold file goes before an italic one. Thickening is asked for only where the
// chosen file is not bold itself. The file in the result is null when the regular one is missing
// too.
FontFace FaceInStyle(const Font::Family& family, bool bold, bool italic)
{
	const auto open = [](bool wanted, const std::string& name) {
		return wanted && !name.empty() ? FontLibrary::Get().Open(name) : nullptr;
	};
	if (const FontFile* file = open(bold && italic, family.boldItalic))
		return {file};
	if (const FontFile* file = open(bold, family.bold))
		return {file};
	if (const FontFile* file = open(italic, family.italic))
		return {file, bold};
	return {open(true, family.regular), bold};
}

void AddBorder(FT_Glyph& glyph, float width)
{
	FT_Stroker stroker = nullptr;
	FT_Stroker_New(FreeType(), &stroker);
	FT_Stroker_Set(stroker, ToFixed(width), FT_STROKER_LINECAP_ROUND, FT_STROKER_LINEJOIN_ROUND, 0);
	// False chooses the outer border; true frees the old glyph and puts the bordered one in its
	// place, so the caller still has one glyph to free.
	FT_Glyph_StrokeBorder(&glyph, stroker, false, true);
	FT_Stroker_Done(stroker);
}

GlyphBitmap ToWhite(const FT_BitmapGlyphRec& glyph)
{
	Bitmap bitmap(int(glyph.bitmap.width), int(glyph.bitmap.rows));
	for (int y = 0; y < bitmap.height; ++y) {
		// The coverage of each pixel becomes its alpha. Rows are stepped by the pitch, which may
		// be larger than the width.
		for (int x = 0; x < bitmap.width; ++x)
			bitmap.At(x, y) = {255, 255, 255, glyph.bitmap.buffer[y * glyph.bitmap.pitch + x]};
	}
	return {std::move(bitmap), glyph.left, glyph.top};
}

} // namespace

FontFile::FontFile(const std::string& path)
{
	if (FT_New_Face(FreeType(), path.c_str(), 0, &outlines) != 0)
		throw std::runtime_error(path + " is not a font");
	unitsPerEm = outlines->units_per_EM;

	// HarfBuzz counts references: the font keeps the face and the face keeps the blob, so both
	// local references can be given up here.
	hb_blob_t* blob = hb_blob_create_from_file(path.c_str());
	hb_face_t* face = hb_face_create(blob, 0);
	shaper = hb_font_create(face);
	hb_face_destroy(face);
	hb_blob_destroy(blob);
}

FontFile::~FontFile()
{
	hb_font_destroy(shaper);
	FT_Done_Face(outlines);
}

bool FontFile::Has(char32_t character) const
{
	hb_codepoint_t glyph = 0;
	return hb_font_get_nominal_glyph(shaper, character, &glyph);
}

GlyphBitmap FontFace::Rasterise(uint32_t glyph, float size, float shift, float border) const
{
	// Light hinting moves points only up and down, so the shaped advances stay true.
	const FT_Face face = file->outlines;
	// At 72 dots per inch a point is a pixel, so the size is that of the em in pixels.
	if (FT_Set_Char_Size(face, 0, ToFixed(size), 72, 72) != 0 ||
		FT_Load_Glyph(face, glyph, FT_LOAD_NO_BITMAP | FT_LOAD_TARGET_LIGHT) != 0)
		return {};

	FT_Outline* outline = &face->glyph->outline;
	// At a size of 20 this is 0.6 pixels, or 38 in FreeType's units.
	if (thickened)
		FT_Outline_Embolden(outline, ToFixed(size * kThickeningPerEm));
	// Moving the outline before it is rendered keeps fractions of a pixel: a shift of 0.25 is 16
	// units.
	FT_Outline_Translate(outline, ToFixed(shift), 0);

	FT_Glyph shape = nullptr;
	if (FT_Get_Glyph(face->glyph, &shape) != 0)
		return {};
	if (border > 0)
		AddBorder(shape, border);
	GlyphBitmap result;
	// Success frees the outline and leaves the bitmap glyph in shape; failure leaves shape as it
	// was. One FT_Done_Glyph below therefore serves both cases.
	if (FT_Glyph_To_Bitmap(&shape, FT_RENDER_MODE_NORMAL, nullptr, true) == 0)
		result = ToWhite(*reinterpret_cast<FT_BitmapGlyph>(shape));
	FT_Done_Glyph(shape);
	return result;
}

const Font* Font::Find(std::string_view name)
{
	const FontLibrary& library = FontLibrary::Get();
	const auto found = library.fonts.find(name.empty() ? library.description.defaultFont : name);
	return found == library.fonts.end() ? nullptr : &found->second;
}

const Font& Font::Default()
{
	// Never null, since the library's constructor throws when the default is not among the fonts.
	return *Find({});
}

void Font::SetLanguage(std::string tag)
{
	readerLanguage = std::move(tag);
}

const std::string& Font::Language()
{
	return readerLanguage;
}

FontFace Font::FaceFor(char32_t character, bool bold, bool italic, std::string_view language) const
{
	// When no family has the character, the first one shows its sign for that.
	FontFace first;
	// The first pass takes families whose language begins the text's tag, as "ja" does "ja-JP"; a
	// family without a language suits every text. The second pass takes the others, each in the
	// order of the list.
	for (const bool suitsLanguage : {true, false}) {
		for (const Family* family : families) {
			if (language.starts_with(family->language) != suitsLanguage)
				continue;
			const FontFace face = FaceInStyle(*family, bold, italic);
			if (face.file && face.file->Has(character))
				return face;
			if (!first.file)
				first = face;
		}
	}
	if (!first.file)
		throw std::runtime_error("None of the files of the font " + name + " is installed");
	return first;
}
