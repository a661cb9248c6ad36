/*
 * Keeps a line together with the byte offset of each character, as ICU breaks it. Caret and anchor
 * are indices into these offsets, so a change of the text goes through SetLine, which rebuilds
 * them before it places the caret.
 */
#include "engine/ui/line_editor.h"

#include <algorithm>
#include <unicode/ubrk.h>
#include <unicode/utext.h>

namespace {

std::vector<int> CharacterOffsets(const std::string& text)
{
	UErrorCode status = U_ZERO_ERROR;
	const icu::LocalUTextPointer source(utext_openUTF8(nullptr, text.data(), text.size(), &status));
	const icu::LocalUBreakIteratorPointer breaks(ubrk_open(UBRK_CHARACTER, "", nullptr, 0, &status));
	ubrk_setUText(breaks.getAlias(), source.getAlias(), &status);

	std::vector<int> offsets = {0};
	while (U_SUCCESS(status) && ubrk_next(breaks.getAlias()) != UBRK_DONE)
		offsets.push_back(ubrk_current(breaks.getAlias()));
	return offsets;
}

} // namespace

std::string LineEditor::SelectedText() const
{
	return line.substr(offsets[SelectionStart()], offsets[SelectionEnd()] - offsets[SelectionStart()]);
}

int LineEditor::PositionAt(int offset) const
{
	// An offset inside a character goes to the next boundary, one past the end to the last
	// position.
	return std::min<int>(std::ranges::lower_bound(offsets, offset) - offsets.begin(), Length());
}

void LineEditor::SetLine(std::string text)
{
	const int fromEnd = Length() - caret;
	line = std::move(text);
	offsets = CharacterOffsets(line);
	MoveCaret(Length() - fromEnd, false);
}

void LineEditor::Select(int from, int to)
{
	anchor = std::clamp(from, 0, Length());
	caret = std::clamp(to, 0, Length());
}

void LineEditor::MoveCaret(int position, bool extendSelection)
{
	Select(extendSelection ? anchor : position, position);
}

int LineEditor::WordEdge(int from, int direction) const
{
	// Spaces are skipped first, then the word: from 2 in "ab cd", forwards leads to 5.
	const int end = direction > 0 ? Length() : 0;
	for (const bool spaces : {true, false}) {
		while (from != end && IsSpace(direction > 0 ? from : from - 1) == spaces)
			from += direction;
	}
	return from;
}

void LineEditor::ReplaceSelection(std::string_view text, int limit)
{
	std::string head = line.substr(0, offsets[SelectionStart()]);
	const std::string tail = line.substr(offsets[SelectionEnd()]);
	std::ranges::copy_if(text, std::back_inserter(head), [](unsigned char byte) { return byte >= ' ' && byte != 0x7f; });

	// Counted together with what is before it, because a mark joins the letter there and takes no room.
	const auto headOffsets = CharacterOffsets(head);
	// With a limit of 10, four characters before the selection and three after it, the head may
	// hold seven. It is never cut below what stood before the selection, even if the line was
	// already too long.
	const size_t room = std::max(limit - (Length() - SelectionEnd()), SelectionStart());
	if (limit > 0 && room < headOffsets.size())
		head.resize(headOffsets[room]);

	SetLine(head + tail);
	// Found by bytes, since head and tail may join into one character where they meet.
	MoveCaret(PositionAt(static_cast<int>(head.size())), false);
}
