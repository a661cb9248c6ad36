#include "engine/app/input_method.h"

#include "engine/graphics/screen.h"

#include <SDL.h>
#include <linux/input-event-codes.h>
#include <utility>

namespace {

constexpr uint32_t kLongestAfterthought = 300;

constexpr int kFieldKeys[] = {KEY_DELETE, KEY_TAB, KEY_LEFT, KEY_RIGHT, KEY_UP, KEY_DOWN, KEY_HOME, KEY_END, KEY_PAGEUP,
	KEY_PAGEDOWN, KEY_ENTER, KEY_KPENTER};

// An input method needs these itself while it composes.
constexpr int kSharedKeys[] = {KEY_BACKSPACE, KEY_ESC};

constexpr int kShortcutKeys[] = {KEY_A, KEY_C, KEY_V, KEY_X};
constexpr int kShiftKeys[] = {KEY_LEFTSHIFT, KEY_RIGHTSHIFT};

// What a Korean keyboard of two sets has no letters on. On one of three sets, these write letters too.
constexpr int kDigitsAndMarks[] = {KEY_1, KEY_2, KEY_3, KEY_4, KEY_5, KEY_6, KEY_7, KEY_8, KEY_9, KEY_0, KEY_MINUS, KEY_EQUAL,
	KEY_LEFTBRACE, KEY_RIGHTBRACE, KEY_SEMICOLON, KEY_APOSTROPHE, KEY_GRAVE, KEY_BACKSLASH, KEY_102ND, KEY_COMMA, KEY_DOT,
	KEY_SLASH};
constexpr int kKeypad[] = {KEY_KP0, KEY_KP1, KEY_KP2, KEY_KP3, KEY_KP4, KEY_KP5, KEY_KP6, KEY_KP7, KEY_KP8, KEY_KP9, KEY_KPDOT,
	KEY_KPMINUS, KEY_KPPLUS, KEY_KPASTERISK, KEY_KPSLASH};

// The letters on the keys of two sets, row by row.
constexpr std::pair<int, std::string_view> kTwoSets[] = {
	{KEY_Q, "ㅂㅈㄷㄱㅅㅛㅕㅑㅐㅔ"}, {KEY_A, "ㅁㄴㅇㄹㅎㅗㅓㅏㅣ"}, {KEY_Z, "ㅋㅌㅊㅍㅠㅜㅡ"}};
constexpr size_t kLetterBytes = 3;

// Zero for what is no single letter, or needs Shift.
int KeyOnTwoSets(std::string_view letter)
{
	for (const auto& [firstKey, letters] : kTwoSets) {
		if (const size_t place = letters.find(letter); place != letters.npos)
			return firstKey + int(place / kLetterBytes);
	}
	return 0;
}

bool IsOneOf(std::span<const int> keys, RawKey key)
{
	return std::ranges::count(keys, key.code) > 0;
}

bool IsHangul(std::string_view text)
{
	const auto isWithin = [&](std::string_view first, std::string_view end) { return text >= first && text < end; };
	return isWithin("\u1100", "\u1200") || isWithin("\u3130", "\u3190") || isWithin("\uac00", "\ud7b0");
}

// Some keyboards type letters with Control and Alt together.
bool IsShortcut(const SDL_Keysym& symbol)
{
	const bool hasCharacter = (symbol.sym & SDLK_SCANCODE_MASK) == 0;
	return hasCharacter && (symbol.mod & KMOD_CTRL) && !(symbol.mod & (KMOD_ALT | KMOD_MODE));
}

// SDL throws away the texts among them when it stops typing.
std::vector<SDL_Event> TakeWaitingEvents()
{
	std::vector<SDL_Event> events(SDL_PeepEvents(nullptr, 0, SDL_PEEKEVENT, SDL_FIRSTEVENT, SDL_LASTEVENT));
	events.resize(SDL_PeepEvents(events.data(), static_cast<int>(events.size()), SDL_GETEVENT, SDL_FIRSTEVENT, SDL_LASTEVENT));
	return events;
}

} // namespace

bool IsOverSdl3()
{
	SDL_version version;
	SDL_GetVersion(&version);
	return version.patch >= 50;
}

InputMethod::InputMethod()
{
	SDL_SetEventFilter(Filter, this);
}

InputMethod::~InputMethod()
{
	SDL_SetEventFilter(nullptr, nullptr);
}

void InputMethod::FollowFocus(SDL_Window* window)
{
	KeyboardHandler* handler = Focus::Handler();
	Component* holder = handler ? Focus::Holder() : nullptr;
	if (!composition.empty() && !(handler && handler->IsComposing()))
		Interrupt();
	if (holder != typist) {
		typist = holder;
		SDL_StopTextInput();
	}
	if (holder && !SDL_IsTextInputActive())
		SDL_StartTextInput();

	// SDL 3 takes the keys that an input method hands back, and crashes on a text that somebody else has put into its queue.
	SDL_EventState(SDL_SYSWMEVENT, holder && !IsOverSdl3() ? SDL_ENABLE : SDL_DISABLE);
	if (!handler || handler->TypingArea() == typingArea)
		return;

	typingArea = handler->TypingArea();
	int width = 1, height = 1;
	SDL_GetWindowSize(window, &width, &height);
	const float scale = float(height) / Screen::Size().y;
	const SDL_Rect area = {int(typingArea.x * scale), height - int(typingArea.Max().y * scale), int(typingArea.width * scale) + 1,
		int(typingArea.height * scale)};
	SDL_SetTextInputRect(&area);
}

// Hears of an event before it is in the queue, and keeps it out with a zero.
int InputMethod::Filter(void* self, SDL_Event* event)
{
	InputMethod& method = *static_cast<InputMethod*>(self);
	switch (event->type) {
	case SDL_TEXTINPUT:
		method.composition.clear();
		return !method.isShortcut && !method.IsRepeatedText(event->text.text);
	case SDL_TEXTEDITING:
		method.NoteComposition(event->edit.text);
		return 1;
	case SDL_TEXTEDITING_EXT:
		method.NoteComposition(event->editExt.text);
		return 1;
	case SDL_SYSWMEVENT:
		method.NoteKey(RawKeyOf(*event));
		return 0;
	case SDL_KEYDOWN:
		if (std::exchange(method.letsKeyPass, false)) {
			SDL_EventState(SDL_TEXTINPUT, SDL_ENABLE);
			SDL_EventState(SDL_TEXTEDITING, SDL_ENABLE);
		}
		method.isShortcut = IsShortcut(event->key.keysym);
		method.keysBefore.clear();
		return 1;
	case SDL_KEYUP:
		method.isShortcut = false;
		return 1;
	default:
		return 1;
	}
}

// One that is interrupted may still send what it had, when the field has long taken it.
bool InputMethod::IsRepeatedText(const std::string& text)
{
	if (!interrupted.starts_with(text) || SDL_GetTicks() - interruptedAt > kLongestAfterthought)
		return false;
	interrupted.erase(0, text.size());
	return true;
}

void InputMethod::NoteComposition(const char* text)
{
	composition = text;
	if (composition.empty()) {
		choosesHanja = false;
		return;
	}
	writesKorean = IsHangul(composition);
	const std::vector<int> keys = std::exchange(keysBefore, {});
	if (const int usual = KeyOnTwoSets(composition); usual != 0 && !keys.empty())
		hasPlainDigits = std::ranges::count(keys, usual) > 0;
}

void InputMethod::NoteKey(RawKey key)
{
	if (key.code == KEY_F9 || key.code == KEY_HANJA)
		choosesHanja = !composition.empty();
	if (composition.empty() && key.code != 0)
		keysBefore.push_back(key.code);
	const bool isModifier = key.code == KEY_LEFTCTRL || (writesKorean && IsOneOf(kShiftKeys, key));
	if (!isModifier && !IsLostOn(key))
		return;

	// While no text is typed, the key reaches us and nobody else. Its own text comes after it.
	std::vector<SDL_Event> events = TakeWaitingEvents();
	if (!isModifier && !composition.empty()) {
		SDL_Event& taken = events.emplace_back(SDL_Event{.text = {.type = SDL_TEXTINPUT}});
		composition.copy(taken.text.text, sizeof taken.text.text - 1);
		Interrupt();
	}
	SDL_EventState(SDL_TEXTINPUT, SDL_DISABLE);
	SDL_PeepEvents(events.data(), static_cast<int>(events.size()), SDL_ADDEVENT, SDL_FIRSTEVENT, SDL_LASTEVENT);
	letsKeyPass = true;
}

// A Korean input method hands back the keys that it has no use for, and SDL does not take them.
bool InputMethod::IsLostOn(RawKey key) const
{
	if (key.withAlt)
		return false;
	const bool isSpace = key.code == KEY_SPACE && !key.withShift && !key.withControl && writesKorean;
	const bool isPlain =
		!key.withControl && writesKorean && (IsOneOf(kKeypad, key) || (hasPlainDigits && IsOneOf(kDigitsAndMarks, key)));
	const bool edits = isSpace || isPlain || IsOneOf(kFieldKeys, key) || (key.withControl && IsOneOf(kShortcutKeys, key));
	if (composition.empty())
		return edits || IsOneOf(kSharedKeys, key);
	return edits && writesKorean && !choosesHanja && composition.size() < SDL_TEXTINPUTEVENT_TEXT_SIZE;
}

void InputMethod::Interrupt()
{
	interrupted = std::exchange(composition, {});
	interruptedAt = SDL_GetTicks();
	SDL_StopTextInput();
}
