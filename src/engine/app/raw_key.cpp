#include "engine/app/raw_key.h"

// X11 takes names such as Window and Screen for itself, so that nothing of ours can be included here.
#include <SDL.h>
#include <SDL_syswm.h>

RawKey RawKeyOf(const SDL_Event& event)
{
#ifdef SDL_VIDEO_DRIVER_X11
	constexpr int kFirstCode = 8;
	if (event.type != SDL_SYSWMEVENT || event.syswm.msg->subsystem != SDL_SYSWM_X11)
		return {};
	const XEvent& source = event.syswm.msg->msg.x11.event;
	if (source.type != KeyPress)
		return {};
	return {.code = static_cast<int>(source.xkey.keycode) - kFirstCode,
		.withShift = (source.xkey.state & ShiftMask) != 0,
		.withControl = (source.xkey.state & ControlMask) != 0,
		.withAlt = (source.xkey.state & Mod1Mask) != 0};
#else
	return {};
#endif
}
