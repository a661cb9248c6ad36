#include "app/quick_play.h"
#include "app/start_services.h"
#include "app/startup_settings.h"
#include "app/zuv_game.h"
#include "common/basics/strings.h"
#include "common/random/random.h"
#include "engine/app/script.h"
#include "engine/app/survey.h"
#include "engine/core/log.h"
#include "engine/core/paths.h"
#include "engine/scene/scene.h"
#include "engine/system/user_folders.h"
#include "ingame_ui/input/match_pilot.h"
#include "local_services/in_process.h"
#include "vessa/chosen_server.h"

#include <charconv>
#include <fmt/format.h>
#include <span>
#include <unistd.h>

namespace {

constexpr std::string_view kUsage = R"(Usage: zuv [options] [HERO [OPPONENT]]

Without options the game starts, and runs its own services in this process.

  --server ADDRESS    Use the zuv_server at that address instead, such as http://127.0.0.1:8080.
  --no-splash         Leave out the film at the start.
  --match             Only play against the AI, without an account. The heroes may be named;
                      a boss as the opponent makes it a boss battle.
  --seed N            The same, and deal the match of that number.
  --headless          Run without a window or sound; no display is needed.
  --size WxH          The size of the window, such as 1280x720, instead of the one chosen in the options.
  --scene NAME        Open content/scenes/NAME.json instead of the game.
  --script FILE       Play the pointer and key steps of the file; see docs/drawing.md.
                      With - as the file, steps are read from standard input as they come.
  --data FOLDER       Keep the user's files in that folder.
  --screenshot FILE   Save the screen as a PNG, after the script or else two seconds, and end.
  --help              Show this.

A headless run ends with its script or screenshot; without either it runs until it is interrupted.
If it logged an error, its exit code is 1.
)";

// Long enough for a screen to roll in its texts and fade in its pictures.
constexpr TimeSpan kSettlingTime = 2s;

// The sky of the splash and of the cover over a change of screens.
constexpr Color kDusk = Color::FromRgba(0x14102eff);

constexpr std::string_view kStandardInput = "-";

constexpr int kLargestSide = 8192;
constexpr int kExitFailure = 1, kExitUsage = 2;

struct UsageError : std::runtime_error {
	using std::runtime_error::runtime_error;
};

struct CommandLine {
	bool IsWholeGame() const { return !match && scene.empty(); }

	ApplicationOptions options = {.title = "Zuv", .icon = "pictures/icon.svg", .background = kDusk};
	std::optional<PixelSize> size;
	std::string server;
	bool splash = true;
	bool match = false;
	std::string scene;
	std::optional<int> seed;
	std::vector<std::string> heroes;
	std::string script;
	std::string screenshot;
	std::string dataFolder;
	bool help = false;
};

PixelSize ParseSize(std::string_view text)
{
	const auto side = [text](std::string_view digits) {
		int pixels = 0;
		if (std::from_chars(digits.begin(), digits.end(), pixels).ptr != digits.end() || pixels < 1 || pixels > kLargestSide)
			throw UsageError(fmt::format("{} is not a size such as 1280x720", text));
		return pixels;
	};
	const size_t cross = text.find('x');
	return {side(text.substr(0, cross)), side(cross == text.npos ? "" : text.substr(cross + 1))};
}

int ParseSeed(std::string_view text)
{
	const std::optional<int> seed = Strings::Parse<int>(text);
	return seed ? *seed : throw UsageError(fmt::format("{} is not a seed such as 7", text));
}

CommandLine Parse(std::span<char*> arguments)
{
	CommandLine line;
	for (auto next = arguments.begin(); next != arguments.end();) {
		const std::string option = *next++;
		const auto value = [&] { return next != arguments.end() ? *next++ : throw UsageError(option + " needs a value"); };
		if (option == "--headless")
			line.options.headless = true;
		else if (option == "--size")
			line.size = ParseSize(value());
		else if (option == "--match")
			line.match = true;
		else if (option == "--server")
			line.server = value();
		else if (option == "--no-splash")
			line.splash = false;
		else if (option == "--seed")
			line.seed = ParseSeed(value());
		else if (option == "--scene")
			line.scene = value();
		else if (option == "--script")
			line.script = value();
		else if (option == "--screenshot")
			line.screenshot = value();
		else if (option == "--data")
			line.dataFolder = value();
		else if (option == "--help")
			line.help = true;
		else if (!option.starts_with('-') && line.heroes.size() < 2)
			line.heroes.push_back(option);
		else
			throw UsageError("unknown option " + option);
	}
	line.match |= line.seed || !line.heroes.empty();
	line.options.size = line.size.value_or(line.options.size);
	line.options.realTime = !line.server.empty();
	return line;
}

// One match follows another, with the next seed, until the window is closed.
void OpenMatch(const CommandLine& line, Application& application)
{
	const auto hero = [&](size_t index) { return index < line.heroes.size() ? line.heroes[index] : ""; };
	const std::shared_ptr<QuickPlay> play = QuickPlay::Install();
	play->nextMatch = [seed = static_cast<unsigned>(line.seed.value_or(GlobalRandom().Next())), own = hero(0),
						  other = hero(1)]() mutable { return MatchSetup::Between(static_cast<int>(seed++), own, other); };

	const Task<> opening = play->Open(play->nextMatch());
	while (!opening.IsDone())
		application.RunFrame();
	opening.Result();
}

void Open(const CommandLine& line, Application& application)
{
	if (line.IsWholeGame()) {
		StartupSettings::Current().showsSplash &= line.splash;
		Scenes::Load(ZuvGame::kSceneName);
		return;
	}
	StartServices(application);
	if (line.scene.empty())
		OpenMatch(line, application);
	else
		Scenes::Load(line.scene);
}

void UseServer(const std::string& address)
try {
	Vessa::UseServer(address);
} catch (const std::invalid_argument& error) {
	throw UsageError(error.what());
}

void FollowScript(const CommandLine& line, ScriptedPlayer& player)
try {
	if (line.script == kStandardInput)
		player.Follow(STDIN_FILENO, "input");
	else
		player.Run(ReadWholeFile(line.script), line.script);
} catch (const ScriptError&) {
	fmt::print(stderr, "On the screen:\n{}\n", Survey::List());
	throw;
}

int Play(const CommandLine& line)
{
	Application::QuitOnSignals();
	if (!line.dataFolder.empty())
		UserFolders::Redirect(line.dataFolder);

	// Before the application, so that they outlast the player.
	std::optional<InProcessServices> services;
	if (!line.server.empty())
		UseServer(line.server);
	else if (line.IsWholeGame())
		services.emplace(line.options.headless ? Local::SlowWork::InTheCall : Local::SlowWork::OnWorkers);

	Application application(line.options);
	if (!line.size && !line.options.headless)
		application.RestoreScreenMode();
	Open(line, application);

	// The first frame lays the scene out; what depends on the layout follows in the second.
	application.RunFrame();
	application.RunFrame();
	ScriptedPlayer player(application);
	player.AddStep("play-match", [&player] { MatchPilot(player).PlayToTheEnd(); });
	if (!line.script.empty())
		FollowScript(line, player);
	else if (!line.screenshot.empty())
		player.Wait(kSettlingTime);

	if (!line.screenshot.empty())
		application.Screenshot().SavePng(line.screenshot);
	if (!line.screenshot.empty() || (line.options.headless && !line.script.empty()))
		application.Quit();
	const int exitCode = application.Run();
	ZuvGame::FlushBeforeQuit(application);
	return exitCode;
}

// Nobody watches a headless run, so its exit code has to tell of what went wrong on the way.
int PlayAndJudge(const CommandLine& line)
{
	int errors = 0;
	const EngineLog::Listener listener([&](const LogEntry& entry) { errors += entry.severity >= LogSeverity::Error; });
	const int exitCode = Play(line);
	if (errors == 0 || !line.options.headless)
		return exitCode;
	fmt::print(stderr, "zuv: errors in the log: {}\n", errors);
	return kExitFailure;
}

} // namespace

int main(int count, char** arguments)
{
	try {
		const CommandLine line = Parse(std::span(arguments, count).subspan(1));
		if (!line.help)
			return PlayAndJudge(line);
		fmt::print("{}", kUsage);
		return 0;
	} catch (const UsageError& error) {
		fmt::print(stderr, "zuv: {}\n\n{}", error.what(), kUsage);
		return kExitUsage;
	} catch (const DisplayError& error) {
		fmt::print(
			stderr, "zuv: {}.\nStart it from a desktop, or look without one: --headless --screenshot zuv.png\n", error.what());
	} catch (const std::exception& error) {
		fmt::print(stderr, "zuv: {}\n", error.what());
	}
	return kExitFailure;
}
