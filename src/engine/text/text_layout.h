#pragma once

#include "engine/math/geometry.h"
#include "engine/text/shaped_text.h"
#include "engine/text/text_box.h"

// A shaped text broken into lines and set into a box. It refers to the shaped text, which must outlive it.
class TextLayout {
public:
	// A cluster in its place.
	struct Item {
		int cluster;
		int line;
		float x;
		float width;
	};

	struct Line {
		// Clusters, in the order of reading.
		int begin, end;

		// Without the spaces at its end.
		float width;

		float left = 0, top = 0, baseline = 0, bottom = 0;
	};

	TextLayout(const ShapedText& shaped, const TextBox& box);

	// Offsets count the bytes of the source, tags included.
	Rect CaretAt(int offset) const;
	int OffsetAt(Vector2 point) const;
	std::vector<Rect> RectsBetween(int firstOffset, int endOffset) const;

	// Whether a line is too long for the box, or lies outside it. A single line is never too high.
	bool Overflows() const;

	const ShapedText& shaped;
	const TextBox box;

	// What shrinking left of the box's font size, and the room that the text takes at it.
	float fontSize = 0;
	Vector2 size;

	std::vector<Line> lines;

	// One for each cluster, in the order of reading.
	std::vector<Item> items;

private:
	void BreakLines(float newFontSize);
	int EndOfLine(int begin);
	void EvenOut();
	void EvenOutParagraph(int begin, int end);
	void AddLine(int begin, int end);
	bool Fits() const;
	void ShrinkToFit();
	void PlaceLine(int index, float top);
	Rect RectOf(const Item& item) const;
	float CaretX(int line, int cluster) const;

	bool splitsWord = false;
};
