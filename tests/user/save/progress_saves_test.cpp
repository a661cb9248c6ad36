/*
 * Checks how progress in campaigns and events is kept between runs. The tests change the save
 * objects directly, then compare what a reset clears with what it leaves. Stored results also have
 * to stay bound to the event they were made in, and a game played again has to move to the front
 * of the list instead of appearing twice.
 */
#include "data/game_data.h"
#include "support/support.h"
#include "user/save/player_save_data.h"

#include <gmock/gmock.h>

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

using enum CampaignStepId;

TEST(LunetSave, ANewRunKeepsThePrologueAndCountsOnlyACompletedOne)
{
	const GameData content(R"({
		"Opening": {"kind": "CampaignLunetStep", "campaignStepId": "Battle1"},
		"Adventure": {"kind": "CampaignLunet", "campaignId": "LunetTheAmazing", "prologueSteps": ["Opening"]}})");
	LunetPrologueSaveData prologue;
	prologue.CompleteStep(Battle1);
	prologue.ClaimReward(PrologueReward);

	LunetAdventureSaveData save;
	save.CheckPrologueProgress(prologue);
	save.CompleteStep(Act1);
	save.CompleteStep(Act1);
	save.AddAdventureCardPicked(3, Act1);
	save.chosenPath = 2;
	// True counts the run as completed and false does not, so the two resets leave runsCompleted
	// at 1.
	save.Reset(true);
	// Added between the resets, so that the second one has an effect to clear. An active effect
	// does not count as a seen card, whereas card 3, picked before both resets, still does.
	save.AddAdventureActiveEffects(7);
	EXPECT_THAT(save.GetAdventureActiveEffects(), ElementsAre(MatchEffectId{7}));
	save.Reset(false);

	EXPECT_THAT(save.completedSteps, ElementsAre("Battle1"));
	EXPECT_THAT(save.claimedRewards, ElementsAre("PrologueReward"));
	EXPECT_THAT(save.totalCompletedSteps, ElementsAre("Battle1", "PrologueReward", "Act1"));
	EXPECT_EQ(save.runsCompleted, 1);
	EXPECT_TRUE(save.HasPlayerSeen(3));
	EXPECT_FALSE(save.HasPlayerSeen(7));
	EXPECT_FALSE(save.IsStepEffectPicked(Act1));
	EXPECT_EQ(save.chosenPath, 0);
	EXPECT_THAT(save.GetAdventureActiveEffects(), IsEmpty());
}

TEST(BattlegroundSave, ARunSpendsLivesAndPotionsAndLeavesWhatItWon)
{
	LancersBattlegroundMayhemSaveData save;
	save.Lose();
	save.GainLives(5);
	EXPECT_EQ(save.lives, 3);
	// Taking 5 from 3 lives stops at 0, and the loss after it goes on to -1: GainLives keeps
	// within 0 to 3, but Lose does not stop at 0.
	save.GainLives(-5);
	save.Lose();
	EXPECT_EQ(save.lives, -1);

	save.potionIds = {1, 2};
	std::vector used = {2};
	save.Win(used);
	EXPECT_THAT(save.potionIds, ElementsAre(1));
	EXPECT_THAT(used, IsEmpty());

	save.wonDecks = {5, 6};
	save.ClaimDeck(5);
	save.adventureSeed = 12;
	save.ClaimReward(LancersBattleEasy);
	// Holds what must outlive the run, such as the seed, the claimed reward and the remaining
	// deck. Potions and lives are already changed here, so they are put back by hand before the
	// two JSON texts are compared.
	LancersBattlegroundMayhemSaveData lasting = save;
	lasting.potionIds = {};
	lasting.lives = 3;

	save.stageSeen = true;
	save.CompleteStep(LancersBattleEasy);
	EXPECT_FALSE(save.stageSeen);
	EXPECT_EQ(save.currentStepIndex, 1);
	save.chosenDeck.emplace();
	save.currentSteps = {"LancersBattleEasy"};
	save.itemIds = {4};
	save.deckId = save.choiceRollsCompleted = save.potionsActive = save.prevLives = 1;
	save.potionUsed = save.stageSeen = true;
	save.ResetRun();
	EXPECT_EQ(ToJsonText(save), ToJsonText(lasting));
	EXPECT_THAT(save.wonDecks, ElementsAre(6));
}

TEST(EventSaves, WhatIsStoredCountsOnlyForItsEvent)
{
	BossBattleSaveData boss;
	boss.SetLastCompletedStage("A", 2);
	EXPECT_EQ(boss.GetLastCompletedStage("A"), 2);
	EXPECT_EQ(boss.GetLastCompletedStage("B"), -1);
	// Asking about B has already dropped the result stored for A, so the order of these calls
	// matters.
	EXPECT_EQ(boss.GetLastCompletedStage("A"), -1);
	EXPECT_FALSE(boss.HasClaimedBossEvent(""));

	PlayerSeasonRankedCache ranked;
	ranked.SetLastSeenProgress("A", 2, 30);
	EXPECT_EQ(ranked.TryGetLastSeenRankProgress("A"), (PlayerSeasonRankedCache::Progress{2, 30}));
	EXPECT_EQ(ranked.TryGetLastSeenRankProgress("B"), (PlayerSeasonRankedCache::Progress{-1, -1}));
}

TEST(PlayedGames, EachIsListedOnceAndTheLatestComesFirst)
{
	using Played = PlayedGamesData::PlayedGame;
	const auto any = [](const PlayedGamesData::Names&) { return true; };
	PlayedGamesData games;
	EXPECT_EQ(games.GetLastGamePlayed(any), Played());

	games.SetLastGamePlayed(GameType::Adventure, CampaignId::Campaign2);
	games.SetLastGamePlayed(GameType::BossBattle, CampaignId::NoCampaign);
	games.SetLastGamePlayed(GameType::Adventure, CampaignId::Campaign2);
	EXPECT_EQ(games.GetLastGamePlayed(any), (Played{GameType::Adventure, CampaignId::Campaign2}));

	std::vector<std::string> asked;
	// Answering false makes the search go on through the whole list, which reveals its order.
	games.GetLastGamePlayed([&](const PlayedGamesData::Names& names) { return asked.push_back(names.gameType), false; });
	EXPECT_THAT(asked, ElementsAre("Adventure", "BossBattle"));
}

} // namespace
