// Each item, potion and opponent's effect of the battleground does what its text says, and nothing else.

#include "cards/effect_board.h"
#include "data/card_text_converter.h"

namespace {

using namespace EffectBoard;

// The items are given when the match has already begun, so the start is fired once more for those
// that act on it.
void StartsAgain(Board& board)
{
	board.sim.onMatchStartActions.Fire();
}

// The names given here are the ones that the expected changes in the table use.
void PlacesUnits(Board& board)
{
	board.Name("newMonkey", board.PlaceMonkey(0, "Deckhand", 3));
	board.Name("newPlimp", board.PlaceDummy(0, 9, 5));
}

// The changes are written with placeholders such as {DamageAmount}, which are filled from the
// item's own record, so a new value there needs no change here. The step in "then" sets the item
// off, and every row must have one because the test calls it without asking. The step in "before"
// is optional and prepares the board.
struct ItemCase {
	std::string_view item;
	std::string_view changes;
	Step then = {};
	Step before = {};
};

// clang-format off
const ItemCase kItems[] = {
	{"SpyglassSlingshot", "front CurrentHealth -{DamageAmount}", Turns(1)},
	{"MothEatenPurse", "hero CurrentTurnGold +{GoldAmount}", StartsAgain},
	{"SaddleBlanket", "hero CurrentShield +{ShieldAmount}", StartsAgain},
	{"TravellersWhetstone", "mate BasicDamage +{DamageAmount}, newMonkey BasicDamage +{DamageAmount}", PlacesUnits},
	{"SpareSaddlebag", "hero CurrentHandCount +{CardDrawAmount}", Turns(2)},
	{"HotWaterBottle", "hero CurrentHealth +{HealAmount}", Turns(1)},
	{"ChippedDecanter", "hero CurrentPlimptonium +{PlimptoniumAmount}", StartsAgain},
	{"TrickMatches", "back IsOnFire +1", Turns(2), Both(Sets("front", IsOnFire, 1), Sets("middle", IsOnFire, 1))},
	{"PickleJar", "mate CurrentAmmo +1, mate CurrentReloadDelay +1", Turns(2)},
	{"IdolOfTheAnvil", "newPlimp CurrentHealth +{HealthAmount}, newPlimp MaxHealth +{HealthAmount}", PlacesUnits},
	{"IdolOfTheGale", "hero CurrentPlimptonium +{PlimptoniumAmount}", Both(Pops("ally"), Pops("back"))},
	{"IdolOfTheMoth", "hero CurrentHealth +{HealAmount}", Both(Pops("ally"), Pops("back"))},

	{"DrumRoll", "hero CurrentPlimptonium +{PlimptoniumAmount}", StartsAgain},
	{"PaddedTunic", "hero CurrentShield +{ShieldAmount}", StartsAgain},
	{"FieldKitchen", "hero CurrentHealth +{HealAmount}", Turns(1)},
	{"LateReinforcements", "new own Puffling {SpawnAmount}", Turns(8), Both(Pops("ally"), Both(Pops("front"), Pops("middle")))},
};

struct PotionCase {
	std::string_view potion;
	std::string_view changes;
	std::string_view target = {};
};

// The third entry names the unit that the potion is used on and is left out for potions that need
// none.
const PotionCase kPotions[] = {
	{"BrothOfCourage", "hero CurrentHealth +{HealAmount}"},
	{"InkTonic", "hero CurrentHandCount +{CardDrawAmount}"},
	{"LiquidLantern", "hero CurrentGold +{GoldAmount}"},
	{"SqueezedThunder", "front CurrentHealth -{DamageAmount}, middle CurrentHealth -{DamageAmount}, back gone"},
	{"StarchSpray", "hero CurrentShield +{ShieldAmount}"},
	{"TreacleOfYesterday", "middle CurrentDelay +{DelayAmount}", "middle"},
	{"CamomileBomb", "rival IsStunned +1"},
	{"BellowsCordial", "ally CurrentHealth +{HealthAmount}, ally MaxHealth +{HealthAmount}", "ally"},
	{"VintageFog", "hero CurrentPlimptonium +{PlimptoniumAmount}"},
	{"GunnersGargle", "mate CurrentAmmo +1"},
};
// clang-format on

TEST(RunItems, DoWhatTheirTextsSay)
{
	for (const ItemCase& c : kItems) {
		SCOPED_TRACE(c.item);
		Board board(HeroId::Harrow);
		// The twin goes through the same steps without the item. Passing turns and popping Plimps
		// change both boards alike, so what differs at the end is the item's doing.
		Board twin(HeroId::Harrow);
		const ChildObject& item = board.GiveChild(board.HeroOf(0), c.item);
		for (Board* each : {&board, &twin}) {
			if (c.before)
				c.before(*each);
			c.then(*each);
		}
		// The whole list of differences is compared, so a change that the row doesn't mention
		// fails the test as well.
		EXPECT_EQ(board.ChangesFrom(twin), CardTextConverter::ConvertUnLocalizedString(c.changes, item.data->AllVariables()));
	}
}

TEST(RunItems, PotionsDoWhatTheirTextsSay)
{
	for (const PotionCase& c : kPotions) {
		SCOPED_TRACE(c.potion);
		Board board(HeroId::Harrow);
		const Board twin(HeroId::Harrow);
		Consumable& potion = board.GiveConsumable(0, c.potion);
		// The variables are copied before the potion is used, so the expected text doesn't depend
		// on what becomes of the potion afterwards.
		const VariableMap variables = potion.data->AllVariables();
		EXPECT_TRUE(board.Use(potion, board.Find(c.target)));
		// The twin was left alone, so every difference comes from the potion.
		EXPECT_EQ(board.ChangesFrom(twin), CardTextConverter::ConvertUnLocalizedString(c.changes, variables));
	}
}

} // namespace
