#include "analytics/analytics.h"
#include "analytics/collector/collector.h"
#include "analytics/events/analytics_manager.h"
#include "common/records/text_source.h"
#include "data/game_data.h"
#include "engine/core/log.h"
#include "engine/system/files.h"
#include "engine/system/folder_lock.h"
#include "engine/system/user_folders.h"
#include "engine/system/workers.h"
#include "local_services/http/http_listener.h"
#include "programs/command_line.h"
#include "settings/application.h"

#include <csignal>
#include <fmt/chrono.h>
#include <sys/resource.h>
#include <unistd.h>

namespace {

std::atomic<bool> stopRequested = false;

// It may be read weeks later. fmt::print would throw where the disk is full.
void Say(std::string_view line)
{
	std::fputs(fmt::format("{:%F %T} UTC {}\n", fmt::gmtime(std::time(nullptr)), line).c_str(), stderr);
}

void SayWhatIsLogged(const LogEntry& entry)
{
	if (entry.severity >= LogSeverity::Warning)
		Say(fmt::format("{}: {}", ToString(entry.severity), entry.message));
}

void StopWhenAsked()
{
	const auto stop = [](int) { stopRequested = true; };
	for (const int signal : {SIGTERM, SIGINT})
		std::signal(signal, stop);

	// Either the terminal was closed, or somebody wants the certificate to be read again, which happens by itself.
	std::signal(SIGHUP, isatty(STDIN_FILENO) ? stop : SIG_IGN);
}

// Each connection is one. Programs start with a low limit only for the sake of those that still use select().
void AllowManyOpenFiles()
{
	rlimit limit = {};
	getrlimit(RLIMIT_NOFILE, &limit);
	limit.rlim_cur = limit.rlim_max;
	setrlimit(RLIMIT_NOFILE, &limit);
}

// Where content/settings/analytics.json names a collector, it hears of those who cheat.
void StartAnalytics(const std::string& folder)
{
	QMAnalytics::LoadServices();
	const auto* collector = QMAnalytics::GetService<QMAnalytics_Redshift>();
	if (!collector || collector->settings.host.empty())
		return;
	auto host = std::make_shared<AnalyticsHost>();
	host->isDedicatedServer = true;
	AnalyticsManager::SetHost(std::move(host));

	// It keeps there what it could not send.
	UserFolders::Redirect(Files::Join(folder, "analytics"));
	const QMApplication& build = QMApplication::Current();
	QMAnalytics::Initialise(
		build.Store, QMApplication::TemporaryStorage(), QMApplication::ServerId(), std::to_string(QMApplication::BuildNumber()));
	QMAnalytics::SetEventsEnabled(build.AnalyticsEnabled);
}

// Or a service manager, or whoever waits, might lose patience.
void SayWhatTakesLong(const std::string& folder, const char* what)
{
	constexpr int64_t kMegabyte = 1'000'000;
	const std::string state = Files::Join(folder, LocalServices::kDatabaseName);
	const auto facts = Files::FactsOf(state);
	if (facts && facts->size > 100 * kMegabyte)
		Say(fmt::format("{} the {} MB of {}", what, facts->size / kMegabyte, state));
}

// Another program may be serving it meanwhile.
void BackUp(const std::string& folder, const std::string& file)
{
	const std::string state = Files::Join(folder, LocalServices::kDatabaseName);
	if (!Files::FileExists(state))
		throw std::runtime_error("There is no " + state);

	// A running server would go on writing to the file that the copy has replaced.
	for (const char* part : {"", "-wal", "-shm", ".copy"}) {
		if (std::filesystem::weakly_canonical(file) == std::filesystem::weakly_canonical(state + part))
			throw std::runtime_error(file + " belongs to the state itself. Choose another file for the copy");
	}
	SayWhatTakesLong(folder, "Copying");
	Local::Database(state).CopyTo(file, Local::Database::Syncing::Careful);
}

void Serve(const Local::Options& services, const Local::ListenOptions& web)
{
	EngineLog::SetTerminalThreshold(std::nullopt);
	const EngineLog::Listener log(SayWhatIsLogged);
	StopWhenAsked();
	AllowManyOpenFiles();

	const FolderLock folder(services.folder);
	GameData::Shipped().Install();
	TableTextSource::English().Install();
	StartAnalytics(services.folder);
	SayWhatTakesLong(services.folder, "Checking");

	// Passwords need a worker, and the web services may take all the threads that a small machine allows.
	Workers();
	Local::HttpListener listener(LocalServices::Start(services), web);
	const bool speaksTls = !web.certificate.empty();
	fmt::print("{}://{}:{}\n", speaksTls ? "https" : "http", services.relayAddress, listener.Port());
	std::fflush(stdout);

	// The folder may be a wrong one, or its disk not there yet. Then every player who comes by is signed out.
	const std::string state = std::filesystem::absolute(Files::Join(services.folder, LocalServices::kDatabaseName));
	if (!Local::Database(state).Any("SELECT 1 FROM accounts LIMIT 1"))
		Say("Nobody has an account yet in " + state);
	if (!speaksTls && !web.address.starts_with("127."))
		EngineLog::Warning("Open to others without --certificate: passwords and sessions travel in the clear");

	while (!stopRequested)
		listener.ServeFrame();
	SayWhatTakesLong(services.folder, "Stopping, and copying");
}

} // namespace

int main(int count, char** arguments)
{
	Local::Options services;
	Local::ListenOptions web;
	std::string publicAddress;
	std::string backup;

	CommandLine line("zuv_server", "Serves accounts, stores and matches to the games that start with --server.");
	line.footer("The first line printed is the address for ./play --server ADDRESS. SIGTERM or Ctrl+C stops the server.");
	auto* port = line.add_option("--port", web.port, "The port of the web services; 0 takes a free one.");
	port->option_text("N (needed)");
	line.add_option("--data", services.folder, "Keep the accounts and all that they own in that folder.")
		->option_text("FOLDER")
		->required();
	line.add_option("--listen", web.address, "Listen on that IPv4 address instead of 127.0.0.1; 0.0.0.0 is every one.")
		->option_text("ADDRESS")
		->check(CLI::ValidIPV4);
	line.add_option("--public", publicAddress,
			"The name or address at which players reach this machine,\nif it is not the one listened on.")
		->option_text("ADDRESS")
		->check([](const std::string& address) {
			return address.find_first_of(":/") == address.npos ? "" : address + " is more than a name or an IPv4 address";
		});
	line.add_option("--match-port", services.matchPort, "The port of the matches; a free one unless given.")->option_text("N");

	// The longest stays below the five minutes after which a game gives its request up.
	line.add_option_function<int>(
			"--search-time", [&](int seconds) { services.waitForAPerson = seconds * 1s; },
			"Let a ranked search wait N seconds for a person before it gets the AI;\n5 unless given, 255 at most.")
		->option_text("N")
		->check(CLI::Range(0, 255));
	auto* certificate = line.add_option("--certificate", web.certificate, "Speak TLS with this PEM certificate,");
	auto* key = line.add_option("--key", web.privateKey, "and this private key.")->option_text("FILE")->needs(certificate);
	certificate->option_text("FILE")->needs(key);

	line.add_option("--backup", backup,
			"Copy the accounts and all that they own to that file, and end.\nA server may be running on the folder.")
		->option_text("FILE");

	return line.Run(count, arguments, [&] {
		if (!backup.empty()) {
			BackUp(services.folder, backup);
			return 0;
		}
		if (port->count() == 0)
			throw CLI::RequiredError("--port");
		if (web.address == "0.0.0.0" && publicAddress.empty())
			throw CLI::ValidationError("--listen", "0.0.0.0 needs --public, so that players can be told where their matches are");
		services.matchBindAddress = web.address;
		services.servesStrangers = true;
		services.relayAddress = publicAddress.empty() ? web.address : publicAddress;
		Serve(services, web);
		return 0;
	});
}
