/*
 * Runs the server program as a child process for tests and talks to it over HTTP. The constructor
 * spawns it with standard output on a pipe and waits there for the address, which Ask then
 * connects to; End or the destructor reaps it. HandOver comes before, when a test has prepared the
 * folder with services of its own.
 */
#include "programs/server/server_process.h"

#include "engine/core/paths.h"
#include "engine/system/descriptor.h"
#include "vessa/deployment.h"

#include <httplib.h>
#include <spawn.h>
#include <sys/wait.h>

void HandOver(LocalServices& services)
{
	const auto sinceEpoch = std::chrono::system_clock::now().time_since_epoch();
	const DateTime now = DateTime::FromUnixTime(std::chrono::duration_cast<TimeSpan>(sinceEpoch));
	services.database.Run("UPDATE accounts SET age_stated_at = ?", {now});
	services.Stop();
}

ServerProcess::ServerProcess(std::vector<std::string> arguments, std::string errorFile)
{
	if (errorFile.empty())
		errorFile = logs.Write("errors", "");

	// Read here, before other threads ask for it.
	Vessa::Deployment::Current();
	// A server killed in the middle of a request could otherwise end the test with it.
	std::signal(SIGPIPE, SIG_IGN);

	arguments.insert(arguments.begin(), ZUV_SERVER_PROGRAM);
	std::vector<char*> pointers;
	for (std::string& argument : arguments)
		pointers.push_back(argument.data());
	// posix_spawn needs a null at the end. The pointers lead into arguments, which must not change
	// from here on.
	pointers.push_back(nullptr);

	int ends[2];
	if (pipe2(ends, O_CLOEXEC) != 0)
		ThrowSystemError("pipe");
	Descriptor reading(ends[0]), writing(ends[1]);
	posix_spawn_file_actions_t actions;
	posix_spawn_file_actions_init(&actions);
	posix_spawn_file_actions_adddup2(&actions, writing.Number(), STDOUT_FILENO);
	// Nothing is created here, so the file has to exist; that is why an empty one is written
	// above.
	posix_spawn_file_actions_addopen(&actions, STDERR_FILENO, errorFile.c_str(), O_WRONLY, 0);
	errno = posix_spawn(&process, pointers[0], &actions, nullptr, pointers.data(), environ);
	if (errno != 0)
		ThrowSystemError(arguments[0]);
	posix_spawn_file_actions_destroy(&actions);

	// With this end open, the loop would wait forever for a server that ends without a line.
	writing.Close();
	for (char letter; read(reading.Number(), &letter, 1) == 1 && letter != '\n';)
		address += letter;
}

ServerProcess::~ServerProcess()
{
	if (process != 0)
		End(SIGKILL);
}

int ServerProcess::End(int signal)
{
	if (signal != 0)
		kill(process, signal);
	int status = 0;
	// Setting process to zero keeps the destructor from signalling a number that may belong to
	// another process by then.
	waitpid(std::exchange(process, 0), &status, 0);
	return WIFEXITED(status) ? WEXITSTATUS(status) : -WTERMSIG(status);
}

std::string ServerProcess::Errors() const
{
	return ReadWholeFile(logs.path + "/errors");
}

ServiceReply ServerProcess::Ask(const TestAccount& account, const std::string& path, const Json& body, bool isGame) const
{
	const WebRequest request = ServiceReply::Seal(isGame, account, path, body.dump());
	httplib::Client client(address);
	client.set_read_timeout(5min);
	const httplib::Result result = client.Post(
		request.url, httplib::Headers(request.headers.begin(), request.headers.end()), request.body, "application/json");
	return ServiceReply::Open(isGame, result ? WebResponse{.status = result->status, .body = result->body} : WebResponse());
}

TestAccount ServerProcess::SignUp(const std::string& name) const
{
	TestAccount account = {.email = name + "@example.org", .password = "password of " + name};
	const Json reply = Ask({}, "user/create/plove", {{"email", account.email}, {"password", account.password}}).data;
	account.id = reply.at("user").at("qmapiID");
	account.session = reply.at("session").at("sessionID");
	return account;
}
