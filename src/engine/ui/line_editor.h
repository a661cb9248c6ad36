#pragma once

#include <algorithm>
#include <string>
#include <string_view>
#include <vector>

// One line of UTF-8 text with a caret and a selection. Positions count characters as a reader sees them, so
// nothing ever parts a letter from its marks.
class LineEditor {
public:
	const std::string& Line() const { return line; }
	int Length() const { return static_cast<int>(offsets.size()) - 1; }
	int Caret() const { return caret; }
	int SelectionStart() const { return std::min(anchor, caret); }
	int SelectionEnd() const { return std::max(anchor, caret); }
	bool HasSelection() const { return anchor != caret; }
	std::string SelectedText() const;

	// Between positions and offsets in bytes.
	int OffsetOf(int position) const { return offsets[position]; }
	int PositionAt(int offset) const;

	// The caret keeps its distance from the end, so that a text that is corrected while it is typed feels right.
	void SetLine(std::string text);

	void Select(int from, int to);
	void MoveCaret(int position, bool extendSelection);

	// Where the next word ends, or the last one begins, for a direction of 1 or -1.
	int WordEdge(int from, int direction) const;

	// Drops control characters and whatever would go beyond the limit. A limit of zero is none.
	void ReplaceSelection(std::string_view text, int limit = 0);

private:
	bool IsSpace(int position) const { return line[offsets[position]] == ' '; }

	std::string line;

	// Where each character begins, and then the end.
	std::vector<int> offsets = {0};
	int caret = 0;
	int anchor = 0;
};
