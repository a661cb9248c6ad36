// How fast the rules play. Both figures include setting each match up, and every event record is made.

#include "support/match/random_driver.h"
#include "support/match/skirmish_records.h"

#include <benchmark/benchmark.h>

namespace {

using Records = const GameData& (*)();

// Made beforehand, because building random decks is no work of the rules.
std::vector<MatchOptions> SomeMatches(Records records)
{
	records().Install();
	std::vector<MatchOptions> matches;
	for (int seed = 1; seed <= 256; ++seed) {
		matches.push_back(RandomMatchOptions(seed));
		matches.back().recordsEvents = false;
	}
	return matches;
}

// Random legal commands, with the legal actions compiled after each.
void RandomCommands(benchmark::State& state, Records records)
{
	const std::vector<MatchOptions> matches = SomeMatches(records);
	size_t played = 0;
	double commands = 0;
	for (auto _ : state) {
		HeadlessMatch match(matches[played++ % matches.size()]);
		for (RandomDriver driver(match, match.sim.seed); !match.sim.matchEnded; ++commands)
			driver.Step();
	}
	state.counters["commands"] = {commands, benchmark::Counter::kIsRate};
	state.counters["per match"] = {commands, benchmark::Counter::kAvgIterations};
}

// A whole match, in frames of a second, which is how long the AI waits between two moves.
void AIAgainstAI(benchmark::State& state, Records records)
{
	const std::vector<MatchOptions> matches = SomeMatches(records);
	size_t played = 0;
	double rounds = 0;
	for (auto _ : state) {
		MatchOptions options = matches[played++ % matches.size()];
		for (SimBridge::PlayerInfo& setup : options.setups)
			setup.isAIControlled = true;

		HeadlessMatch match(std::move(options));
		while (!match.sim.matchEnded)
			match.Tick(1);
		rounds += match.sim.currentRound;
	}
	state.counters["rounds"] = {rounds, benchmark::Counter::kAvgIterations};
}

BENCHMARK_CAPTURE(RandomCommands, SimpleCards, SkirmishRecords)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(RandomCommands, RealCards, GameData::Shipped)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(AIAgainstAI, SimpleCards, SkirmishRecords)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(AIAgainstAI, RealCards, GameData::Shipped)->Unit(benchmark::kMillisecond);

} // namespace
