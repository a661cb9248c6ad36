#pragma once

#include "common/text/culture.h"
#include "engine/scene/component.h"

#include <map>

// Follows memory counters, and keeps for each a line with its value in this frame and the highest so far.
class MemoryStatRecorder : public Component {
public:
	// clang-format off
	NESTED_ENUM(MemoryUsageStat, int32_t,
		TotalUsedMemory, TotalReservedMemory, GCUsedMemory, GCReservedMemory, GfxUsedMemory, GfxReservedMemory,
		AudioUsedMemory, AudioReservedMemory, VideoUsedMemory, VideoReservedMemory, ProfilerUsedMemory,
		ProfilerReservedMemory, SystemUsedMemory);
	// clang-format on

	// In bytes. The two totals are the heap's, and the system's figure is what the process has resident. Nothing keeps
	// count of the others, so they are 0.
	static int64_t ReadProcessCounter(MemoryUsageStat stat);

	// Empty for a value that is no member.
	static std::string_view GetStatName(MemoryUsageStat stat);

	// "512B", "1.500KB"
	static std::string FormatByteCount(int64_t byteCount, const CultureInfo& culture = CultureInfo::Invariant());

	void AddRecorder(MemoryUsageStat stat);

	// "Total Used Memory: 2.000MB / 3.000MB". Empty for a counter that is not followed; nothing before its first frame.
	std::optional<std::string> GetUsageAsString(MemoryUsageStat stat) const;

	std::function<int64_t(MemoryUsageStat)> readCounter = ReadProcessCounter;

protected:
	void OnUpdate() override;
	void OnDestroy() override { stats.clear(); }

private:
	struct StatRecorder {
		std::optional<std::string> statAsString;
		int64_t highTide = 0;
	};

	std::map<MemoryUsageStat, StatRecorder> stats;
};
