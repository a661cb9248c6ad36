// What a territory map costs with the default settings. Events differ widely in the attempts they need, so each round is another
// one.

#include "orvel/territory/map/ct_map_generator.h"
#include "orvel/territory/settings/ct_settings.h"

#include <benchmark/benchmark.h>

namespace {

void DefaultMap(benchmark::State& state)
{
	Orvel::HexfallCtSettings settings;
	settings.Validate();
	int event = 0;
	for (auto _ : state)
		benchmark::DoNotOptimize(Orvel::CtMapGenerator::GenerateMap("e" + std::to_string(++event), settings, true));
}

} // namespace

BENCHMARK(DefaultMap)->Iterations(200)->Unit(benchmark::kMillisecond);
