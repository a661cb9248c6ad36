/*
 * Holds the size and unsafe edges of the screen for the whole program, and passes the clipboard on
 * to the desktop's where there is one.
 */
#include "engine/graphics/screen.h"

#include "engine/core/global_state.h"

#include <SDL.h>

namespace {

PixelSize screenSize = Screen::kUsualSize;
Insets unsafeEdges;
std::string ownClipboard;

// SetSize without insets clears the unsafe edges too.
const GlobalState reset([] {
	Screen::SetSize(Screen::kUsualSize);
	ownClipboard.clear();
});

// Without video the driver's name is null, so SDL_WasInit has to be asked first.
bool HasDesktop()
{
	return SDL_WasInit(SDL_INIT_VIDEO) && std::string_view(SDL_GetCurrentVideoDriver()) != "offscreen";
}

} // namespace

int Screen::Width()
{
	return screenSize.width;
}

int Screen::Height()
{
	return screenSize.height;
}

Vector2 Screen::Size()
{
	return {float(Width()), float(Height())};
}

Rect Screen::SafeArea()
{
	return Rect::Between({}, Size()).Inset(unsafeEdges);
}

void Screen::SetSize(PixelSize size, Insets unsafe)
{
	// Some desktops give a window no size while it is hidden, and cameras divide by it.
	screenSize = {std::max(size.width, 1), std::max(size.height, 1)};
	unsafeEdges = unsafe;
}

std::string Clipboard::Get()
{
	if (!HasDesktop())
		return ownClipboard;
	char* buffer = SDL_GetClipboardText();
	std::string text = buffer ? buffer : "";
	SDL_free(buffer);
	return text;
}

void Clipboard::Set(const std::string& text)
{
	// Kept in both cases, so that Get still finds the text once video has ended.
	ownClipboard = text;
	if (HasDesktop())
		SDL_SetClipboardText(text.c_str());
}
