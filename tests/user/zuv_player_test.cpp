/*
 * Checks the player object as a whole: wallets are handed to the managers, stored encoded on the
 * device and read back after a restart, and decks, cosmetics, campaigns, the daily video and the
 * session are answered from that state. Most tests push wallets through UpdateWalletCaches and
 * then ask the player. Where persistence matters they restart, and where time matters they move
 * the server clock.
 */
#include "common/storage/storage_manager.h"
#include "common/time/timer.h"
#include "data/all_data.h"
#include "data/card_id.h"
#include "settings/document/sku_settings.h"
#include "support/full_disk.h"
#include "support/player/player_test.h"
#include "user/wallets/currency_manager.h"
#include "user/wallets/rank_season_manager.h"
#include "vessa/api.h"

#include <gmock/gmock.h>

using testing::ElementsAre;
using testing::HasSubstr;
using testing::StartsWith;

namespace {

using Player = PlayerTest;
using enum ZuvPlayer::DeckFilter;

TEST_F(Player, RoutesOnlyTheWalletsGivenAndFindsThemAgainAfterARestart)
{
	player->UpdateWalletCaches({{"Currencies", {{"DuziviRudid", 70}}}, {"Cards", {{"Lookout", 2}}}, {"Heroes", {{"Lunet", 1}}}});
	EXPECT_TRUE(player->IsPendingSave && player->IsPendingSync);
	// An empty wallet is an update like any other and removes Lunet, while the wallets not named
	// here keep their contents.
	player->UpdateWalletCaches(Vessa::Wallets{{"Heroes", {}}});

	// With the wire offline, the values after the restart can only come from the device.
	wire->offline = true;
	Restart();
	EXPECT_EQ(player->PlayerCurrencyManager->GetCurrency("DuziviRudid"), 70);
	EXPECT_EQ(player->GetCardCount(CardId::Lookout), 2);
	EXPECT_FALSE(player->IsHeroUnlocked(HeroId::Lunet));

	// The stored bytes must not show the item name as plain text.
	const Bytes stored = player->WalletCacheStorage().GetBytes("Currencies").value();
	EXPECT_THAT(std::string(stored.begin(), stored.end()), Not(HasSubstr("DuziviRudid")));
}

TEST_F(Player, ADamagedWalletCacheCountsAsAbsent)
{
	player->WalletCacheStorage().WriteBytes(Bytes{1, 2, 3}, "Cards");
	const LogCapture log;
	// The answer is no value rather than 0, so that an unreadable cache is not taken for an empty
	// one.
	EXPECT_EQ(player->TryGetCardCount(CardId::Lookout), std::nullopt);
	EXPECT_THAT(log.Messages(LogSeverity::Error), ElementsAre(StartsWith("Failed loading Cards from storage: ")));
}

TEST_F(Player, AWalletThatCannotBeStoredIsLoggedAndStillKnown)
{
	const LogCapture log;
	const FullDisk full;
	player->UpdateWalletCaches({{"Cards", {{"Lookout", 2}}}});
	// The write is finished apart from the update, so its failure has to be waited for. The value
	// in memory is set regardless.
	EXPECT_TRUE(PollUntil([&] { return log.Count("Failed writing Cards to cache storage: ") == 1; }));
	EXPECT_EQ(player->GetCardCount(CardId::Lookout), 2);
	player->IsPendingSave = false;
}

TEST_F(Player, AFailedRefreshIsLoggedAndKeepsTheCaches)
{
	player->UpdateWalletCaches({{"Cards", {{"Lookout", 2}}}});
	wire->Fail("bank/balances");
	const LogCapture log;
	// Without wallets the call fetches them from the bank itself. Its failure is logged, not
	// thrown.
	Await(player->UpdateWalletCaches(std::nullopt));
	for (const GameType type : {GameType::RankedDuel, GameType::DailyChallenge, GameType::BossBattle})
		Await(player->RefreshStatsAndXp(type));
	// The three modes so far do not touch RankSeason, so the flag is still clear. Only the ranked
	// season asks for that wallet, and its failed fetch leaves the flag set.
	EXPECT_FALSE(player->PlayerRankSeasonManager->IsDirty);
	Await(player->RefreshStatsAndXp(GameType::RankedSeason));

	EXPECT_TRUE(player->PlayerRankSeasonManager->IsDirty);
	EXPECT_EQ(player->GetCardCount(CardId::Lookout), 2);
	// Levels and Stats are asked for after every one of these modes. The daily challenge adds its
	// own wallet, the boss battle Currencies and the ranked season RankSeason.
	EXPECT_THAT(log.Messages(LogSeverity::Error),
		ElementsAre(StartsWith("Failed refreshing wallet caches! "), StartsWith("Failed refreshing wallets Levels,Stats! "),
			HasSubstr(" Levels,Stats,DailyChallenge! "), HasSubstr(" Levels,Stats,Currencies! "),
			HasSubstr(" Levels,Stats,RankSeason! ")));
}

TEST_F(Player, ListsDecksWithinItsSlots)
{
	const std::string empty = player->AddNewDeck().deckUniqueId;
	for (int count = 0; count < 3; ++count)
		player->GiveHarrowStarterDeck();
	EXPECT_EQ(player->Data().savedDeckWins, (OrderedMap<std::string, int>{{empty, 0}}));
	EXPECT_NE(player->Decks()[1].deckName, AllData::Get().startingData.harrowStarterDeck.deckName);
	// There is one slot at this point. The filter runs before the cut to the slots, so asking for
	// valid decks skips the empty first one and still yields a deck. The counts ignore the slots
	// and give 3.
	EXPECT_THAT(player->GetDecks(All), ElementsAre(&player->Decks()[0]));
	EXPECT_THAT(player->GetDecks(Valid), ElementsAre(&player->Decks()[1]));
	EXPECT_EQ(player->GetDeckCounts(Valid).decks, 3);

	// The deck is passed as a copy, which removes nothing: four decks are still there. The same
	// call with the stored deck itself takes it out.
	player->RemoveDeck(DeckSaveData(player->Decks()[0]));
	player->UpdateWalletCaches({{"Misc", {{"DeckSlot", 9}}}});
	EXPECT_EQ(player->GetDecks(All).size(), 4);
	player->RemoveDeck(player->Decks()[0]);
	EXPECT_EQ(player->GetDecks(All), player->GetDecks(Valid));

	player->UpdateWalletCaches({{"Misc", {{"DeckSlot", 0}}}});
	EXPECT_TRUE(player->GetDecks(All).empty());
}

TEST_F(Player, BringsItsAvatarEmotesVoicesAndHeroCards)
{
	using enum CosmeticId;
	player->Data().AddSelectedEmote(EmoteGoodLuck);
	player->UpdateWalletCaches({{"Cosmetics",
		{{"AltLunetHeroCard01", 1}, {"AltNocturnaHeroCard01", 1}, {"AltVoiceHarrow01", 1}, {"AltVoiceLunet01", 0}}}});
	// Nothing was chosen as avatar, so the base one stands in. A voice with a count of 0 is not
	// owned and stays out, and of the two hero cards only Lunet's is brought.
	EXPECT_THAT(
		player->BuildPlayerCosmetics(), ElementsAre(AvatarBaseScout, EmoteGoodLuck, AltVoiceHarrow01, AltLunetHeroCard01));
}

TEST_F(Player, EachCampaignHasARecordOfItsOwn)
{
	// Neither a missing step nor a missing campaign may change anything, so there is nothing to
	// save.
	player->CompleteCampaignStep(CampaignId::Campaign1, CampaignStepId::NoCampaignStep);
	player->ClaimRewardStep(CampaignId::NoCampaign, CampaignStepId::Act1);
	EXPECT_FALSE(player->IsPendingSave);

	std::vector<CampaignId> campaigns = EnumValues<CampaignId>();
	std::erase(campaigns, CampaignId::NoCampaign);
	// Each campaign gets a step made from its own number, so two campaigns that shared a record
	// would show each other's steps after the restart.
	for (const CampaignId campaign : campaigns)
		player->CompleteCampaignStep(campaign, CampaignStepId(campaign));
	player->ClaimRewardStep(CampaignId::Campaign3, CampaignStepId::Act1);
	Restart();
	for (const CampaignId campaign : campaigns) {
		EXPECT_THAT(player->GetCompletedSteps(campaign), ElementsAre(ToString(CampaignStepId(campaign))));
		EXPECT_EQ(player->HasClaimedAdventureReward(campaign, CampaignStepId::Act1), campaign == CampaignId::Campaign3);
	}
	EXPECT_EQ(player->Data().lancersBattlegroundSaveData.currentStepIndex, 1);

	const LogCapture log;
	EXPECT_FALSE(player->HasCompletedCampaignStep(CampaignId::NoCampaign, CampaignStepId::Act1));
	EXPECT_EQ(log.Count("Error Finding Campaign Save Data, id : NoCampaign) Name case not found"), 1);
}

TEST_F(Player, TheDailyVideoComesBackWithTheStoresDay)
{
	// The offset puts the store's next change of day eight hours after the start of the test.
	ChangeSettings([](Sku& sku) { sku.DailyStore.emplace().DailyUtcOffset = 8h; });
	EXPECT_FALSE(player->HasClaimedDailyAdWatch());
	player->SetHasClaimedDailyAdWatch(true);
	// Passing false does not take the claim back, as the check one second before the change of day
	// shows.
	player->SetHasClaimedDailyAdWatch(false);
	EXPECT_NEAR(ToSeconds(player->GetTimeTillNextDailyAdWatch()), ToSeconds(8h), 5);
	Await(QMTimer::RefreshServerDateTime(TaskFromResult(kTestStart + 8h - 1s)));
	EXPECT_TRUE(player->HasClaimedDailyAdWatch());
	// The new day begins at the exact moment, not a second after it.
	Await(QMTimer::RefreshServerDateTime(TaskFromResult(kTestStart + 8h)));
	EXPECT_FALSE(player->HasClaimedDailyAdWatch());
}

TEST_F(Player, ModesOpenWithTheLevelUnlessNothingIsLocked)
{
	ChangeSettings([](Sku& sku) { sku.settings = {.bossBattleLevelRequirement = 3, .dailyChallengeLevelRequirement = 4}; });
	player->UpdateWalletCaches({{"Levels", {{"CurrentLvl", 3}}}});
	EXPECT_TRUE(player->CanPlayBossBattle());
	EXPECT_FALSE(player->CanPlayDailyChallenge());
	// The player is still at level 3, below the 4 that the daily challenge asks for, but without
	// locked progression the level no longer matters.
	ChangeSettings([](Sku& sku) { sku.settings.enableLevelLockedProgression = false; });
	EXPECT_TRUE(player->CanPlayDailyChallenge());
}

TEST_F(Player, HasTheSessionUntilAnotherDeviceTakesIt)
{
	EXPECT_TRUE(Await(player->IsSingleSession()));
	const auto elsewhere = Await(MakeApi()->InstantiateVessaAccount(
		{.user = {.vessaID = account.id}, .session = {.sessionID = SignInAgain(account).session}}));
	// A second sign-in to the same account takes over the play session, and from then on our own
	// check fails.
	Await(elsewhere->user_CheckAndSetPlaySession.Call(1min, "test", true));
	EXPECT_FALSE(Await(player->IsSingleSession()));
}

} // namespace
