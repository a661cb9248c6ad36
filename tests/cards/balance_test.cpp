// The set as a game: no card outclasses another, the AI plays all of it, and the starter decks are evenly matched and easy to
// read.

#include "cards/real_match.h"
#include "common/records/text_source.h"
#include "data/card_text_converter.h"
#include "simbridge/model/premade_setups.h"
#include "support/match/random_driver.h"

#include <gmock/gmock.h>
#include <map>
#include <set>

namespace {

using enum VariableId;

// Whether the card is as good as the rival in every number and keyword, and does all that the rival does.
bool IsAtLeastAsGood(const CardData& card, const CardData& rival)
{
	// Equal text stands for equal effects. A rival without a text does nothing beyond its numbers,
	// so any card of its type may be measured against it.
	const ILocProvider& texts = TableTextSource::English();
	const std::string rivalsText = rival.cardArtData->DescriptionKey();
	if (texts.ContainsKey(rivalsText) && texts.GetText(rivalsText) != texts.GetText(card.cardArtData->DescriptionKey()))
		return false;

	// For these less is better, so the sign of the lead is turned round. A cost of 3 against 4 is
	// a lead of -1 and passes; a health of 3 against 4 fails.
	constexpr VariableId kDrawbacks[] = {CostToPlayCard, CurrentDelay, CurrentReloadDelay, MaxReloadDelay, IsTemporary, Immobile};
	// Variables that neither card uses differ by 0 and pass. Two cards with the same numbers and
	// text therefore outclass each other.
	return card.Type() == rival.Type() && std::ranges::all_of(EnumValues<VariableId>(), [&](VariableId variable) {
		const int lead = card.StartingValue(variable) - rival.StartingValue(variable);
		return std::ranges::count(kDrawbacks, variable) > 0 ? lead <= 0 : lead >= 0;
	});
}

int CardsInBoth(const DeckSaveData& deck, const DeckSaveData& other)
{
	int shared = 0;
	for (const auto& [card, copies] : deck.Cards) {
		// Copies count as shared up to the smaller number: 2 in one deck and 1 in the other make
		// 1.
		if (const int* its = other.Cards.Find(card))
			shared += std::min(copies, *its);
	}
	return shared;
}

MatchOptions BetweenAIs(MatchOptions options)
{
	for (SimBridge::PlayerInfo& setup : options.setups)
		setup.isAIControlled = true;
	return options;
}

class Balance : public testing::Test {
protected:
	// The tests read the data through AllData::Get(), so the shipped set has to be installed
	// before each of them.
	void SetUp() override { GameData::Shipped().Install(); }
};

TEST_F(Balance, NoCardIsStrictlyBetterThanAnother)
{
	const auto& cards = AllData::Get().allCardsData.allCards;
	for (const CardData* card : cards) {
		// The inner loop runs over the whole set again because the comparison has a direction:
		// both orders of a pair are tried.
		for (const CardData* rival : cards) {
			const bool compete = card != rival && card->availableToPlayer && rival->availableToPlayer;
			EXPECT_FALSE(compete && IsAtLeastAsGood(*card, *rival)) << card->name << " outclasses " << rival->name;
		}
	}
}

TEST_F(Balance, TheAIKeepsPowersThatWouldBeWasted)
{
	// The highest weight that still counts as not worth playing. The board has little to gain on
	// it: Plimps with 1 health and one Deckhand a side.
	constexpr float kWorthDoing = 0.25f;
	RealMatch match;
	match.PlaceDummy(1, 1, 3);
	match.PlaceDummy(0, 1, 3);
	match.PlaceMonkey(0, "Deckhand");
	match.PlaceMonkey(1, "Deckhand");
	for (const char* power : {"PinPrick", "FallingFlowerpot", "HatpinVolley", "PepperCloud", "DroppedAnchor", "WarmSoup",
			 "OilCan", "FairWind", "ColdSnap", "CurfewBell", "StageTrapdoor", "ReturnToSender", "Switcheroo", "LuckyPenny"})
		match.GiveCard(0, power);

	// This has to follow the dealing of the cards, since the weights are read from the list that
	// it compiles.
	match.Side(0).CompileAndSendAvailableActions();
	for (const PlayCard& entry : match.ActionsOf(0).playCards)
		EXPECT_LE(entry.playWeight, kWorthDoing) << match.sim.FindObject(entry.id)->dataName;
}

// A mistake in a rule would be logged, which fails any test.
TEST_F(Balance, TheAIFindsAUseForEveryCardAndOnlyCardsRefuseIt)
{
	std::set<std::string> unplayed;
	for (const CardData* card : AllData::Get().allCardsData.allCards) {
		if (card->availableToPlayer)
			unplayed.insert(card->name);
	}

	constexpr int kMostMatches = 1500;
	// The loop stops as soon as each card has been seen, so the limit is reached only when some
	// card stays unplayed, and the last check then names it.
	for (int seed = 1; seed <= kMostMatches && !unplayed.empty(); ++seed) {
		HeadlessMatch match(BetweenAIs(RandomMatchOptions(seed)));
		PlayOutWithAI(match);
		EXPECT_THAT(match.log, testing::Each(testing::Not(testing::Truly(HeadlessMatch::IsRefusal)))) << "seed " << seed;
		for (const OpponentPlayCardEvent& play : match.Events<OpponentPlayCardEvent>())
			unplayed.erase(ToString(play.cardId));
	}
	EXPECT_THAT(unplayed, testing::IsEmpty());
}

TEST_F(Balance, StarterDecksShowTheirIdeaAndAreUnlikeEachOther)
{
	constexpr int kMostShared = 10;
	constexpr int kMostSharedByOneHero = 6;
	const std::vector<DeckSaveData> decks = StarterDecks();
	for (auto deck = decks.begin(); deck != decks.end(); ++deck) {
		// Cards maps a card to its copies, so this is the number of different cards, not the size
		// of the deck.
		EXPECT_THAT(deck->Cards.size(), testing::AllOf(testing::Ge(10u), testing::Le(15u))) << deck->deckName;
		// Stopping at deck compares each pair once and no deck with itself.
		for (auto other = decks.begin(); other != deck; ++other) {
			EXPECT_LE(CardsInBoth(*deck, *other), deck->heroId == other->heroId ? kMostSharedByOneHero : kMostShared)
				<< deck->deckName << " and " << other->deckName;
		}
	}
}

// A newcomer plays it before anything else.
TEST_F(Balance, TheFirstDeckOfAllIsPlain)
{
	constexpr size_t kShort = 50;
	TableTextSource::English().Install();
	for (const StarterCardData& entry : AllData::Get().startingData.harrowStarterDeck.cards) {
		const CardData& card = *AllData::Get().allCardsData.GetCardWithId(entry.cardId);
		// The length is that of the text with the card's own numbers filled in, not of the
		// template.
		const std::string text = CardTextConverter::ConvertDescription(card.cardArtData->DescriptionKey(), card.AllVariables());
		EXPECT_LE(text.size(), kShort) << text;
		EXPECT_EQ(text.find('.'), std::string::npos) << text;
	}
}

// The bounds are wide because the sample is small; zuv_match --balance measures closely.
TEST_F(Balance, StarterDecksAreEvenlyMatched)
{
	constexpr int kMatchesPerSeating = 5;
	const std::vector<StarterDeckData>& decks = AllData::Get().deckData.defaultDecks;
	// Two decks per hero are expected.
	ASSERT_EQ(decks.size(), 2 * HeroIdExtensions::PlayerFacingHeroes.size());

	std::map<std::string, int> wins;
	int matches = 0;
	int ofGoodLength = 0;
	for (const StarterDeckData& first : decks) {
		for (const StarterDeckData& second : decks) {
			// Each ordered pair is played, so two decks meet five times in either seating; a deck
			// does not meet itself.
			for (int played = 0; played < kMatchesPerSeating && &first != &second; ++played) {
				// The running count is also the seed, so no two matches share one.
				MatchOptions options = BetweenAIs(RandomMatchOptions(++matches));
				options.setups[0].deck = MakeCopy(first);
				options.setups[1].deck = MakeCopy(second);
				HeadlessMatch match(std::move(options));
				// A match without a winner adds to the number of matches but to nobody's wins.
				if (const std::optional<int> winner = PlayOutWithAI(match))
					++wins[(*winner == 0 ? first : second).deckName];
				ofGoodLength += match.sim.currentRound >= 8 && match.sim.currentRound <= 20;
			}
		}
	}

	for (const StarterDeckData& deck : decks)
		EXPECT_NEAR(wins[deck.deckName] / (2.0 * matches / decks.size()), 0.5, 0.15) << deck.deckName;
	EXPECT_GE(ofGoodLength, 0.9 * matches);
}

} // namespace
