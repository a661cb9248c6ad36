/*
 * Runs coroutines against a frame loop that the tests step by hand, and notes what ran in which
 * order. A task starts at its call and runs to its first unfinished await; whoever waits for it is
 * continued by the loop and not by the call that completes it. Results are therefore checked after
 * RunReady, Step or StepFor.
 */
#include "engine/core/event.h"
#include "engine/core/global_state.h"
#include "support/support.h"

#include <gmock/gmock.h>

using testing::ElementsAre;
using testing::HasSubstr;

namespace {

Task<int> FailAfter(TimeSpan time, std::string message)
{
	co_await Delay(time);
	throw std::runtime_error(message);
}

// Leaves a note on each side of the await, so the order of the notes shows when the coroutine was
// started and when it was continued. Callers drop the returned task, and it runs on regardless.
Task<> Note(Task<int> awaited, std::string name, std::vector<std::string>& notes)
{
	notes.push_back(name + " waits");
	const int value = co_await awaited;
	notes.push_back(name + " got " + std::to_string(value));
}

Task<int> PlusOne(Task<int> inner)
{
	co_return co_await inner + 1;
}

struct Sleeper : KeptByTasks {
	// Reads the name after the wait, so the object has to live until then, even if its last
	// outside owner has gone.
	Task<size_t> NameLengthLater() const
	{
		co_await NextFrame();
		co_return name.size();
	}

	std::string name = std::string(100, 'z');
};

TEST(Task, StartsAtOnceAndContinuesItsWaitersInOrderFromTheLoop)
{
	const TaskCompletionSource<int> source;
	std::vector<std::string> notes;
	Note(source.GetTask(), "a", notes);
	Note(source.GetTask(), "b", notes);

	EXPECT_TRUE(source.SetResult(1));
	EXPECT_FALSE(source.SetResult(2));
	// SetResult has returned, but neither waiter has gone on yet.
	EXPECT_THAT(notes, ElementsAre("a waits", "b waits"));

	FrameLoop::RunReady();
	Note(source.GetTask(), "late", notes);
	EXPECT_THAT(notes, ElementsAre("a waits", "b waits", "a got 1", "b got 1", "late waits", "late got 1"));
}

TEST(Task, LongRowsAndChainsCostNoFrameAndNoStack)
{
	constexpr int kCount = 100'000;
	const auto sum = []() -> Task<int> {
		int total = 0;
		for (int index = 0; index < kCount; ++index)
			total += co_await TaskFromResult(1);
		co_return total;
	};
	EXPECT_EQ(sum().Result(), kCount);

	const TaskCompletionSource<int> source;
	Task<int> chain = source.GetTask();
	// Each round wraps the task so far in one more, and one result then has to travel up through
	// 100,000 of them. Were each continued from within the one before, the stack would overflow.
	for (int index = 0; index < kCount; ++index)
		chain = PlusOne(chain);
	source.SetResult(0);
	FrameLoop::RunReady();
	EXPECT_EQ(chain.Result(), kCount);
}

TEST(Task, WaitsForThePointsOfAFrame)
{
	std::vector<int64_t> frames;
	const auto walk = [&]() -> Task<> {
		co_await NextFrame();
		frames.push_back(Clock::FrameCount());
		co_await EndOfFrame();
		co_await Delay(0s);
		frames.push_back(Clock::FrameCount());
		co_await NextFrame();
		frames.push_back(Clock::FrameCount());
		co_await Delay(250ms);
		frames.push_back(Clock::FrameCount());
	};
	// Game time stands still, yet the delays run, so they must count real time.
	Clock::SetTimeScale(0);
	walk();
	StepFor(1s, 100ms);

	// The end of the frame and a delay of zero both stay within frame 1. The last delay starts in
	// frame 2, at 200 ms, and is over at 450 ms; the first frame after that is number 5, at 500
	// ms.
	EXPECT_THAT(frames, ElementsAre(1, 1, 2, 5));
	EXPECT_EQ(Clock::Time(), 0);
	EXPECT_EQ(Clock::UtcNow(), kTestStart + 1s);
}

TEST(Task, KeepsItsFailureAndLogsOnlyOneThatNobodySaw)
{
	const LogCapture log;
	CancellationSource canceller;
	FailAfter(1s, "unseen");
	Delay(5s, canceller.Token());
	canceller.Cancel();
	// Ends with its slowest member, at 3 s, although two have failed by then. The failure it keeps
	// is the first by place in the list, not by time.
	Task<> all = WhenAll({FailAfter(2s, "first in the list"), FailAfter(1s, "first in time"), Delay(3s)});

	StepFor(2900ms);
	EXPECT_FALSE(all.IsDone());
	StepFor(100ms);
	EXPECT_EQ(MessageOf(all.Failure()), "first in the list");
	EXPECT_THROW(all.Result(), std::runtime_error);
	all = {};
	// The cancelled delay is not logged, and neither are the two failures inside WhenAll, even the
	// one that it did not pass on.
	EXPECT_THAT(log.Messages(LogSeverity::Error), ElementsAre(HasSubstr("unseen")));
}

TEST(Task, KeepsTheObjectOfAMemberCoroutineUntilItEndsOrIsAbandoned)
{
	auto sleeper = std::make_shared<Sleeper>();
	const std::weak_ptr watched = sleeper;
	const Task<size_t> first = sleeper->NameLengthLater();
	sleeper.reset();
	EXPECT_FALSE(watched.expired());
	FrameLoop::Step();
	EXPECT_EQ(first.Result(), 100u);
	EXPECT_TRUE(watched.expired());

	sleeper = std::make_shared<Sleeper>();
	const Task<size_t> abandoned = sleeper->NameLengthLater();
	// Drops coroutines that are still waiting. Their hold on the object goes with them, which
	// leaves the count at 1, and their tasks never finish.
	GlobalState::ResetAll();
	FrameLoop::Step();
	EXPECT_FALSE(abandoned.IsDone());
	EXPECT_EQ(sleeper.use_count(), 1);
}

TEST(FrameLoop, GoesOnAfterACallbackThrew)
{
	const LogCapture log;
	bool ran = false;
	FrameLoop::PostNextFrame([] { throw std::runtime_error("escaped"); });
	FrameLoop::PostNextFrame([&] { ran = true; });
	FrameLoop::Step();

	EXPECT_TRUE(ran);
	EXPECT_THAT(log.Messages(LogSeverity::Exception), ElementsAre("escaped"));
}

TEST(Event, ListenersMayChangeOrDestroyItWhileItIsRaised)
{
	auto event = std::make_unique<Event<char>>();
	std::string heard;
	// Declared before the first listener, which captures it by reference and needs the id of a
	// listener that is added later.
	ListenerId second = 0;
	event->Add([&](char round) {
		heard += round;
		event->Remove(second);
		event->Add([&](char) { event.reset(); });
		event->Add([&](char) { heard += "after the end"; });
	});
	second = event->Add([&](char) { heard += "removed"; });

	(*event)('1');
	(*event)('2');
	// Round 1 removes the second listener before its turn, and the two added meanwhile are not
	// called yet. In round 2 one of those destroys the event, and the one after it must not be
	// called any more.
	EXPECT_EQ(heard, "12");
	EXPECT_FALSE(event);
}

} // namespace
