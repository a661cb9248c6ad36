/*
 * Checks what becomes of requests that are still open when the player they belong to is replaced
 * or logs out. The first test holds one request at a time on the wire, restarts, and follows the
 * old player through a weak pointer until the reply is released. The second logs out while a quest
 * refresh is still queued.
 */
#include "orvel/endpoints.h"
#include "support/player/wallet_test.h"
#include "user/leaderboards/boss_leaderboard_handler.h"
#include "user/progress/gift_manager.h"
#include "user/progress/quests_manager.h"
#include "user/wallets/currency_manager.h"
#include "user/wallets/stats_manager.h"
#include "user/wallets/xp_manager.h"

using namespace User;

namespace {

using RestartTest = WalletTest;

TEST_F(RestartTest, AnOpenRequestKeepsItsPlayerUntilItEndsAndNoLonger)
{
	struct Case {
		const char* path;
		std::function<Task<>()> begin;
	};
	const ArrivalCheck hasHero = {[](const ZuvPlayer& buyer) { return buyer.IsHeroUnlocked(HeroId::Harrow); }, 0};
	const Case cases[] = {
		{kBalances, [&] { return player->PlayerCurrencyManager->Refresh(); }},
		{kBalances, [&] { return player->PlayerStatsManager->GetDuelRank(); }},
		{kBalances, [&] { return PlayerFeatsManager::RefreshCache(); }},
		{kPurchase, [&] { return player->PlayerXPManager->LevelUpPlayer(PlayerXPManager::Recursive::Yes); }},
		{kPurchase, [&] { return player->TryPurchaseProduct("InitialPack", 1); }},
		{kBalances, [&] { return player->Buy({"InitialPack"}, hasHero); }},
		{"cardPack/open", [&] { return player->Collect(Orvel::CARDPACK_Open(*player, "ClassicCardPack")); }},
		{"quests/get", [&] { return player->QuestsManager->RefreshCache(); }},
		{"quests/reroll", [&] { return player->QuestsManager->RerollQuest("Any"); }},
		{"pubsub/user/read", [&] { return player->gifting->CheckAndRecieve(); }},
		{"support/giftcode/redeem", [&] { return player->gifting->ClaimCode("WELCOME", PlayerGiftManager::FromInbox::Yes); }},
		{"leaderboard/rank", [&] { return BossBattleLeaderboardHandler::LoadRank(account.id, "board"); }},
	};
	for (const auto& [path, begin] : cases) {
		SCOPED_TRACE(path);
		// This has to be weak, since a shared pointer here would itself keep the old player alive
		// and hide an early release.
		const std::weak_ptr<ZuvPlayer> left = player;
		wire->Hold(path);
		const Task<> request = begin();
		ASSERT_TRUE(StepUntil([&] { return wire->held == 1; }));

		Restart();
		// The extra second gives a premature release time to happen before the check.
		StepFor(1s);
		ASSERT_FALSE(left.expired());
		wire->Release();
		Await(request);

		EXPECT_TRUE(StepUntil([&] { return left.expired(); }));
		// By now player is the one made by the restart. The late reply was meant for the old one,
		// so nothing of it may show up here.
		EXPECT_EQ(player->PlayerCurrencyManager->CachedCurrencies(), nullptr);
		EXPECT_TRUE(player->Data().claimedInboxItems.empty());
	}
}

TEST_F(RestartTest, RequestsStillWaitingForTheirTurnAtALogOutEndQuietly)
{
	Await(player->QuestsManager->RefreshCache());
	const Task<bool> waiting = player->QuestsManager->TryRefreshCache();
	Game::PlayerService()->LogOut();

	// The waiting refresh reports false instead of throwing, as its caller has no player left to
	// act for.
	EXPECT_FALSE(Await(waiting));
}

} // namespace
