/*
 * Checks the bank from both ends: purchases go through the player object of the client, while
 * Held() reads and changes the wallets that the services keep. Most tests first put an exact
 * amount into a wallet, then buy, and compare what is left, what the reply lists and which reason
 * a refusal gives. Amounts are chosen so that only the rule under test can refuse. Prices and
 * limits are mostly read from the economy content, so most tests survive a change of price. The
 * last tests start services with one edited content file.
 */
#include "data/card_id.h"
#include "data/game_data.h"
#include "local_services/call.h"
#include "local_services/economy/economy_test.h"
#include "orvel/endpoints.h"
#include "settings/remote/bank_data.h"
#include "user/progress/gift_manager.h"
#include "user/wallets/xp_manager.h"
#include "vessa/api.h"

namespace {

using Reason = VessaPurchaseFailedReason;
using FromInbox = User::PlayerGiftManager::FromInbox;

// Adds purchases by product name to the economy fixture. Buy waits for the client's whole purchase
// and returns its result, failed or not, so callers have to look at success or at the reason.
class BankTest : public EconomyTest {
protected:
	VessaPurchaseResult Buy(const std::string& product, int quantity = 1)
	{
		return Await(player->TryPurchaseProduct(product, quantity));
	}

	void ExpectNoSale(const std::string& product, Reason reason, int quantity = 1)
	{
		const LogCapture log;
		// The purchase is handed over as a function and the reasons are compared as text, so a
		// mismatch names both reasons.
		ExpectRefusal([&] { return ToString(Buy(product, quantity).purchaseFailedReason); }, ToString(reason));
	}

	const Local::Prices& Prices() const { return Economy().content.prices; }
};

} // namespace

TEST_F(BankTest, ANewPlayerHasAWholeDeckLevelOneAndAPackOnceAndForGood)
{
	EXPECT_TRUE(Buy("Level_1").success);
	GiveStarterPacks();
	RestartServices();
	// The pack is refused after a restart too, so the record of the purchase has to outlive the
	// running services.
	ExpectNoSale("InitialPack", Reason::AppMaximumPurchaseLimit);

	// The whole wallet is compared, so a level or experience entry too many would also fail.
	EXPECT_EQ(Held().Read(kLevels), (Wallet{{kPlayerLevel, 1}, {"Harrow_Lvl", 1}, {kPlayerXp, 0}}));
	EXPECT_TRUE(player->IsHeroUnlocked(HeroId::Harrow));
	for (const StarterCardData& card : AllData::Get().startingData.harrowStarterDeck.cards)
		EXPECT_EQ(player->GetCardCount(card.cardId), card.cardCount);
	EXPECT_GT(Held().Amount(kCurrencies, "ClassicCardPack"), 0);
	// The starting tokens have to pay for crafting at least one uncommon card.
	EXPECT_GE(Held().Amount(kCurrencies, kUniversalToken), *Prices().crafting.Find(Rarity::UnCommon));
}

TEST_F(BankTest, TwoLostMatchesAndTheFirstDaysGiftsBuyASecondHero)
{
	constexpr int kXpOfALoss = 90;
	GiveStarterPacks();
	Get(account, "support/giftcode/redeem", {{"giftCode", "WELCOME"}});
	Get(account, "dailyRewards/claim");
	Buy("DailyAdReward");
	// Two losses give 180 points, which go straight into the wallet instead of through played
	// matches. Level-ups are then bought for as long as the points last.
	Held().Add(kLevels, kPlayerXp, 2 * kXpOfALoss);
	Await(player->PlayerXPManager->LevelUpPlayer(User::PlayerXPManager::Recursive::Yes));
	// The sale succeeds only if the code, the daily gift, the ad reward and the level-ups together
	// cover the price of a hero.
	EXPECT_TRUE(Buy("Hero_Solenne").success);
}

TEST_F(BankTest, CraftingTakesThePriceShownAndStopsAtTheLimitOfCopies)
{
	const CraftingCost cost = Await(BankData::GetCardCraftingCost(CardId::Puffling)).at(0);
	const std::string token = cost.currency->name;
	// Four times the price is enough for one copy more than the limit allows, so the later
	// refusals cannot come from a lack of tokens.
	Held().Add(kCurrencies, kUniversalToken, cost.cost * 4);

	// One token short of a single copy. With a price of 20 this converts 19 of 80.
	ASSERT_TRUE(Buy("Convert_" + token, cost.cost - 1).success);
	ExpectNoSale("CraftCard_Puffling", Reason::NotEnoughFunds);
	// Converts the rest: with a price of 20 that is 61, which makes 19 + 61 = 80 tokens and leaves
	// no universal ones.
	ASSERT_TRUE(Buy("Convert_" + token, cost.cost * 3 + 1).success);
	// The quantity counts against the limit as a whole: four copies are refused outright instead
	// of being cut down to three.
	ExpectNoSale("CraftCard_Puffling", Reason::AppMaximumPurchaseLimit, 4);
	EXPECT_EQ(Buy("CraftCard_Puffling", 3).rewards, (Wallets{{kCards, {{"Puffling", 3}}}, {kStats, {{"CraftCard:1", 3}}}}));
	ExpectNoSale("CraftCard_Puffling", Reason::AppMaximumPurchaseLimit);

	EXPECT_EQ(player->GetCardCount(CardId::Puffling), 3);
	// Three of the four prices are spent, so exactly one is left. The refused attempts have cost
	// nothing.
	EXPECT_EQ(Held().Read(kCurrencies), (Wallet{{token, cost.cost}, {kUniversalToken, 0}}));

	// Money for two, so that the second purchase can only fail because of the limit.
	Held().Add(kCurrencies, kDuziviRudid, *Prices().cosmetics.Find("PetCosmeticObject") * 2);
	ASSERT_TRUE(Buy("Cosmetic_PetOwlet").success);
	ExpectNoSale("Cosmetic_PetOwlet", Reason::AppMaximumPurchaseLimit);
}

TEST_F(BankTest, OnlyWhoeverHasWonALessonGetsItsProduct)
{
	std::set<std::string> free;
	for (const auto& [id, product] : Economy().content.products) {
		// Asks for everything that is on sale without a price, before any lesson is won. An empty
		// error means that the account got it.
		if (product.forSale && product.costs.empty() &&
			Ask(account, "bank/purchase/item", {{"accountHolder", account.id}, {"item", id}, {"quantity", 1}}).error.empty())
			free.insert(id);
	}
	for (const auto* lesson : GameData::Shipped().store.All<StarterCampaignLevelStepData>())
		EXPECT_FALSE(free.contains(lesson->bankId)) << lesson->name;
	// Without this check the loop above would also pass if every request had failed.
	EXPECT_TRUE(free.contains("InitialPack") && free.contains("MagicianReward2"));

	// The win opens the product, but for one purchase only.
	WinLesson(CampaignStepId::StarterCampaign1_Step1);
	EXPECT_TRUE(Buy("FirstLantern").success);
	ExpectNoSale("FirstLantern", Reason::AppMaximumPurchaseLimit);
}

TEST_F(BankTest, EachRefusalHasItsCode)
{
	// Pays for two heroes, so that the second Hero_Solenne below is refused for being owned and
	// not for lack of money.
	Held().Add(kCurrencies, kDuziviRudid, Prices().hero * 2);
	ASSERT_TRUE(Buy("Hero_Solenne").success);
	EXPECT_EQ(Coins(), Prices().hero);

	// Each case runs on the same account with the price of one hero left over. None of them may
	// succeed, or the later cases would meet other wallets.
	const std::tuple<std::string, int, Reason> cases[] = {
		{"Nothing", 1, Reason::PurchaseItemNotFound},
		{"Card_Puffling", 1, Reason::PurchaseItemNotFound},
		{"Hero_DreadPlimpArmouredCore", 1, Reason::PurchaseItemNotFound},
		{"Level_3", 1, Reason::PurchaseItemNotFound},
		{"DeckSlot", -1, Reason::AppInvalidQuantity},
		{"DeckSlot", INT32_MAX, Reason::AppInvalidQuantity},
		{"DailyAdReward", 2, Reason::AppInvalidQuantity},
		{"Hero_Solenne", 1, Reason::AppMaximumPurchaseLimit},
		{"LevelSolenne_1", 1, Reason::AppMaximumPurchaseLimit},
		{"DailyChallengeReward", 1, Reason::NotEnoughFunds},
		{"DailyBossBattleReward", 1, Reason::NotEnoughFunds},
	};
	for (const auto& [product, quantity, reason] : cases) {
		SCOPED_TRACE(product);
		ExpectNoSale(product, reason, quantity);
	}
}

TEST_F(BankTest, NobodyPaysMoreThanTheyWereShown)
{
	const int price = Prices().hero;
	Held().Add(kCurrencies, kDuziviRudid, price);
	// The last argument is the price that the player was shown, which may differ from the price
	// that the bank asks.
	const auto buyAt = [&](int shown) {
		const LogCapture log;
		return Await(player->TryPurchaseProduct("Hero_Solenne", 1, {}, shown)).purchaseFailedReason;
	};
	// Shown one less than the real price, the player would pay more than expected, so the sale is
	// refused.
	ExpectRefusal([&] { return ToString(buyAt(price - 1)); }, "AppInvalidPip");
	// Shown 50 too much, the player still gets the hero at the real price. The wallet holds
	// exactly that price, so charging the shown one could not work.
	EXPECT_EQ(buyAt(price + 50), Reason::None);
	EXPECT_EQ(Coins(), 0);
}

TEST_F(BankTest, LevelsAreBoughtOneAfterAnotherUpToTheCaps)
{
	GiveStarterPacks();
	// Points far beyond what the levels cost, so that only the caps end the climb.
	Held().Add(kLevels, kPlayerXp, 1'000'000);
	Held().Add(kLevels, HeroXp(HeroId::Harrow), 1'000'000);
	// The points were added on the side of the services, so the client's wallet caches are renewed
	// before it starts to level.
	Await(player->RefreshWalletCaches());
	Await(player->PlayerXPManager->LevelUpPlayer(User::PlayerXPManager::Recursive::Yes));
	Await(player->PlayerXPManager->LevelUpHero(HeroId::Harrow, User::PlayerXPManager::Recursive::Yes));

	int64_t spent = 0;
	// Level 1 came with the starter packs, so the costs are summed from level 2 up to and
	// including the cap. Whatever was not needed has to remain in the wallet.
	for (int level = 2; level <= kPlayerLevelCap; ++level)
		spent += Await(BankData::GetPlayerLevelXpCost(level));
	EXPECT_EQ(Held().Amount(kLevels, kPlayerXp), 1'000'000 - spent);
	EXPECT_EQ(player->PlayerXPManager->GetPlayerLevel(), kPlayerLevelCap);
	EXPECT_EQ(Held().Amount(kLevels, HeroLevel(HeroId::Harrow)), kHeroLevelCap);
	EXPECT_EQ(Held().Amount(kCosmetics, "AltHarrowHeroCard01"), 1);
}

TEST_F(BankTest, TheDailyGiftComesOnceInAStoreDayWhateverTheClockDoes)
{
	// Takes the first moment of a store day, five days ahead, with the store's own offset from
	// UTC. That way 23 hours later is surely the same store day.
	const DateTime morning = Local::StartOfDay(Local::DayOf(Now()) + 5, Settings().DailyStore->DailyUtcOffset);
	GoTo(morning);
	EXPECT_TRUE(Buy("DailyAdReward").success);
	// One moment is later on the same day and the other two days before the purchase. Turning the
	// clock back must not earn a second gift.
	for (const DateTime time : {morning + 23h, morning - days(2)}) {
		GoTo(time);
		ExpectNoSale("DailyAdReward", Reason::PurchaseTooSoon);
	}
	// Exactly one day after the first purchase the next store day has begun, and the gift is there
	// again.
	GoTo(morning + days(1));
	EXPECT_TRUE(Buy("DailyAdReward").success);
}

TEST_F(BankTest, WhatAPlayerHasEnoughOfIsHeldBackAndPaidFor)
{
	Held().Set(kHeroes, "Pyralis", 1);
	Held().Set(kLevels, HeroLevel(HeroId::Pyralis), 4);
	const auto& decks = AllData::Get().deckData.defaultDecks;
	// Any card of the default deck will do. Its number of copies decides how many the player must
	// hold beforehand.
	const auto& [cardId, copies] = *std::ranges::find(decks, HeroId::Pyralis, &StarterDeckData::heroId)->cards.begin();
	const std::string card(ToString(cardId));
	// Held and new copies make four together, one above the limit of three. If the deck has two,
	// the player holds 4 - 2 = 2, gets one more and has one to spare.
	Held().Set(kCards, card, 4 - copies);

	WinLesson(CampaignStepId::StarterCampaign2_Step7);
	const VessaPurchaseResult result = Buy("PyralisStarter");
	// The shared rewards list what was held back: the one spare copy and the hero that the player
	// already had.
	EXPECT_EQ(*result.sharedRewards.Find(kCards), (Wallet{{card, 1}}));
	EXPECT_EQ(*result.sharedRewards.Find(kHeroes), (Wallet{{"Pyralis", 1}}));
	EXPECT_EQ(player->GetCardCount(cardId), 3);
	// The hero keeps level 4, so the pack does not set an advanced hero back.
	EXPECT_EQ(Held().Amount(kLevels, HeroLevel(HeroId::Pyralis)), 4);
	// A hero held already is paid for with half its price, and a spare card with universal tokens.
	const int64_t coins = Prices().hero / 2;
	const int64_t tokens = Await(BankData::GetProductOverUTReward("Card_" + card));
	EXPECT_EQ(Held().Read(kCurrencies), (Wallet{{kDuziviRudid, coins}, {kUniversalToken, tokens}}));
	// The payment is also part of the ordinary rewards, so the reply accounts for everything that
	// the wallet gained.
	EXPECT_EQ(*result.rewards.Find(kCurrencies), (Wallet{{kUniversalToken, tokens}, {kDuziviRudid, coins}}));
}

TEST_F(BankTest, AGrantUnpacksDrawsAndStopsAtTheLimits)
{
	const int64_t limit = *Economy().content.LimitOf(kCurrencies, kDuziviRudid);
	Local::AccountWallets wallets = Held();
	// Leaves room for just 5 coins and, in the next line, for 1 token, so that both gifts below
	// have to be cut.
	wallets.Set(kCurrencies, kDuziviRudid, limit - 5);
	wallets.Set(kCurrencies, "MagicToken", INT32_MAX - 1);
	wallets.Set(kStats, "WinGame", INT64_MAX - 1);
	// A plain sum would overflow 64 bits. The amount has to stop at INT64_MAX instead.
	wallets.Add(kStats, "WinGame", INT64_MAX);

	// The grant names products, cards and a random draw, which the bank has to resolve into wallet
	// items. The huge count also shows that a product is not unpacked into a sum that overflows.
	Local::Granted granted = Services().Get<Local::Bank>().Grant(wallets,
		{{"BankPurchaseItem", {{"DailyAdReward", INT64_MAX}, {"Convert_MagicToken", 7}}}, {"BankCards", {{"Card_Puffling", 5}}},
			{"RandomRewards", {{"RandomRareCard", 1}}}});
	// Of five copies three fit under the limit, so two are paid for.
	const int64_t paidForSpares = 2 * Await(BankData::GetProductOverUTReward("Card_Puffling"));
	// The rewards hold what has really arrived: 5 coins and 1 token, not the amounts that were
	// asked for.
	EXPECT_EQ(granted.rewards[kCurrencies], (Wallet{{kDuziviRudid, 5}, {"MagicToken", 1}, {kUniversalToken, paidForSpares}}));
	EXPECT_EQ(granted.spares, (Wallets{{kCards, {{"Puffling", 2}}}}));
	EXPECT_EQ(wallets.Amount(kStats, "WinGame"), INT64_MAX);

	// One entry is Puffling and the other is the drawn card, which is the last. The assertion has
	// to come first because the next line reads from the end.
	ASSERT_EQ(granted.rewards[kCards].size(), 2);
	const std::string drawn = (granted.rewards[kCards].end() - 1)->first;
	EXPECT_EQ(AllData::Get().allCardsData.allCards.Find(drawn)->cardRarity, Rarity::Rare);
}

TEST_F(BankTest, WhatAnOlderCopyOfTheDatabaseDoesNotKnowAsPaidCanBeClaimedAgain)
{
	constexpr CampaignId kCampaign = CampaignId::Campaign1;
	const auto claimAll = [&] {
		for (const CampaignStepId step : {CampaignStepId::StarterCampaign1_Step1, CampaignStepId::StarterCampaign1_Step2}) {
			WinLesson(step);
			const auto& lesson = *AllData::Get().allCampaignData.GetCampaignById(kCampaign)->GetCampaignStepData(step);
			// The bank pays exactly when the client has not marked the step as claimed. The mark
			// is only set afterwards, in the next line.
			EXPECT_EQ(Buy(lesson.bankId).success, !player->HasClaimedAdventureReward(kCampaign, step)) << lesson.bankId;
			player->ClaimRewardStep(kCampaign, step);
		}
	};
	claimAll();
	Buy("DailyAdReward");
	player->SetHasClaimedDailyAdWatch(true);
	Await(player->RefreshWalletCaches());
	// The bank knows of every claim so far, so nothing may be taken back.
	player->TakeBackUnpaidClaims();
	EXPECT_TRUE(player->HasClaimedAdventureReward(kCampaign, CampaignStepId::StarterCampaign1_Step1));
	EXPECT_TRUE(player->HasClaimedDailyAdWatch());

	// Imitates a database that was put back from an older copy. The first step and its product
	// stay on record, while the second step and the ad reward are forgotten.
	Services().database.Run("DELETE FROM claims WHERE period NOT LIKE '%Step1' AND period != 'FirstLantern'");
	// The caches are renewed first, because the client would otherwise judge its claims by what
	// the bank knew before the loss.
	Await(player->RefreshWalletCaches());
	player->TakeBackUnpaidClaims();
	EXPECT_TRUE(player->HasClaimedAdventureReward(kCampaign, CampaignStepId::StarterCampaign1_Step1));
	// Only what the bank has forgotten is opened again. The first step stays claimed, or it could
	// be paid twice.
	EXPECT_FALSE(player->HasClaimedAdventureReward(kCampaign, CampaignStepId::StarterCampaign1_Step2));
	EXPECT_FALSE(player->HasClaimedDailyAdWatch());
}

TEST_F(BankTest, WhateverTheBankHasPaidStaysClaimed)
{
	const LogCapture log;
	PlayerSaveData& save = player->Data();
	// Stands for a new start of the client: fetch what the bank knows, then drop the claims that
	// it does not confirm.
	const auto restart = [&] {
		Await(player->RefreshWalletCaches());
		player->TakeBackUnpaidClaims();
	};
	const auto& campaigns = AllData::Get().allCampaignData.allCampaigns;
	for (const CampaignData* campaign : campaigns) {
		for (const CampaignStepData* step : campaign->campaignSteps) {
			WinLesson(step->campaignStepId);
			// Steps without a product are claimed without a purchase. They must survive the
			// restart too, although the bank has no sale to show for them.
			if (!step->bankId.empty())
				Buy(step->bankId);
			player->ClaimRewardStep(campaign->campaignId, step->campaignStepId);
		}
	}
	const auto decks = GameData::Shipped().store.All<PlayableDeckData>();
	for (const PlayableDeckData* deck : decks) {
		// Each deck's reward is paid for with a claim item of its own, so one is put into the
		// wallet before the purchase.
		Held().Add(kCurrencies, WalletKeys::kBattlegroundClaimPrefix + deck->rewardBankId, 1);
		EXPECT_TRUE(Buy(WalletKeys::kBattlegroundRewardPrefix + deck->rewardBankId).success);
		save.lancersBattlegroundSaveData.ClaimDeck(deck->uniqueId);
	}
	restart();
	for (const CampaignData* campaign : campaigns) {
		for (const CampaignStepData* step : campaign->campaignSteps)
			EXPECT_TRUE(player->HasClaimedAdventureReward(campaign->campaignId, step->campaignStepId)) << step->bankId;
	}
	EXPECT_EQ(save.lancersBattlegroundSaveData.claimedWonDecks.size(), decks.size());

	// A gift of a day that only a wrong clock had reached counts as today's.
	const DateTime today = Now();
	for (const DateTime clock : {today, today + std::chrono::days(400)}) {
		GoTo(clock);
		const Orvel::DailyRewardsClaimResponse reply = Await(Orvel::DAILY_REWARDS_Claim(*player));
		// The reply is written into the save by hand, as this test calls the endpoint directly.
		save.dailyRewardSaveData = {reply.NextClaimTime, reply.CurrentRewardIndex};
		// The clock goes back before the restart, so in the second round the save holds a claim
		// from 400 days ahead.
		GoTo(today);
		StepFrames(1);
		restart();
		EXPECT_EQ(save.dailyRewardSaveData.nextDailyRewardClaim, reply.NextClaimTime);
	}
}

TEST_F(BankTest, OfOthersOnlyTheRankCanBeRead)
{
	Held().Set("RankSeason", "Tier", 2);
	const auto api = MakeApi(SignUp("Other"));
	EXPECT_EQ(Await(api->bank_GetWallet.Call(account.id, "RankSeason")), (Wallet{{"Tier", 2}}));
	// The name of the computer player gives an empty wallet and no error.
	EXPECT_EQ(Await(api->bank_GetWallet.Call("NOVESSA_AIPlayer", "RankSeason")), Wallet());
	// Every other account may read the rank, but asking for the cards is refused with an
	// exception.
	EXPECT_THROW(Await(api->bank_GetWallet.Call(account.id, kCards)), Vessa::InvalidRequestException);
}

TEST_F(BankTest, TheWelcomeGiftWaitsInTheInboxUntilItIsRedeemed)
{
	User::PlayerGiftManager& gifts = *player->gifting;
	ASSERT_TRUE(Await(gifts.CheckAndRecieve()));
	// The next line reads the first code, so the test has to stop here if the inbox is empty.
	ASSERT_EQ(gifts.GetInboxCodes().size(), 1) << "a code without a message has to be typed";
	const std::string code = gifts.GetInboxCodes().begin()->second.code;

	Orvel::RewardTable shown;
	gifts.claimResults.Add([&](const auto&, const auto& rewards, const auto&) { shown = rewards; });
	EXPECT_TRUE(Await(gifts.ClaimCode(code, FromInbox::Yes)).IsSuccess());
	EXPECT_GT(Coins(), 0);
	// The wallet had no coins before, so the amount shown to the player must equal the whole
	// balance.
	EXPECT_EQ(shown[kCurrencies][kDuziviRudid], Coins());
	EXPECT_TRUE(Get(account, "pubsub/user/read", {{"channel", "inbox"}})["channel"]["messages"].empty());

	const TestAccount other = SignUp("Other");
	// Removing the message without redeeming it must also last: the next read may not put the gift
	// back.
	Get(other, "pubsub/user/remove", {{"message", code}});
	EXPECT_TRUE(Get(other, "pubsub/user/read", {{"channel", "inbox"}})["channel"]["messages"].empty());
}

TEST_F(BankTest, AGiftWhoseReplyWasLostIsShownAtTheNextAttempt)
{
	Orvel::RewardTable shown;
	player->gifting->claimResults.Add([&](const auto&, const auto& rewards, const auto&) { shown = rewards; });
	const auto claim = [&] {
		const LogCapture log;
		return Await(player->gifting->ClaimCode("WELCOME", FromInbox::No));
	};
	// The request still arrives and the gift is paid, but the client never hears of it and so
	// reports a failure.
	wire->LoseReplies("support/giftcode/redeem");
	EXPECT_FALSE(claim().IsSuccess());
	EXPECT_TRUE(shown.empty());
	wire->Mend();
	EXPECT_TRUE(claim().IsSuccess());
	// The second attempt shows the gift that was already paid. Had it been paid twice, the balance
	// would be double the amount shown.
	EXPECT_EQ(shown[kCurrencies][kDuziviRudid], Coins());
	// Once a reply has got through, a further attempt is told that the code was used before.
	EXPECT_TRUE(claim().WasRedeemedBefore);
}

TEST(Creators, AreKnownByTheirCodesInAnyCaseAndOfferedOnlyWhileThereAreAny)
{
	// Replaces a piece of the shipped file by the same piece with one creator added, so the rest
	// of the file stays as it is.
	EditedServices services({{"creators.json", R"("Creators": {)", R"("Creators": {"QUAYSIDE": "Quayside Cards")"}});
	const auto api = TestServices::MakeApi(services.account);
	const auto isValid = [&](const char* code) { return Finish(api->payment_NexusCreator.Call(code)); };
	EXPECT_TRUE(isValid("QuaySide"));
	// The display name is no code. Only the key is, whatever its case.
	EXPECT_FALSE(isValid("Quayside Cards"));
	const std::string& document = services.Services().Get<Local::Economy>().SettingsDocument(Clock::UtcNow());
	// Creators are switched on in the served settings because there is one now. The shipped
	// content has none, and there they are off.
	EXPECT_TRUE(Sku::Parse(document)->settings.nexus.isEnabled);
	EXPECT_FALSE(Local::EconomyContent::Shipped().settings.settings.nexus.isEnabled);
}

TEST(GiftCodes, WorkOnceUntilTheyExpireAndCannotBeGuessedQuickly)
{
	EditedServices services({{"inbox.json", R"("FAIRWINDS": {)", R"("FAIRWINDS": {"lastDay": "2026-03-14", )"}});
	const auto redeem = [&](const TestAccount& account, const char* code) {
		return services.Ask(account, "support/giftcode/redeem", {{"giftCode", code}}).error;
	};
	services.PassTime(23h);
	// Case and hyphens in a typed code do not matter.
	EXPECT_EQ(redeem(services.account, "fair-Winds"), "");
	EXPECT_EQ(redeem(services.account, "FAIRWINDS"), "ERR_GIFTING_ALREADYCONSUMED");
	EXPECT_EQ(services.held.Amount(kCurrencies, "ClassicCardPack"), 1);
	services.PassTime(1h);
	// The code still worked after 23 hours and has expired after 24, so the last day counts to its
	// end. A new account asks, because the first would be told that it has used the code.
	EXPECT_EQ(redeem(services.SignUp("Late"), "FAIRWINDS"), "ERR_GIFTING_EXPIRED");

	for (int guess = 0; guess < 10; ++guess)
		EXPECT_EQ(redeem(services.account, "GUESS"), "ERR_GIFTING_NOTVALID");
	// After ten wrong guesses even a valid code is refused, so a guesser cannot tell that it was
	// right.
	EXPECT_EQ(redeem(services.account, "WELCOME"), Local::kTooManyRequests);
}

TEST(Purchases, OneThatCouldNotBePaidForDoesNotCountTowardsItsLimit)
{
	// Turns the daily reward into one that can be bought once and costs a claim item, so that
	// funds and limit can fail separately.
	EditedServices services({{"products.json", R"("OncePerDay",)", R"("Once", "costs": {"Currencies": {"Claim_LB_Run": 1}},)"}});
	EXPECT_EQ(services.Buy("DailyAdReward").data["purchaseSuccess"], false);
	// One item pays for the purchase and the other is left over, so the last refusal must come
	// from the limit. Had the unpaid attempt counted, this purchase would already be refused.
	services.held.Set(kCurrencies, "Claim_LB_Run", 2);
	EXPECT_EQ(services.Buy("DailyAdReward").data["purchaseSuccess"], true);
	EXPECT_EQ(services.Buy("DailyAdReward").error, "ERR_BANK_APP_MAXIMUM_PURCHASE_LIMIT");
}
