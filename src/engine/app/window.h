#pragma once

#include "engine/app/application.h"
#include "engine/app/frame_saver.h"
#include "engine/app/input_method.h"
#include "engine/graphics/renderer.h"

struct SDL_Window;
union SDL_Event;

// The window and the device that draws in it. A headless one belongs to no display and serves only screenshots.
class Window {
public:
	// Throws DisplayError.
	explicit Window(const ApplicationOptions& options);

	// Passes on what happened since the last frame. Returns whether the player asked to quit.
	bool TakeEvents();

	// Shows the scenes as they stand. Where the processor draws, that may be left to a later frame.
	void DrawFrame(TimeSpan frameTime);

	void Resize(PixelSize size);
	ScreenMode Mode() const;
	void SetMode(ScreenMode mode);
	bool IsMinimised() const;

	// SDL's number of the display that it is on. Unless there is one of that number, it stays where it is.
	int Display() const;
	void MoveTo(int display);
	PixelSize DesktopSize() const;
	std::vector<PixelSize> DisplaySizes() const;

	Renderer& GetRenderer() { return *renderer; }

private:
	// SDL's video for as long as this lives.
	struct Video {
		explicit Video(const ApplicationOptions& options);
		Video(const Video&) = delete;
		~Video();
	};

	bool OpenWith(const ApplicationOptions& options, const char* driver);
	void SetIcon(const std::string& path);
	void DescribeDevice();
	void KeepInSight();
	void FollowSize() const;
	void Pass(const SDL_Event& event);
	void PassWindowEvent(const SDL_Event& event);
	void SetPaused(bool value);
	Vector2 ToScreen(int x, int y) const;

	Video video;
	std::unique_ptr<SDL_Window, void (*)(SDL_Window*)> handle;
	std::unique_ptr<Renderer> renderer;
	std::optional<InputMethod> inputMethod;

	// As it was when the window was last brought into sight.
	Insets frame;

	// Only where the processor draws.
	std::optional<FrameSaver> saver;
	std::optional<std::chrono::steady_clock::time_point> heldSince;
	bool paused = false;
	bool missesPress = false;
};
