#pragma once

#include "engine/system/descriptor.h"
#include "support/support.h"

#include <sys/types.h>

// The real game program, headless, played step by step. Its time stands still between steps, and a game server would take that
// for a lost player: so give each its own thread, and never let that block on anything else. Whatever waits throws
// std::runtime_error with the screen's content when it takes too long, or when the program has ended.
class GameProcess {
public:
	explicit GameProcess(const std::string& serverAddress);
	GameProcess(const GameProcess&) = delete;
	~GameProcess();

	// One step of a script. The screen is listed anew after it.
	void Do(const std::string& step);

	bool CanPress(const std::string& name) const { return !PointOf(name).empty(); }
	bool Shows(const std::string& text) const { return screen.find('"' + text + '"') != screen.npos; }

	// Lets time pass until the condition holds, and meanwhile presses the first of these that offers itself.
	void Until(const std::function<bool()>& condition, const std::vector<std::string>& buttons = {});
	void UntilCanPress(const std::string& name, const std::vector<std::string>& buttons = {});

	// Gives the exit code, which is 1 after any logged error.
	int Quit();
	std::string Log() const;

	// What "list" printed last.
	std::string screen;

private:
	std::string PointOf(const std::string& name) const;

	// For all waits together, so that a stuck game shows its screen before ctest ends the test without a word.
	const std::chrono::steady_clock::time_point deadline = std::chrono::steady_clock::now() + 25min;

	const TemporaryFolder folder;
	Descriptor channel;
	pid_t process = 0;
};
