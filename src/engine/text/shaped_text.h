#pragma once

#include "engine/text/font.h"
#include "engine/text/markup.h"

#include <span>

struct ShapingOptions {
	// Without this, a paragraph takes its direction from its first letter.
	bool rightToLeft = false;

	// OpenType features to switch on, such as "liga".
	std::span<const std::string> features;
};

// A text turned into glyphs, but not yet into lines. Lengths are in ems, so it serves every size.
struct ShapedText {
	// Where a glyph lies from the left of its cluster and the baseline, with y upwards.
	struct Glyph {
		uint32_t id;
		float x, y;
	};

	// What a reader takes for one character: a letter with its marks, or a ligature.
	struct Cluster {
		bool IsRightToLeft() const { return level % 2 == 1; }

		int firstUnit = 0;
		int firstGlyph = 0;
		int glyphCount = 0;
		FontFace face;
		float scale = 1;
		float advance = 0;

		// The depth of nested directions.
		uint8_t level = 0;

		bool isSpace = false;
		bool isNewline = false;
		bool mayStartLine = false;
	};

	ShapedText(StyledText styled, const Font& font, const ShapingOptions& options = {});

	const TextStyle& StyleOf(const Cluster& cluster) const { return text.StyleAt(cluster.firstUnit); }
	std::span<const Glyph> GlyphsOf(const Cluster& cluster) const;

	// Where a cluster begins in the source; the number of clusters gives the source's end.
	int SourceOffsetOf(int cluster) const;

	StyledText text;
	std::vector<Glyph> glyphs;

	// In the order of reading.
	std::vector<Cluster> clusters;
};
