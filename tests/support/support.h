#pragma once

// What most tests need. Every test begins with all global state at its start and the clock at
// kTestStart, and fails when it leaves an error in the log that it did not take with a LogCapture.

#include "engine/core/frame_loop.h"
#include "engine/core/log.h"
#include "engine/core/task.h"

#include <gtest/gtest.h>

constexpr DateTime kTestStart = DateTime::FromDate(std::chrono::year(2026) / 3 / 14);

// Collects the log for as long as it lives; errors are expected meanwhile.
class LogCapture {
public:
	LogCapture();
	~LogCapture();

	std::vector<std::string> Messages(LogSeverity severity) const;

	// How many entries of any severity contain the text.
	int Count(std::string_view text) const;

	std::vector<LogEntry> entries;

private:
	EngineLog::Listener listener;
};

// A folder that is removed with everything in it.
class TemporaryFolder {
public:
	TemporaryFolder();
	TemporaryFolder(const TemporaryFolder&) = delete;
	~TemporaryFolder();

	// Writes a file, and the folders that lead to it. Returns its path.
	std::string Write(std::string_view name, std::string_view text) const;

	std::string path;
};

// The path of a file under tests/.
std::string TestPath(std::string_view relative);

// These step the bare frame loop, without scenes.
void StepFrames(int count);
void StepFor(TimeSpan time, TimeSpan frameTime = FrameLoop::kUsualFrame);

// Steps frames until the condition holds; false when the simulated time ran out.
bool StepUntil(const std::function<bool()>& condition, TimeSpan limit = 60s);

// For sockets and workers: steps frames in which no simulated time passes, until the condition holds.
// False after two minutes on the wall, which a busy machine may well need.
bool PollUntil(const std::function<bool()>& condition);

// The result of a task that waits only for workers, sockets or frames.
template <class T>
T Finish(Task<T> task)
{
	PollUntil([&] { return task.IsDone(); });
	return task.Result();
}

// Lets GoogleTest print enumerations by name.
template <NamedEnum E>
void PrintTo(const E& value, std::ostream* stream)
{
	*stream << ToString(value);
}
