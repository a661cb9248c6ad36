/*
 * Checks the deck search from its parts up: built and varied decks are ones a player may own, a
 * search finds a strong deck and can be repeated, and batches of matches give what single matches
 * give. Each test installs the shipped game data first, before it asks for starter decks or cards.
 */
#include "data/all_data.h"
#include "data/game_data.h"
#include "programs/match/search/deck_search.h"
#include "programs/match/search/match_results.h"

#include <gmock/gmock.h>

namespace {

void ExpectValid(const DeckSaveData& deck, HeroId hero, std::optional<CardType> without)
{
	EXPECT_EQ(deck.heroId, hero);
	EXPECT_EQ(deck.GetCardCount(), AllData::Get().deckData.deckSize);
	for (const auto& [id, copies] : deck.Cards) {
		const CardData& card = *AllData::Get().allCardsData.GetCardWithId(id);
		// An empty without differs from every type, so it rules nothing out.
		EXPECT_TRUE(card.availableToPlayer && card.IsUsableBy(hero) && card.Type() != without) << ToString(id);
		EXPECT_TRUE(copies > 0 && copies <= card.MaxOwneable()) << copies << " of " << ToString(id);
	}
}

} // namespace

TEST(DeckSearch, BuildsAndVariesDecksThatAPlayerMayOwn)
{
	GameData::Shipped().Install();
	const DeckSaveData ofHero = StarterDecks().at(0);
	Random random(1);
	CardWorths worths;
	for (const std::optional<CardType> without : {std::optional<CardType>(), std::optional(CardType::Power)}) {
		DeckBuilder builder(ofHero, without, random);
		for (const double keenness : {0.0, 300.0}) {
			for (int deck = 0; deck < 200; ++deck) {
				const DeckSaveData built = builder.Build(worths, keenness);
				ExpectValid(built, ofHero.heroId, without);
				const DeckSaveData varied = builder.Vary(built, worths, keenness);
				ExpectValid(varied, ofHero.heroId, without);
				// Learning goes on between the builds, so later decks are checked with worths that
				// have moved.
				worths.Learn({built, varied}, {true, false});
			}
		}
	}
}

TEST(DeckSearch, FindsADeckThatBeatsARandomOneAndRepeatsIt)
{
	GameData::Shipped().Install();
	const std::vector<DeckSaveData> starters = StarterDecks();

	// So short a search learns nothing from decks that nearly always win.
	std::vector<DeckSaveData> rivals;
	Random chance(2);
	for (const DeckSaveData& starter : starters)
		rivals.push_back(DeckBuilder(starter, {}, chance).Build({}, 0));
	// Each search starts from a new generator with the same seed, so the second must end with the
	// same cards.
	const auto find = [&] {
		Gauntlet gauntlet(rivals, 1);
		Random random(1);
		DeckBuilder builder(starters.at(0), {}, random);
		return FindBestDeck(gauntlet, builder, 4000);
	};
	const DeckSaveData found = find();
	EXPECT_EQ(found.Cards, find().Cards);

	Random random(1);
	DeckBuilder builder(starters.at(0), {}, random);
	const auto results = Gauntlet(rivals, 1).Run({found, builder.Build({}, 0)}, 200);
	// Being ahead is not enough: the found deck needs more than 20 wins over the random one.
	EXPECT_GT(ShareOf(results[0], IsWon).count, ShareOf(results[1], IsWon).count + 20);
}

TEST(MatchBatch, GivesTheResultsOfSingleMatchesInOrderAndTheirFailures)
{
	GameData::Shipped().Install();
	std::vector<DeckSaveData> decks = StarterDecks();
	const auto matchOf = [&](int match) { return ExhibitionMatch{match, {decks.at(match), decks.at(1)}}; };
	const std::vector<ExhibitionResult> results = PlayAll(6, matchOf);
	for (int match = 0; match < 6; ++match)
		EXPECT_EQ(results.at(match), matchOf(match).PlayUnwatched());

	// matchOf looks at decks by reference, so match 4 now fails, and the whole batch has to throw.
	decks.at(4).Cards.clear();
	EXPECT_THROW(PlayAll(6, matchOf), std::runtime_error);
}

TEST(MatchBatch, TellsADuelFromTheSideOfItsDeckInBothSeats)
{
	GameData::Shipped().Install();
	const std::vector<DeckSaveData> decks = StarterDecks();
	const std::vector<ExhibitionResult> results = PlayAll({{decks.at(0), decks.at(1), 2}, {decks.at(0), decks.at(1), 3}});
	EXPECT_EQ(results.at(0).winner, (ExhibitionMatch{2, {decks.at(0), decks.at(1)}}.PlayUnwatched().winner));
	// The seats are swapped here, and a single match names its winner by seat, so the same outcome
	// has the other number.
	EXPECT_NE(results.at(1).winner, (ExhibitionMatch{3, {decks.at(1), decks.at(0)}}.PlayUnwatched().winner));
}
