/*
 * Drives the services through which matches, analytics and settings ask about the player, and
 * checks that the answers follow whoever is signed in. The tests change the player's data, log out
 * or restart beneath the services and then ask again, also while nobody is there. The last test
 * runs a match against an AI within the process, where the match services have to find the player
 * by id.
 */
#include "app/player/player_services.h"
#include "menus/lobby/player_match_services.h"

#include "analytics/events/analytics_manager.h"
#include "app/match_setup.h"
#include "data/card_id.h"
#include "ingame_ui/screen/match_screen_services.h"
#include "settings/document/sku_settings.h"
#include "simbridge/server/single_player_server.h"
#include "simulation/match/match_simulator.h"
#include "support/player/player_test.h"
#include "user/leaderboards/boss_leaderboard_handler.h"
#include "user/stats/trackers/player_progress_stats.h"

namespace {

class PlayerServices : public PlayerTest {
protected:
	// Installed before the test body starts, while log outs and restarts come later, so the
	// services must not hold on to one player.
	PlayerServices() { InstallPlayerServices(); }

	static MatchScreenServices& Screen() { return MatchScreenServices::Get(); }
};

TEST_F(PlayerServices, AnalyticsAndSettingsFollowWhoeverIsSignedIn)
{
	player->UpdateWalletCaches({{"Cards", {{"Lookout", 2}}}, {"Stats", {{"RankedWinStreak", 4}}}});
	const std::string shortCode = player->GetVessaAccount()->Info().shortCode;
	EXPECT_EQ(AnalyticsManager::Host().GetCardCount(CardId::Lookout), 2);
	EXPECT_EQ(AnalyticsManager::Host().RankedWinStreak(), 4);
	// The account's short code leads the branch names only while it is signed in.
	EXPECT_EQ(SkuSettings::GetSkuBranchNames().front(), shortCode);

	LogOut();
	EXPECT_EQ(AnalyticsManager::Host().GetCardCount(CardId::Lookout), 0);
	EXPECT_NE(SkuSettings::GetSkuBranchNames().front(), shortCode);
}

TEST_F(PlayerServices, WhatAMatchChangesIsSaved)
{
	player->GiveHarrowStarterDeck();
	const DeckSaveData deck = player->Decks()[0];
	player->Data().lancersBattlegroundSaveData.potionIds = {1, 2};
	EXPECT_EQ(Screen().CountStartedGame(), 1);
	Screen().SetAutoAttackEnabled(true);
	Screen().CountDeckWin(deck);
	Screen().CompleteCampaignStep(CampaignId::LancersBattleground, CampaignStepId::LancersBattleEasy);
	// Uses up potion 2 of the two set above, so only potion 1 may be left after the restart.
	Screen().WinBattleground({2});
	const LifeLoss loss = Screen().LoseBattleground();
	// One of three lives is lost, and the step index stands at 1 after the one step completed
	// above.
	EXPECT_EQ(std::tuple(loss.before, loss.after, loss.currentStepIndex), std::tuple(3, 2, 1));

	// A screen that a restart takes down still asks and tells.
	StartGame();
	// With nobody signed in the count is 0 and the lives read 3, and the save stays untouched:
	// after the restart the count goes on from 1 to 2 and the lives are still 2.
	EXPECT_EQ(Screen().CountStartedGame(), 0);
	EXPECT_EQ(Screen().LoseBattleground().after, 3);
	EXPECT_FALSE(Screen().GetSeasonStanding());
	// Has to complete although there is no player to refresh.
	Await(Screen().RefreshStatsAndXp(GameType::RankedDuel));

	Restart();
	EXPECT_EQ(Screen().CountStartedGame(), 2);
	EXPECT_TRUE(Screen().IsAutoAttackEnabled());
	EXPECT_TRUE(Screen().HasBattlegroundPotion(1) && !Screen().HasBattlegroundPotion(2));
	EXPECT_EQ(player->Data().GetWinsForDeck(deck.deckUniqueId), 1);
	EXPECT_EQ(player->Data().lancersBattlegroundSaveData.lives, 2);
}

TEST_F(PlayerServices, OnlyTheLastTierHasInnerOnes)
{
	const auto season = SkuSettings::GetActiveEvent<RankedSeasonEvent>();
	ASSERT_TRUE(season);
	// The last entry is the highest tier, and its settings give the points for the first inner
	// step.
	const auto [lastTier, settings] = *std::prev(season->GetTiersSettings()->end());
	const auto rankIn = [&](int tier) {
		// Both tiers are tried with the same points, so only the tier can make the difference.
		player->UpdateWalletCaches({{"RankSeason",
			{{"SeasonId", season->SeasonId()}, {"Tier", tier}, {"Points", settings.InnerTiersStepPoints.at(0)}}}});
		const SeasonRank rank = Screen().GetSeasonStanding().value().rank;
		return std::pair(rank.tier, rank.innerTier);
	};
	// The -1 stands for having no inner tier.
	EXPECT_EQ(rankIn(lastTier - 1), std::pair(lastTier - 1, -1));
	EXPECT_EQ(rankIn(lastTier), std::pair(lastTier, 2));
	// An account that has not played this season has tier 0, not an error.
	EXPECT_EQ(Await(Screen().GetOpponentSeasonRank(SignUp("Unranked").id)).tier, 0);
}

TEST_F(PlayerServices, TheBossScoreIsTodaysAndIsReadAnewAfterAMatch)
{
	const std::string event = Screen().GetActiveBossEventId().value();
	EXPECT_EQ(Await(Screen().GetDailyBossScore(event)), 0);

	// The 0 read above may be remembered, so the caches are cleared before the server is given a
	// different answer.
	Screen().ClearBossScoreCaches(event);
	wire->Answer("leaderboard/rank", TestWire::Signed(R"({"rank": {"rank": 500, "total": 900, "score": 42}})"));
	EXPECT_EQ(Await(Screen().GetDailyBossScore(event)), 42);
	const int day = SkuSettings::GetActiveEvent<BossBattleEvent>()->GetDailyId();
	// The last request must name the board of today's event day.
	EXPECT_NE(wire->calls.back().data.find(BossBattleLeaderboardHandler::GetDailyLeaderboardId(event, day)), std::string::npos);
}

TEST_F(PlayerServices, AMatchInThisProcessKnowsThePlayerAndCountsStatistics)
{
	MatchSetup setup = MatchSetup::Between(1);
	setup.player.vessaId = account.id;
	setup.player.mapId = setup.opponent.mapId = 0;
	const auto services = std::make_shared<PlayerMatchServices>();
	const auto bridge = std::make_shared<LocalClientBridge>(std::make_shared<PlayerClientServices>());
	SinglePlayerServer server(GameInfo::FakeRankedDuel, services);
	server.AddPlayer(setup.player, bridge);
	server.AddAIPlayer(setup.opponent);
	server.Start();

	// The settings may be refreshed during a match.
	SkuSettings::SetInstance(std::make_shared<Sku>());
	// The progress arrives some steps after the start. Index 0 is the player; the AI at index 1
	// has none.
	ASSERT_TRUE(StepUntil([&] { return services->Progress()[0] != nullptr; }));
	EXPECT_EQ(services->Progress()[1], nullptr);
	EXPECT_EQ(bridge->GetPlayerName(0), "Tester");
	EXPECT_TRUE(services->GetStormSets());

	// The match needs these in order, with a second each to act on being ready and on the hand.
	// The loss is counted within the Concede call, so no step follows it.
	bridge->IAmReady();
	StepFor(1s);
	bridge->ConfirmHand();
	StepFor(1s);
	bridge->Concede();
	EXPECT_EQ(services->Progress()[0]->GetLosses(), 1);
}

} // namespace
