/*
 * Checks how byte counts are written as text, and how a recorder follows memory counters from
 * frame to frame and keeps their peaks. The counter is replaced by a variable, so the values are
 * known.
 */
#include "engine/scene/scene_loop.h"
#include "engine/scene/scene_object.h"
#include "spare/tools/memory_stat_recorder.h"

#include <gtest/gtest.h>

namespace {

using Stat = MemoryStatRecorder::MemoryUsageStat;

TEST(MemoryStatRecorder, TakesTheLargerUnitOnlyAboveOneOfIt)
{
	// Exactly one of a unit stays in the smaller one: 1024 is "1024B" and 1 << 20 is
	// "1,024.000KB".
	const std::pair<int64_t, const char*> cases[] = {{512, "512B"}, {1024, "1024B"}, {1536, "1.500KB"}, {1 << 20, "1,024.000KB"},
		{3 << 19, "1.500MB"}, {1 << 30, "1,024.000MB"}, {3'221'225'472, "3.000GB"}};
	for (const auto& [bytes, text] : cases)
		EXPECT_EQ(MemoryStatRecorder::FormatByteCount(bytes), text);
}

TEST(MemoryStatRecorder, KeepsTheHighestValueOfWhatItFollows)
{
	EXPECT_GT(MemoryStatRecorder::ReadProcessCounter(Stat::SystemUsedMemory), 1 << 20);

	auto& recorder = SceneObject::Create("meter").AddComponent<MemoryStatRecorder>();
	int64_t bytes = 3 << 20;
	recorder.readCounter = [&](Stat) { return bytes; };
	recorder.AddRecorder(Stat::TotalUsedMemory);
	recorder.AddRecorder(Stat{13});
	// Before the first frame nothing has been sampled, so there is no text yet.
	EXPECT_EQ(recorder.GetUsageAsString(Stat::TotalUsedMemory), std::nullopt);

	SceneLoop::Step();
	bytes = 2 << 20;
	// Adding a stat that is already followed must not reset its peak, which stays at 3 MB while
	// the current value falls to 2. The unlisted stat 13 yields an empty text instead of none.
	recorder.AddRecorder(Stat::TotalUsedMemory);
	SceneLoop::Step();
	EXPECT_EQ(recorder.GetUsageAsString(Stat::TotalUsedMemory), "Total Used Memory: 2.000MB / 3.000MB");
	EXPECT_EQ(recorder.GetUsageAsString(Stat{13}), "");
}

} // namespace
