/*
 * Checks how battleground opponents, daily challenges and boss fights are put together from a
 * small made-up set of records. Where chance plays a part, the test runs its own Random with the
 * same seed and repeats the draws in the same order, so a draw that is added, dropped or moved in
 * the tested code breaks the expectations. Most results are compared as whole lists, which makes
 * the order of effects and cosmetics part of what is checked.
 */
#include "data/card_id.h"
#include "data/game_data.h"
#include "settings/document/sections.h"
#include "settings/setups/battleground_roll.h"
#include "settings/setups/boss_setup.h"
#include "settings/setups/daily_challenge_roll.h"
#include "support/support.h"

namespace {

using enum CosmeticId;
using Cosmetics = std::vector<CosmeticId>;
using Effects = std::vector<MatchEffectId>;

struct Setups : testing::Test {
	RandomStepData Roll(std::string_view step, int seed) const
	{
		return GetMinionDeckData(&data.store.Get<CampaignStepData>(step), seed);
	}

	// The expected numbers in the tests are the uniqueId values given here. A list with a single
	// entry may be written without brackets, as baseDecks and possibleBosses are.
	const GameData data{R"({
		"Harrow": "Hero", "DreadPlimpArmouredCore": "Hero",
		"Quay": {"kind": "Map", "uniqueId": 3}, "Market": {"kind": "Map", "uniqueId": 4},
		"DreadplimpArena": {"kind": "Map", "uniqueId": 9, "availableToPlayer": false},
		"A": {"kind": "MatchEffect", "uniqueId": 10}, "B": {"kind": "MatchEffect", "uniqueId": 11},
		"Heal": {"kind": "MatchEffect", "uniqueId": 12}, "Score": {"kind": "ChildObject", "uniqueId": 13},
		"Hint": {"kind": "ChildObject", "uniqueId": 14},
		"BluePlimpPortrait": "PortraitCosmeticObject", "LeadPlimpPortrait": "PortraitCosmeticObject",
		"NameDeckhand": "NameCosmeticObject",

		"Recruits": {"kind": "LancersBattlegroundDeck", "uniqueId": 1, "cards": {"Puffling": 3, "Lookout": 2},
			"potraitCosmetic": "BluePlimpPortrait", "nameCosmetic": "NameDeckhand"},
		"Veterans": {"kind": "LancersBattlegroundDeck", "uniqueId": 2, "cards": {"PinPrick": 1, "Puffling": 1},
			"potraitCosmetic": "LeadPlimpPortrait"},
		"LancersBattleHard": {"kind": "LancersBattlegroundStep", "allMinions": ["ShacoPlimp", "MilitaryPlimp"],
			"playerEffects": ["A", "B"], "maps": ["Quay", "Market"], "opponentVariableOverrides": {"MaxHealth": 25},
			"baseDecks": "Recruits", "bootCampDecks": "Recruits", "veteranDecks": ["Recruits", "Veterans"]},
		"LancersBattleHarrow": {"kind": "LancersBattlegroundHeroStep",
			"opponents": [{"heroId": "Harrow", "effect": "B", "deck": "Recruits"}]},

		"Challenges": {"kind": "DailyChallenge",
			"decks": [{"deckName": "Red", "heroId": "Harrow"}, {"deckName": "Blue", "heroId": "Harrow"}],
			"matchEffects": [
				{"matchEffectName": "Gift", "playerEffect": "A"}, {"matchEffectName": "Curse", "opponentEffect": "B"}]},
		"Bosses": {"kind": "BossBattle", "matchScoreTracker": "Score", "bossesAreUnaffectedTooltipData": "Hint",
			"possibleBosses": {"bossId": "DreadPlimpArmouredCore", "deck": {"heroId": "DreadPlimpArmouredCore"}},
			"possibleMatchEffects": {"matchEffectName": "Both", "playerEffect": "A", "opponentEffect": "B"},
			"possiblePhaseEffects": {"matchEffectName": "HealToFull", "opponentEffect": "Heal"}}
	})"};
};

} // namespace

TEST_F(Setups, AMinionIsDrawnInAFixedOrderAndEachDeckCountsOnce)
{
	for (int seed = -10; seed < 10; ++seed) {
		// One draw for each minion, one for the effect, one for each map, and one for each list of decks that is not empty.
		Random random(seed);
		// Picks one of two by going through them: the first is taken with Next(1), whose result
		// cannot matter, and the second replaces it when Next(2) gives 0. Both draws must be made
		// to stay in step.
		const auto secondOfTwo = [&] { return random.Next(1), random.Next(2) == 0; };
		const bool isPlain = secondOfTwo();
		const int effect = 10 + random.Next(0, 2);
		const int map = secondOfTwo() ? 4 : 3;
		// The base and boot camp lists hold one deck each, so the results are of no interest, but
		// the draws still move the sequence on.
		random.Next(0, 1), random.Next(0, 1);
		const bool hasVeterans = random.Next(0, 2) == 1;

		const RandomStepData roll = Roll("LancersBattleHard", seed);
		EXPECT_EQ(roll.deckInfo.heroId, isPlain ? HeroId::MilitaryPlimp : HeroId::ShacoPlimp);
		EXPECT_EQ(roll.playerEffects, (Effects{{effect}}));
		EXPECT_EQ(roll.opponentEffects, Effects());
		EXPECT_EQ(roll.mapId, map);

		// Recruits is in all three lists and may be drawn three times, yet its 3 Pufflings count
		// once. Veterans adds 1 more, which makes 4.
		OrderedMap<CardId, int> cards = {{CardId::Puffling, hasVeterans ? 4 : 3}, {CardId::Lookout, 2}};
		// The name that Recruits brings, NameDeckhand, is left out for a minion; the hero in the
		// next test does get it.
		Cosmetics cosmetics = {AvatarMinion3, isPlain ? MilitaryHelmetOverlay : ShakoOverlay, BluePlimpPortrait};
		if (hasVeterans) {
			cards[CardId::PinPrick] = 1;
			cosmetics.push_back(LeadPlimpPortrait);
		}
		EXPECT_EQ(roll.deckInfo.Cards, cards);
		EXPECT_EQ(roll.activeCosmetics, cosmetics);
		EXPECT_EQ(roll.Opponent().heroVariableOverrides,
			(VariableMap{{VariableId::MaxHealth, 25}, {VariableId::PlimpType, hasVeterans ? 6 : 1}}));
	}
}

TEST_F(Setups, AHeroOfTheBattlegroundBringsItsEffectAndItsTitle)
{
	const RandomStepData roll = Roll("LancersBattleHarrow", 1);
	EXPECT_EQ(roll.opponentEffects, (Effects{{11}}));
	// The step lists no maps, which gives -1.
	EXPECT_EQ(roll.mapId, -1);
	EXPECT_EQ(roll.activeCosmetics, (Cosmetics{DefaultAvatarOf(HeroId::Harrow), BluePlimpPortrait, NameDeckhand}));
	EXPECT_EQ(GetMinionDeckData(nullptr, 1).deckInfo.heroId, HeroId::None);
}

TEST_F(Setups, TheDayTakesOneFractionForEachOfItsFourDraws)
{
	// Unknown matches no deck in the data and must drop out before the shares are worked out: Red
	// then has 1 / (1 + 3) = 0.25. With its weight of 50 counted, Red would have 1 / 54.
	const DailyChallengeSettings settings{.randomDeck = {{"Red", 1}, {"Unknown", 50}, {"Blue", 3}},
		.randomMap = {{"Quay", 1}, {"Market", 1}},
		.randomEffect = {{"Gift", 1}, {"Curse", 1}}};
	for (int day = 20'500; day < 20'520; ++day) {
		Random random(day);
		const auto [person, opponent] = DailyChallengeRoll::Of(settings, day)->Prepare("ada", {AvatarCook, CardBackDefault});
		// The draws below follow the order of the roll: own deck, opponent's deck, map, effect.
		// Moving one of these lines would compare it with the wrong fraction.
		EXPECT_EQ(person.deck.deckName, random.NextDouble() <= 0.25 ? "Red" : "Blue");
		EXPECT_EQ(opponent.deck.deckName, random.NextDouble() <= 0.25 ? "Red" : "Blue");
		EXPECT_EQ(person.mapId, random.NextDouble() <= 0.5 ? 3 : 4);
		const bool isGift = random.NextDouble() <= 0.5;
		// A side that the effect leaves out gets one entry with the id -1, not an empty list.
		EXPECT_EQ(person.matchEffectIds, (Effects{{isGift ? 10 : -1}}));
		EXPECT_EQ(person.opponentMatchEffectIds, (Effects{{isGift ? -1 : 11}}));
		EXPECT_EQ(person.activeCosmetics, (Cosmetics{CardBackDefault, AvatarCook}));
	}
}

TEST_F(Setups, ADayWithAnEmptyTableIsNotPlayedAndSaysWhy)
{
	// A weight of 0 leaves no map to roll, and one empty table is enough to call off the whole
	// day.
	const DailyChallengeSettings settings{.randomDeck = {{"Red", 1}}, .randomMap = {{"Quay", 0}}, .randomEffect = {{"Gift", 1}}};
	LogCapture log;
	EXPECT_FALSE(DailyChallengeRoll::Of(settings, 1));
	DailyChallengeRoll::ReportMissingEntries(settings);
	EXPECT_EQ(log.Count("Daily Challenge - No valid maps found to roll on the random map table"), 1);
	EXPECT_EQ(log.Count("Daily Challenge - Missing Deck info Blue in Sku"), 1);
	// Quay is listed, if with no weight, so it is not reported as missing; Blue is in the data but
	// not in the table.
	EXPECT_EQ(log.Count("Missing Map info Quay"), 0);
}

TEST_F(Setups, ABossHealsOnceInEveryPhaseAndKnowsItsStage)
{
	// The keys of SkullEffects decide the phase, not the order in which they are written: 0
	// belongs to phase 2 and 1 to phase 3. Unknown has no record and is passed over.
	Orvel::BossStageSettings stage{.BossId = "DreadPlimpArmouredCore",
		.SkullEffects = {{1, {"HealToFull"}}, {0, {"Both", "Unknown"}}},
		.MatchEffects = {"Both"}};
	const auto [person, boss] =
		BossSetup::Of(stage, 2)->Prepare("ada", {.cardBackId = CardBackBells, .heroPetId = PetKite}, {AvatarCook, PetKite});

	const auto inPhase = [](int id, int phase) { return MatchEffectId{id, {{VariableId::TargetBossPhase, phase}}}; };
	EXPECT_EQ(person.matchEffectIds, (Effects{{13}, {10}, inPhase(10, 2)}));
	// First come the tooltip and the effect of the whole match. Phase 2 then gets a heal that its
	// list does not ask for, followed by Both. Phase 3 asks for the heal itself and must not get a
	// second one.
	EXPECT_EQ(person.opponentMatchEffectIds, (Effects{{14}, {11}, inPhase(12, 2), inPhase(11, 2), inPhase(12, 3)}));
	EXPECT_EQ(person.mapId, 9);
	// The loadout's missing hero base is filled with NoCosmetic, and the kite appears once
	// although it is both in the loadout and among the other cosmetics.
	EXPECT_EQ(person.activeCosmetics, (Cosmetics{CardBackBells, NoCosmetic, PetKite, AvatarCook}));
	EXPECT_EQ(boss.matchEffectIds, person.opponentMatchEffectIds);
	// Stages are passed in counted from 0 and shown to the game counted from 1, so 2 becomes 3.
	EXPECT_EQ(boss.heroVariableOverrides, (VariableMap{{VariableId::CurrentBossStage, 3}}));
	EXPECT_EQ(boss.activeCosmetics, (Cosmetics{CardBackDefault, HeroBaseDefault, NoCosmetic, AvatarDreadPlimp}));

	stage.BossId = "Harrow";
	EXPECT_FALSE(BossSetup::Of(stage, 0));
}
