/*
 * Drives a text field with simulated keys, typing, pointer, clipboard and input method. The
 * constructor loads the widget and clicks it, so each test begins with the focus in an empty
 * field. Two results are compared throughout: GetText is the value of the field, and the label is
 * what the user sees, which differs for a password or a composition in progress.
 */
#include "engine/graphics/screen.h"
#include "engine/ui/input_field.h"
#include "support/display/fixture.h"

namespace {

class InputFieldTest : public DisplayTest {
protected:
	InputFieldTest()
	{
		LoadInterface(R"({"template": "widgets/input_field", "placeholder": "Name"})");
		field = Find<InputField>("inputField");
		Click("inputField");
	}

	Ref<InputField> field;
};

} // namespace

TEST_F(InputFieldTest, EditsByWholeCharacters)
{
	struct Case {
		const char* text;
		std::vector<std::vector<Key>> keys;
		const char* afterTypingX;
	};
	// The X typed at the end marks the caret. In the first case Backspace removes 日 and Left steps
	// over ñ, which gives aXñ. An e with a combining accent goes as one character, Right after a
	// selection only drops it, and Control with Backspace takes the spaces at the end together
	// with the word.
	const Case cases[] = {
		{"añ日", {{Key::Backspace}, {Key::Left}}, "aXñ"},
		{"ce\u0301", {{Key::Backspace}}, "cX"},
		{"abc", {{Key::Home}, {Key::Backspace}, {Key::Delete}, {Key::Right}}, "bXc"},
		{"abc", {{Key::Delete}, {Key::Shift, Key::Left}, {Key::Shift, Key::Left}}, "aX"},
		{"abc", {{Key::Shift, Key::Home}, {Key::Right}}, "abcX"},
		{"one two  ", {{Key::Control, Key::Backspace}}, "one X"},
		{"ab", {{Key::Control, Key::A}, {Key::Control, Key::X}, {Key::Control, Key::V}, {Key::Control, Key::V}}, "ababX"},
	};
	for (const Case& test : cases) {
		field->SetText("");
		player.Type(test.text);
		for (const auto& keys : test.keys)
			player.PressKeys(keys);
		player.Type("X");
		EXPECT_EQ(field->GetText(), test.afterTypingX);
	}
}

TEST_F(InputFieldTest, APasteIsCutToOneLineAndToTheLimit)
{
	field->characterLimit = 5;
	player.Type("<>");
	player.PressKeys({Key::Left});
	// Two of the five characters are used. The line break and the tab are dropped, ж, щ and ю fit,
	// and я is cut, so the ! finds no room either.
	Clipboard::Set("ж\r\nщ\tюя");
	player.PressKeys({Key::Control, Key::V});
	player.Type("!");
	EXPECT_EQ(field->GetText(), "<жщю>");
	// The caret counts characters, not bytes: <, ж, щ and ю stand before it.
	EXPECT_EQ(field->CaretPosition(), 4);
}

TEST_F(InputFieldTest, TellsOfChangesSubmitAndEndAndLetsAListenerRewriteIt)
{
	std::string heard;
	// The listener sets the text while the change is being reported. This must neither go on for
	// ever nor move the caret: the hyphen vanishes between a and c, and b then lands in its place.
	field->onValueChanged.Add([&](std::string text) {
		std::erase(text, '-');
		field->SetText(text);
	});
	field->onSelect.Add([&](const std::string&) { heard += " select"; });
	field->onSubmit.Add([&](const std::string& text) { heard += " submit:" + text; });
	field->onEndEdit.Add([&](const std::string& text) { heard += " end:" + text; });

	player.Type("ac");
	player.PressKeys({Key::Left});
	player.Type("-");
	player.Type("b");
	player.PressKeys({Key::Enter});
	// Enter ended the editing, so these letters go nowhere.
	player.Type("unheard");
	// Select marks the whole text, so z replaces abc.
	field->Select();
	player.Type("z");
	player.Click({5, 5});
	field->Select();
	// Switching the object off ends the editing just as a click elsewhere does.
	field->Object().SetActive(false);
	player.Type("unheard");
	EXPECT_EQ(heard, " submit:abc end:abc select end:z select end:z");
}

TEST_F(InputFieldTest, WhatAnInputMethodComposesIsShownButNoTextUntilItIsTyped)
{
	const Text& label = Find<Text>("label");
	const auto compose = [this](const char* text, int caret) {
		InputFeed::Compose(text, caret);
		Wait(50ms);
	};
	player.Type("añb");
	player.PressKeys({Key::Left});
	Wait(50ms);
	const Rect before = field->TypingArea();
	compose("はな", 1);
	EXPECT_EQ(label.GetText(), "añはなb");
	EXPECT_EQ(field->GetText(), "añb");
	// Label offsets count bytes: añ takes 3 and は another 3. With the composition's caret after は,
	// the typing area moves by the width of that character.
	EXPECT_NEAR(field->TypingArea().x - before.x, label.CaretAt(6).x - label.CaretAt(3).x, 1);

	// Typed text takes the place of the composition.
	player.Type("花");
	EXPECT_EQ(field->GetText(), "añ花b");
	player.PressKeys({Key::Control, Key::A});
	// The composition covers the selected text in the label only, so the field keeps its old value
	// until the click below.
	compose("준", 1);
	EXPECT_EQ(label.GetText(), "준");
	EXPECT_EQ(field->GetText(), "añ花b");

	// Who presses elsewhere keeps what stands there.
	player.Click({5, 5});
	EXPECT_FALSE(field->IsComposing());
	EXPECT_EQ(field->GetText(), "준");
}

TEST_F(InputFieldTest, APasswordIsNeitherShownNorCopied)
{
	field->password = true;
	Clipboard::Set("before");
	EXPECT_TRUE(field->placeholder->IsRunning());
	player.Type("pä5");
	player.PressKeys({Key::Control, Key::A});
	player.PressKeys({Key::Control, Key::C});
	// One dot stands for each character, though ä takes two bytes.
	EXPECT_EQ(Find<Text>("label").GetText(), "•••");
	EXPECT_EQ(Clipboard::Get(), "before");
	EXPECT_FALSE(field->placeholder->IsRunning());
}

TEST_F(InputFieldTest, ThePointerSelectsAndTheCaretStaysInView)
{
	player.Type("one two three");
	Wait(1s);
	const Text& label = Find<Text>("label");
	// Gives the point on screen where the caret stands at a byte offset of the label.
	const auto before = [&](int offset) { return label.Object().ToWorld(WithZ(label.CaretAt(offset).Center())).XY(); };

	// The press gives the focus, at which a listener may select everything.
	Focus::Give(nullptr);
	field->onSelect.Add([this](const std::string&) { field->Select(); });
	// The press makes the listener select everything, but the drag must win: it selects the first
	// four characters, and what is typed replaces just those.
	player.Drag(before(4), before(0));
	player.Type("<b>");
	Wait(1s);
	player.Click(before(9));
	// The second click at the same spot selects the word three. The tag-like text before it counts
	// as plain characters.
	player.Click(before(9));
	player.Type(std::string(60, 'w'));
	EXPECT_EQ(field->GetText(), "<b>two " + std::string(60, 'w'));
	// The text is now wider than its window, so it scrolls until the caret is at the right edge.
	// Home brings it back to the left one.
	EXPECT_NEAR(PositionOf("caret").x, Find("window").WorldCorners()[2].x, 1);
	player.PressKeys({Key::Home});
	EXPECT_NEAR(PositionOf("caret").x, Find("window").WorldCorners()[0].x, 1);
}
