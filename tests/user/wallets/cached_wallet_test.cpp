/*
 * Checks the player's local copies of the wallets: how they are filled, read, saved and protected
 * from late replies. Balances either come straight from a test through the cache setters or are
 * put in the bank and fetched over a wire that can fail or hold replies back. The managers turn
 * the 64-bit counts into clamped balances, owned or not owned, and medal tiers. Changes of
 * currency are announced on a message bus, where a watcher notes them.
 */
#include "data/card_id.h"
#include "data/game_data.h"
#include "support/player/wallet_test.h"
#include "user/wallets/currency_manager.h"
#include "user/wallets/daily_challenge_manager.h"
#include "user/wallets/medal_manager.h"
#include "user/wallets/ownership_managers.h"

#include <gmock/gmock.h>

using namespace User;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// Notes the changes of balance as "name previous>current".
struct BalanceWatcher {
	using Bus = Messaging<PlayerCurrencyManager::CurrencyBalanceChanged>;

	// Registers on a shared bus, so it notes just the changes made during its lifetime. The
	// destructor has to name the same object and method to take it off again.
	BalanceWatcher() { Bus::Register({this, &BalanceWatcher::Note}); }
	~BalanceWatcher() { Bus::Unregister({this, &BalanceWatcher::Note}); }

	// The message brings the current balance before the previous one, the reverse of the order in
	// the noted text.
	void Note(const std::string& name, int32_t current, int32_t previous)
	{
		changes.push_back(name + ' ' + std::to_string(previous) + '>' + std::to_string(current));
	}

	std::vector<std::string> changes;
};

class CachedWalletTest : public WalletTest {
protected:
	// Looked up through the player on each call, so it follows the one who is signed in after
	// LogOut and SignIn.
	PlayerCurrencyManager& Currencies() const { return *player->PlayerCurrencyManager; }
};

TEST_F(CachedWalletTest, AWalletThatIsNotKnownHoldsNothing)
{
	// Not known differs from zero: single counts give no value, whereas totals and yes-or-no
	// questions fall back to 0 and false.
	EXPECT_EQ(Currencies().CachedCurrencies(), nullptr);
	EXPECT_EQ(Currencies().TryGetCurrency("DuziviRudid"), std::nullopt);
	EXPECT_EQ(Currencies().GetTotalCardPacks(), 0);
	EXPECT_EQ(player->PlayerCardManager->TryGetCardCount(CardId::RedPlimp), std::nullopt);
	EXPECT_THAT(player->PlayerCardManager->GetAllCardCounts(), IsEmpty());
	EXPECT_FALSE(player->PlayerDailyChallengeManager->HasCompletedDailyChallenge(0));
	EXPECT_EQ(player->PlayerMedalManager->TryGetHighestMedalForRankedSeason(1), std::nullopt);
}

TEST_F(CachedWalletTest, AWalletReplacesTheCopyAndEachChangeIsAnnounced)
{
	Currencies().SetCurrencyCache({{"DuziviRudid", 100}, {"UniversalToken", 5}, {"MagicToken", 7}});
	BalanceWatcher watcher;

	// The new wallet replaces the old one whole, so the missing UniversalToken falls to 0. Equal
	// balances are not announced, nor is a SupportToken of 0 that was absent before. Names from
	// the old wallet come first, then the added ones.
	Currencies().SetCurrencyCache({{"ClassicCardPack", 2}, {"MagicToken", 7}, {"SupportToken", 0}, {"DuziviRudid", 80}});

	EXPECT_THAT(watcher.changes, ElementsAre("DuziviRudid 100>80", "UniversalToken 5>0", "ClassicCardPack 0>2"));
	EXPECT_EQ(Currencies().TryGetCurrency("UniversalToken"), std::nullopt);
}

TEST_F(CachedWalletTest, BalancesStopAtTheEndsOfTheirRange)
{
	// 3,000,000,000 exceeds INT32_MAX and is cut to it. The total must stay there too when the one
	// other pack is added.
	Currencies().SetCurrencyCache({{"ClassicCardPack", 3'000'000'000}, {"IronveilCardPack", 1}, {"MagicToken", -3'000'000'000}});
	// The lower 32 bits of this count are all zero, so plain truncation would turn an owned hero
	// into one that is not owned.
	player->PlayerHeroManager->SetHeroCountCache({{"Harrow", int64_t{1} << 32}});

	EXPECT_EQ(Currencies().GetClassicCardPacks(), INT32_MAX);
	EXPECT_EQ(Currencies().GetTotalCardPacks(), INT32_MAX);
	EXPECT_EQ(Currencies().GetCurrency("MagicToken"), INT32_MIN);
	EXPECT_TRUE(player->PlayerHeroManager->TryGetHeroUnlocked(HeroId::Harrow));
}

TEST_F(CachedWalletTest, CopiesOutlastARestartAndAFailedRefresh)
{
	PutInBank(account, "Currencies", {{"DuziviRudid", 40}});
	PutInBank(account, "Cards", {{"RedPlimp", 2}});
	ASSERT_TRUE(Await(Currencies().TryRefreshAllCurrencies()));
	ASSERT_TRUE(Await(player->PlayerCardManager->TryRefreshCardCounts()));
	// The fetches after the restart fail, so the balances checked below can come from the saved
	// copies alone.
	wire->Fail(kBalances);
	Restart();

	const LogCapture log;
	EXPECT_FALSE(Await(Currencies().TryRefreshAllCurrencies()));

	EXPECT_EQ(log.Count("Error retrieving currencies wallet: ("), 1);
	EXPECT_EQ(Currencies().GetCurrency("DuziviRudid"), 40);
	EXPECT_EQ(player->PlayerCardManager->TryGetCardCount(CardId::RedPlimp), 2);
}

TEST_F(CachedWalletTest, AReplyForAPlayerWhoHasLeftReachesNobody)
{
	PutInBank(account, "Currencies", {{"DuziviRudid", 40}});
	const TestAccount first = account;
	// A weak pointer does not keep the player alive, so its expiry at the end shows that the
	// abandoned refresh holds on to nobody.
	const std::weak_ptr<ZuvPlayer> left = player;
	wire->Hold(kBalances);
	const Task<bool> refresh = Currencies().TryRefreshAllCurrencies();
	// Waits until the reply is really being held; logging out sooner might come before the request
	// was sent.
	ASSERT_TRUE(StepUntil([&] { return wire->held == 1; }));
	LogOut();
	SignIn(SignUp("Next"));
	const BalanceWatcher watcher;

	// The first player's reply arrives while the second is signed in. It must neither fill the
	// second wallet nor announce anything.
	wire->Release();

	EXPECT_FALSE(Await(refresh));
	EXPECT_THAT(watcher.changes, IsEmpty());
	EXPECT_EQ(Currencies().CachedCurrencies(), nullptr);
	EXPECT_TRUE(StepUntil([&] { return left.expired(); }));

	// Nor is a copy left on the device.
	LogOut();
	SignIn(first);
	EXPECT_EQ(Currencies().CachedCurrencies(), nullptr);
}

TEST_F(CachedWalletTest, ALateReadingDoesNotUndoAPurchase)
{
	wire->Hold(kBalances);
	const Task<> refresh = player->RefreshWalletCaches();
	ASSERT_TRUE(StepUntil([&] { return wire->held == 1; }));
	ASSERT_TRUE(Await(player->TryPurchaseProduct("InitialPack", 1)).success);
	ASSERT_TRUE(player->IsHeroUnlocked(HeroId::Harrow));
	// Lunet enters the bank after the purchase. Simply dropping the late reading would keep Harrow
	// but miss Lunet, so both are checked.
	PutInBank(account, "Heroes", {{"Lunet", 1}});

	wire->Release();
	Await(refresh);

	EXPECT_TRUE(player->IsHeroUnlocked(HeroId::Harrow));
	EXPECT_TRUE(player->IsHeroUnlocked(HeroId::Lunet));
}

TEST_F(CachedWalletTest, ALateReadingDoesNotUndoALaterOne)
{
	PutInBank(account, "Currencies", {{"DuziviRudid", 40}});
	PutInBank(account, "Cards", {{"RedPlimp", 2}});
	wire->Hold(kBalances);
	const Task<> first = player->RefreshWalletCaches();
	ASSERT_TRUE(StepUntil([&] { return wire->held == 1; }));
	// Later requests pass again while the first stays held, so the second reading overtakes it.
	wire->StopHolding();
	PutInBank(account, "Currencies", {{"DuziviRudid", 55}});
	Await(Currencies().Refresh());

	wire->Release();
	Await(first);

	EXPECT_EQ(Currencies().GetCurrency("DuziviRudid"), 55);
	// The second refresh covered currencies alone. The late reading must therefore still deliver
	// the cards while its older currencies are ignored, and 2 requests in all have to do.
	EXPECT_EQ(player->GetCardCount(CardId::RedPlimp), 2);
	EXPECT_EQ(wire->CountOf(kBalances), 2);
}

TEST_F(CachedWalletTest, TheTableOfCardsHasEveryCardAndNothingElse)
{
	PlayerCardManager& cards = *player->PlayerCardManager;
	// The table follows the known cards, not the wallet: NoSuchCard is ignored, Puffling gets 0
	// although the wallet lacks it, and EmptyCard has no entry even with a count of 1.
	cards.SetCardCountCache({{"RedPlimp", 2}, {"NoSuchCard", 5}, {"EmptyCard", 1}});

	EXPECT_EQ(cards.TryGetCardCount(CardId::RedPlimp), 2);
	EXPECT_EQ(cards.TryGetCardCount(CardId::Puffling), 0);
	EXPECT_EQ(cards.TryGetCardCount(CardId::EmptyCard), std::nullopt);
	EXPECT_EQ(cards.GetAllCardCounts().size(), EnumValues<CardId>().size() - 2);
}

TEST_F(CachedWalletTest, OnlyACountAboveZeroIsOwned)
{
	// The index becomes 411 and then 412. Challenge 412 counts as completed once the index has
	// reached it, so 411 is one short.
	for (const int64_t count : {0, 1}) {
		player->UpdateWalletCaches(Wallets{
			{"Heroes", {{"Lunet", count}}},
			{"Cosmetics", {{"AltPyrelHeroCard01", count}}},
			{"Adventure", {{"Purchased_LunetTheAmazing", count}}},
			{"Misc", {{"RemoveAds", count}}},
			{"DailyChallenge", {{"DCRewardToken", count}, {"DailyChallengeIndex", 411 + count}}},
		});

		const bool owned = count > 0;
		EXPECT_EQ(player->PlayerHeroManager->TryGetHeroUnlocked(HeroId::Lunet), owned);
		EXPECT_EQ(player->PlayerCosmeticManager->HasUnlockedHeroCardCosmetic(HeroId::Pyralis), owned);
		EXPECT_EQ(player->PlayerAdventureManager->HasPurchasedAdventure(CampaignId::LunetTheAmazing), owned);
		EXPECT_EQ(player->PlayerMiscManager->HasRemovedAds(), owned);
		EXPECT_EQ(player->PlayerDailyChallengeManager->HasDailyChallengeToken(), owned);
		EXPECT_EQ(player->PlayerDailyChallengeManager->HasCompletedDailyChallenge(412), owned);
	}

	const LogCapture log;
	EXPECT_FALSE(player->PlayerCosmeticManager->HasUnlockedHeroCardCosmetic(HeroId::MilitaryPlimp));
	EXPECT_EQ(log.Count("Invalid hero card data for Hero: MilitaryPlimp"), 1);
}

TEST_F(CachedWalletTest, TheBestMedalOfASeasonIsTheHighestTierHeld)
{
	PlayerMedalManager& medals = *player->PlayerMedalManager;
	// Tier11 has a count of 0 and is not held, and TierX has no number, which leaves Tier10 above
	// Tier02. For MaxParagonTier the count itself is the tier, here 4.
	medals.SetMedalCache({{"RankedSeason03Tier10", 1}, {"RankedSeason03Tier02", 1}, {"RankedSeason03Tier11", 0},
		{"RankedSeason03TierX", 1}, {"RankedSeason03MaxParagonTier", 4}, {"RankedSeason05Tier00", 1}});

	EXPECT_EQ(medals.TryGetHighestMedalForRankedSeason(3), "RankedSeason03Tier10");
	EXPECT_EQ(medals.TryGetHighestMedalForRankedSeason(5), "RankedSeason05Tier00");
	EXPECT_EQ(medals.TryGetHighestMedalForRankedSeason(4), std::nullopt);
	EXPECT_EQ(medals.GetHighestRankedSeasonParagonTier(3), 4);
	EXPECT_EQ(medals.GetHighestRankedSeasonParagonTier(4), -1);
}

TEST(BossMedals, TheTopOnesAreThoseHeldWithTheLowestIds)
{
	const GameData data(R"({
		"RankedSeason01Tier01": {"kind": "MedalData", "uniqueId": 1},
		"BossBattleGaleRank01": {"kind": "MedalData", "uniqueId": 2},
		"BossBattleGaleRank02": {"kind": "MedalData", "uniqueId": 3},
		"BossBattleGaleRank03": {"kind": "MedalData", "uniqueId": 5},
		"BossBattleGaleRank04": {"kind": "MedalData", "uniqueId": 7}})");
	const auto gale = [](int rank) { return MedalKeys::GetBossMedalString("Gale", rank); };
	// Rank 1 has a count of 0, rank 9 has no record, and the season medal belongs to no boss. That
	// leaves ids 3, 5 and 7, of which a limit of 2 takes 3 and 5. The count of 2^32 + 3 is cut to
	// INT32_MAX instead of wrapping to 3.
	const Wallet wallet = {
		{gale(4), 1}, {"RankedSeason01Tier01", 1}, {gale(1), 0}, {gale(2), 2}, {gale(9), 1}, {gale(3), (int64_t{1} << 32) + 3}};

	EXPECT_THAT(
		MedalKeys::GetTopXBossMedalsFromWallet(wallet, 2), ElementsAre(MedalCountData{3, 2}, MedalCountData{5, INT32_MAX}));
	// A limit above the number of medals held gives just those 3.
	EXPECT_EQ(MedalKeys::GetTopXBossMedalsFromWallet(wallet, 9).size(), 3);
	EXPECT_THAT(MedalKeys::GetTopXBossMedalsFromWallet(wallet, 0), IsEmpty());
}

} // namespace
