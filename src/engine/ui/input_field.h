#pragma once

#include "engine/input/focus.h"
#include "engine/text/text.h"
#include "engine/ui/line_editor.h"
#include "engine/ui/widget.h"

// One line of text that the player edits. It also sets the bool "Focused".
class InputField : public Widget, public DragHandler, public KeyboardHandler {
public:
	const std::string& GetText() const { return text; }

	// A listener may rewrite the text that it is told of. The character limit binds only the player.
	void SetText(std::string value);
	void SetTextWithoutNotify(std::string value);

	bool IsFocused() const { return Focus::Holder() == this; }

	// Whether Escape has ended an edit in this frame, and is to close nothing else. A field that was given the focus without
	// being pressed, as by a popup that opens, is edited only from the first letter on.
	static bool HasTakenEscape();

	// Takes the keyboard focus, with all of the text selected.
	void Select();

	// Positions count characters.
	int CaretPosition() const { return editor.Caret(); }
	void SetCaretPosition(int position) { editor.MoveCaret(position, false); }

	void OnPointerDown(const PointerEvent& event) override;
	bool WantsDrag(const PointerEvent& event) const override;
	void OnDragBegin(const PointerEvent& event) override;
	void OnDrag(const PointerEvent& event) override;
	void OnFocus() override;
	void OnBlur() override;
	void OnKey(Key key) override;
	void OnText(const std::string& typed) override;
	void OnComposition(const std::string& composed, int caret) override;
	bool IsComposing() const override { return !composition.empty(); }
	Rect TypingArea() const override { return typingArea; }
	void AfterRead(JsonReader&) override { editor.SetLine(text); }

	// Shows dots, and lets nothing be copied.
	bool password = false;

	// Zero is no limit.
	int characterLimit = 0;

	// Shown while the text is empty.
	Ref<Text> placeholder;

	// Each with the text. Enter submits and ends the edit; so does any other loss of the focus end it.
	Event<const std::string&> onValueChanged;
	Event<const std::string&> onSelect;
	Event<const std::string&> onSubmit;
	Event<const std::string&> onEndEdit;

	// What is typed after it in the same frame already goes to whoever takes the focus here.
	Event<> onTab;

	FIELDS_WITH_BASE(Widget, text, password, characterLimit, Optional(placeholder), label, caret, selection)

protected:
	void OnLateUpdate() override;
	void SetLook(Animator& animator) const override;

private:
	void Replace(std::string_view replacement);
	void Step(int direction);
	void Erase(int direction);
	void Submit();
	void EndComposition();
	void DoShortcut(Key key);
	int NextStop(int direction) const;

	std::string ShownText() const;
	int ShownOffset(int position) const;
	int ShownCaret() const;
	int PositionUnder(Vector2 screenPoint) const;
	void ShowCaret();
	void ShowSelection();
	void ScrollToCaret();
	void NoteTypingArea();

	std::string text;
	bool isEdited = false;
	LineEditor editor;
	int pressedAt = 0;

	// Shown in place of the selection, until the input method is done with it. Its caret is an offset in what is shown.
	std::string composition;
	std::string shownComposition;
	int compositionCaret = 0;

	// The label fills a clipping parent and slides in it. Caret and selection are its children.
	Ref<Text> label;
	Ref<SceneObject> caret;
	Ref<SceneObject> selection;
	std::vector<Ref<SceneObject>> selectionPieces;
	Rect typingArea;
	double lastActivity = 0;
};
