#include "common/basics/strings.h"
#include "common/records/text_source.h"
#include "data/game_data.h"
#include "local_services/http/http_listener.h"

#include <arpa/inet.h>
#include <csignal>
#include <fmt/format.h>
#include <span>

namespace {

constexpr std::string_view kUsage = R"(Usage: zuv_server --port N --data FOLDER [options]

  --port N            The port of the web services; 0 takes a free one.
  --data FOLDER       Keep the accounts and all that they own in that folder.
  --listen ADDRESS    Listen on that IPv4 address instead of 127.0.0.1; 0.0.0.0 is every one.
  --public ADDRESS    The name or address at which players reach this machine, if it is not the one listened on.
  --match-port N      The port of the matches; a free one unless given.
  --search-time N     Let a ranked search wait N seconds for a person before it gets the AI; 5 unless given, 255 at most.
  --certificate FILE  Speak TLS with this PEM certificate,
  --key FILE          and this private key.
  --help              Show this.

The first line printed is the address for ./play --server ADDRESS. SIGTERM or Ctrl+C stops the server.
)";

constexpr int kExitFailure = 1, kExitUsage = 2;

struct UsageError : std::runtime_error {
	using std::runtime_error::runtime_error;
};

struct CommandLine {
	Local::Options services;
	Local::ListenOptions web;
	bool help = false;
};

std::atomic<bool> stopRequested = false;

uint16_t ParsePort(std::string_view text)
{
	const std::optional<uint16_t> port = Strings::Parse<uint16_t>(text);
	return port ? *port : throw UsageError(fmt::format("{} is not a port such as 8080", text));
}

// The longest stays below the five minutes after which a game gives its request up.
TimeSpan ParseSearchTime(std::string_view text)
{
	const std::optional<uint8_t> seconds = Strings::Parse<uint8_t>(text);
	return seconds ? *seconds * 1s : throw UsageError(fmt::format("{} is not a number of seconds such as 30", text));
}

uint32_t ParseAddress(const std::string& text)
{
	in_addr address = {};
	if (inet_pton(AF_INET, text.c_str(), &address) != 1)
		throw UsageError(fmt::format("{} is not an address such as 192.168.1.5", text));
	return ntohl(address.s_addr);
}

CommandLine Parse(std::span<char*> arguments)
{
	CommandLine line;
	std::optional<uint16_t> port;
	std::string publicAddress;
	for (auto next = arguments.begin(); next != arguments.end();) {
		const std::string option = *next++;
		const auto value = [&] { return next != arguments.end() ? *next++ : throw UsageError(option + " needs a value"); };
		if (option == "--port")
			port = ParsePort(value());
		else if (option == "--data")
			line.services.folder = value();
		else if (option == "--listen")
			line.web.address = value();
		else if (option == "--public")
			publicAddress = value();
		else if (option == "--match-port")
			line.services.matchPort = ParsePort(value());
		else if (option == "--search-time")
			line.services.waitForAPerson = ParseSearchTime(value());
		else if (option == "--certificate")
			line.web.certificate = value();
		else if (option == "--key")
			line.web.privateKey = value();
		else if (option == "--help")
			return {.help = true};
		else
			throw UsageError("unknown option " + option);
	}

	if (!port || line.services.folder.empty())
		throw UsageError("--port and --data are needed");
	if (line.web.certificate.empty() != line.web.privateKey.empty())
		throw UsageError("--certificate and --key go together");
	if (ParseAddress(line.web.address) == INADDR_ANY && publicAddress.empty())
		throw UsageError("--listen 0.0.0.0 needs --public, so that players can be told where their matches are");

	line.web.port = *port;
	line.services.matchBindAddress = line.web.address;
	line.services.relayAddress = publicAddress.empty() ? line.web.address : publicAddress;
	return line;
}

void Serve(const CommandLine& line)
{
	for (const int signal : {SIGTERM, SIGINT})
		std::signal(signal, [](int) { stopRequested = true; });

	GameData::Shipped().Install();
	TableTextSource::English().Install();
	Local::HttpListener listener(LocalServices::Start(line.services), line.web);
	const bool speaksTls = !line.web.certificate.empty();
	fmt::print("{}://{}:{}\n", speaksTls ? "https" : "http", line.services.relayAddress, listener.Port());
	std::fflush(stdout);

	if (!speaksTls && ParseAddress(line.web.address) >> IN_CLASSA_NSHIFT != IN_LOOPBACKNET)
		fmt::print(
			stderr, "zuv_server: warning: open to others without --certificate; passwords and sessions travel in the clear\n");

	while (!stopRequested)
		listener.ServeFrame();
}

} // namespace

int main(int count, char** arguments)
{
	try {
		const CommandLine line = Parse(std::span(arguments, count).subspan(1));
		if (line.help)
			fmt::print("{}", kUsage);
		else
			Serve(line);
		return 0;
	} catch (const UsageError& error) {
		fmt::print(stderr, "zuv_server: {}\n\n{}", error.what(), kUsage);
		return kExitUsage;
	} catch (const std::exception& error) {
		fmt::print(stderr, "zuv_server: {}\n", error.what());
		return kExitFailure;
	}
}
