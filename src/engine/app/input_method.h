#pragma once

#include "engine/app/raw_key.h"
#include "engine/input/focus.h"

#include <string>
#include <vector>

struct SDL_Window;

// Newer systems have SDL 3, and in place of SDL 2 a layer above it, which calls itself 2.32.50 or later.
bool IsOverSdl3();

// Keeps the system's input methods in step with the field that is typed into.
class InputMethod {
public:
	InputMethod();
	~InputMethod();
	InputMethod(const InputMethod&) = delete;
	InputMethod& operator=(const InputMethod&) = delete;

	// To be called before the events of a frame. An input method works only while a field is typed into, so that it takes no
	// other keys, and begins afresh in each.
	void FollowFocus(SDL_Window* window);

private:
	static int Filter(void* self, SDL_Event* event);
	bool IsRepeatedText(const std::string& text);
	void NoteComposition(const char* text);
	void NoteKey(RawKey key);
	bool IsLostOn(RawKey key) const;
	void Interrupt();

	// Who is typed to, and where, as the system was last told.
	Ref<Component> typist;
	Rect typingArea;

	std::string composition;
	bool writesKorean = false;

	// Whether its letters lie on letter keys alone. The letter that begins a composition shows that, by the keys before it.
	bool hasPlainDigits = false;
	std::vector<int> keysBefore;
	bool choosesHanja = false;
	bool letsKeyPass = false;

	// With Control, the letters of some scripts would still be typed.
	bool isShortcut = false;

	// What it was making when it was interrupted.
	std::string interrupted;
	uint32_t interruptedAt = 0;
};
