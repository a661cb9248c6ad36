/*
 * Shapes styled text with HarfBuzz into glyphs measured in ems. The text is split into runs of one
 * face, script, scale and direction level; each run is shaped on its own, and its glyphs are
 * appended in clusters that point back to the units by index. A last pass over the finished
 * clusters marks spaces, newlines and possible line starts, and takes the glyphs away from control
 * characters.
 */
#include "engine/text/shaped_text.h"

#include "engine/text/line_breaks.h"

#include <algorithm>
#include <hb.h>
#include <unicode/ubidi.h>
#include <unicode/uchar.h>
#include <unicode/uscript.h>

namespace {

constexpr float kTabEms = 2;

// A stretch that one font shapes in one go. Colour is not among its traits: letters join across a change of colour.
struct Run {
	struct Traits {
		bool operator==(const Traits&) const = default;

		FontFace face;
		UScriptCode script = USCRIPT_COMMON;
		float scale = 1;
		uint8_t level = 0;
	};

	int begin, end;
	Traits traits;
};

UScriptCode ScriptOf(UChar32 character)
{
	UErrorCode status = U_ZERO_ERROR;
	return uscript_getScript(character, &status);
}

// Japanese and Korean give themselves away by their own letters, whatever the reader's language is. Only a Chinese text that
// names a Japanese player stays Chinese: the Japanese font has but some of its characters.
std::string_view LanguageOf(std::u16string_view units)
{
	if (Font::Language().starts_with("zh"))
		return Font::Language();
	// The first kana or Hangul decides, so a text with both goes by the one that comes first.
	for (const char16_t unit : units) {
		const UScriptCode script = ScriptOf(unit);
		if (script == USCRIPT_HIRAGANA || script == USCRIPT_KATAKANA)
			return "ja";
		if (script == USCRIPT_HANGUL)
			return "ko";
	}
	return Font::Language();
}

std::vector<UBiDiLevel> LevelsOf(const std::u16string& units, bool rightToLeft)
{
	UErrorCode status = U_ZERO_ERROR;
	const icu::LocalUBiDiPointer bidi(ubidi_open());
	ubidi_setPara(bidi.getAlias(), units.data(), int(units.size()), rightToLeft ? 1 : UBIDI_DEFAULT_LTR, nullptr, &status);
	const UBiDiLevel* levels = ubidi_getLevels(bidi.getAlias(), &status);
	// The levels belong to bidi, which closes on return, so they are copied. On failure all units
	// get level 0, left to right.
	return U_SUCCESS(status) ? std::vector(levels, levels + units.size()) : std::vector<UBiDiLevel>(units.size());
}

bool BelongsToLetterBefore(UChar32 character)
{
	return U_GET_GC_MASK(character) & (U_GC_M_MASK | U_GC_CF_MASK);
}

std::vector<Run> SplitIntoRuns(const StyledText& text, const Font& font, bool rightToLeft)
{
	const std::vector<UBiDiLevel> levels = LevelsOf(text.units, rightToLeft);
	const std::string_view language = LanguageOf(text.units);

	// Their scripts know no italics, so what is Latin among them stays upright too.
	const bool knowsItalics = !language.starts_with("ja") && !language.starts_with("ko") && !language.starts_with("zh");
	std::vector<Run> runs;
	for (int begin = 0, end = 0; begin < int(text.units.size()); begin = end) {
		UChar32 character = 0;
		U16_NEXT(text.units, end, int(text.units.size()), character);
		// A mark or joiner stays with its letter whatever its own style, so that one font places
		// both. If that font lacks it, it is treated like other characters.
		if (!runs.empty() && BelongsToLetterBefore(character) && runs.back().traits.face.file->Has(character)) {
			runs.back().end = end;
			continue;
		}

		const TextStyle& style = text.StyleAt(begin);
		// Fonts need hold no glyph for a newline or tab, so the face of a space is asked for;
		// MarkSpacesAndBreaks drops the glyph later.
		const bool invisible = u_iscntrl(character);
		Run::Traits traits = {font.FaceFor(invisible ? ' ' : character, style.bold, style.italic && knowsItalics, language),
			ScriptOf(character), style.scale, levels[begin]};
		// Spaces, digits and punctuation take the script of the run before, so "ab, 12" can stay
		// one run. At the start of the text there is none to take, and they keep their own.
		if (traits.script <= USCRIPT_INHERITED && !runs.empty())
			traits.script = runs.back().traits.script;

		if (!runs.empty() && runs.back().traits == traits)
			runs.back().end = end;
		else
			runs.push_back({begin, end, traits});
	}
	return runs;
}

// Optional ligatures are off unless asked for: a caret should stop between any two letters.
std::vector<hb_feature_t> FeaturesFrom(std::span<const std::string> names)
{
	// HarfBuzz lets the later of two features with the same tag win, so a "liga" among the names
	// overrides this entry.
	std::vector<hb_feature_t> features = {{HB_TAG('l', 'i', 'g', 'a'), 0, HB_FEATURE_GLOBAL_START, HB_FEATURE_GLOBAL_END}};
	for (const std::string& name : names) {
		hb_feature_t feature;
		if (hb_feature_from_string(name.data(), int(name.size()), &feature))
			features.push_back(feature);
	}
	return features;
}

using Buffer = std::unique_ptr<hb_buffer_t, decltype(&hb_buffer_destroy)>;

Buffer Shape(const std::u16string& units, const Run& run, std::span<const hb_feature_t> features)
{
	Buffer buffer(hb_buffer_create(), hb_buffer_destroy);
	// HarfBuzz gets the whole text and the run's range in it, so letters can join across the edges
	// of runs, and cluster values are indices into all the units.
	hb_buffer_add_utf16(
		buffer.get(), reinterpret_cast<const uint16_t*>(units.data()), int(units.size()), run.begin, run.end - run.begin);
	hb_buffer_set_direction(buffer.get(), run.traits.level % 2 ? HB_DIRECTION_RTL : HB_DIRECTION_LTR);
	hb_buffer_set_script(buffer.get(), hb_script_from_string(uscript_getShortName(run.traits.script), -1));
	hb_shape(run.traits.face.file->shaper, buffer.get(), features.data(), unsigned(features.size()));
	return buffer;
}

void AppendRun(ShapedText& shaped, const Run& run, hb_buffer_t* buffer)
{
	unsigned count = 0;
	const hb_glyph_info_t* infos = hb_buffer_get_glyph_infos(buffer, &count);
	const hb_glyph_position_t* positions = hb_buffer_get_glyph_positions(buffer, nullptr);
	// With 1000 units per em and a scale of 1.5, an advance of 600 becomes 0.9 ems.
	const float toEms = run.traits.scale / run.traits.face.file->unitsPerEm;
	// Marks where this run begins, so that only its clusters are turned round. Clusters from units
	// 5, 3, 2 become 2, 3, 5; the glyphs stay put, since firstGlyph still finds them.
	const size_t firstCluster = shaped.clusters.size();

	for (unsigned i = 0; i < count; ++i) {
		if (i == 0 || infos[i].cluster != infos[i - 1].cluster) {
			shaped.clusters.push_back({.firstUnit = int(infos[i].cluster),
				.firstGlyph = int(shaped.glyphs.size()),
				.face = run.traits.face,
				.scale = run.traits.scale,
				.level = run.traits.level});
		}
		ShapedText::Cluster& cluster = shaped.clusters.back();
		// advance holds only the glyphs before this one and must be raised afterwards: after an
		// advance of 0.5, an offset of 0.1 puts the next glyph at 0.6.
		shaped.glyphs.push_back(
			{infos[i].codepoint, cluster.advance + positions[i].x_offset * toEms, positions[i].y_offset * toEms});
		cluster.advance += positions[i].x_advance * toEms;
		++cluster.glyphCount;
	}

	// Glyphs come from left to right whatever the direction.
	if (run.traits.level % 2)
		std::reverse(shaped.clusters.begin() + firstCluster, shaped.clusters.end());
}

void MarkSpacesAndBreaks(ShapedText& shaped)
{
	const std::u16string& units = shaped.text.units;
	const std::vector<bool> lineStarts = LineStartsIn(units, LanguageOf(units));
	for (ShapedText::Cluster& cluster : shaped.clusters) {
		const char16_t unit = units[cluster.firstUnit];
		cluster.isSpace = u_isWhitespace(unit);
		cluster.isNewline = unit == u'\n';
		cluster.mayStartLine = lineStarts[cluster.firstUnit];
		// The cluster stays and is still counted, but shows nothing. A tab takes 2 ems times its
		// scale, other controls no room.
		if (u_charType(unit) == U_CONTROL_CHAR) {
			cluster.glyphCount = 0;
			cluster.advance = unit == u'\t' ? kTabEms * cluster.scale : 0;
		}
	}
}

} // namespace

ShapedText::ShapedText(StyledText styled, const Font& font, const ShapingOptions& options) : text(std::move(styled))
{
	const std::vector<hb_feature_t> features = FeaturesFrom(options.features);
	for (const Run& run : SplitIntoRuns(text, font, options.rightToLeft))
		AppendRun(*this, run, Shape(text.units, run, features).get());
	MarkSpacesAndBreaks(*this);
}

std::span<const ShapedText::Glyph> ShapedText::GlyphsOf(const Cluster& cluster) const
{
	return std::span(glyphs).subspan(cluster.firstGlyph, cluster.glyphCount);
}

int ShapedText::SourceOffsetOf(int cluster) const
{
	// An empty text has no clusters but still its final offset, so 0 works there too.
	return cluster < int(clusters.size()) ? text.sourceOffsets[clusters[cluster].firstUnit] : text.sourceOffsets.back();
}
