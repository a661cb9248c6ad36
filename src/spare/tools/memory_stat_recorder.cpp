/*
 * Samples memory counters at each update and turns each into a line of text. AddRecorder opens an
 * entry in stats; OnUpdate then reads its value through readCounter, raises its peak and rewrites
 * its text, and GetUsageAsString hands out the text last written. The default readCounter takes
 * its figures from malloc and the kernel.
 */
#include "spare/tools/memory_stat_recorder.h"

#include "common/text/format.h"

#include <algorithm>
#include <fmt/format.h>
#include <fstream>
#include <malloc.h>
#include <unistd.h>

REGISTER_KINDS(MemoryStatRecorder);

namespace {

// In the order of MemoryUsageStat.
constexpr std::string_view kStatNames[] = {"Total Used Memory", "Total Reserved Memory", "GC Used Memory", "GC Reserved Memory",
	"Gfx Used Memory", "Gfx Reserved Memory", "Audio Used Memory", "Audio Reserved Memory", "Video Used Memory",
	"Video Reserved Memory", "Profiler Used Memory", "Profiler Reserved Memory", "System Used Memory"};

constexpr std::pair<int64_t, const char*> kUnitsLargestFirst[] = {{1 << 30, "GB"}, {1 << 20, "MB"}, {1 << 10, "KB"}};

int64_t ResidentBytes()
{
	// Both start at 0, so a file that can't be opened gives 0 bytes. With pages of 4096 bytes, 500
	// resident ones give 2048000.
	int64_t mappedPages = 0, residentPages = 0;
	std::ifstream("/proc/self/statm") >> mappedPages >> residentPages;
	return residentPages * sysconf(_SC_PAGESIZE);
}

} // namespace

int64_t MemoryStatRecorder::ReadProcessCounter(MemoryUsageStat stat)
{
	if (stat == MemoryUsageStat::SystemUsedMemory)
		return ResidentBytes();
	if (stat != MemoryUsageStat::TotalUsedMemory && stat != MemoryUsageStat::TotalReservedMemory)
		return 0;

	// Large blocks are mapped one by one, outside the arenas.
	const auto heap = mallinfo2();
	return static_cast<int64_t>(heap.hblkhd + (stat == MemoryUsageStat::TotalUsedMemory ? heap.uordblks : heap.arena));
}

std::string_view MemoryStatRecorder::GetStatName(MemoryUsageStat stat)
{
	return IsDefined(stat) ? kStatNames[static_cast<int>(stat)] : "";
}

std::string MemoryStatRecorder::FormatByteCount(int64_t byteCount, const CultureInfo& culture)
{
	for (const auto& [size, unit] : kUnitsLargestFirst) {
		// The count must exceed the unit: 1536 gives 1.500KB, while 1024 stays 1024B.
		if (byteCount > size)
			return FormatValue(static_cast<float>(byteCount) / static_cast<float>(size), "#,0.000", culture) + unit;
	}
	return std::to_string(byteCount) + "B";
}

void MemoryStatRecorder::AddRecorder(MemoryUsageStat stat)
{
	// Adding a counter again keeps its entry, and with it the peak.
	if (IsDefined(stat))
		stats.try_emplace(stat);
}

std::optional<std::string> MemoryStatRecorder::GetUsageAsString(MemoryUsageStat stat) const
{
	const auto found = stats.find(stat);
	return found == stats.end() ? "" : found->second.statAsString;
}

void MemoryStatRecorder::OnUpdate()
{
	for (auto& [stat, recorder] : stats) {
		const int64_t value = readCounter(stat);
		// Raised before the text is made, so a new peak shows on both sides of the slash.
		recorder.highTide = std::max(recorder.highTide, value);
		recorder.statAsString =
			fmt::format("{}: {} / {}", GetStatName(stat), FormatByteCount(value), FormatByteCount(recorder.highTide));
	}
}
