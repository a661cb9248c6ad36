#pragma once

#include "engine/core/frame_loop.h"
#include "engine/graphics/bitmap.h"
#include "engine/graphics/screen.h"
#include "engine/math/color.h"

#include <memory>
#include <optional>

class Renderer;
class Window;

// No window can be opened.
struct DisplayError : std::runtime_error {
	using std::runtime_error::runtime_error;
};

struct ApplicationOptions {
	std::string title;

	// A picture in the content.
	std::string icon;

	PixelSize size = Screen::kUsualSize;

	// Fills the window before the first frame, and what no picture covers later.
	Color background = Color::kBlack;

	// Needs no display and no sound device, and draws only for screenshots.
	bool headless = false;

	// Headless too, frames keep the wall clock's pace, as they must when another process answers.
	bool realTime = false;

	// Draws without OpenGL even where it is there.
	bool softwareDrawing = false;
};

// How the program stands on the display.
struct ScreenMode {
	bool operator==(const ScreenMode&) const = default;

	PixelSize size;
	bool fullScreen = false;
};

// The running program: its window, its sound and its frames. There is one at a time.
class Application {
public:
	// Throws DisplayError.
	explicit Application(ApplicationOptions options);
	Application(const Application&) = delete;
	~Application();

	// Throws std::logic_error when there is none.
	static Application& Current();

	// Runs frames by the wall clock until Quit. Returns the exit code.
	int Run();

	// One frame: with a window at the pace of the frame rate; headless at once, in simulated time, which waits for the
	// workers so that they are equally fast on every machine.
	void RunFrame();

	// One frame of a given length.
	void Step(TimeSpan frameTime);

	// The first call counts. The current frame runs to its end.
	void Quit(int code = 0);

	// Takes back a Quit or a signal, when there is a reason to go on after all.
	void GoOn();
	std::optional<int> ExitCode() const;

	// From now on SIGTERM, SIGINT and the SIGHUP of a closed terminal count as Quit, headless too. A second SIGTERM or SIGINT
	// ends the process.
	static void QuitOnSignals();

	// The scenes as they stand now.
	Bitmap Screenshot();
	Renderer& GetRenderer();

	void Resize(PixelSize size);
	ScreenMode GetScreenMode() const;

	// The preferences remember it, with its display. A window is no larger than its display has room for, and full screen in a
	// size that the display has no mode for, or on a display beside the first, takes the desktop's size.
	void SetScreenMode(ScreenMode mode);

	// Takes up the mode that was set last, on the display where the game was last.
	void RestoreScreenMode();

	// Now, or before it went to full screen.
	PixelSize WindowSize() const;

	// Headless, the size that it was started with.
	PixelSize DesktopSize() const;

	// The display's own modes and the usual sizes of a window that fit on it, smallest first.
	std::vector<PixelSize> DisplaySizes() const;

	void AllowScreenSleep(bool allowed);
	bool IsScreenSleepAllowed() const { return screenMaySleep; }

	// Hands a web address to the desktop; refuses anything else. Headless, it is only noted.
	bool OpenUrl(const std::string& url);
	const std::string& LastOpenedUrl() const { return lastOpenedUrl; }

	const ApplicationOptions options;

	// Frames a second at most; zero leaves the pace to the display.
	int targetFrameRate = 60;

private:
	TimeSpan WaitForNextFrame();
	void TakeUp(ScreenMode mode);
	void RememberDisplay() const;

	std::unique_ptr<Window> window;
	std::optional<int> exitCode;
	TimeSpan lastFrame;
	std::string lastOpenedUrl;
	bool fullScreen = false;
	bool screenMaySleep = true;
};
