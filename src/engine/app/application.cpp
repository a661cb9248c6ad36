#include "engine/app/application.h"

#include "engine/app/window.h"
#include "engine/input/input.h"
#include "engine/scene/scene_loop.h"
#include "engine/sound/mixer.h"
#include "engine/system/preferences.h"
#include "engine/system/workers.h"
#include "engine/ui/layout.h"

#include <SDL.h>
#include <atomic>
#include <csignal>
#include <malloc.h>
#include <thread>
#include <utility>

namespace {

// The pace when nothing else sets one: no frame rate is asked for and the display does not wait.
constexpr int kFastestFrameRate = 240;

// The first frames only load, and wait for nothing else.
constexpr int kLoadingFrames = 12;

// A frame that took longer was a stall, such as a load. Animations do not make up for it.
constexpr TimeSpan kLongestAnimatedFrame = 100ms;

// Many displays name only their own size.
constexpr PixelSize kUsualWindowSizes[] = {{960, 540}, {1024, 768}, {1280, 720}, {1600, 900}, {1920, 1080}, {2560, 1440}};

constexpr const char* kWidthKey = "ScreenWidth";
constexpr const char* kHeightKey = "ScreenHeight";
constexpr const char* kFullScreenKey = "FullScreen";
constexpr const char* kWindowWidthKey = "WindowWidth";
constexpr const char* kWindowHeightKey = "WindowHeight";
constexpr const char* kDisplayKey = "Display";

Application* current = nullptr;
std::atomic<bool> signalled = false;

bool Fits(PixelSize size, PixelSize room)
{
	return size.width <= room.width && size.height <= room.height;
}

// Left to itself, the allocator gives each thread a store of its own, which keeps the memory of a large picture for good once it
// was drawn there.
void KeepLittleSpareMemory()
{
	constexpr int kStores = 4;
	constexpr int kLargeBlock = 2 << 20;
	mallopt(M_ARENA_MAX, kStores);
	mallopt(M_MMAP_THRESHOLD, kLargeBlock);
	mallopt(M_TRIM_THRESHOLD, 2 * kLargeBlock);
}

// Goes on while the machine sleeps, and so does the game's time.
TimeSpan TimeSinceBoot()
{
	timespec now = {};
	clock_gettime(CLOCK_BOOTTIME, &now);
	return std::chrono::seconds(now.tv_sec) + std::chrono::floor<TimeSpan>(std::chrono::nanoseconds(now.tv_nsec));
}

} // namespace

Application::Application(ApplicationOptions options) : options(std::move(options)), lastFrame(TimeSinceBoot())
{
	if (current)
		throw std::logic_error("There is an application already");
	Screen::SetSize(this->options.size);
	if (!this->options.headless) {
		KeepLittleSpareMemory();
		window = std::make_unique<Window>(this->options);
		Mixer::Open();
		Clock::SetLongestScaledFrame(kLongestAnimatedFrame);
	}
	current = this;
}

Application::~Application()
{
	SceneLoop::Quit();
	RememberDisplay();
	Preferences::Save();
	FileWorker().WaitUntilIdle();
	Mixer::Close();
	current = nullptr;
}

Application& Application::Current()
{
	if (!current)
		throw std::logic_error("There is no application");
	return *current;
}

int Application::Run()
{
	while (!ExitCode())
		Step(WaitForNextFrame());
	return *ExitCode();
}

void Application::RunFrame()
{
	if (!options.headless || options.realTime)
		return Step(WaitForNextFrame());
	Workers().WaitUntilIdle();
	FileWorker().WaitUntilIdle();
	Step(FrameLoop::kUsualFrame);
}

TimeSpan Application::WaitForNextFrame()
{
	const int rate = targetFrameRate > 0 && Clock::FrameCount() > kLoadingFrames ? targetFrameRate : kFastestFrameRate;

	// A little early, so that a display of the same rate is not missed by oversleeping.
	std::this_thread::sleep_for(lastFrame + FromSeconds(0.98 / rate) - TimeSinceBoot());
	const TimeSpan now = TimeSinceBoot();
	return now - std::exchange(lastFrame, now);
}

void Application::Step(TimeSpan frameTime)
{
	const auto takeInput = [this] {
		if (!options.headless && window->TakeEvents())
			Quit();
		Input::Update();
	};
	const auto draw = [this, frameTime] {
		Layout::Update();
		if (!options.headless && !window->IsMinimised())
			window->DrawFrame(frameTime);
	};
	SceneLoop::Step(frameTime, takeInput, draw);
}

void Application::Quit(int code)
{
	exitCode = exitCode.value_or(code);
}

void Application::GoOn()
{
	exitCode.reset();
	if (signalled.exchange(false))
		QuitOnSignals();
}

std::optional<int> Application::ExitCode() const
{
	return signalled ? exitCode.value_or(0) : exitCode;
}

void Application::QuitOnSignals()
{
	struct sigaction action = {}, before = {};
	action.sa_handler = [](int) { signalled = true; };
	action.sa_flags = SA_RESETHAND | SA_RESTART;
	for (const int number : {SIGTERM, SIGINT})
		sigaction(number, &action, nullptr);

	// A terminal that closes sends it more than once, and nohup has it ignored.
	action.sa_flags = SA_RESTART;
	sigaction(SIGHUP, nullptr, &before);
	if (before.sa_handler != SIG_IGN)
		sigaction(SIGHUP, &action, nullptr);
}

Bitmap Application::Screenshot()
{
	Layout::Update();
	return GetRenderer().Screenshot();
}

Renderer& Application::GetRenderer()
{
	if (!window)
		window = std::make_unique<Window>(options);
	return window->GetRenderer();
}

void Application::Resize(PixelSize size)
{
	options.headless ? Screen::SetSize(size) : window->Resize(size);
}

ScreenMode Application::GetScreenMode() const
{
	return options.headless ? ScreenMode{{Screen::Width(), Screen::Height()}, fullScreen} : window->Mode();
}

void Application::SetScreenMode(ScreenMode mode)
{
	const PixelSize windowSize = mode.fullScreen ? WindowSize() : mode.size;
	TakeUp(mode);
	Preferences::SetInt(kWindowWidthKey, windowSize.width);
	Preferences::SetInt(kWindowHeightKey, windowSize.height);
	Preferences::SetInt(kWidthKey, mode.size.width);
	Preferences::SetInt(kHeightKey, mode.size.height);
	Preferences::SetInt(kFullScreenKey, mode.fullScreen);
	RememberDisplay();
	Preferences::Save();
}

void Application::RestoreScreenMode()
{
	if (!options.headless)
		window->MoveTo(Preferences::GetInt(kDisplayKey));
	const PixelSize size = {Preferences::GetInt(kWidthKey), Preferences::GetInt(kHeightKey)};
	if (size.width > 0 && size.height > 0)
		TakeUp({.size = size, .fullScreen = Preferences::GetInt(kFullScreenKey) != 0});
}

void Application::TakeUp(ScreenMode mode)
{
	fullScreen = mode.fullScreen;
	const PixelSize room = DesktopSize();
	if (options.headless)
		Screen::SetSize({std::min(mode.size.width, room.width), std::min(mode.size.height, room.height)});
	else
		window->SetMode(mode);
}

void Application::RememberDisplay() const
{
	if (!options.headless)
		Preferences::SetInt(kDisplayKey, window->Display());
}

PixelSize Application::WindowSize() const
{
	const ScreenMode now = GetScreenMode();
	return now.fullScreen ? PixelSize{Preferences::GetInt(kWindowWidthKey, options.size.width),
								Preferences::GetInt(kWindowHeightKey, options.size.height)}
						  : now.size;
}

PixelSize Application::DesktopSize() const
{
	return options.headless ? options.size : window->DesktopSize();
}

std::vector<PixelSize> Application::DisplaySizes() const
{
	std::vector<PixelSize> sizes = options.headless ? std::vector{options.size} : window->DisplaySizes();
	for (const PixelSize size : kUsualWindowSizes) {
		if (Fits(size, DesktopSize()) && std::ranges::count(sizes, size) == 0)
			sizes.push_back(size);
	}
	std::ranges::sort(sizes, {}, [](PixelSize size) { return std::pair(size.width, size.height); });
	return sizes;
}

void Application::AllowScreenSleep(bool allowed)
{
	screenMaySleep = allowed;
	if (!options.headless)
		allowed ? SDL_EnableScreenSaver() : SDL_DisableScreenSaver();
}

bool Application::OpenUrl(const std::string& url)
{
	// Addresses come from servers too, and the desktop would just as well open a file or start a program.
	if (!url.starts_with("https://") && !url.starts_with("http://"))
		return false;
	lastOpenedUrl = url;
	return options.headless || SDL_OpenURL(url.c_str()) == 0;
}
