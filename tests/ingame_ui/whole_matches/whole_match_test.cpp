#include "data/all_data.h"
#include "ingame_ui/whole_matches/pointer_match.h"

namespace {

// After so many, everything has had its chance to occur.
constexpr int kMatchesThatShowEverything = 150;

std::vector<std::string> ShippedNames()
{
	const AllData& data = AllData::Get();
	std::vector<std::string> names;
	for (const CardData* card : data.allCardsData.allCards) {
		if (card->availableToPlayer && card->Type() != CardType::None)
			names.push_back(card->name);
	}
	for (const HeroData* hero : data.allHeroesData.allHeroes)
		names.push_back(hero->name);
	for (const MapData* map : data.allMapData.allMaps)
		names.push_back(map->name);
	return names;
}

using WholeMatchOnScreenTest = PointerMatchTest;

TEST_F(WholeMatchOnScreenTest, TheScreenNeverDisagreesWithTheMatch)
{
	const std::vector<int> seeds = Seeds(3);
	for (const int seed : seeds) {
		SCOPED_TRACE(fmt::format("seed {}", seed));
		OpenRandomMatch(seed);
		PlayToTheEnd();
		driver.reset();
		CloseScreen();
	}

	if (std::ssize(seeds) < kMatchesThatShowEverything)
		return;
	for (const std::string& name : ShippedNames())
		EXPECT_TRUE(seen.contains(name)) << name << " never occurred";
}

} // namespace
