// The whole game in the hands of somebody who does not look. By default a few short runs; a long one by
//     ZUV_CARELESS_SEED=1 ZUV_CARELESS_RUNS=100 ZUV_CARELESS_MINUTES=30
// for 100 seeds from 1 on, each for so long in the game's own time. A failure names its seed, which repeats it.
// ZUV_CARELESS_VISITS=1 prints what was pressed, and how often.

#include "careless_player/careless_player.h"

namespace {

int Setting(const char* name, int usual)
{
	const char* value = std::getenv(name);
	return value ? std::atoi(value) : usual;
}

class CarelessPlay : public CarelessPlayer, public testing::WithParamInterface<int> {};

TEST_P(CarelessPlay, BreaksNothing)
{
	Play(GetParam(), std::chrono::minutes(Setting("ZUV_CARELESS_MINUTES", 2)));
}

int FirstSeed()
{
	return Setting("ZUV_CARELESS_SEED", 1);
}

INSTANTIATE_TEST_SUITE_P(Seeds, CarelessPlay,
	testing::Range(FirstSeed(), FirstSeed() + Setting("ZUV_CARELESS_RUNS", std::getenv("ZUV_CARELESS_SEED") ? 1 : 3)),
	testing::PrintToStringParamName());

} // namespace
