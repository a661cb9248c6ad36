/*
 * Checks that a Threads pool grows to its limit while jobs block, and then also does the jobs left
 * waiting.
 */
#include "engine/system/threads.h"

#include "support/support.h"

#include <atomic>
#include <future>

TEST(Threads, AsManyAsAreNeededAndAllowedDoAllThatWaits)
{
	constexpr int kMost = 50;
	constexpr int kTasks = 120;
	std::promise<void> release;
	const std::shared_future<void> released = release.get_future().share();
	std::atomic<int> begun = 0;
	Threads threads(kMost);
	for (int task = 0; task < kTasks; ++task)
		threads.Add([&] { ++begun, released.wait(); });
	// No job can end before the release, so 50 begun jobs mean 50 threads at once.
	EXPECT_TRUE(PollUntil([&] { return begun == kMost; }));
	release.set_value();
	threads.WaitUntilIdle();
	EXPECT_EQ(begun, kTasks);
}
