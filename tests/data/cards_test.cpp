/*
 * Loads small pieces of JSON into GameData and checks what the card classes make of them. It
 * covers how variables become whole numbers, how a variable is named together with its owner,
 * which cards a random pick may return, which keyword infos a card shows, and what stands in for a
 * missing icon, frame or avatar. Where a fallback is an error, the log is checked as well.
 */
#include "common/random/random.h"
#include "data/card_id.h"
#include "data/game_data.h"
#include "support/support.h"

#include <gmock/gmock.h>

namespace {

using enum VariableId;
using testing::ElementsAre;

TEST(Variables, StartWithTheConstantsAndScaleFractionsDownwards)
{
	// Fractions are multiplied by 10000 and rounded down: 0.5 gives 5000, 0.00005 gives 0 and
	// -0.00005 gives -1. Whole numbers such as -7 stay as they are, and true and false become 1
	// and 0. Custom variables land in the same map.
	const GameData data(R"({"Puffling": {"kind": "PlimpCard",
		"variables": {"HasCamo": true, "MaxHealth": -7, "RandomChance": 0.5, "HealthModifier": -0.25},
		"customVariables": {"CustomValueOne": 0.00005, "CustomValueTwo": -0.00005, "Revive": false}}})");

	EXPECT_EQ(data.store.Get<CardData>("Puffling").AllVariables(),
		(VariableMap{{ConstantValueZero, 0}, {ConstantValueOne, 1}, {ConstantValueTwo, 2}, {ConstantValueThree, 3}, {HasCamo, 1},
			{MaxHealth, -7}, {RandomChance, 5000}, {HealthModifier, -2500}, {CustomValueOne, 0}, {CustomValueTwo, -1},
			{Revive, 0}}));
}

TEST(Variables, AreNamedAloneOrWithTheirOwner)
{
	const DataStore& store = AllVariableData::Store();
	// Both spellings must lead to the one shared variable object, since the keys are compared with
	// what GetVariableWithId returns.
	for (const char* text : {R"("Target.CurrentHealth")", R"({"variableOwner": "Target", "variableKey": "CurrentHealth"})"}) {
		const auto pair = store.Parse<VariablePair>(text);
		EXPECT_EQ(pair.variableOwner, VariableOwner::Target);
		EXPECT_EQ(pair.variableKey, AllVariableData::GetVariableWithId(CurrentHealth));
	}
	for (const char* text : {R"("CurrentHealth")", R"("Nobody.CurrentHealth")", R"("Target.UNDEFINED")"})
		EXPECT_THROW(store.Parse<VariablePair>(text), JsonError) << text;

	const LogCapture log;
	EXPECT_EQ(AllVariableData::GetVariableWithId(VariableId(74)), nullptr);
	EXPECT_EQ(log.Count("Variable not found!: 74"), 1);
}

TEST(Cards, RandomPicksDrawOnceForEachCardThatQualifies)
{
	// A bare string is short for an object with nothing but its kind.
	const GameData data(R"({
		"Lookout": "MonkeyCard",
		"Puffling": "PlimpCard",
		"Rigger": {"kind": "MonkeyCard", "specificToHero": "Harrow"},
		"Scribe": {"kind": "MonkeyCard", "specificToHero": "Pyralis"},
		"WolfPup": {"kind": "MonkeyCard", "availableToPlayer": false}
	})");
	using enum CardId;
	// HeroId::None filters nothing, so cards of both heroes qualify. A named hero gets the general
	// cards and his own, and WolfPup joins in only when playerFacingOnly is false.
	const struct {
		CardType type;
		HeroId hero;
		bool playerFacingOnly;
		std::vector<CardId> candidates;
	} cases[] = {
		{CardType::Monkey, HeroId::Harrow, true, {Lookout, Rigger}},
		{CardType::Monkey, HeroId::None, true, {Lookout, Rigger, Scribe}},
		{CardType::Monkey, HeroId::Pyralis, false, {Lookout, Scribe, WolfPup}},
		{CardType::Plimp, HeroId::None, false, {Puffling}},
		{CardType::Power, HeroId::None, false, {}},
	};
	Random random(7);
	Random twin(7);
	for (int round = 0; round < 10; ++round) {
		for (const auto& [type, hero, playerFacingOnly, candidates] : cases) {
			std::optional<CardId> expected;
			// Each candidate in turn replaces the pick if its draw is 0, which gives all of them
			// the same chance in one pass. With three candidates, Scribe wins when Next(3) is 0,
			// otherwise the earlier pick stands.
			for (int seen = 0; seen < std::ssize(candidates); ++seen)
				expected = twin.Next(seen + 1) == 0 ? candidates[seen] : expected;
			ASSERT_EQ(data.All().allCardsData.GetRandomCard(type, random, hero, playerFacingOnly), expected);
			// Equal states show that just as many numbers were drawn, none at all for the empty
			// list. One draw more or less would shift the results of whatever uses the generator
			// next.
			ASSERT_EQ(random.MakeState(), twin.MakeState());
		}
	}
}

TEST(Cards, ShowTheirKeywordInfosFirstAndEachOnce)
{
	const GameData data(R"({"Fogling": {"kind": "PlimpCard", "keywordInfo": "Camo", "variables": {"IsUnique": true}}})");
	const CardData& card = data.store.Get<CardData>("Fogling");
	const auto namesOf = [&](bool collectionScreen) {
		// Camo comes from keywordInfo and again from HasCamo, but is listed once, in front. Values
		// of 0 and -1 show nothing, and OnFire precedes Armor although the map names it later.
		// Unique appears on the collection screen only.
		const VariableMap variables = {
			{IsUnique, 1}, {HasCamo, 1}, {Revive, 0}, {IsStunned, -1}, {CurrentArmor, 2}, {IsOnFire, 1}};
		std::vector<std::string> names;
		for (const int64_t id : card.GetActiveInfos(variables, collectionScreen))
			names.push_back(data.All().allInfoData.GetInfoObjectFromID(id)->name);
		return names;
	};

	EXPECT_THAT(namesOf(false), ElementsAre("Camo", "OnFire", "Armor"));
	EXPECT_THAT(namesOf(true), ElementsAre("Camo", "OnFire", "Armor", "Unique"));
	EXPECT_EQ(card.MaxOwneable(), 1);
	EXPECT_EQ(PowerCardData().MaxOwneable(), 3);
}

TEST(Cards, FallBackToTheBasicIconFrameAndAvatar)
{
	const GameData data(R"({
		"Icons": {"kind": "AllClassIcons", "basicPowerClassIcon": "basic", "utilMonkeyClassIcon": "util",
			"LargePlimpClassIcon": "large"},
		"Frames": {"kind": "AllRarity", "commonRarityTemplate": "common", "rareRarityTemplate": "rare"},
		"Rigger": {"kind": "MonkeyCard", "monkeyType": "Util"}, "Stormwhale": {"kind": "PlimpCard", "plimpType": "Large"},
		"Lookout": "MonkeyCard", "EmptyCard": "EmptyCard", "Solenne": "Hero", "MilitaryPlimp": "Hero"
	})");
	const AllData& all = data.All();
	const auto iconOf = [&](CardId id) { return all.classIconData.GetClassIcon(*all.allCardsData.GetCardWithId(id)).AssetGUID; };
	const LogCapture log;

	EXPECT_EQ(iconOf(CardId::Rigger), "util");
	EXPECT_EQ(iconOf(CardId::Stormwhale), "large");
	EXPECT_EQ(iconOf(CardId::EmptyCard), "basic");
	EXPECT_EQ(all.rarityData.GetRarityTemplate(Rarity::Rare).AssetGUID, "rare");
	EXPECT_EQ(all.allHeroesData.GetHero(HeroId::Solenne)->GetDefaultAvatar(), CosmeticId(34));
	// EmptyCard got the basic icon too, but without an error.
	EXPECT_TRUE(log.entries.empty());

	// Lookout has no monkeyType, so its basic icon is a fallback and is logged. The three errors
	// are expected in the order of these calls.
	EXPECT_EQ(iconOf(CardId::Lookout), "basic");
	EXPECT_EQ(all.rarityData.GetRarityTemplate(Rarity::None).AssetGUID, "common");
	EXPECT_EQ(all.allHeroesData.GetHero(HeroId::MilitaryPlimp)->GetDefaultAvatar(), CosmeticId(9));
	EXPECT_THAT(log.Messages(LogSeverity::Error),
		ElementsAre("Missing Class Icon!", "Missing Rarity!", "No such hero set up to return a default avatar: (MilitaryPlimp)"));
}

} // namespace
