// How many AI matches one core can host in real time, at 60 frames a second. Each match has a client that watches
// over TCP; the clients run on the same core and their work is counted too, so the figure errs on the low side.

#include "data/game_data.h"
#include "tables.h"

#include <benchmark/benchmark.h>

namespace {

constexpr int kMatches = 200;
constexpr TimeSpan kPlayTime = 90s;

void HostMatches(benchmark::State& state)
{
	GameData::Shipped().Install();
	MatchHost host;
	host.Start();
	const std::vector<Table> tables = OpenTables(host, kMatches);

	double records = 0;
	double matchFrames = 0;
	for (auto _ : state) {
		FrameLoop::Step();
		for (const Table& table : tables) {
			records += table.TakeRecords();
			matchFrames += table.session->HasMatchStarted() && !table.session->HasMatchEnded();
		}
	}
	if (host.MatchCount() != kMatches)
		return state.SkipWithError("A match was lost");

	state.counters["records"] = records;
	state.counters["running"] = benchmark::Counter(matchFrames, benchmark::Counter::kAvgIterations);

	// Seconds of running matches for each second of the processor.
	state.counters["capacity"] = benchmark::Counter(matchFrames * ToSeconds(FrameLoop::kUsualFrame), benchmark::Counter::kIsRate);
	state.SetLabel("time is that of one frame; capacity is matches in real time");
}

} // namespace

BENCHMARK(HostMatches)->Iterations(kPlayTime / FrameLoop::kUsualFrame)->Unit(benchmark::kMillisecond);
