/*
 * Checks purchases and crate openings from the request to the wallets, the failure reason and the
 * log. The test wire can refuse, fail or hold a request, or lose just the reply. That last case
 * gets the most care: the services have done the work but the player does not know, so a later
 * request or refresh has to make up for it without paying or opening twice. Purchases also wait
 * for one another, which the tests see by counting requests.
 */
#include "orvel/endpoints.h"
#include "support/player/wallet_test.h"
#include "user/wallets/currency_manager.h"
#include "user/wallets/stats_manager.h"

#include <gmock/gmock.h>

using testing::ElementsAre;
using testing::StartsWith;

namespace {

using Purchase = WalletTest;
using enum VessaPurchaseFailedReason;

constexpr const char* kPath = "bank/purchase/item";
constexpr const char* kCatalogue = "storage/static/appdocs/21/appdocs/bank_purchasable_items";

TEST_F(Purchase, FillsTheWalletsAndTellsWhatWasGranted)
{
	const VessaPurchaseResult result = Await(player->TryPurchaseProduct("InitialPack", 1));
	ASSERT_TRUE(result.success);
	EXPECT_EQ(result.purchaseFailedReason, None);
	EXPECT_TRUE(player->IsHeroUnlocked(HeroId::Harrow));

	// The player's counts must equal the granted copies, so a grant that was missed or added twice
	// would show here.
	ASSERT_TRUE(result.rewards.contains("Cards"));
	for (const auto& [card, copies] : *result.rewards.Find("Cards"))
		EXPECT_EQ(player->GetCardCount(ParseEnum<CardId>(card).value()), copies) << card;
	// A wallet may be named here, but nothing may have been held back from it.
	for (const auto& [wallet, items] : result.sharedRewards)
		EXPECT_TRUE(items.empty()) << wallet;
}

TEST_F(Purchase, TellsWhatTheBankHeldBack)
{
	wire->Answer(kCatalogue, {.status = 200, .body = R"({"items": {"Box": {"rewards": [
		{"wallet": "Cards", "reward": {"A": 3, "B": 1, "C": 1}}, {"wallet": "Heroes", "reward": {"Lunet": 1}}]}}})"});
	// What was offered less what was granted: A is 3 - 1 = 2, C and Lunet were not granted at all
	// and stay at 1. Of B more was granted than offered, so it is left out instead of counting as
	// -1.
	EXPECT_EQ(Await(ZuvPlayer::GetSharedRewards("Box", {{"Cards", {{"A", 1}, {"B", 2}}}})),
		(Vessa::Wallets{{"Cards", {{"A", 2}, {"C", 1}}}, {"Heroes", {{"Lunet", 1}}}}));
}

TEST_F(Purchase, ThatWasPaidSucceedsWithoutTheCatalogue)
{
	// The purchase itself has gone through by the time the catalogue is missed, so it must not be
	// reported as failed. Only sharedRewards stays empty.
	wire->Fail(kCatalogue);
	const LogCapture log;
	const VessaPurchaseResult result = Await(player->TryPurchaseProduct("InitialPack", 1));
	EXPECT_TRUE(result.success && !result.rewards.empty() && result.sharedRewards.empty());
	EXPECT_EQ(log.Count("Error after purchasing product 'InitialPack'! "), 1);
}

TEST_F(Purchase, EachFailureHasItsReason)
{
	// Mends the wire after each purchase, so a failure set up before a call holds for that call
	// alone.
	const auto reasonFor = [&](const std::string& product) {
		const VessaPurchaseResult result = Await(player->TryPurchaseProduct(product, 1));
		EXPECT_TRUE(!result.success && result.rewards.empty());
		wire->Mend();
		return result.purchaseFailedReason;
	};
	const LogCapture log;
	EXPECT_EQ(reasonFor("Moon"), PurchaseItemNotFound);
	EXPECT_EQ(reasonFor("DeckSlot"), NotEnoughFunds);
	// Read before the later failures add their own messages. An unknown product is logged with the
	// code from the services, a lack of funds with a text of its own.
	EXPECT_THAT(log.Messages(LogSeverity::Error),
		ElementsAre(StartsWith("Error purchasing product 'Moon'! ERR_BANK_PURCHASE_ITEM_NOT_FOUND | "),
			"Purchase failed! Not enough currency to buy 'DeckSlot'?"));

	wire->Fail(kPath);
	EXPECT_EQ(reasonFor("InitialPack"), NetworkException);
	// A reply did arrive but cannot be read, which is a different reason from no reply.
	wire->Answer(kPath, {.status = 200, .body = "nonsense"});
	EXPECT_EQ(reasonFor("InitialPack"), InvalidResponseException);

	// Codes are compared by case: the lower-case twin of the first one ends as UnknownError.
	const std::pair<const char*, VessaPurchaseFailedReason> refusals[] = {{"ERR_BANK_PURCHASE_TOO_SOON", PurchaseTooSoon},
		{"err_bank_purchase_too_soon", UnknownError}, {"ERR_BANK_APP_MAXIMUM_PURCHASE_LIMIT", AppMaximumPurchaseLimit},
		{"ERR_API_IS_NOT_AVAILABLE", ApiUnavailableException}, {"ERR_SESSION_INVALID", InvalidSessionException}};
	for (const auto& [code, reason] : refusals) {
		wire->Refuse(kPath, code);
		EXPECT_EQ(reasonFor("InitialPack"), reason) << code;
	}
	// Of all the failures above, only ERR_SESSION_INVALID may tell the game that its session is
	// over.
	EXPECT_EQ(game->invalidSessions, 1);
}

TEST_F(Purchase, RequestsGoOutOneAtATime)
{
	const LogCapture log;
	wire->Hold(kPath);
	std::vector<Task<VessaPurchaseResult>> purchases;
	for (const char* product : {"Moon", "InitialPack", "AdventurePack"})
		purchases.push_back(player->TryPurchaseProduct(product, 1));
	// Three purchases wait, yet each round sees just one more request. Release lets the current
	// one finish, and the new Hold catches the next. The first, for "Moon", fails and must not
	// block the two behind it.
	for (int sent = 1; sent <= 3; ++sent) {
		StepFor(1s);
		EXPECT_EQ(wire->CountOf(kPath), sent);
		wire->Release();
		wire->Hold(kPath);
	}
	EXPECT_TRUE(Await(purchases[1]).success && Await(purchases[2]).success);
}

TEST_F(Purchase, AFeatIsAwardedOnceAndRememberedUntilThen)
{
	wire->Fail(kPath);
	{
		const LogCapture log;
		Await(player->CheckAndAwardAddedToDeckFeat());
	}
	// The award failed, so its flag has to be in the save to outlive the restart.
	Restart();
	EXPECT_TRUE(player->Data().isPendingChangeOfPaceFeat);

	wire->Mend();
	// Counted from here, because the failed award has already used the same path.
	const int asked = wire->CountOf(kPath);
	// Two calls at once and one afterwards must lead to a single request.
	Await(WhenAll({player->CheckAndAwardAddedToDeckFeat(), player->CheckAndAwardAddedToDeckFeat()}));
	Await(player->CheckAndAwardAddedToDeckFeat());
	EXPECT_EQ(wire->CountOf(kPath), asked + 1);
	EXPECT_FALSE(player->Data().isPendingChangeOfPaceFeat);
	EXPECT_EQ(player->PlayerStatsManager->GetCachedStat(StatType::AddACardToDeck), 1);

	Await(player->CheckAndAwardNoAdditivesNecessaryTask());
	EXPECT_EQ(player->PlayerStatsManager->GetCachedStat(StatType::LBWinWithoutPotion), 1);
}

// The second reading is the one that tells of it.
TEST_F(Purchase, IsNotGivenUpForOneLostRequestMore)
{
	const LogCapture log;
	// Enough for exactly three slots at 100 each. Were a round charged twice, a later one would
	// lack the funds.
	Give("Currencies", {{"DuziviRudid", 300}});
	Give("Misc", {{"DeckSlot", 4}});
	const auto slots = [](const ZuvPlayer& buyer) { return buyer.GetDeckCounts(ZuvPlayer::DeckFilter::All).slots; };
	wire->LoseReplies(kPath);
	// Each pair names a path and which of its calls gets no answer: the first or the second
	// reading of the balances, or the first purchase.
	for (const auto& [path, lost] : {std::pair("bank/balances", 1), {kPath, 1}, {"bank/balances", 2}}) {
		// The counter lives in the mutable lambda and starts at 0 in each round. Returning nullopt
		// lets a call through as usual.
		wire->intercept = [path, lost, sent = 0](const TestWire::Call& call) mutable -> std::optional<WebResponse> {
			if (call.path != path || ++sent != lost)
				return std::nullopt;
			return WebResponse::NoReply("no route");
		};
		// Hands over a way to read the slots and their number before the purchase. As the purchase
		// replies are lost, a grown number is what proves that it went through.
		EXPECT_TRUE(Await(player->Buy({"DeckSlot", 100}, {slots, slots(*player)})).success) << path << lost;
	}
}

// By then the services have forgotten it, and would take it for another.
TEST_F(Purchase, IsNotSentAgainAfterTheDeviceHasSlept)
{
	const LogCapture log;
	wire->LoseReplies(kPath);
	// Six minutes pass while the purchase is on its way; the request then goes on to the services
	// as usual.
	wire->intercept = [](const TestWire::Call& call) -> std::optional<WebResponse> {
		if (call.path == kPath)
			PassTime(6min);
		return std::nullopt;
	};
	EXPECT_EQ(Await(player->TryPurchaseProduct("InitialPack", 1)).purchaseFailedReason, NetworkException);
	EXPECT_EQ(wire->CountOf(kPath), 1);
}

// From the new session, the services would take it for another.
TEST_F(Purchase, ACrateWhoseReplyWasLostIsShownAfterAnotherLogInToo)
{
	constexpr const char* kCrate = "ClassicCardPack";
	Give("Currencies", {{kCrate, 2}});
	wire->LoseReplies("cardPack/open");
	EXPECT_THROW(Await(Orvel::CARDPACK_Open(*player, kCrate)), Vessa::NetworkException);
	wire->Mend();
	LogOut();
	SignIn(account);

	EXPECT_TRUE(Await(Orvel::CARDPACK_Open(*player, kCrate)).Success());
	Await(player->RefreshWalletCaches());
	// One of the two crates is left: the second call showed the crate that was already open
	// instead of opening another.
	EXPECT_EQ(player->PlayerCurrencyManager->GetCurrency(kCrate), 1);
}

TEST_F(Purchase, AReplyThatComesLateTakesNothingBack)
{
	Give("Currencies", {{"ClassicCardPack", 1}, {"DuziviRudid", 100}});
	const auto open = [&] { return player->Collect(Orvel::CARDPACK_Open(*player, "ClassicCardPack")); };
	wire->LoseReplies("cardPack/open");
	EXPECT_THROW(Await(open()), Vessa::NetworkException);
	wire->Mend();
	EXPECT_TRUE(Await(player->TryPurchaseProduct("DeckSlot", 1)).success);

	// This makes up for the reply lost before the deck slot was bought, when the player still had
	// 100. A balance from that time must not bring the spent 100 back.
	EXPECT_TRUE(Await(open()).Success());
	EXPECT_EQ(player->PlayerCurrencyManager->GetCurrency("DuziviRudid"), 0);
}

// The bank would refuse it a second time, with an error in the log.
TEST_F(Purchase, AFeatWhoseReplyWasLostIsNotAskedForAgain)
{
	wire->LoseReplies(kPath);
	{
		const LogCapture log;
		Await(player->CheckAndAwardAddedToDeckFeat());
	}
	// The feat has been granted, but without the reply the player cannot know it, so the flag
	// stays.
	EXPECT_TRUE(player->Data().isPendingChangeOfPaceFeat);

	wire->Mend();
	const int asked = wire->CountOf(kPath);
	Await(player->CheckAndAwardAddedToDeckFeat());
	// The feat is recognised as already given, so the flag is cleared without another request.
	EXPECT_EQ(wire->CountOf(kPath), asked);
	EXPECT_FALSE(player->Data().isPendingChangeOfPaceFeat);
}

TEST_F(Purchase, ALostReplyIsMadeUpForOnceTheServicesAnswer)
{
	wire->LoseReplies(kPath);
	// With the balances failing too, nothing can tell the player about the feat for now.
	wire->Fail("bank/balances");
	{
		const LogCapture log;
		Await(player->CheckAndAwardAddedToDeckFeat());
		StepFor(5s);
	}
	EXPECT_EQ(player->PlayerStatsManager->GetCachedStat(StatType::AddACardToDeck), 0);

	wire->Mend();
	// The test asks for nothing more: the refresh has to be repeated by itself until it gets
	// through.
	EXPECT_TRUE(StepUntil([&] { return player->PlayerStatsManager->GetCachedStat(StatType::AddACardToDeck) == 1; }));
}

} // namespace
