/*
 * Starts the game program as a child whose standard input and output are one end of a socket pair,
 * and sends it script lines over the other end. Each step is followed by a listing of the screen,
 * which is kept as text. Finding a button and looking for a text work on that listing alone, so
 * they show the game as it was after the last step. Waiting is a loop of such steps with one
 * deadline for all of them.
 */
#include "programs/two_players/game_process.h"

#include "engine/core/paths.h"

#include <algorithm>
#include <fcntl.h>
#include <regex>
#include <spawn.h>
#include <sys/socket.h>
#include <sys/wait.h>

GameProcess::GameProcess(const std::string& serverAddress)
{
	std::vector<std::string> arguments = {
		ZUV_GAME_PROGRAM, "--headless", "--no-splash", "--script", "-", "--server", serverAddress, "--data", folder.path};
	std::vector<char*> pointers;
	for (std::string& argument : arguments)
		pointers.push_back(argument.data());
	// posix_spawn finds the end of the arguments by this null pointer.
	pointers.push_back(nullptr);

	// SOCK_CLOEXEC keeps both ends out of the started program, except for the copies that dup2
	// makes. If the game held a copy of our end, it would never see its input end.
	int ends[2];
	if (socketpair(AF_UNIX, SOCK_STREAM | SOCK_CLOEXEC, 0, ends) != 0)
		ThrowSystemError("socketpair");
	channel = Descriptor(ends[0]);
	// Our copy closes when the constructor returns. After that only the game holds this end, so
	// read gives 0 once the game is gone.
	const Descriptor theirs(ends[1]);
	posix_spawn_file_actions_t actions;
	posix_spawn_file_actions_init(&actions);
	posix_spawn_file_actions_adddup2(&actions, theirs.Number(), STDIN_FILENO);
	posix_spawn_file_actions_adddup2(&actions, theirs.Number(), STDOUT_FILENO);
	// Opened without O_CREAT, so the empty log has to be written first.
	posix_spawn_file_actions_addopen(&actions, STDERR_FILENO, folder.Write("log", "").c_str(), O_WRONLY, 0);
	errno = posix_spawn(&process, pointers[0], &actions, nullptr, pointers.data(), environ);
	if (errno != 0)
		ThrowSystemError(arguments[0]);
	posix_spawn_file_actions_destroy(&actions);
}

GameProcess::~GameProcess()
{
	// Zero means there is nothing to end. It must not reach kill, which would take it for the
	// test's own process group.
	if (process != 0 && kill(process, SIGKILL) == 0)
		waitpid(process, nullptr, 0);
}

void GameProcess::Do(const std::string& step)
{
	const std::string lines = step + "\nlist\n";
	send(channel.Number(), lines.data(), lines.size(), MSG_NOSIGNAL);

	// An empty line ends the list.
	std::string listed = "\n";
	// The newline put in front lets an empty list, which is a lone newline, end the loop as well.
	// It also gives the first line the newline that PointOf looks for.
	while (!listed.ends_with("\n\n")) {
		char bytes[4096];
		const ssize_t count = read(channel.Number(), bytes, sizeof bytes);
		if (count <= 0)
			throw std::runtime_error(fmt::format("The game ended at \"{}\", from:{}{}", step, screen, Log()));
		listed.append(bytes, count);
	}
	screen = std::move(listed);
}

std::string GameProcess::PointOf(const std::string& name) const
{
	std::smatch line;
	// The plain search spares building a regex for names that are nowhere on the screen. A line
	// "press Menu/playBtn at 12,34" gives "12,34" for playBtn. The name becomes part of the
	// pattern, so it should hold no special characters.
	const bool isListed = screen.find(name) != screen.npos &&
		std::regex_search(screen, line, std::regex(R"(\npress (\S*/|\()?)" + name + R"(\)? at (\d+,\d+))"));
	return isListed ? line.str(2) : "";
}

void GameProcess::Until(const std::function<bool()>& condition, const std::vector<std::string>& buttons)
{
	while (!condition()) {
		if (std::chrono::steady_clock::now() > deadline)
			throw std::runtime_error(fmt::format("The game is stuck at:{}{}", screen, Log()));
		const auto offered = std::ranges::find_if(buttons, [this](const std::string& name) { return CanPress(name); });
		if (offered != buttons.end())
			Do("click " + PointOf(*offered));
		// Asked again, because the click may have fulfilled it, and a further step could change
		// the screen that the caller wants to see.
		if (!condition())
			Do("wait 0.1");
	}
}

void GameProcess::UntilCanPress(const std::string& name, const std::vector<std::string>& buttons)
{
	Until([&] { return CanPress(name); }, buttons);
}

int GameProcess::Quit()
{
	// The game reads this as the end of its script, while its last output can still be received.
	shutdown(channel.Number(), SHUT_WR);
	int status = 0;
	// The number is cleared here, so the destructor does not kill a process that is already
	// reaped. A game ended by signal 15 gives -15, which no exit code can equal.
	waitpid(std::exchange(process, 0), &status, 0);
	return WIFEXITED(status) ? WEXITSTATUS(status) : -WTERMSIG(status);
}

std::string GameProcess::Log() const
{
	return ReadWholeFile(folder.path + "/log");
}
