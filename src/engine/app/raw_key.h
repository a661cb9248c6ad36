#pragma once

union SDL_Event;

// A key press before an input method has seen it. X11 alone shows those.
struct RawKey {
	// The numbers of linux/input-event-codes.h, or zero for no press.
	int code = 0;

	bool withShift = false;
	bool withControl = false;
	bool withAlt = false;
};

RawKey RawKeyOf(const SDL_Event& event);
