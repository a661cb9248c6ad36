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

// A frame that took longer was a stall, such as a load. Animations do not make up for it.
constexpr TimeSpan kLongestAnimatedFrame = 100ms;

Application* current = nullptr;
std::atomic<bool> signalled = false;

// Left to itself, the allocator keeps the memory of a large picture for good, in each worker that once drew one.
void ReturnLargeBlocksToTheSystem()
{
	constexpr int kLargeBlock = 2 << 20;
	mallopt(M_MMAP_THRESHOLD, kLargeBlock);
	mallopt(M_TRIM_THRESHOLD, 2 * kLargeBlock);
}

} // namespace

Application::Application(ApplicationOptions options) : options(std::move(options))
{
	if (current)
		throw std::logic_error("There is an application already");
	Screen::SetSize(this->options.size);
	if (!this->options.headless) {
		ReturnLargeBlocksToTheSystem();
		window = std::make_unique<Window>(this->options);
		AllowScreenSleep(true);
		Mixer::Open();
		Clock::SetLongestScaledFrame(kLongestAnimatedFrame);
	}
	current = this;
}

Application::~Application()
{
	SceneLoop::Quit();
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
	Step(options.headless && !options.realTime ? FrameLoop::kUsualFrame : WaitForNextFrame());
}

TimeSpan Application::WaitForNextFrame()
{
	const int rate = targetFrameRate > 0 ? targetFrameRate : kFastestFrameRate;

	// A little early, so that a display of the same rate is not missed by oversleeping.
	std::this_thread::sleep_until(lastFrame + FromSeconds(0.98 / rate));
	const auto now = std::chrono::steady_clock::now();
	return std::chrono::duration_cast<TimeSpan>(now - std::exchange(lastFrame, now));
}

void Application::Step(TimeSpan frameTime)
{
	const auto takeInput = [this] {
		if (!options.headless && window->TakeEvents())
			Quit();
		Input::Update();
	};
	const auto draw = [this] {
		Layout::Update();
		if (!options.headless && !window->IsMinimised())
			window->GetRenderer().DrawFrame();
	};
	SceneLoop::Step(frameTime, takeInput, draw);
}

void Application::Quit(int code)
{
	exitCode = exitCode.value_or(code);
}

std::optional<int> Application::ExitCode() const
{
	return signalled ? exitCode.value_or(0) : exitCode;
}

void Application::QuitOnSignals()
{
	struct sigaction action = {};
	action.sa_handler = [](int) { signalled = true; };
	action.sa_flags = SA_RESETHAND | SA_RESTART;
	for (const int number : {SIGTERM, SIGINT})
		sigaction(number, &action, nullptr);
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

void Application::SetFullScreen(bool value)
{
	fullScreen = value;
	if (!options.headless)
		window->SetFullScreen(value);
}

std::vector<PixelSize> Application::DisplaySizes() const
{
	return options.headless ? std::vector{options.size} : window->DisplaySizes();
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
