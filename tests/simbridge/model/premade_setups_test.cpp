/*
 * Checks how shipped descriptions of decks and campaign steps are turned into the values a match
 * setup carries. JSON goes in, and the result is compared whole, including order and defaults.
 */
#include "simbridge/model/premade_setups.h"

#include "data/game_data.h"
#include "support/support.h"

namespace {

TEST(PremadeSetups, ADeckKeepsItsCardsInOrderAndGetsTheDefaultCosmetics)
{
	// Card 10 stands before 4, so sorting by number would show.
	const auto deck = FromJsonText<StarterDeckData>(R"({"deckName": "Gusts", "heroId": "Lunet", "cards": {"10": 3, "4": 2}})");

	const DeckSaveData expected = {
		"", "Gusts", HeroId::Lunet, CosmeticId(21), CosmeticId(81), CosmeticId(0), {{CardId(10), 3}, {CardId(4), 2}}};
	EXPECT_EQ(MakeCopy(deck), expected);
}

TEST(PremadeSetups, OnlyAStarterStepSetsVariablesOnItsEffects)
{
	const GameData data(R"({
		"Calm": {"kind": "MatchEffect", "uniqueId": 4}, "Gale": {"kind": "MatchEffect", "uniqueId": 9},
		"Act1": {"kind": "CampaignLevelStep", "playerEffects": ["Gale", "Calm"], "opponentEffects": "Calm"},
		"Act2": {"extends": "Act1", "kind": "StarterCampaignLevelStep", "playerEffectVariableOverrides": {"MaxHealth": 30}}
	})");
	using Effects = std::vector<MatchEffectId>;
	// Act2 takes its effects from Act1 and is held here as the base type, so its kind has to be
	// found at run time.
	const auto& starter = data.store.Get<CampaignLevelStepData>("Act2");
	const VariableMap overrides = {{VariableId::MaxHealth, 30}};

	EXPECT_EQ(GetPlayerEffects(data.store.Get<CampaignLevelStepData>("Act1")), (Effects{{9}, {4}}));
	// The overrides go onto both player effects, kept in listed order, and not onto the
	// opponent's.
	EXPECT_EQ(GetPlayerEffects(starter), (Effects{{9, overrides}, {4, overrides}}));
	EXPECT_EQ(GetOpponentEffects(starter), (Effects{{4}}));
}

} // namespace
