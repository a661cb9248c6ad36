/*
 * Checks how a CardShelf orders, filters and counts, using seven small cards written as JSON. The
 * Shelf fixture loads them, fills the shelf and holds one fixed answer to how many copies are
 * owned. The tests hand a query to Found, which flattens the result into one string, so that a
 * single comparison covers both which cards came back and in what order.
 */
#include "menus/collection/card_shelf.h"

#include "common/records/text_source.h"
#include "data/card_id.h"
#include "data/game_data.h"
#include "support/support.h"

#include <gmock/gmock.h>

using Collection::CardQuery;
using Collection::CardShelf;
using Collection::CardSort;
using Collection::ShowOnlyCards;

namespace {

// Entries starting with "@" are templates that the cards extend, and "$cost" is filled in per
// card: the 5 of Juggler becomes both its CostToPlayCard and its BasicDamage. LuckyPenny is not
// available to the player, so no result or count may include it.
constexpr const char* kCards = R"({
	"@Card": {"cardSet": "CoreSet_2024", "variables": {"CostToPlayCard": "$cost", "CostsPlimptonium": false, "IsUnique": false},
		"cardArtData": {"kind": "$art", "cardlocsKey": "$name"}},
	"@Monkey": {"extends": "@Card", "$art": "MonkeyArt", "kind": "MonkeyCard", "monkeyType": "Magic",
		"variables": {"BasicDamage": "$cost"}},
	"@Plimp": {"extends": "@Card", "$art": "PlimpArt", "kind": "PlimpCard", "plimpType": "Basic", "variables": {"MaxHealth": 9}},
	"@Power": {"extends": "@Card", "$art": "PowerArt", "kind": "PowerCard", "powerType": "Exotic"},

	"Lookout": {"extends": "@Monkey", "$cost": 2, "cardRarity": "Common"},
	"Deckhand": {"extends": "@Monkey", "$cost": 2, "cardRarity": "Rare", "specificToHero": "Harrow"},
	"Juggler": {"extends": "@Monkey", "$cost": 5, "monkeyType": "Primary", "cardRarity": "Common", "specificToHero": "Solenne"},
	"Puffling": {"extends": "@Plimp", "$cost": 1, "cardRarity": "Common", "cardSet": "Shadeveil"},
	"Frostbun": {"extends": "@Plimp", "$cost": 3, "cardRarity": "Rare", "variables": {"CostsPlimptonium": true}},
	"WarmSoup": {"extends": "@Power", "$cost": 2, "cardRarity": "Common", "variables": {"IsUnique": true, "HealAmount": 1}},
	"LuckyPenny": {"extends": "@Power", "$cost": 0, "availableToPlayer": false}
})";

class Shelf : public testing::Test {
protected:
	Shelf()
	{
		TableTextSource::English().Install();
		shelf.Fill();
	}

	std::string Found(CardQuery query) const
	{
		std::string names;
		for (const CardData* card : shelf.Find(query, copies))
			names += card->name + " ";
		return names;
	}

	const GameData data{kCards};
	CardShelf shelf;
	const CardShelf::Copies copies = [](CardId card) { return card == CardId::Lookout ? 5 : card == CardId::WarmSoup ? 2 : 0; };
};

TEST_F(Shelf, EachOrderTurnsRoundOnlyItsOwnKey)
{
	struct Case {
		CardSort sort;
		const char* ascending;
		const char* descending;
	};
	// Equal keys fall back on gold cost and then on name, and these two stay ascending when the
	// key is turned round: by descending rarity the rare cards lead, yet Puffling at 1 still
	// precedes Juggler at 5. Frostbun costs Plimptonium, so its 3 sorts below a gold cost of 1.
	// Cards without a hero come last both ways.
	for (const Case& c : {
			 Case{CardSort::GoldCost, "Frostbun Puffling Deckhand Lookout WarmSoup Juggler ",
				 "Juggler Deckhand Lookout WarmSoup Puffling Frostbun "},
			 Case{CardSort::Name, "Deckhand Frostbun Juggler Lookout Puffling WarmSoup ",
				 "WarmSoup Puffling Lookout Juggler Frostbun Deckhand "},
			 Case{CardSort::Type, "Juggler Deckhand Lookout Frostbun Puffling WarmSoup ",
				 "WarmSoup Frostbun Puffling Deckhand Lookout Juggler "},
			 Case{CardSort::Attack, "WarmSoup Deckhand Lookout Juggler Frostbun Puffling ",
				 "Frostbun Puffling Juggler Deckhand Lookout WarmSoup "},
			 Case{CardSort::Rarity, "Puffling Lookout WarmSoup Juggler Frostbun Deckhand ",
				 "Frostbun Deckhand Puffling Lookout WarmSoup Juggler "},
			 Case{CardSort::Set, "Puffling Frostbun Deckhand Lookout WarmSoup Juggler ",
				 "Frostbun Deckhand Lookout WarmSoup Juggler Puffling "},
			 Case{CardSort::Hero, "Deckhand Juggler Frostbun Puffling Lookout WarmSoup ",
				 "Juggler Deckhand Frostbun Puffling Lookout WarmSoup "},
		 }) {
		EXPECT_EQ(Found({.showNotOwned = true, .sort = c.sort}), c.ascending) << ToString(c.sort);
		EXPECT_EQ(Found({.showNotOwned = true, .sort = c.sort, .descending = true}), c.descending) << ToString(c.sort);
	}
}

TEST_F(Shelf, FindsWhatPassesEveryTest)
{
	// Every word of the text has to match, "hand" in the name and "magic" in the type, whatever
	// the case, accents or kind of space. A hero's filter also lets through cards that belong to
	// no hero, such as Lookout.
	const std::pair<CardQuery, const char*> cases[] = {
		{{}, "Lookout WarmSoup "},
		{{.type = ShowOnlyCards::Plimps, .showNotOwned = true}, "Frostbun Puffling "},
		{{.type = ShowOnlyCards::Plimps}, ""},
		{{.cardSet = CardSet::Shadeveil, .showNotOwned = true}, "Puffling "},
		{{.type = ShowOnlyCards::Monkeys, .hero = HeroId::Harrow, .showNotOwned = true}, "Deckhand Lookout "},
		{{.showNotOwned = true, .text = "MAGIC"}, "Deckhand Lookout "},
		{{.showNotOwned = true, .text = " hand  magic "}, "Deckhand "},
		{{.showNotOwned = true, .text = "hand　magic"}, "Deckhand "},
		{{.showNotOwned = true, .text = "Déck"}, "Deckhand "},
		{{.showNotOwned = true, .text = "magic nowhere"}, ""},
	};
	for (const auto& [query, found] : cases)
		EXPECT_EQ(Found(query), found) << query.text;
}

TEST_F(Shelf, CountsNoMoreThanOneMayOwn)
{
	// The 5 copies of Lookout count as 3, and the 2 of the unique WarmSoup as 1. The most is three
	// of each of the other five available cards and one WarmSoup, 16.
	EXPECT_EQ(shelf.OwnedCopies(copies), 3 + 1);
	EXPECT_EQ(shelf.MostCopies(), 5 * 3 + 1);
}

} // namespace
