// From nothing to the title, without the splash: a window opens, the local services start and the game boots. What a process
// loads once counts too, so there is one run. Where there is no display, start it with xvfb-run.

#include "app/startup_settings.h"
#include "app/zuv_game.h"
#include "engine/app/application.h"
#include "engine/scene/scene.h"
#include "engine/system/files.h"
#include "engine/system/user_folders.h"
#include "local_services/in_process.h"
#include "menus/startup/title_screen.h"

#include <benchmark/benchmark.h>
#include <filesystem>
#include <unistd.h>

namespace {

constexpr TimeSpan kLongestBoot = 30s;
constexpr int kMeasuredFrames = 120;

double MillisecondsSince(std::chrono::steady_clock::time_point start)
{
	return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count();
}

bool TitleStands()
{
	const TitleScreen* title = Scenes::Find<TitleScreen>();
	return title && !title->IsOpening;
}

void Boot(benchmark::State& state)
{
	const auto start = std::chrono::steady_clock::now();
	const auto note = [&](const char* name) { state.counters[name] = MillisecondsSince(start); };

	std::optional<InProcessServices> services;
	std::future<void> content = InProcessServices::ReadAhead();
	Application application({.title = "Zuv"});
	note("ms to the window");
	content.wait();
	services.emplace();
	note("ms to the services");
	StartupSettings::Current().showsSplash = false;
	Scenes::Load(ZuvGame::kSceneName);
	while (!TitleStands() && Clock::RealTimeSpan() < kLongestBoot)
		application.RunFrame();
	if (!TitleStands())
		return state.SkipWithError("The title did not open");
	note("ms to the title");
	state.SetIterationTime(state.counters["ms to the title"] / 1000);

	// A screenshot waits for every picture.
	application.Screenshot();
	note("ms to its last picture");

	const auto drawn = std::chrono::steady_clock::now();
	for (int frame = 0; frame < kMeasuredFrames; ++frame)
		application.Step(FrameLoop::kUsualFrame);
	state.counters["ms a frame"] = MillisecondsSince(drawn) / kMeasuredFrames;
}

void StartToTitle(benchmark::State& state)
{
	const std::string folder = std::filesystem::temp_directory_path() / ("zuv-boot-" + std::to_string(getpid()));
	UserFolders::Redirect(folder);
	for ([[maybe_unused]] const auto run : state)
		Boot(state);
	Files::DeleteWithContents(folder);
}

BENCHMARK(StartToTitle)->Iterations(1)->UseManualTime()->Unit(benchmark::kMillisecond);

} // namespace
