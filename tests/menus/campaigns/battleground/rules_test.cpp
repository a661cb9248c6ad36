/*
 * Checks the battleground by its rules and data alone, without a screen. The first tests hold the
 * seeds and the rolled steps to fixed results, so that a saved run can be rolled again. The later
 * ones walk through the shipped campaign and ask whether its opponents can be shown and its pools
 * are large enough.
 */
#include "menus/campaigns/battleground/run.h"

#include "common/random/random.h"
#include "data/all_data.h"
#include "data/game_data.h"
#include "settings/setups/battleground_roll.h"

#include <gtest/gtest.h>

using namespace BattlegroundRun;

namespace {

const CampaignLancersBattlegroundData& Shipped()
{
	return dynamic_cast<const CampaignLancersBattlegroundData&>(
		*GameData::Shipped().All().allCampaignData.GetCampaignById(CampaignId::LancersBattleground));
}

TEST(BattlegroundRules, SeedsWrapAround)
{
	// The results fit first + second * third in 32 bits: 59 * 2^30 leaves 3 * 2^30 modulo 2^32,
	// which is -2^30, and 23 more give -1073741801.
	EXPECT_EQ(SeedOfRun(23, 59, 1 << 30), -1'073'741'801);
	EXPECT_EQ(SeedOfRun(17, 0, -5), 17);
	RunSave run;
	run.adventureSeed = INT32_MAX;
	// The index of the step is added to the run's seed, so the largest seed and step 1 wrap to the
	// smallest number.
	EXPECT_EQ(SeedOfStep(run, 1), INT32_MIN);
}

// Two places with two options make two draws each.
TEST(BattlegroundRules, ASeedAlwaysGivesTheSameSteps)
{
	using enum CampaignStepId;
	CampaignLancersBattlegroundData campaign;
	campaign.possibleSteps = {
		{{LancersBattleEasy, LancersBattleHard}}, {{LancersBattleFinal}}, {{LancersBattleEasy, LancersBattleHard}}, {}};
	for (const int seed : {0, 1, 2, 3, -7}) {
		Random random(seed);
		// The comma drops the first draw and keeps the second, where 0 means the hard battle.
		const auto pick = [&] { return random.Next(1), random.Next(2) == 0 ? "LancersBattleHard" : "LancersBattleEasy"; };
		const std::string first = pick();
		// The place with a single option uses up one draw as well. The empty place at the end uses
		// none and becomes "NoCampaignStep".
		random.Next(1);
		EXPECT_EQ(RollSteps(campaign, seed), (std::vector<std::string>{first, "LancersBattleFinal", pick(), "NoCampaignStep"}));
	}
}

TEST(BattlegroundRules, AStepThatNoLongerExistsIsTheEasiest)
{
	GameData::Shipped().Install();
	RunSave run;
	run.currentSteps = {"LancersBattleHard", "OldStep"};
	EXPECT_EQ(StepAt(Shipped(), run, 0).name, "LancersBattleHard");
	EXPECT_EQ(StepAt(Shipped(), run, 1).name, "LancersBattleEasy");
}

TEST(ShippedBattleground, EveryOpponentHasWhatTheScreenShows)
{
	GameData::Shipped().Install();
	const AllData& all = AllData::Get();
	for (const CampaignStepData* step : Shipped().campaignSteps) {
		for (int seed = 0; seed < 40; ++seed) {
			SCOPED_TRACE(step->name);
			const RandomStepData roll = GetMinionDeckData(step, seed);
			ASSERT_FALSE(roll.opponentEffects.empty());
			// An unknown id that gives null stays null through the cast, and the expectation below
			// reports it.
			const ChildObjectData* effect = all.allChildrenData.GetChildWithId(roll.opponentEffects[0].matchEffectId);
			const auto* shown = dynamic_cast<const MatchEffectData*>(effect);
			EXPECT_TRUE(shown && shown->showToPlayer);
			EXPECT_TRUE(roll.opponentVariableOverrides.contains(VariableId::MaxHealth));
			EXPECT_TRUE(all.allHeroesData.GetHero(roll.deckInfo.heroId) && all.allMapData.GetMapById(roll.mapId));

			// The hats fit the bare heads, and no hero's own picture.
			const bool isMinion = all.allHeroesData.GetHero(roll.deckInfo.heroId)->StartingValue(VariableId::IsPlimpHero) != 0;
			EXPECT_EQ(all.allCosmeticData.First<PortraitCosmeticObject>(roll.activeCosmetics) != nullptr, isMinion);
			EXPECT_EQ(all.allCosmeticData.First<OverlayCosmeticObject>(roll.activeCosmetics) != nullptr, isMinion);

			// Whoever cannot draw any more has lost.
			EXPECT_GE(roll.deckInfo.GetCardCount(), 22);
		}
	}
}

// Each crate takes three from its pool, also from what the run does not hold yet.
TEST(ShippedBattleground, ThePoolsLastForAWholeRun)
{
	const CampaignLancersBattlegroundData& campaign = Shipped();
	EXPECT_EQ(campaign.postSteps.size(), campaign.possibleSteps.size());
	size_t itemsHeld = 0;
	size_t potionsHeld = 0;
	for (const LancersCampaignStepInfoData* arrival : campaign.postSteps) {
		for (const auto& option : arrival->stepEndSequence) {
			const auto* drop = dynamic_cast<const LancersCampaignStepInfoData::SupplyDropOption*>(option.get());
			if (!drop)
				continue;
			// What earlier crates gave counts as held: with one item held, a crate with one item
			// choice needs a pool of 1 + 3 = 4.
			EXPECT_GE(campaign.itemPool.size(), itemsHeld + 3 * drop->itemChoices);
			EXPECT_GE(campaign.potionPool.size(), potionsHeld + 3 * drop->potionChoices);
			itemsHeld += drop->itemChoices;
			potionsHeld += drop->potionChoices;
		}
	}
}

} // namespace
