// From the search for an opponent to what the game's own player knows afterwards.

#include "local_services/matches/hosting.h"
#include "local_services/matches/match_grant.h"
#include "support/player/player_test.h"
#include "user/progress/feats_manager.h"
#include "user/progress/quests_manager.h"
#include "user/stats/objectives.h"
#include "user/wallets/stats_manager.h"
#include "user/wallets/xp_manager.h"
#include "user/zuv_player.h"

using ProgressAfterAMatch = PlayerTest;

// Plays one scripted match, so that damage, cards and rounds are known beforehand, and compares
// XP, stats, quests and a feat with figures worked out from that script.
TEST_F(ProgressAfterAMatch, IsWhatHappenedInIt)
{
	GiveStarterPacks();
	Hosting hosting(*this);
	const TestAccount rival = hosting.Equip(SignUp("Rival"));

	// The other quests are drawn, and may all count what does not happen here.
	Services().database.Run(
		"INSERT OR REPLACE INTO quests VALUES (?, ?)", {account.id, R"({"DailyQuests": [{"Id": "PlayMatches"}]})"});
	// The row was written straight into the database, so the manager's cache is refreshed to take
	// it in.
	Await(player->QuestsManager->RefreshCache());
	Await(User::PlayerFeatsManager::UpdateProgressedFeats({}));
	const Json firstWin = {{"AchievementId", "FirstLantern"}};
	// The claim has to fail here, or its success after the match would prove nothing.
	EXPECT_NE(Ask(account, "achievements/claim", firstWin).error, "");

	// One card in the first round and two in the second: 15 and then 30 damage to a hero of 40. The rival only passes.
	const auto [own, other] = hosting.StartPair(hosting.Equip(account), rival, GameInfo::RankedDuel);
	const StartMatchEvent start = *own.Last<StartMatchEvent>();
	// If the rival opens, its empty turn goes first. Either way our own two turns fall in rounds
	// one and two, which the expected XP relies on.
	if (start.firstPlayerIndex == 1)
		hosting.PlayTurn(other, 0);
	hosting.PlayTurn(own, 1);
	hosting.PlayTurn(other, 0);
	const EndGameXp told = hosting.Win(own, 2);
	Await(player->RefreshStatsAndXp(GameType::RankedDuel));

	const Sku& settings = hosting.Economy().settings;
	// 15 + 30 damage, 1 + 2 cards, two rounds. The check above zero keeps the equalities below
	// from passing on no XP at all.
	const int xp = Local::ExperienceFor(
		*settings.serverSettings.xpSettings, {.heroDamage = 45, .cardsPlayed = 3, .rounds = 2}, Local::MatchResult::Win);
	EXPECT_GT(xp, 0);
	EXPECT_EQ(told, (EndGameXp{xp, xp}));
	EXPECT_EQ(player->PlayerXPManager->GetPlayerXp(), xp);
	EXPECT_EQ(player->PlayerXPManager->GetHeroXp(HeroId::Pyralis), xp);

	// Which three cards they were is up to the shuffle, and a map may bring Plimptonium.
	const Vessa::Wallet stats = player->PlayerStatsManager->CachedServerStats();
	// Only this copy loses the entries that vary; stats stays whole for the quests and the feat
	// below.
	Wallet counted = Local::ForRules(stats);
	std::erase_if(
		counted, [](const auto& stat) { return stat.first.starts_with("PlayCard:") || stat.first == "GainPlimptonium"; });
	// Compared as a whole, so a stat that should not have been counted fails too. Turns of 15 and
	// 30 give a sum of 45, a best turn of 30, and 45 - 40 = 5 beyond the hero's health.
	const Wallet expected = {{"PlayGame", 1}, {"PlayGameWithHero:2", 1}, {"WinGame", 1}, {"WinGameWithHero:2", 1},
		{"WinGameOnMap:" + std::to_string(start.activeMap), 1}, {"WinGameWithCustomDeck", 1}, {"WinStreak", 1}, {"RankedWin", 1},
		{"RankedWinStreak", 1}, {"PlayPlimpCardType:1", 3}, {"MaxPlayedCardsInOneTurn", 2}, {"DealHeroDamage", 45},
		{"MaxHeroDamageInOneTurn", 30}, {"MaxOverkillHeroDamage", 5}, {"GainGold", 1 + 2}, {"DrawCard", 4 + 2}};
	EXPECT_EQ(counted, expected);
	EXPECT_EQ(PlayCardObjective().GetProgress(), 3);
	EXPECT_EQ(hosting.WalletsOf(rival).Amount(WalletKeys::kStats, "RankedLoss"), 1);

	const Orvel::ActiveQuests quests = Await(player->QuestsManager->GetQuests()).value();
	int64_t questScores = 0;
	for (const auto& row : User::QuestDisplayDetails::ParseActiveQuests(quests)) {
		const Vessa::Texts& keys = settings.QuestSettings->GetQuestDetails(row.ActiveQuest.Id)->StatKeys;
		int64_t score = 0;
		// A key the match never touched adds 0, where at() alone would throw.
		for (const std::string& key : keys)
			score += expected.contains(key) ? expected.at(key) : 0;
		EXPECT_EQ(row.ActiveQuest.GetCurrentScore(&stats, keys), score) << row.ActiveQuest.Id;
		questScores += score;
	}
	// Without this the loop would also pass with no quests, or with every score at 0.
	EXPECT_GT(questScores, 0);

	EXPECT_TRUE(Await(User::PlayerFeatsManager::UpdateProgressedFeats(stats)).value().contains("FirstLantern"));
	EXPECT_EQ(Ask(account, "achievements/claim", firstWin).error, "");
}

TEST_F(ProgressAfterAMatch, HoldsALessonWonThoughTheGameWasKilledBeforeItSavedThat)
{
	Hosting hosting(*this);
	const auto isWon = [&] {
		return player->HasCompletedCampaignStep(Hosting::kLesson.CampaignId, Hosting::kLesson.CampaignStepId);
	};
	hosting.Win(hosting.StartAlone(account, Hosting::kLesson), 0);
	Restart();
	// The step is still unknown after the restart; only the wallets fetched next bring it.
	EXPECT_FALSE(isWon());
	Await(player->RefreshWalletCaches());
	EXPECT_TRUE(isWon());
}
