#include "engine/app/window.h"

#include "engine/core/log.h"
#include "engine/scene/scene_loop.h"
#include "engine/sound/mixer.h"
#include "engine/sound/sound_device.h"
#include "engine/system/device.h"

#include <SDL.h>
#include <dlfcn.h>
#include <utility>

#if __has_feature(address_sanitizer)
// The OpenGL driver keeps some memory for the life of the process. Were it unloaded, that would be reported as a leak.
extern "C" int dlclose(void*)
{
	return 0;
}
#endif

namespace {

constexpr PixelSize kSmallestWindow = {320, 180};
constexpr float kIconSide = 128;

// Without OpenGL a picture takes a single core several times as long.
constexpr TimeSpan kSlowDriftingFrame = FromSeconds(1.0 / 20);

// The last picture stays at most for so long where the next one lacks its backdrop. A new screen takes no press before.
constexpr TimeSpan kLongestHold = 200ms;

// How devices begin their names that draw on the processor: SDL's own, and those of OpenGL.
constexpr std::string_view kSoftwareDevices[] = {"software", "llvmpipe", "softpipe", "swrast", "Software Rasterizer", "SWR"};

constexpr std::pair<SDL_Keycode, Key> kKeys[] = {{SDLK_ESCAPE, Key::Escape}, {SDLK_RETURN, Key::Enter},
	{SDLK_KP_ENTER, Key::KeypadEnter}, {SDLK_TAB, Key::Tab}, {SDLK_SPACE, Key::Space}, {SDLK_BACKSPACE, Key::Backspace},
	{SDLK_DELETE, Key::Delete}, {SDLK_LEFT, Key::Left}, {SDLK_RIGHT, Key::Right}, {SDLK_UP, Key::Up}, {SDLK_DOWN, Key::Down},
	{SDLK_HOME, Key::Home}, {SDLK_END, Key::End}, {SDLK_PAGEUP, Key::PageUp}, {SDLK_PAGEDOWN, Key::PageDown},
	{SDLK_LSHIFT, Key::Shift}, {SDLK_RSHIFT, Key::Shift}, {SDLK_LCTRL, Key::Control}, {SDLK_RCTRL, Key::Control},
	{SDLK_LALT, Key::Alt}, {SDLK_RALT, Key::Alt}};

Key KeyOf(const SDL_Keysym& symbol)
{
	const auto after = [](Key first, int steps) { return Key(int(first) + steps); };
	if (symbol.sym >= SDLK_a && symbol.sym <= SDLK_z)
		return after(Key::A, symbol.sym - SDLK_a);
	if (symbol.sym >= SDLK_F1 && symbol.sym <= SDLK_F12)
		return after(Key::F1, symbol.sym - SDLK_F1);

	// A keyboard for another script still needs its Control+C.
	if (symbol.sym > 0x7f && symbol.scancode >= SDL_SCANCODE_A && symbol.scancode <= SDL_SCANCODE_Z)
		return after(Key::A, symbol.scancode - SDL_SCANCODE_A);
	const auto found = std::ranges::find(kKeys, symbol.sym, &std::pair<SDL_Keycode, Key>::first);
	return found == std::end(kKeys) ? Key::None : found->second;
}

void PassKey(const SDL_KeyboardEvent& event)
{
	if (const Key key = KeyOf(event.keysym); key != Key::None)
		event.state == SDL_PRESSED ? InputFeed::Press(key) : InputFeed::Release(key);
}

void PassButton(const SDL_MouseButtonEvent& event)
{
	if (event.button > SDL_BUTTON_RIGHT)
		return;
	constexpr PointerButton kButtons[] = {PointerButton::Left, PointerButton::Middle, PointerButton::Right};
	const PointerButton button = kButtons[event.button - SDL_BUTTON_LEFT];
	event.state == SDL_PRESSED ? InputFeed::Press(button) : InputFeed::Release(button);
	if (event.which == SDL_TOUCH_MOUSEID && event.state == SDL_RELEASED)
		InputFeed::LeavePointer();
}

// What the window manager draws around the window.
Insets FrameOf(SDL_Window* window)
{
	int top = 0, left = 0, bottom = 0, right = 0;
	SDL_GetWindowBordersSize(window, &top, &left, &bottom, &right);
	return {float(left), float(top), float(right), float(bottom)};
}

// Without a display SDL settles for a driver that shows nothing. That is a failure unless it was asked for.
bool ShowsNothing()
{
	const std::string_view driver = SDL_GetCurrentVideoDriver();
	return (driver == "offscreen" || driver == "dummy") && !SDL_getenv("SDL_VIDEODRIVER");
}

// Xlib ends the process at the first error that nobody takes, such as those of a broken driver. There is always a way on: to draw
// without it. SDL has loaded the library if it is needed, and puts its own handler back in the end.
int xErrors = 0;

void TakeXErrors()
{
	using Handler = int (*)(void* display, void* error);
	void* library = dlopen("libX11.so.6", RTLD_LAZY | RTLD_NOLOAD);
	if (!library)
		return;
	if (const auto setHandler = reinterpret_cast<Handler (*)(Handler)>(dlsym(library, "XSetErrorHandler")))
		setHandler([](void*, void*) {
			if (xErrors++ == 0)
				EngineLog::Warning("The display has refused a request");
			return 0;
		});
	dlclose(library);
}

} // namespace

Window::Video::Video(const ApplicationOptions& options)
{
	// What the desktop's lists call the game, and what it plays.
	SDL_SetHint(SDL_HINT_APP_NAME, options.title.c_str());
	SDL_SetHint(SDL_HINT_AUDIO_DEVICE_STREAM_NAME, options.title.c_str());
	SDL_SetHint(SDL_HINT_VIDEO_ALLOW_SCREENSAVER, "1");
	if (options.headless) {
		SDL_SetHintWithPriority(SDL_HINT_VIDEODRIVER, "offscreen,dummy", SDL_HINT_OVERRIDE);
		SDL_SetHintWithPriority(SDL_HINT_NO_SIGNAL_HANDLERS, "1", SDL_HINT_OVERRIDE);
	}
	const bool started = SDL_InitSubSystem(SDL_INIT_VIDEO) == 0;
	SDL_ResetHint(SDL_HINT_VIDEODRIVER);
	SDL_ResetHint(SDL_HINT_NO_SIGNAL_HANDLERS);
	if (started && (options.headless || !ShowsNothing())) {
		TakeXErrors();
		return;
	}

	const std::string reason = started ? "" : std::string(" (") + SDL_GetError() + ")";
	if (started)
		SDL_QuitSubSystem(SDL_INIT_VIDEO);
	throw DisplayError("There is no display to open a window on" + reason);
}

Window::Video::~Video()
{
	SDL_QuitSubSystem(SDL_INIT_VIDEO);
}

Window::Window(const ApplicationOptions& options) : video(options), handle(nullptr, SDL_DestroyWindow)
{
	// Naming a driver would otherwise switch batching off.
	SDL_SetHint(SDL_HINT_RENDER_BATCHING, "1");
	SDL_SetHint(SDL_HINT_MOUSE_FOCUS_CLICKTHROUGH, "1");
	SDL_SetHint(SDL_HINT_IME_SUPPORT_EXTENDED_TEXT, "1");
	if (!options.headless)
		inputMethod.emplace();
	const bool hasOpenGl = !options.softwareDrawing && OpenWith(options, "opengl");
	if (!hasOpenGl && !options.softwareDrawing && !options.headless)
		EngineLog::Warning(std::string("Drawing without OpenGL: ") + SDL_GetError());
	if (!hasOpenGl && !OpenWith(options, "software"))
		throw DisplayError(std::string("Cannot open a window: ") + SDL_GetError());
	if (options.headless)
		return;

	SDL_SetWindowMinimumSize(handle.get(), kSmallestWindow.width, kSmallestWindow.height);
	if (!options.icon.empty())
		SetIcon(options.icon);
	SDL_ShowWindow(handle.get());
	KeepInSight();
	renderer->Submit();
	renderer->Present();
	SDL_StopTextInput();
	FollowSize();
	DescribeDevice();
}

void Window::DescribeDevice()
{
	Device::GraphicsFacts& facts = Device::Graphics();
	facts.name = renderer->DeviceName();
	SDL_GetDisplayDPI(Display(), &facts.dpi, nullptr, nullptr);
	if (facts.name == "opengl") {
		constexpr unsigned kRendererName = 0x1F01, kVersion = 0x1F02;
		const auto getString = reinterpret_cast<const char* (*)(unsigned)>(SDL_GL_GetProcAddress("glGetString"));
		if (getString && getString(kRendererName) && getString(kVersion)) {
			facts.name = getString(kRendererName);
			facts.version = getString(kVersion);
		}
	}
	if (std::ranges::any_of(kSoftwareDevices, [&](std::string_view name) { return facts.name.starts_with(name); }))
		saver.emplace();
	if (saver && facts.name == "software")
		saver->driftingFrame = kSlowDriftingFrame;
}

bool Window::OpenWith(const ApplicationOptions& options, const char* driver)
{
	const bool openGl = std::string_view(driver) == "opengl";
	const PixelSize size = options.headless ? kSmallestWindow : options.size;
	const int errorsBefore = xErrors;
	SDL_SetHint(SDL_HINT_RENDER_DRIVER, driver);
	SDL_SetHint(SDL_HINT_FRAMEBUFFER_ACCELERATION, openGl ? "1" : "0");

	// Nothing uses a depth buffer. With one, a driver that draws on the processor also fills what an opaque rectangle hides.
	SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 0);
	handle.reset(SDL_CreateWindow(options.title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, size.width, size.height,
		SDL_WINDOW_HIDDEN | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI | (openGl ? SDL_WINDOW_OPENGL : 0)));
	const uint32_t flags = openGl && !options.headless ? SDL_RENDERER_PRESENTVSYNC : 0;
	SDL_Renderer* device = handle ? SDL_CreateRenderer(handle.get(), -1, flags) : nullptr;
	if (device && openGl && xErrors != errorsBefore) {
		SDL_SetError("the driver fails");
		SDL_DestroyRenderer(device);
		device = nullptr;
	}
	if (!device)
		return false;
	renderer = std::make_unique<Renderer>(device);
	renderer->background = options.background;
	if (!options.headless)
		renderer->sharedTexture.Reserve(GlyphCache::kMostPages + 1);
	return true;
}

void Window::SetIcon(const std::string& path)
{
	const auto picture = Picture::Load(path);
	Bitmap icon = picture->Rasterise(kIconSide / picture->Size().x);
	SDL_Surface* surface = SDL_CreateRGBSurfaceWithFormatFrom(
		icon.pixels.data(), icon.width, icon.height, 32, icon.width * 4, SDL_PIXELFORMAT_RGBA32);
	SDL_SetWindowIcon(handle.get(), surface);
	SDL_FreeSurface(surface);
}

bool Window::TakeEvents()
{
	inputMethod->FollowFocus(handle.get());
	if (FrameOf(handle.get()) != frame)
		KeepInSight();

	// When another window takes over in the middle of a press, SDL may never hear of its end, and then passes over the next one.
	// That end may still wait to be read.
	SDL_PumpEvents();
	int x = 0, y = 0;
	const bool isHeld = (SDL_GetGlobalMouseState(&x, &y) & SDL_BUTTON_LMASK) != 0;
	missesPress |= SDL_GetMouseState(&x, &y) & SDL_BUTTON_LMASK && !Input::IsDown() && !isHeld;
	bool quit = false;
	for (SDL_Event event; SDL_PollEvent(&event);) {
		quit |= event.type == SDL_QUIT;
		if (saver)
			event.type == SDL_WINDOWEVENT ? saver->Forget() : saver->Wake();
		Pass(event);
	}
	if (isHeld && SDL_GetMouseFocus() == handle.get() && std::exchange(missesPress, false)) {
		// The pointer may have rested since it left.
		SDL_GetMouseState(&x, &y);
		InputFeed::MovePointer(ToScreen(x, y));
		InputFeed::Press();
	}
	Mixer::Update();
	return quit;
}

void Window::DrawFrame(TimeSpan frameTime)
{
	const DrawList& picture = renderer->Paint();

	// A new screen would be dark until its backdrop is made. The frame's own time does not count: it may have loaded that screen.
	const auto now = std::chrono::steady_clock::now();
	heldSince = picture.lacksBackdrop ? std::optional(heldSince.value_or(now)) : std::nullopt;
	if (heldSince && now - *heldSince < kLongestHold)
		return;
	if (saver &&
		!saver->IsDue(
			renderer->Submitted(), picture, frameTime, (SDL_GetWindowFlags(handle.get()) & SDL_WINDOW_INPUT_FOCUS) != 0))
		return;
	saver ? renderer->SubmitChanges() : renderer->Submit();
	renderer->Present();
}

void Window::Pass(const SDL_Event& event)
{
	switch (event.type) {
	case SDL_MOUSEMOTION:
		return InputFeed::MovePointer(ToScreen(event.motion.x, event.motion.y));
	case SDL_MOUSEBUTTONDOWN:
	case SDL_MOUSEBUTTONUP:
		InputFeed::MovePointer(ToScreen(event.button.x, event.button.y));

		// A quick click is over before its press could be made up for. The display knows of no button below a finger, but SDL
		// hears of it to the end.
		if (event.button.button == SDL_BUTTON_LEFT && std::exchange(missesPress, false) && event.type == SDL_MOUSEBUTTONUP &&
			event.button.which != SDL_TOUCH_MOUSEID)
			InputFeed::Press();
		return PassButton(event.button);
	case SDL_MOUSEWHEEL:
		return InputFeed::TurnWheel({event.wheel.preciseX, event.wheel.preciseY});
	case SDL_KEYDOWN:
	case SDL_KEYUP:
		return PassKey(event.key);
	case SDL_TEXTINPUT:
		return InputFeed::Type(event.text.text);
	case SDL_TEXTEDITING:
		return InputFeed::Compose(event.edit.text, event.edit.start);
	case SDL_TEXTEDITING_EXT:
		InputFeed::Compose(event.editExt.text, event.editExt.start);
		return SDL_free(event.editExt.text);
	case SDL_WINDOWEVENT:
		return PassWindowEvent(event);
	case SDL_AUDIODEVICEADDED:
		return Mixer::DeviceArrived();
	case SDL_AUDIODEVICEREMOVED:
		// One that nobody had opened has no number. Over SDL 3 none has, and a driver that stayed would play on to nobody.
		if ((event.adevice.which != 0 || IsOverSdl3()) && !event.adevice.iscapture)
			IsOverSdl3() ? Mixer::Close() : Mixer::LoseDevice();
		return;
	case SDL_APP_LOWMEMORY:
		return SceneLoop::NotifyLowMemory();
	}
}

void Window::PassWindowEvent(const SDL_Event& event)
{
	const int what = event.window.event;
	switch (what) {
	case SDL_WINDOWEVENT_SIZE_CHANGED:
	case SDL_WINDOWEVENT_DISPLAY_CHANGED:
		return FollowSize();
	case SDL_WINDOWEVENT_LEAVE:
		return InputFeed::LeavePointer();
	case SDL_WINDOWEVENT_FOCUS_LOST:
		// SDL then gives the pointer away, and may not hear of a button that goes up over another window.
		if (Input::IsDown())
			InputFeed::LetGo();
		return SceneLoop::NotifyFocus(false);
	case SDL_WINDOWEVENT_FOCUS_GAINED:
		return SceneLoop::NotifyFocus(true);
	case SDL_WINDOWEVENT_MINIMIZED:
	case SDL_WINDOWEVENT_MAXIMIZED:
	case SDL_WINDOWEVENT_RESTORED:
		return SetPaused(what == SDL_WINDOWEVENT_MINIMIZED);
	}
}

// A window is also "restored" from being maximised, and may go from minimised straight to that.
void Window::SetPaused(bool value)
{
	if (std::exchange(paused, value) == value)
		return;
	if (paused)
		InputFeed::LetGo();
	SceneLoop::NotifyPause(paused);
}

// Shrinks and moves the window until panels leave room for it and its frame. A window manager adds that a moment after the window
// shows, and again after full screen.
void Window::KeepInSight()
{
	frame = FrameOf(handle.get());
	SDL_Rect room = {};
	if (SDL_GetWindowFlags(handle.get()) & (SDL_WINDOW_FULLSCREEN | SDL_WINDOW_MAXIMIZED | SDL_WINDOW_MINIMIZED) ||
		SDL_GetDisplayUsableBounds(Display(), &room) != 0)
		return;
	room = {room.x + int(frame.left), room.y + int(frame.top), room.w - int(frame.Total().x), room.h - int(frame.Total().y)};

	SDL_Rect now = {};
	SDL_GetWindowSize(handle.get(), &now.w, &now.h);
	SDL_GetWindowPosition(handle.get(), &now.x, &now.y);
	const int width = std::min(now.w, room.w), height = std::min(now.h, room.h);
	if (width != now.w || height != now.h)
		SDL_SetWindowSize(handle.get(), width, height);
	const int x = std::clamp(now.x, room.x, room.x + room.w - width), y = std::clamp(now.y, room.y, room.y + room.h - height);
	if (x != now.x || y != now.y)
		SDL_SetWindowPosition(handle.get(), x, y);
	FollowSize();
}

// Events count in the window's own units from the top; a dense display has several pixels for each.
Vector2 Window::ToScreen(int x, int y) const
{
	int width = 1, height = 1;
	SDL_GetWindowSize(handle.get(), &width, &height);
	return Vector2{(float(x) + 0.5f) / float(width), 1 - (float(y) + 0.5f) / float(height)} * Screen::Size();
}

void Window::FollowSize() const
{
	PixelSize size;
	SDL_GetWindowSizeInPixels(handle.get(), &size.width, &size.height);
	Screen::SetSize(size);
}

void Window::Resize(PixelSize size)
{
	SDL_SetWindowSize(handle.get(), size.width, size.height);
	FollowSize();
}

ScreenMode Window::Mode() const
{
	ScreenMode mode = {.fullScreen = (SDL_GetWindowFlags(handle.get()) & SDL_WINDOW_FULLSCREEN) != 0};
	SDL_GetWindowSize(handle.get(), &mode.size.width, &mode.size.height);
	return mode;
}

void Window::SetMode(ScreenMode mode)
{
	const int display = Display();
	SDL_SetWindowFullscreen(handle.get(), 0);
	if (!mode.fullScreen) {
		SDL_RestoreWindow(handle.get());
		SDL_SetWindowSize(handle.get(), mode.size.width, mode.size.height);
		SDL_SetWindowPosition(handle.get(), SDL_WINDOWPOS_CENTERED_DISPLAY(display), SDL_WINDOWPOS_CENTERED_DISPLAY(display));
		return KeepInSight();
	}

	// The desktop's mode, so that the refresh rate stays. With it, SDL would set the size of the whole desktop, and leave a
	// display off that stands to the right of another or below.
	SDL_DisplayMode wanted = {};
	SDL_GetDesktopDisplayMode(display, &wanted);
	wanted.w = mode.size.width;
	wanted.h = mode.size.height;
	SDL_Rect bounds = {};
	SDL_GetDisplayBounds(display, &bounds);
	const bool isOtherMode = mode.size != DesktopSize() && std::ranges::count(DisplaySizes(), mode.size) > 0;
	const bool switched = isOtherMode && bounds.x == 0 && bounds.y == 0 && SDL_SetWindowDisplayMode(handle.get(), &wanted) == 0 &&
		SDL_SetWindowFullscreen(handle.get(), SDL_WINDOW_FULLSCREEN) == 0;
	if (!switched)
		SDL_SetWindowFullscreen(handle.get(), SDL_WINDOW_FULLSCREEN_DESKTOP);
	FollowSize();
}

PixelSize Window::DesktopSize() const
{
	SDL_DisplayMode mode = {};
	SDL_GetDesktopDisplayMode(Display(), &mode);
	return {mode.w, mode.h};
}

bool Window::IsMinimised() const
{
	return SDL_GetWindowFlags(handle.get()) & SDL_WINDOW_MINIMIZED;
}

int Window::Display() const
{
	return SDL_GetWindowDisplayIndex(handle.get());
}

void Window::MoveTo(int display)
{
	if (display != Display() && display < SDL_GetNumVideoDisplays())
		SDL_SetWindowPosition(handle.get(), SDL_WINDOWPOS_CENTERED_DISPLAY(display), SDL_WINDOWPOS_CENTERED_DISPLAY(display));
}

// Beside another display there is no room for more than the desktop: a larger size would turn this one off.
std::vector<PixelSize> Window::DisplaySizes() const
{
	const int display = Display();
	const PixelSize desktop = DesktopSize();
	const bool isAlone = SDL_GetNumVideoDisplays() == 1;
	std::vector<PixelSize> sizes;
	for (int index = SDL_GetNumDisplayModes(display) - 1; index >= 0; --index) {
		SDL_DisplayMode mode = {};
		SDL_GetDisplayMode(display, index, &mode);
		const bool hasRoom = isAlone || (mode.w <= desktop.width && mode.h <= desktop.height);
		if (mode.w > 0 && hasRoom && std::ranges::count(sizes, PixelSize{mode.w, mode.h}) == 0)
			sizes.push_back({mode.w, mode.h});
	}
	return sizes;
}
