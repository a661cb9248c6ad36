/*
 * Starts the game in one of three forms: the whole game, a run of matches against the AI, or the
 * bare layout of a scene. The command line fills Options, PlayAndJudge turns logged errors into a
 * failure of headless runs, and Play does the rest in a fixed order: folders and server, window,
 * services, first scene, script, screenshot, main loop. Only the whole game locks the user's
 * folder, and it runs its own services unless a server is named.
 */
#include "app/quick_play.h"
#include "app/start_problem.h"
#include "app/start_services.h"
#include "app/startup_settings.h"
#include "app/zuv_game.h"
#include "audio/audio_components.h"
#include "common/random/random.h"
#include "engine/app/script.h"
#include "engine/app/survey.h"
#include "engine/core/log.h"
#include "engine/core/paths.h"
#include "engine/scene/scene.h"
#include "engine/sound/audio_source.h"
#include "engine/system/folder_lock.h"
#include "engine/system/user_folders.h"
#include "ingame_ui/input/match_pilot.h"
#include "local_services/in_process.h"
#include "menus/startup/start_notice.h"
#include "programs/command_line.h"
#include "vessa/chosen_server.h"

#include <future>
#include <unistd.h>

namespace {

// Long enough for a screen to roll in its texts and fade in its pictures.
constexpr TimeSpan kSettlingTime = 2s;

// The sky of the splash and of the cover over a change of screens.
constexpr Color kDusk = Color::FromRgba(0x14102eff);

constexpr std::string_view kStandardInput = "-";

constexpr int kLargestSide = 8192;

struct Options {
	bool IsWholeGame() const { return !IsMatch() && scene.empty(); }
	// A seed of 0 counts too, since the test is whether one was given. If a scene is named as
	// well, Open shows the scene.
	bool IsMatch() const { return match || seed || !hero.empty(); }

	ApplicationOptions application = {.title = "Zuv", .icon = "pictures/icon.svg", .background = kDusk};
	std::optional<PixelSize> size;
	std::string server;
	bool skipsSplash = false;
	bool match = false;
	std::string scene;
	std::optional<int> seed;
	std::string hero;
	std::string opponent;
	std::string script;
	std::string screenshot;
	std::string dataFolder;
};

PixelSize ParseSize(const std::string& text)
{
	PixelSize size;
	char rest = 0;
	// The %c catches anything after the height: "1280x720p" yields 3 fields instead of 2 and is
	// refused. Four digits at most are read for each side, so "12800x720" fails at the missing x.
	if (std::sscanf(text.c_str(), "%4dx%4d%c", &size.width, &size.height, &rest) != 2 || std::min(size.width, size.height) < 1 ||
		std::max(size.width, size.height) > kLargestSide)
		throw CLI::ValidationError("--size", text + " is not a size such as 1280x720");
	return size;
}

// One match follows another, with the next seed, until the window is closed.
void OpenMatch(const Options& options, Application& application)
{
	// The whole game has them in its first scene. Without them a sound may repeat itself at once.
	SceneObject& listener = SceneObject::Create("listener");
	listener.AddComponent<AudioListener>();
	listener.AddComponent<AudioUpdater>();

	const std::shared_ptr<QuickPlay> play = QuickPlay::Install();
	// The closure keeps the count between calls: --seed 7 deals 7, then 8. It is unsigned because
	// it may run over the end of its range, which a signed one must not.
	play->nextMatch = [seed = static_cast<unsigned>(options.seed.value_or(GlobalRandom().Next())), own = options.hero,
						  other = options.opponent]() mutable {
		return MatchSetup::Between(static_cast<int>(seed++), own, other);
	};

	const Task<> opening = play->Open(play->nextMatch());
	while (!opening.IsDone())
		application.RunFrame();
	opening.Result();
}

void Open(const Options& options, Application& application)
{
	if (options.IsWholeGame()) {
		// This can only switch the splash off; a setting that already has it off stays so.
		StartupSettings::Current().showsSplash &= !options.skipsSplash;
		Scenes::Load(ZuvGame::kSceneName);
		return;
	}
	StartServices(application);
	if (options.scene.empty())
		OpenMatch(options, application);
	else
		Scenes::Load(options.scene);
}

// A bad address is reported as a wrong --server option, like other mistakes on the command line.
void UseServer(const std::string& address)
try {
	Vessa::UseServer(address);
} catch (const std::invalid_argument& error) {
	throw CLI::ValidationError("--server", error.what());
}

// Any other outcome needs no notice.
void TellOf(const Local::Recovery& recovery)
{
	using enum Local::Recovery::Outcome;
	if (recovery.outcome == CopyTaken)
		StartNotice::Set("Ledger.Title", "Ledger.Copy", recovery.copiedAt);
	else if (recovery.outcome == StartedAfresh)
		StartNotice::Set("Ledger.Title", "Ledger.Lost");
}

// Standard input is followed step by step, while a file is read whole before its first step. When
// a step fails, a list of what is on the screen goes to stderr, and the error travels on to end
// the run.
void FollowScript(const Options& options, ScriptedPlayer& player)
try {
	if (options.script == kStandardInput)
		player.Follow(STDIN_FILENO, "input");
	else
		player.Run(ReadWholeFile(options.script), options.script);
} catch (const ScriptError&) {
	fmt::print(stderr, "On the screen:\n{}\n", Survey::List());
	throw;
}

// What the whole game needs to itself.
struct Belongings {
	explicit Belongings(const Options& options) : folder(UserFolders::Persistent())
	{
		if (options.server.empty())
			services.emplace(options.application.headless ? Local::SlowWork::InTheCall : Local::SlowWork::OnWorkers);
	}

	// Declared before the services, so the lock is held before they start and until they are gone.
	const FolderLock folder;
	// Stays empty when a server is used.
	std::optional<InProcessServices> services;
};

int Play(const Options& options)
{
	Application::QuitOnSignals();
	// This has to come before anything that asks for the user's folders, such as the lock in
	// Belongings.
	if (!options.dataFolder.empty())
		UserFolders::Redirect(options.dataFolder);
	if (!options.server.empty())
		UseServer(options.server);

	// They outlast the player, and are made while there is a window to say what is wrong.
	std::optional<Belongings> belongings;
	// The reading starts before the window is made, so that the two can overlap. It is waited for
	// before the services are built.
	std::future<void> content;
	if (options.IsWholeGame() && options.server.empty())
		content = InProcessServices::ReadAhead();
	Application application(options.application);
	if (content.valid())
		content.wait();
	try {
		if (options.IsWholeGame())
			belongings.emplace(options);
	} catch (const std::exception&) {
		// With a window, the player gets to read what is wrong until the window is closed. Open
		// has not run yet, so StartServices is called here. Either way the exception then goes on,
		// and the run counts as failed.
		if (!options.application.headless) {
			StartServices(application);
			ShowStartProblem(std::current_exception());
			application.Run();
		}
		throw;
	}

	if (belongings && belongings->services)
		TellOf(belongings->services->Recovery());
	// A size given on the command line wins over the stored screen mode.
	if (!options.size && !options.application.headless)
		application.RestoreScreenMode();
	Open(options, application);

	// The first frame lays the scene out; what depends on the layout follows in the second.
	application.RunFrame();
	application.RunFrame();
	ScriptedPlayer player(application);
	// The step has to be known before a script that may use it runs.
	player.AddStep("play-match", [&player] { MatchPilot(player).PlayToTheEnd(); });
	if (!options.script.empty())
		FollowScript(options, player);
	else if (!options.screenshot.empty())
		player.Wait(kSettlingTime);

	if (!options.screenshot.empty())
		application.Screenshot().SavePng(options.screenshot);
	// A screenshot ends any run, but a script only a headless one: with a window, the game stays
	// open for the player after the last step.
	if (!options.screenshot.empty() || (options.application.headless && !options.script.empty()))
		application.Quit();
	int exitCode = application.Run();

	// Nobody can answer a headless run.
	const auto ifUnsaved = options.application.headless ? ZuvGame::IfUnsaved::Quit : ZuvGame::IfUnsaved::Ask;
	// Quitting may be turned down here, and then the game goes on until it is asked to quit again.
	// The exit code is that of the last run.
	while (!ZuvGame::FlushBeforeQuit(application, ifUnsaved)) {
		application.GoOn();
		exitCode = application.Run();
	}
	return exitCode;
}

// Nobody watches a headless run, so its exit code has to tell of what went wrong on the way.
int PlayAndJudge(const Options& options)
try {
	int errors = 0;
	// Listens for as long as Play runs, so errors from its shutdown count as well.
	const EngineLog::Listener listener([&](const LogEntry& entry) { errors += entry.severity >= LogSeverity::Error; });
	const int exitCode = Play(options);
	if (errors != 0 && options.application.headless)
		throw std::runtime_error(fmt::format("errors in the log: {}", errors));
	return exitCode;
} catch (const DisplayError& error) {
	// Only the advice is added; the display's own message stays in front.
	throw std::runtime_error(
		fmt::format("{}.\nStart it from a desktop, or look without one: --headless --screenshot zuv.png", error.what()));
}

} // namespace

int main(int count, char** arguments)
{
	Options options;
	CommandLine line("zuv", "Without options the game starts, and runs its own services in this process.");
	line.footer("A headless run ends with its script or screenshot; without either it runs until it is interrupted.\n"
				"If it logged an error, its exit code is 1.");
	line.add_option("HERO", options.hero, "Only play against the AI, with that hero.");
	line.add_option("OPPONENT", options.opponent, "The AI's hero; a boss makes it a boss battle.");
	line.add_option("--server", options.server, "Use the zuv_server at that address instead, such as http://127.0.0.1:8080.")
		->option_text("ADDRESS");
	line.add_flag("--no-splash", options.skipsSplash, "Leave out the film at the start.");
	line.add_flag("--match", options.match, "Only play against the AI, without an account.");
	line.add_option("--seed", options.seed, "The same, and deal the match of that number.")->option_text("N");
	line.add_flag("--headless", options.application.headless, "Run without a window or sound; no display is needed.");
	// The size is parsed while the options are read, so a bad one is refused before anything
	// starts.
	line.add_option_function<std::string>(
			"--size", [&](const std::string& text) { options.size = ParseSize(text); },
			"The size of the window, such as 1280x720, instead of the one chosen in the options.")
		->option_text("WxH");
	line.add_option("--scene", options.scene, "Show only the layout of content/scenes/NAME.json, without a player or any data.")
		->option_text("NAME");
	line.add_option("--script", options.script,
			"Play the pointer and key steps of the file; see docs/drawing.md.\n"
			"With - as the file, steps are read from standard input as they come.")
		->option_text("FILE");
	line.add_option("--data", options.dataFolder, "Keep the user's files in that folder.")->option_text("FOLDER");
	line.add_option(
			"--screenshot", options.screenshot, "Save the screen as a PNG, after the script or else two seconds, and end.")
		->option_text("FILE");
	return line.Run(count, arguments, [&] {
		// Done once all options are read, as they may come in any order. `options.size` stays as
		// it is, because Play still has to know whether a size was asked for.
		options.application.size = options.size.value_or(options.application.size);
		options.application.realTime = !options.server.empty();
		return PlayAndJudge(options);
	});
}
