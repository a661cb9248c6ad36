/*
 * Plays matches with consecutive seeds to their end, where any disagreement between screen and
 * match fails the test, and in a long run also requires every shipped name to occur. A second test
 * opens one seed with usual and with phone settings, compares the card sizes and plays the phone
 * match through.
 */
#include "data/all_data.h"
#include "ingame_ui/cards/hand_ui.h"
#include "ingame_ui/halves/player_ui.h"
#include "ingame_ui/whole_matches/pointer_match.h"
#include "simulation/match.h"

namespace {

// A run of so many goes on until everything has occurred. From 272 first seeds, that took 82 to 249 matches.
constexpr int kLongRun = 150;
constexpr int kMostMatches = 1000;

// A name that cannot come up would keep a long run going to kMostMatches, so cards that players
// cannot get are left out.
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
	std::vector<int> seeds = Seeds(3);
	std::vector<std::string> missing;
	if (std::ssize(seeds) >= kLongRun)
		missing = ShippedNames();

	for (int match = 0; match < std::ssize(seeds); ++match) {
		SCOPED_TRACE(fmt::format("seed {}", seeds[match]));
		OpenRandomMatch(seeds[match]);
		PlayToTheEnd();
		// The driver holds a reference to the screen's ClientUI, so it has to go before the screen
		// does.
		driver.reset();
		CloseScreen();

		std::erase_if(missing, [&](const std::string& name) { return seen.contains(name); });
		// The list grows while the loop runs, hence the index instead of iterators: seeds 4 to 153
		// are followed by 154 if a name is still missing. In a short run missing is empty from the
		// start, so nothing is added.
		if (match + 1 == std::ssize(seeds) && match + 1 < kMostMatches && !missing.empty())
			seeds.push_back(seeds.back() + 1);
	}
	EXPECT_EQ(missing, std::vector<std::string>()) << "never occurred";
}

struct Phone : QuickPlay {
	bool IsMobile() const override { return true; }
};

TEST_F(WholeMatchOnScreenTest, IsPlayedOnAPhoneWithLargerCards)
{
	const int seed = Seeds(1).front();
	const auto sizeOfACard = [&] {
		OpenRandomMatch(seed);
		Wait(1s);
		return Ui().GetPlayerUI(Me().playerIndex)->handUI->GetCards().at(0)->graphics->WorldScale().x;
	};
	// Both measurements use the same seed, so the settings are what differs between them.
	const float usual = sizeOfACard();
	CloseScreen();

	MatchScreenServices::Install(quickPlay = std::make_shared<Phone>());
	quickPlay->SetUseMobileSettings(true);
	EXPECT_THAT(sizeOfACard(), testing::FloatNear(1.2f * usual, 0.001f));
	PlayToTheEnd();
}

} // namespace
