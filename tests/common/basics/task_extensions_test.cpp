/*
 * Checks what becomes of tasks that fail, run out of time or are cancelled while nobody or
 * somebody waits for them. Answer supplies a task that ends after a chosen time, and the tests
 * advance the clock by hand to decide what happens first.
 */
#include "common/basics/debug.h"
#include "common/basics/task_extensions.h"
#include "support/support.h"

using namespace TaskExtensions;

namespace {

Task<int> Answer(TimeSpan after, bool fails = false)
{
	co_await Delay(after);
	if (fails)
		throw std::runtime_error("own failure");
	co_return 42;
}

TEST(TaskExtensions, RunAsyncLeavesOneEntryAsThePolicySays)
{
	using enum TaskExceptionHandling;
	// Log and LogWarning leave nothing unless the build is verbose. A value outside the
	// enumeration is reported by its number instead of the task's own failure.
	const std::pair<TaskExceptionHandling, std::string> cases[] = {
		{Ignore, ""},
		{Log, QMDebug::kVerbose ? "Information own failure" : ""},
		{LogWarning, QMDebug::kVerbose ? "Warning own failure" : ""},
		{LogError, "Error own failure"},
		{Throw, "Exception own failure"},
		{TaskExceptionHandling(7), "Exception TaskExceptionHandling 7 not defined!"},
	};
	for (const auto& [policy, expected] : cases) {
		for (const TimeSpan after : {0s, 1s}) {
			const LogCapture log;
			RunAsync(Answer(after, true), policy);
			StepFor(after);
			std::string logged;
			// Joins all entries, so a surplus one fails the comparison too.
			for (const LogEntry& entry : log.entries)
				logged += ToString(entry.severity) + " " + entry.message;
			EXPECT_EQ(logged, expected);
		}
	}
}

TEST(TaskExtensions, WithTimeoutEndsWithWhateverComesFirst)
{
	struct Case {
		std::optional<TimeSpan> timeout;
		TimeSpan takes;
		bool fails;
		bool cancelled;
		std::string expected;
	};
	// Without a timeout, or with a negative one, the limit never strikes. A timeout of zero still
	// lets a task through that needs no time, but not one of 1 ms. A failure at 6 s comes too late
	// to replace the timeout at 5 s.
	const Case cases[] = {
		{5s, 1s, false, false, "42"},
		{5s, 1s, true, false, "own failure"},
		{5s, 6s, true, false, "The operation has timed out."},
		{0s, 0s, false, false, "42"},
		{0s, 1ms, false, false, "The operation has timed out."},
		{-1s, 9s, false, false, "42"},
		{5s, 9s, false, true, "A task was canceled."},
		{std::nullopt, 9s, false, true, "A task was canceled."},
	};
	for (const Case& c : cases) {
		const CancellationSource canceller;
		const Task<int> task = WithTimeout(Answer(c.takes, c.fails), c.timeout, canceller.Token());
		// Comes before time moves on, so it beats both the timeout and the answer.
		if (c.cancelled)
			canceller.Cancel();
		StepFor(10s);
		EXPECT_EQ(task.Failure() ? MessageOf(task.Failure()) : std::to_string(task.Result()), c.expected);
	}
}

TEST(TaskExtensions, CancellationEndsWaitUntilAndAwaitQuietly)
{
	EXPECT_TRUE(WaitUntil([] { return true; }).Succeeded());

	const CancellationSource canceller;
	const Task<> third = WaitUntil([] { return Clock::FrameCount() == 3; });
	const Task<> never = WaitUntil([] { return false; }, canceller.Token());
	// Even with Throw, a cancellation counts as a quiet end and not as a failure.
	const Task<> awaited = Await(Delay(1h, canceller.Token()), TaskExceptionHandling::Throw);
	StepFrames(2);
	EXPECT_FALSE(third.IsDone() || never.IsDone() || awaited.IsDone());

	canceller.Cancel();
	StepFrames(1);
	EXPECT_TRUE(third.Succeeded() && never.Succeeded() && awaited.Succeeded());
}

} // namespace
