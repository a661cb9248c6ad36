/*
 * Edits one line of text through an editor that holds the caret and the selection, while a label
 * shows the result. What the player types, pastes or erases goes through Replace, which copies the
 * editor's line into the text and tells the listeners. Unfinished composition is kept apart and
 * only drawn into the shown text until it is typed or ended. The late update sets the label first,
 * because the caret, the selection and the scrolling are then measured on it. Editor positions
 * differ from the label's byte offsets, so ShownOffset and PositionUnder convert between them.
 */
#include "engine/ui/input_field.h"

#include "engine/animation/animator.h"
#include "engine/core/global_state.h"
#include "engine/graphics/screen.h"
#include "engine/scene/templates.h"

REGISTER_KINDS(InputField);

namespace {

constexpr std::string_view kDot = "•";
constexpr double kBlinkSeconds = 1.06;

int64_t lastEscapeFrame = -1;
const GlobalState reset([] { lastEscapeFrame = -1; });

// Lays a child over a rectangle of its parent's space.
void Cover(SceneObject& child, const Rect& area)
{
	child.SetSize(area.Size());
	// The local position counts from the anchor, so the anchor's point in the parent is subtracted
	// from the place where the pivot must lie.
	child.localPosition = WithZ(area.PointAt(child.rect.pivot) - child.rect.AnchorPoint(child.Parent()->LocalRect()));
}

// The offset in bytes after so many code points.
int OffsetAfter(const std::string& text, int codePoints)
{
	size_t offset = 0;
	const auto continues = [&] { return (text[offset] & 0xc0) == 0x80; };
	// Bytes that continue a code point are passed without being counted, so the offset never stops
	// inside one. In "éa", one code point gives offset 2, as "é" takes two bytes. A count beyond
	// the end gives the size of the text.
	while (offset < text.size() && (continues() || codePoints-- > 0))
		++offset;
	return static_cast<int>(offset);
}

int CountCodePoints(const std::string& text)
{
	return static_cast<int>(std::ranges::count_if(text, [](char byte) { return (byte & 0xc0) != 0x80; }));
}

std::string Dots(int count)
{
	std::string dots;
	while (count-- > 0)
		dots += kDot;
	return dots;
}

} // namespace

bool InputField::HasTakenEscape()
{
	return lastEscapeFrame == Clock::FrameCount();
}

void InputField::SetText(std::string value)
{
	if (value == text)
		return;
	SetTextWithoutNotify(std::move(value));
	onValueChanged(text);
}

void InputField::SetTextWithoutNotify(std::string value)
{
	// Setting the same text again leaves the editor alone, and with it the caret and the
	// selection.
	if (value == text)
		return;
	text = std::move(value);
	editor.SetLine(text);
}

void InputField::Select()
{
	if (!IsInteractable())
		return;
	editor.Select(0, editor.Length());
	Focus::Give(this);
}

void InputField::OnPointerDown(const PointerEvent& event)
{
	Widget::OnPointerDown(event);
	if (event.button != PointerButton::Left || !IsInteractable())
		return;

	// The label still shows the composed text, so that must enter the editor's line before an
	// offset on the label can be turned into a position.
	EndComposition();
	const int position = pressedAt = PositionUnder(event.position);
	if (event.clickCount == 1) {
		editor.MoveCaret(position, IsFocused() && Input::IsDown(Key::Shift));
	} else if (event.clickCount == 2 && !password) {
		// The search starts one position before the press, so that a press just behind a word
		// still finds its end; from there it goes back to the start.
		const int wordEnd = editor.WordEdge(std::max(position - 1, 0), 1);
		editor.Select(editor.WordEdge(wordEnd, -1), wordEnd);
	} else {
		editor.Select(0, editor.Length());
	}
	lastActivity = Clock::RealTime();
	Focus::Give(this);
	isEdited = true;
}

// An upward drag is left to a list that the field stands in.
bool InputField::WantsDrag(const PointerEvent& event) const
{
	// A move of 4 across and 3 up belongs to the field, one of 3 across and 4 up does not.
	const Vector2 moved = event.position - event.pressPosition;
	return IsFocused() && std::abs(moved.x) >= std::abs(moved.y);
}

// Whoever heard of the focus may have selected everything since the press, which also scrolls a long text.
void InputField::OnDragBegin(const PointerEvent& event)
{
	if (event.clickCount == 1)
		editor.MoveCaret(pressedAt, Input::IsDown(Key::Shift));
}

void InputField::OnDrag(const PointerEvent& event)
{
	editor.MoveCaret(PositionUnder(event.position), true);
}

void InputField::OnFocus()
{
	lastActivity = Clock::RealTime();
	onSelect(text);
}

void InputField::OnBlur()
{
	EndComposition();
	isEdited = false;
	onEndEdit(text);
}

void InputField::OnText(const std::string& typed)
{
	lastActivity = Clock::RealTime();
	// The typed text takes the place of the composition, which would otherwise be shown beside it.
	composition.clear();
	Replace(typed);
}

void InputField::OnComposition(const std::string& composed, int caretPosition)
{
	lastActivity = Clock::RealTime();
	composition = composed;
	// The caret comes as a count of code points. A password shows one dot for each, so the same
	// count fits: caret 2 lies at byte 6, as a dot takes three bytes.
	shownComposition = password ? Dots(CountCodePoints(composed)) : composed;
	compositionCaret = OffsetAfter(shownComposition, caretPosition);
}

// Who presses elsewhere takes what stands there as typed.
void InputField::EndComposition()
{
	// The composition is emptied before Replace runs, because listeners called from there must not
	// find it still pending.
	if (!composition.empty())
		Replace(std::exchange(composition, {}));
}

void InputField::OnKey(Key key)
{
	lastActivity = Clock::RealTime();
	switch (key) {
	case Key::Left:
	case Key::Right:
		return Step(key == Key::Left ? -1 : 1);
	case Key::Home:
	case Key::End:
		return editor.MoveCaret(key == Key::Home ? 0 : editor.Length(), Input::IsDown(Key::Shift));
	case Key::Backspace:
	case Key::Delete:
		return Erase(key == Key::Backspace ? -1 : 1);
	case Key::Enter:
	case Key::KeypadEnter:
		return Submit();
	case Key::Tab:
		return onTab();
	case Key::Escape:
		// Read before the focus goes, since OnBlur clears it. A field that only got its focus
		// through Select does not claim the key.
		if (isEdited)
			lastEscapeFrame = Clock::FrameCount();
		return Focus::Give(nullptr);
	default:
		// Some keyboards type letters with Control and Alt together.
		if (Input::IsDown(Key::Control) && !Input::IsDown(Key::Alt))
			DoShortcut(key);
	}
}

void InputField::DoShortcut(Key key)
{
	if (key == Key::A) {
		editor.Select(0, editor.Length());
	} else if (key == Key::V) {
		Replace(Clipboard::Get());
	} else if ((key == Key::C || key == Key::X) && editor.HasSelection() && !password) {
		Clipboard::Set(editor.SelectedText());
		if (key == Key::X)
			Replace("");
	}
}

// In a password, jumping by words would give away where the spaces are.
int InputField::NextStop(int direction) const
{
	return Input::IsDown(Key::Control) && !password ? editor.WordEdge(editor.Caret(), direction) : editor.Caret() + direction;
}

void InputField::Step(int direction)
{
	// Without Shift, an arrow key drops the selection and goes to its edge, not one step further:
	// from a selection of 2 to 5, Left leads to 2 and Right to 5.
	if (editor.HasSelection() && !Input::IsDown(Key::Shift))
		editor.MoveCaret(direction < 0 ? editor.SelectionStart() : editor.SelectionEnd(), false);
	else
		editor.MoveCaret(NextStop(direction), Input::IsDown(Key::Shift));
}

void InputField::Erase(int direction)
{
	// With nothing selected, the stretch up to the next stop is selected first, so Control erases
	// as far as it would jump.
	if (!editor.HasSelection())
		editor.MoveCaret(NextStop(direction), true);
	Replace("");
}

void InputField::Replace(std::string_view replacement)
{
	// Typing, pasting, cutting, erasing and ending a composition all come through here, so this
	// one check covers them.
	if (!IsInteractable())
		return;
	isEdited = true;
	editor.ReplaceSelection(replacement, characterLimit);
	// Nothing changes when, for instance, a selection is replaced by the same letters, and then
	// listeners hear nothing.
	if (text == editor.Line())
		return;
	text = editor.Line();
	onValueChanged(text);
}

void InputField::Submit()
{
	onSubmit(text);
	// A listener may have given the focus to something else, which must keep it.
	if (IsFocused())
		Focus::Give(nullptr);
}

void InputField::SetLook(Animator& animator) const
{
	Widget::SetLook(animator);
	animator.SetBool("Focused", IsFocused());
}

std::string InputField::ShownText() const
{
	std::string shown = password ? Dots(editor.Length()) : text;
	if (!composition.empty()) {
		const int start = ShownOffset(editor.SelectionStart());
		// The composition covers the selection in the shown copy only: "abcd" with "bc" selected
		// and "x" composed shows "axd", while the text stays "abcd".
		shown.replace(start, ShownOffset(editor.SelectionEnd()) - start, shownComposition);
	}
	return shown;
}

int InputField::ShownOffset(int position) const
{
	return password ? position * static_cast<int>(kDot.size()) : editor.OffsetOf(position);
}

int InputField::ShownCaret() const
{
	return composition.empty() ? ShownOffset(editor.Caret()) : ShownOffset(editor.SelectionStart()) + compositionCaret;
}

int InputField::PositionUnder(Vector2 screenPoint) const
{
	const int offset = label->OffsetAt(label->Object().ToLocal(WithZ(screenPoint)).XY());
	return password ? offset / static_cast<int>(kDot.size()) : editor.PositionAt(offset);
}

void InputField::OnLateUpdate()
{
	if (IsFocused() && !IsInteractable())
		Focus::Give(nullptr);
	if (!IsRunning())
		return;

	// What a player types is never markup.
	label->richText = false;
	label->wrap = false;
	label->SetText(ShownText());
	if (placeholder)
		placeholder->Object().SetActive(text.empty() && composition.empty());
	ShowCaret();
	ShowSelection();
	ScrollToCaret();
	if (IsFocused())
		NoteTypingArea();
}

void InputField::ShowCaret()
{
	// Counting from the last activity keeps the caret lit right after a key. It is lit at 0.3
	// seconds, dark at 0.7 and lit again at 1.2.
	const bool lit = std::fmod(Clock::RealTime() - lastActivity, kBlinkSeconds) < kBlinkSeconds / 2;
	// A selection hides the caret, except during composition, when it marks the place within the
	// composed text.
	caret->SetActive(IsFocused() && lit && (!editor.HasSelection() || !composition.empty()));
	if (!caret->IsActive())
		return;
	const Rect line = label->CaretAt(ShownCaret());
	const float width = caret->Size().x;
	Cover(*caret, {line.x - width / 2, line.y, width, line.height});
}

// Text in two directions selects in several pieces. Each has a copy of the selection object, which stays hidden. What is being
// composed looks selected.
void InputField::ShowSelection()
{
	std::vector<Rect> pieces;
	const int start = ShownOffset(editor.SelectionStart());
	if (!composition.empty())
		pieces = label->SelectionRects(start, start + static_cast<int>(shownComposition.size()));
	else if (IsFocused() && editor.HasSelection())
		pieces = label->SelectionRects(start, ShownOffset(editor.SelectionEnd()));
	// Copies are kept for later frames, so new ones are made only when there are more pieces than
	// ever before; the loop below hides those left over.
	while (selectionPieces.size() < pieces.size())
		selectionPieces.emplace_back(Instantiate(*selection, selection->Parent()));

	for (size_t index = 0; index < selectionPieces.size(); ++index) {
		selectionPieces[index]->SetActive(index < pieces.size());
		if (index < pieces.size())
			Cover(*selectionPieces[index], pieces[index]);
	}
}

void InputField::ScrollToCaret()
{
	float& shift = label->Object().localPosition.x;
	const Rect window = label->Object().LocalRect();
	const float overflow = label->PreferredWidth() - window.width;
	if (!IsFocused() || overflow <= 0) {
		shift = 0;
		return;
	}
	const float caretX = label->CaretAt(ShownCaret()).x;
	// The shift changes only as far as the caret requires. In a window from 0 to 100 with a text
	// 250 wide, a caret at 180 moves the shift from 0 to -80; going back to 60 then makes it -60.
	// The bound of -150 stops the text's end from being pulled inside the right edge.
	shift = std::max(shift, std::max(-overflow, window.x - caretX));
	shift = std::min(shift, window.Max().x - caretX);
}

void InputField::NoteTypingArea()
{
	// Taken after scrolling, because the label's shift moves the line on the screen.
	const Rect line = label->CaretAt(ShownCaret());
	const auto onScreen = [&](Vector2 point) { return label->Object().ToWorld(WithZ(point)).XY(); };
	typingArea = Rect::Between(onScreen(line.Min()), onScreen(line.Max()));
}
