/*
 * Runs the tests and keeps them apart: a listener sets the clock, the user folder and the language
 * before each test and resets the global state after it. An error in the log fails the test unless
 * a LogCapture is alive, which a shared count tells. The stepping helpers drive the frame loop by
 * simulated time, apart from PollUntil, which goes by the wall clock.
 */
#include "support/support.h"

#include "common/random/random.h"
#include "engine/core/global_state.h"

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <thread>

namespace {

// A count and not a flag, since captures may overlap; errors fail the test again only when the
// last capture has ended.
int openCaptures = 0;

void FailOnUnexpectedError(const LogEntry& entry)
{
	if (entry.severity >= LogSeverity::Error && openCaptures == 0)
		ADD_FAILURE() << "Logged: " << entry.message << (entry.context.empty() ? "" : " (" + entry.context + ")");
}

// Gives every test the same start.
class FreshStart : public testing::EmptyTestEventListener {
	void OnTestStart(const testing::TestInfo&) override
	{
		Clock::SetUtcNow(kTestStart);
		setenv("ZUV_USER_DIR", userFolder.emplace().path.c_str(), 1);

		// The game starts in the device's language, and tests read English.
		setenv("LC_ALL", "C.UTF-8", 1);
		listener.emplace(FailOnUnexpectedError);
	}

	void OnTestEnd(const testing::TestInfo&) override
	{
		// The listener goes first, so what is logged during the reset fails no test. The folder
		// goes last, so it still exists while the state is reset.
		listener.reset();
		GlobalState::ResetAll();
		userFolder.reset();
	}

	std::optional<EngineLog::Listener> listener;

	// Stands in for the player's own folders.
	std::optional<TemporaryFolder> userFolder;
};

} // namespace

LogCapture::LogCapture() : listener([this](const LogEntry& entry) { entries.push_back(entry); })
{
	++openCaptures;
}

LogCapture::~LogCapture()
{
	--openCaptures;
}

std::vector<std::string> LogCapture::Messages(LogSeverity severity) const
{
	std::vector<std::string> messages;
	for (const LogEntry& entry : entries) {
		if (entry.severity == severity)
			messages.push_back(entry.message);
	}
	return messages;
}

int LogCapture::Count(std::string_view text) const
{
	return std::ranges::count_if(entries, [&](const LogEntry& entry) { return entry.message.find(text) != std::string::npos; });
}

TemporaryFolder::TemporaryFolder() : path(std::filesystem::temp_directory_path() / "zuv-test-XXXXXX")
{
	// mkdtemp writes the real name over the six X's in path itself.
	if (!mkdtemp(path.data()))
		throw std::system_error(errno, std::generic_category(), path);
}

TemporaryFolder::~TemporaryFolder()
{
	// With an error code, a folder that cannot be removed does not throw out of the destructor.
	std::error_code ignored;
	std::filesystem::remove_all(path, ignored);
}

std::string TemporaryFolder::Write(std::string_view name, std::string_view text) const
{
	const auto file = std::filesystem::path(path) / name;
	std::filesystem::create_directories(file.parent_path());
	std::ofstream(file, std::ios::binary) << text;
	return file;
}

std::string TestPath(std::string_view relative)
{
	return ZUV_TESTS_DIR "/" + std::string(relative);
}

void StepFrames(int count)
{
	for (int frame = 0; frame < count; ++frame)
		FrameLoop::Step();
}

void StepFor(TimeSpan time, TimeSpan frameTime)
{
	// The last step is cut short so that the steps add up to the time: 250ms in frames of 100ms
	// gives 100, 100 and 50.
	for (; time > 0s; time -= frameTime)
		FrameLoop::Step(std::min(time, frameTime));
}

bool StepUntil(const std::function<bool()>& condition, TimeSpan limit)
{
	// The condition is asked before the limit, so one that already holds steps no frame, and one
	// that the last frame fulfils still counts.
	for (; !condition(); limit -= FrameLoop::kUsualFrame) {
		if (limit <= 0s)
			return false;
		FrameLoop::Step();
	}
	return true;
}

bool PollUntil(const std::function<bool()>& condition)
{
	const auto deadline = std::chrono::steady_clock::now() + 2min;
	while (!condition()) {
		if (std::chrono::steady_clock::now() > deadline)
			return false;
		std::this_thread::sleep_for(50us);
		FrameLoop::Step(0s);
	}
	return true;
}

int main(int argc, char** argv)
{
	testing::InitGoogleTest(&argc, argv);
	EngineLog::SetTerminalThreshold(std::nullopt);
	testing::UnitTest::GetInstance()->listeners().Append(new FreshStart);

	// Later tests find it reset by the one before.
	SeedGlobalRandom(0);
	return RUN_ALL_TESTS();
}
