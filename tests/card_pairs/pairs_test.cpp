// Tries every card and every ability beside every card.

#include "card_pairs/pair_match.h"
#include "data/all_data.h"
#include "data/card_id.h"
#include "data/game_data.h"
#include "support/support.h"

#include <cstdlib>
#include <fmt/core.h>
#include <map>

namespace {

// So that ctest can share the neighbours out among its shards.
constexpr int kBatches = 4;

// ZUV_PAIR="ReturnToSender Glassblower" tries these two alone, on every board. "all" tries all pairs so, for minutes.
std::string AskedPair()
{
	const char* asked = std::getenv("ZUV_PAIR");
	return asked ? asked : "";
}

// Cards come first, then abilities. The place in this list decides the batch, the board and the
// aim of a pair, so another order tries other combinations.
std::vector<PairAction> AllActions()
{
	std::vector<PairAction> actions;
	for (const CardData* card : AllData::Get().allCardsData.allCards) {
		if (card->Type() != CardType::None)
			actions.push_back({.card = card});
	}
	for (const HeroId hero : AllData::Get().allHeroesData.heroesOnly) {
		// Some of these are passive or do not exist for the hero. They are refused in the match
		// and bring no fault.
		for (const int ability : {1, 2, 3})
			actions.push_back({.hero = hero, .ability = ability});
	}
	return actions;
}

// Gathers the faults of many pairs, each kind once.
class Findings {
public:
	void Try(const Pair& pair)
	{
		const std::string faults = FaultsOf(pair);
		// Cuts at each line break. A fault without one at its end would be lost.
		for (size_t start = 0, end; (end = faults.find('\n', start)) != faults.npos; start = end + 1) {
			// A new entry starts at zero, so the first pair with this fault is kept as the example
			// and later ones only raise the count.
			auto& [count, first] = found[faults.substr(start, end - start)];
			if (count++ == 0)
				first = pair.Name();
		}
	}

	std::string Report() const
	{
		std::string report;
		for (const auto& [fault, where] : found)
			report += fmt::format("{}: {} ({} in all)\n", where.second, fault, where.first);
		return report;
	}

private:
	std::map<std::string, std::pair<int, std::string>> found;
};

struct CardPairs : testing::TestWithParam<int> {};

TEST_P(CardPairs, KeepTheirWord)
{
	// Comes before the actions are listed, as they point into the installed records.
	GameData::Shipped().Install();
	const std::string asked = AskedPair();
	const std::vector<PairAction> actions = AllActions();
	Findings findings;
	for (size_t second = 0; second < actions.size(); ++second) {
		// Only a card can be a neighbour. Each batch takes every fourth place in the list, so the
		// four together cover all cards once.
		const CardData* neighbour = actions[second].card;
		if (!neighbour || static_cast<int>(second) % kBatches != GetParam())
			continue;
		for (size_t first = 0; first < actions.size(); ++first) {
			for (const bool isEnemys : {false, true}) {
				// The boards take turns, so that each card meets each board.
				Pair pair{.action = actions[first], .neighbour = neighbour, .isEnemys = isEnemys};
				if (asked.empty()) {
					// For places 5 and 6 the sum is 11: board 3, and since 11 / 8 = 1 is odd,
					// aimed at others. The aim changes after each round of eight boards.
					pair.board = (first + second) % kBoards;
					pair.aimsAtNeighbour = (first + second) / kBoards % 2 == 0;
					findings.Try(pair);
				} else if (asked == "all" || asked == pair.action.Name() + " " + neighbour->name) {
					// Sixteen variants, two for each board: variant 5 is board 2, aimed at others.
					for (int variant = 0; variant < kBoards * 2; ++variant) {
						pair.board = variant / 2;
						pair.aimsAtNeighbour = variant % 2 == 0;
						findings.Try(pair);
					}
				}
			}
		}
	}
	if (const std::string report = findings.Report(); !report.empty())
		ADD_FAILURE() << report << "Repeat one with ZUV_PAIR=\"ReturnToSender Glassblower\".";
}

// So that a clean result means something.
TEST(BadCards, AreFound)
{
	// Each effect gives PinPrick one flaw: it does nothing, takes its price twice, damages a plimp
	// that it has just sent back, or returns the same target twice.
	const struct {
		const char* effect;
		const char* fault;
	} cases[] = {
		{R"([])", "PinPrick does nothing, and is paid for"},
		{R"(["@Damage", {"extends": "@Lower", "$on": "TargetOwnerHero", "$variable": "CurrentGold", "$amount": "CostToPlayCard"}])",
			"PinPrick costs 1 and took 2"},
		{R"([{"extends": "@BlowAway", "$kind": "ReturnCardToHand"}, "@Damage"])", "something lands on Drizzlet, which has left"},
		{R"([{"kind": "ReturnCardToHand", "targetGatherer": "TargetSelected"},
			{"kind": "ReturnCardToHand", "targetGatherer": "TargetSelected"}])",
			"PinPrick brings a card or unit from nowhere"},
	};
	for (const auto& [effect, fault] : cases) {
		// The doubled braces come out as single ones, and the last empty pair takes the effect.
		// Shipped data stands behind it for all other records.
		const GameData records(fmt::format(R"({{"PinPrick": {{
			"extends": "@Power", "$cost": 1, "variables": {{"DamageAmount": 1}},
			"$effect": {{"extends": "@Choose", "$target": "@IsEnemyPlimp", "$do": {}}}}}}})",
								   effect),
			GameData::Shipped());
		const AllCardsData& cards = records.All().allCardsData;
		const Pair pair{
			.action = {.card = cards.GetCardWithId(CardId::PinPrick)}, .neighbour = cards.GetCardWithId(CardId::Deckhand)};
		// Looks for the fault among any others. The match is played a second time only for the
		// message of a failure.
		EXPECT_NE(FaultsOf(pair).find(fault), std::string::npos) << FaultsOf(pair);
	}
}

INSTANTIATE_TEST_SUITE_P(Batch, CardPairs, testing::Range(0, kBatches));

} // namespace
