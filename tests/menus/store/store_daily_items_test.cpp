/*
 * Plays through the store's daily section in a running game and compares coins, slots and the
 * number of requests sent. The fixture opens the daily tab, and Slots() then sums up its counter
 * as a row of letters. Tests buy either by pressing a slot or by calling the section directly, and
 * close the reveal before they count again. Where something must go wrong, the wire is told so
 * before the purchase and mended before the next fault. The last test needs no game: it damages
 * settings one at a time and reads the error.
 */
#include "menus/store/store_daily_items.h"

#include "menus/store/daily_store_settings.h"
#include "menus/store/store_test.h"
#include "settings/document/sku_settings.h"
#include "support/display/heard.h"
#include "support/game/sent_events.h"

namespace {

constexpr const char* kReroll = "zuv/dailyStore/reroll";

// A crate costs 100, 140 or 220 coins, and a sack of tokens 75.
class DailyStore : public StoreTest {
protected:
	void Open()
	{
		// The base waits only for the store's own loading wheel. The section has a wait state of
		// its own, and its slots can be trusted only when that has ended.
		StoreTest::Open(StoreTab::DailyItems);
		WaitUntil([] { return !Section().processing->IsBusy(); });
	}

	static StoreDailyItems& Section() { return Find<StoreDailyItems>("dailyItems"); }

	// One letter for each slot: for sale, or gone.
	static std::string Slots()
	{
		// Crates come first, then sacks, so ".ssss." means that the first crate and the last sack
		// are gone.
		std::string marks;
		for (const char* container : {"cardContainer", "tokenContainer"}) {
			for (const auto* item : Find(container).FindAllBelow<DailyItem>())
				marks += item->canPurchase->IsActive() ? 's' : '.';
		}
		return marks;
	}

	int CountCards()
	{
		int cards = 0;
		for (const auto& [card, copies] : Player().PlayerCardManager->GetAllCardCounts())
			cards += copies;
		return cards;
	}
};

TEST_F(DailyStore, SellsEachCrateOnceADayAtThePriceShown)
{
	const SentEvents events;
	// One coin short of the crate at 220, yet enough for the one at 100 and a sack after it: 219 -
	// 100 = 119, and 119 - 75 = 44.
	HaveCoins(219);
	Open();
	EXPECT_EQ(Slots(), "ssssss");
	Section().PurchaseCardAsync(2);
	WaitForText("A little short");
	PressKey(Key::Escape);
	// The shortage is noticed in the game, before a claim is sent.
	EXPECT_EQ(wire->CountOf(kClaim), 0);

	const int cards = CountCards();
	// The held claim keeps the first purchase under way while the second click arrives. The count
	// of 2 further down, one crate and one sack, shows that this click sent nothing.
	wire->Hold(kClaim);
	Press("cardContainer/crate");
	EXPECT_TRUE(IsHeard("click"));
	Click("cardContainer/crate");
	wire->Release();
	CloseReveal();
	EXPECT_EQ(Coins(), 119);
	EXPECT_EQ(Slots(), ".sssss");
	EXPECT_LE(CountCards(), cards + 3);

	Section().PurchaseTokenAsync(1);
	CloseReveal();
	EXPECT_EQ(Coins(), 44);
	EXPECT_EQ(wire->CountOf(kClaim), 2);
	auto spent = events.Named("SpendCurrency");
	ASSERT_EQ(spent.size(), 2);
	EXPECT_EQ(spent[0]["from_where"], "Daily Store Card Pack Common");
	EXPECT_EQ(spent[0]["amount_spent"], "100");
	EXPECT_EQ(spent[0]["currency_remaining"], "119");
	EXPECT_EQ(spent[1]["from_where"], "Daily Store Tokens 1");

	QuitAndStartAgain();
	Open();
	// What was sold stays sold after a restart: the first crate, and the sack with index 1, which
	// is the fifth letter.
	EXPECT_EQ(Slots(), ".sss.s");
}

TEST_F(DailyStore, ClickingBesideItsExplanationBuysNothing)
{
	HaveCoins(1'000);
	Open();
	// Taken before the explanation opens, because the clicks below go to a point on the screen and
	// not to a named object.
	const Vector2 crate = PositionOf("cardContainer/crate");
	Press("infoBtn");
	for (int click = 0; click < 5; ++click) {
		player.Click(crate);
		Wait(200ms);
	}
	EXPECT_FALSE(IsShown("infoPanel"));
	// Gives a purchase begun by one of the clicks time to show in the coins.
	Wait(2s);
	EXPECT_EQ(Coins(), 1'000);
}

TEST_F(DailyStore, LosesNothingWithAReplyOrAScreen)
{
	const LogCapture log;
	HaveCoins(1'000);
	Open();
	// The claims are carried out and only their replies go missing, so both must still be revealed
	// and paid once: 1000 - 100 - 75 = 825.
	wire->LoseReplies(kClaim);
	Press("cardContainer/crate");
	CloseReveal();
	EXPECT_EQ(Slots(), ".sssss");
	Section().PurchaseTokenAsync(2);
	CloseReveal();
	EXPECT_EQ(Slots(), ".ssss.");
	EXPECT_EQ(Coins(), 825);

	wire->Mend();
	// This claim fails outright, so the coins stay at 825.
	wire->Fail(kClaim);
	Section().PurchaseTokenAsync(1);
	Press("purchaseFailed/confirm");
	EXPECT_EQ(Coins(), 825);

	wire->Mend();
	wire->Hold(kClaim);
	Section().PurchaseTokenAsync(0);
	// The player leaves while the claim is held. The sack is still paid, 825 - 75 = 750, but no
	// reveal may open over the main menu.
	GoBack();
	wire->Release();
	Wait(2s);
	EXPECT_EQ(Coins(), 750);
	EXPECT_FALSE(IsShown("rewardPanel") || IsShown("storePip"));
}

TEST_F(DailyStore, ACrateIsShownAlsoWhenTheConnectionStaysAwayAfterTheReplyWasLost)
{
	const LogCapture log;
	HaveCoins(1'000);
	Open();
	wire->LoseReplies(kClaim);
	// With the reply lost, the game can't tell that the crate was sold if either of these readings
	// fails as well. It reports a failure and keeps the crate on the counter.
	for (const char* unread : {"bank/balances", "zuv/dailyStore/get"}) {
		wire->Fail(unread);
		Press("cardContainer/crate");
		Press("purchaseFailed/confirm");
		EXPECT_EQ(Slots(), "ssssss");
	}

	// By the next click the wallets have been read anew, but not the store.
	wire->Mend();
	Wait(40s);
	Press("cardContainer/crate");
	CloseReveal();
	EXPECT_EQ(Slots(), ".sssss");
	// Three clicks on the crate, but it was paid once: 1000 - 100.
	EXPECT_EQ(Coins(), 900);
}

TEST_F(DailyStore, ACrateThatWasBoughtElsewhereIsTakenOffTheCounter)
{
	const LogCapture log;
	HaveCoins(1'000);
	Open();
	// These claims go to the services past the game, so the screen still offers both goods when
	// the crate is pressed.
	Get(account, kClaim, {{"Type", 0}, {"CardType", 0}});
	Get(account, kClaim, {{"Type", 1}, {"TokenIndex", 0}});
	Press("cardContainer/crate");
	// The sack goes too, though only the crate was pressed. The coins show just the two claims
	// made elsewhere: 1000 - 100 - 75 = 825.
	WaitUntil([] { return Slots() == ".ss.ss"; });
	EXPECT_FALSE(IsShown("purchaseFailed"));
	EXPECT_EQ(Coins(), 825);

	// The game counts 825 coins, enough for the crate at 140, so this shortage is known only from
	// the services' answer.
	wire->Refuse(kClaim, "NOT_ENOUGH_MM");
	Section().PurchaseCardAsync(1);
	WaitForText("You do not have enough");
	EXPECT_EQ(Coins(), 825);
}

TEST_F(DailyStore, IsStockedAgainOnceADayForAFilm)
{
	const SentEvents events;
	HaveCoins(1'000);
	Open();
	Press("cardContainer/crate");
	CloseReveal();
	Press("refreshDailies");
	Press("rightButton");
	Press("leaveButton");
	Press("purchaseFailed/confirm");
	// Leaving the film early must not use up the day's refresh.
	EXPECT_EQ(wire->CountOf(kReroll), 0);

	Press("refreshDailies");
	Press("rightButton");
	Press("skipButton");
	WaitUntil([] { return Slots() == "ssssss"; });
	EXPECT_FALSE(IsShown("refreshDailies"));
	// The button is gone by now, so a second refresh is asked for directly. It must not reach the
	// services.
	Section().ForcedRefreshAsync(false);
	EXPECT_EQ(wire->CountOf(kReroll), 1);
	EXPECT_EQ(events.CountOf("refreshDailyRewards"), 2);
}

TEST_F(DailyStore, TheNewDaysStockComesByItself)
{
	HaveCoins(1'000);
	Open();
	EXPECT_FALSE(IsShown("dailyPip"));
	Press("cardContainer/crate");
	CloseReveal();

	// The services can be out of reach just then. The player is told once.
	const LogCapture log;
	wire->Fail(kStock);
	TravelBy(8h);
	Wait(6s);
	Press("purchaseFailed/confirm");
	const int asked = wire->CountOf(kStock);
	Wait(2min);
	EXPECT_FALSE(IsShown("purchaseFailed"));
	// Five more requests in 120 seconds is one in 24 on average, so the game has to pause between
	// its attempts.
	EXPECT_LE(wire->CountOf(kStock), asked + 5);
	wire->Mend();
	// Nothing is pressed here: the attempts must go on until one succeeds.
	WaitUntil([] { return Slots() == "ssssss"; });
}

TEST_F(DailyStore, ShowsNoCrateBeforeItKnowsWhatIsInStock)
{
	const LogCapture log;
	// Set before the store opens, so that the section has never seen any stock.
	wire->Fail(kStock);
	Open();
	WaitForText("cart is late");
	EXPECT_FALSE(IsShown("cardContainer"));
	wire->Mend();
	WaitUntil([] { return IsShown("cardContainer") && Slots() == "ssssss"; });
	EXPECT_FALSE(IsShown("lateNote"));
}

TEST(DailyStoreSettings, EachFaultIsNamed)
{
	using Orvel::DailyStoreClaimType;
	using Orvel::ZuvCardRarity;
	Sku sound;
	sound.DailyStore.emplace();
	// Only the weights are added by hand. The other values that the check asks for must come from
	// the defaults of the settings.
	for (const auto rarity : {ZuvCardRarity::Common, ZuvCardRarity::UnCommon, ZuvCardRarity::Rare})
		sound.CardRollWeights["DailyCardCrate"][rarity] = {{"Card_Puffling", 1}};
	EXPECT_NO_THROW(ValidateDailyStoreSettings(sound));

	const std::pair<std::function<void(Sku&)>, std::string> cases[] = {
		{[](Sku& sku) { sku.DailyStore.reset(); }, "DailyStore is null"},
		{[](Sku& sku) { sku.DailyStore->TokenRewards.pop_back(); }, "TokenRewards must contain 3 elements"},
		{[](Sku& sku) { sku.DailyStore->PossibleDailyTokens.clear(); }, "no PossibleDailyTokens"},
		{[](Sku& sku) { sku.DailyStore->Costs[DailyStoreClaimType::Card].clear(); }, "Costs[Card] must contain 3 elements"},
		{[](Sku& sku) { sku.DailyStore->CardPackContents.clear(); }, "CardPackContents must contain 3 elements"},
		{[](Sku& sku) { sku.DailyStore->Costs.erase(DailyStoreClaimType::Token); }, "Costs[Token] must contain 3 elements"},
		{[](Sku& sku) { sku.DailyStore->CardRollWeightsId.clear(); }, "no CardRollWeightsId"},
		{[](Sku& sku) { sku.DailyStore->CardRollWeightsId = "Moon"; }, "no CardRollWeights with id Moon"},
		{[](Sku& sku) { sku.CardRollWeights["DailyCardCrate"][ZuvCardRarity::UnCommon].clear(); },
			"no CardRollWeights[Uncommon] with id DailyCardCrate"}};
	for (const auto& [damage, what] : cases) {
		// A fresh copy for each case, or the first damage would still be there and hide the later
		// ones.
		Sku broken = sound;
		damage(broken);
		EXPECT_THAT([&] { ValidateDailyStoreSettings(broken); },
			testing::ThrowsMessage<std::runtime_error>("Broken Daily Store SKU Settings! (" + what + ")"));
	}
}

} // namespace
