/*
 * Drives the daily gift, film, quests, store, ranked season and card packs through the endpoints
 * the game calls, while the test moves the clock. Each test sets the player's wallets, claims or
 * buys, and compares the reply with the settings and with what the wallets then hold. Much of it
 * concerns clocks that jump: going back must not hand out anything twice, and a spell far in the
 * future must not block the player for longer than the day of the return. Where the services have
 * to notice a jump, a frame is stepped after it.
 */
#include "local_services/economy/economy_test.h"
#include "local_services/game_services/ranked_rewards.h"
#include "orvel/endpoints.h"
#include "settings/remote/bank_data.h"

using namespace Orvel;
using RankKeys = RankedSeasonSettings::WalletKeys;

namespace {

class DailyTest : public EconomyTest {
protected:
	// Asking draws a new stock when one is due, so a call can change what is stored.
	DailyStoreInfo Stock() { return Await(DAILYSTORE_Get(*player)).DailyStoreInfo.value(); }

	// Counts new cards and spare ones together. The reply is taken by value, so looking up wallets
	// with [] leaves the caller's reply alone.
	static int64_t CardsIn(ClaimResponseBase reply)
	{
		return Total(reply.Rewards.value()[kCards]) + Total(reply.ShardedRewards.value()[kCards]);
	}
};

} // namespace

TEST_F(DailyTest, RewardsGoRoundOneForEachDayOnWhichThePlayerComes)
{
	const int roundLength = std::ssize(Settings().DailyRewards->Rewards);
	// Runs one visit past the end to see the round begin again: with 7 rewards, visit 7 expects
	// index 0.
	for (int visit = 0; visit <= roundLength; ++visit) {
		const DailyRewardsClaimResponse reply = Await(DAILY_REWARDS_Claim(*player));
		ASSERT_TRUE(reply.Success() && reply.ShardedRewards) << visit;
		EXPECT_EQ(reply.CurrentRewardIndex, visit % roundLength);
		EXPECT_FALSE(reply.Rewards->empty());
		EXPECT_TRUE(reply.NextClaimTime > Now() && reply.NextClaimTime <= Now() + days(1));

		// One minute too early, and a clock set back. The next claim is at most a day away, so two
		// days before it lies at least a day before the claim just made.
		for (const DateTime tooEarly : {reply.NextClaimTime - 1min, reply.NextClaimTime - days(2)}) {
			GoTo(tooEarly);
			DailyRewardsClaimResponse refusal;
			ExpectRefusal([&] { return (refusal = Await(DAILY_REWARDS_Claim(*player))).Error; }, "NOTHING_TO_CLAIM");
			EXPECT_EQ(refusal.CurrentRewardIndex, reply.CurrentRewardIndex);
			EXPECT_EQ(refusal.NextClaimTime, reply.NextClaimTime);
		}
		// Comes 0, 1 or 2 days late in turn, since missed days must not restart or skip the round.
		GoTo(reply.NextClaimTime + days(visit % 3));
	}
}

TEST_F(DailyTest, AClockThatStoodFarAheadHoldsNothingUpAfterTheDayOnWhichItIsRightAgain)
{
	const LogCapture log;
	// Far enough that anything dated by the wrong clock would hold the player up for over a year.
	const DateTime today = Now(), farAhead = today + days(400);
	const auto claimsGift = [&] { return Await(DAILY_REWARDS_Claim(*player)).Success(); };
	const auto watchesFilm = [&] { return Await(player->TryPurchaseProduct("DailyAdReward", 1)).success; };
	const auto entersSeason = [&] {
		Local::AccountWallets held = Held();
		return Services().Get<Local::RankedRewards>().EnterSeason(held, Economy().calendar.SeasonAt(Now()));
	};
	const auto points = [&] { return Held().Amount(RankKeys::WalletId, RankKeys::Points); };
	EXPECT_TRUE(entersSeason());
	Held().Set(RankKeys::WalletId, RankKeys::Points, 7);
	GoTo(farAhead);
	EXPECT_TRUE(claimsGift() && watchesFilm() && entersSeason());
	EXPECT_EQ(points(), 0);
	// Stock and quests are drawn here so that both carry dates from the far future when the clock
	// goes back.
	Stock();
	const auto quest = [&] { return Await(QUESTS_Get(*player)).PlayerQuests.value().DailyQuests[0].Id; };
	quest();

	GoTo(today);
	StepFrames(1);
	EXPECT_TRUE(entersSeason());
	// The points from before the jump are back, not the 0 of the season far ahead.
	EXPECT_EQ(points(), 7);
	// The day of the return itself still gives nothing. Both are really tried, as || goes on to
	// the second only when the first fails.
	EXPECT_FALSE(claimsGift() || watchesFilm());
	EXPECT_LE(Stock().NextRefreshAt, today + days(1));
	EXPECT_FALSE(Await(QUESTS_Reroll(*player, quest())).Success());

	// From the next day on everything works again, 399 days before the date at which it was last
	// used.
	GoTo(today + days(1));
	EXPECT_TRUE(claimsGift() && watchesFilm() && entersSeason());
	EXPECT_GT(Stock().NextRefreshAt, today + days(1));
	EXPECT_TRUE(Await(QUESTS_Reroll(*player, quest())).Success());

	// This day had its gift and film during the first visit, so a second visit pays neither.
	GoTo(farAhead);
	const DailyRewardsClaimResponse refusal = Await(DAILY_REWARDS_Claim(*player));
	EXPECT_FALSE(refusal.Success() || watchesFilm());
	EXPECT_GT(refusal.NextClaimTime, Now());
}

TEST_F(DailyTest, AClockThatWasASeasonBehindTakesNoRankOrReward)
{
	const Local::Season season = Economy().calendar.SeasonAt(Now());
	GoTo(season.start);
	const auto points = [&] { return Held().Amount(RankKeys::WalletId, RankKeys::Points); };
	{
		Local::AccountWallets held = Held();
		ASSERT_TRUE(Services().Get<Local::RankedRewards>().EnterSeason(held, season));
		held.Set(RankKeys::WalletId, RankKeys::Points, 50);
		held.Set(RankKeys::WalletId, RankKeys::AvailableRewardTier, 50);
	}
	// What must come back unchanged each time the clock is right again.
	const auto standing = Held().Read(RankKeys::WalletId);
	// Shortly after the start, and at the very moment the season ends, when its reward can still
	// be claimed.
	for (const DateTime rightAgain : {season.start + 1min, season.next}) {
		// Three days before the start lies in another season, in which the player has no points.
		GoTo(season.start - days(3));
		StepFrames(1);
		EXPECT_EQ(points(), 0);
		GoTo(rightAgain);
		StepFrames(1);
		EXPECT_EQ(Held().Read(RankKeys::WalletId), standing);
	}
	EXPECT_TRUE(Await(RANKED_ClaimRewards(*player, season.id)).Success());
}

TEST_F(DailyTest, EachSlotOfTheStoreSellsOnceAtItsPrice)
{
	const DailyStoreSettings& settings = *Settings().DailyStore;
	const DailyStoreInfo stock = Stock();
	for (int slot = 0; slot < 3; ++slot) {
		const auto buyCards = [&] { return Await(DAILYSTORE_ClaimCard(*player, static_cast<ZuvCardRarity>(slot))); };
		const auto buyTokens = [&] { return Await(DAILYSTORE_ClaimToken(*player, slot)); };

		// One short of the price of the cards. With prices of 100 and 40 the player has 99, then
		// gets 41 and pays with 140 for both.
		Held().Set(kCurrencies, kDuziviRudid, settings.CardsDuziviRudidCosts()->at(slot) - 1);
		ExpectRefusal([&] { return buyCards().Error; }, "NOT_ENOUGH_MM");
		Held().Add(kCurrencies, kDuziviRudid, 1 + settings.TokensDuziviRudidCosts()->at(slot));

		const DailyStoreClaimResponse cards = buyCards();
		int32_t size = 0;
		for (const auto& entry : settings.CardPackContents[slot])
			size += entry.second;
		EXPECT_EQ(CardsIn(cards), size);
		EXPECT_FALSE(cards.DailyStoreInfo->CardSlotsAvailable[slot]);
		EXPECT_TRUE(cards.DailyStoreInfo->TokenSlotsAvailable[slot]);
		// Compared with the stock read before the loop: buying from one slot must not change what
		// the others offer.
		EXPECT_EQ(buyTokens().Rewards, (Wallets{{kCurrencies, {{stock.DailyTokenNames[slot], settings.TokenRewards[slot]}}}}));
		// Nothing left over shows that both prices were charged exactly.
		EXPECT_EQ(Coins(), 0);

		Held().Set(kCurrencies, kDuziviRudid, 5000);
		ExpectRefusal([&] { return buyCards().Error; }, "ALREADY_CLAIMED");
		ExpectRefusal([&] { return buyTokens().Error; }, "ALREADY_CLAIMED");
	}
}

TEST_F(DailyTest, TheStoreIsRestockedByOneRerollAndByTheNextDayButNotByAClockSetBack)
{
	Held().Set(kCurrencies, kDuziviRudid, 5000);
	// Really buys when it can, so each success uses up the slot until the next restocking.
	const auto canBuy = [&] { return Await(DAILYSTORE_ClaimToken(*player, 0)).Success(); };
	EXPECT_TRUE(canBuy());
	EXPECT_EQ(Await(DAILYSTORE_Reroll(*player)).DailyStoreInfo->ReRollCount, 1);
	EXPECT_TRUE(canBuy());

	const DailyStoreInfo stock = Stock();
	// Just before the refresh and with the clock set back, the stock must stay the same to the
	// letter, with its sold slot and spent reroll.
	for (const DateTime time : {stock.NextRefreshAt - 1min, stock.NextRefreshAt - days(3)}) {
		GoTo(time);
		EXPECT_EQ(ToJsonText(Stock()), ToJsonText(stock));
		EXPECT_FALSE(canBuy());
		EXPECT_FALSE(Await(DAILYSTORE_Reroll(*player)).Success());
	}
	GoTo(stock.NextRefreshAt);
	EXPECT_EQ(Stock().NextRefreshAt, stock.NextRefreshAt + days(1));
	EXPECT_EQ(Stock().ReRollCount, 0);
	EXPECT_TRUE(canBuy());
}

TEST_F(DailyTest, TheStoreSellsOnlyWhatThePlayerWasShown)
{
	Held().Set(kCurrencies, kDuziviRudid, 5000);
	const int price = Settings().DailyStore->TokensDuziviRudidCosts()->at(0);

	// Each of these claims draws a stock, and its refusal undoes that.
	for (int attempt = 0; attempt < 50; ++attempt)
		ExpectRefusal([&] { return Await(DAILYSTORE_ClaimToken(*player, 0, price, "MagicToken")).Error; }, "OFFER_CHANGED");

	// This stock has been shown and is kept, so from here on only a wrong token or too low a price
	// is refused.
	const std::string token = Stock().DailyTokenNames[0];
	ExpectRefusal([&] { return Await(DAILYSTORE_ClaimToken(*player, 0, price, "Yesterday's")).Error; }, "OFFER_CHANGED");
	ExpectRefusal([&] { return Await(DAILYSTORE_ClaimToken(*player, 0, price - 1, token)).Error; }, "OFFER_CHANGED");
	EXPECT_TRUE(Await(DAILYSTORE_ClaimToken(*player, 0, price, token)).Success());
	// Having paid for the token, the player holds less than 5000, so the card must cost less than
	// the figure passed: a higher one is accepted.
	EXPECT_TRUE(Await(DAILYSTORE_ClaimCard(*player, ZuvCardRarity::Common, 5000)).Success());
}

TEST_F(DailyTest, APackAlwaysHoldsFiveCardsAndSpareOnesPayWhatTheCatalogueSays)
{
	constexpr int kPacks = 40;
	Held().Set(kCurrencies, "ClassicCardPack", kPacks);
	int64_t promised = 0;
	for (int opened = 0; opened < kPacks; ++opened) {
		OpenCardPackResponse reply = Await(CARDPACK_Open(*player, "ClassicCardPack"));
		ASSERT_EQ(CardsIn(reply), 5);
		// A spare card is paid in tokens instead: two spare copies of a card worth 5 would promise
		// 10.
		for (const auto& [card, count] : (*reply.ShardedRewards)[kCards])
			promised += count * Await(BankData::GetProductOverUTReward("Card_" + card));
		EXPECT_EQ((*reply.NewBalances)[kCurrencies], Held().Read(kCurrencies));
	}
	// Without a single spare card in 40 packs, the comparison below would hold for 0 and prove
	// nothing.
	EXPECT_GT(promised, 0);
	EXPECT_EQ(Held().Amount(kCurrencies, kUniversalToken), promised);
	for (const auto& [card, count] : Held().Read(kCards))
		EXPECT_LE(count, AllData::Get().allCardsData.allCards.Find(card)->MaxOwneable()) << card;

	// The packs are used up, while the token is a currency the player does hold; having some does
	// not make it a pack.
	for (const char* pack : {"ClassicCardPack", kUniversalToken})
		ExpectRefusal([&] { return Await(CARDPACK_Open(*player, pack)).Error; }, "NOT_ENOUGH_CARD_PACKS");
}

TEST_F(DailyTest, WhatAPackHoldsFollowsFromNothingDrawnBefore)
{
	Held().Set(kCurrencies, "ClassicCardPack", 2);
	const auto open = [&] {
		// The same seed and fresh services before each pack would repeat any draw that depended on
		// the global generator or on a fixed start.
		SeedGlobalRandom(1);
		RestartServices();
		const OpenCardPackResponse reply = Await(CARDPACK_Open(*player, "ClassicCardPack"));
		return ToJsonText(*reply.Rewards);
	};
	EXPECT_NE(open(), open());
}
