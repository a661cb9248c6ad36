/*
 * Tests the popup that asks before a purchase, converts universal tokens where the price needs
 * them and then buys. Offer sets up a purchase whose callbacks each add a word to outcomes, so one
 * comparison checks how often and in which order they came. Requests and balances show what was
 * really paid.
 */
#include "menus/rewards/purchase_popups.h"

#include "data/all_data.h"
#include "data/card_id.h"
#include "settings/remote/bank_data.h"
#include "support/game/game_test.h"
#include "user/wallets/currency_manager.h"
#include "user/zuv_player.h"

namespace {

constexpr const char* kPurchase = "bank/purchase/item";

CraftingCost Cost(std::string_view currency, int amount)
{
	return {AllData::Get().allCurrencyData.GetCurrencyFromName(currency), amount};
}

class Purchase : public GameTest {
protected:
	void SetUp() override
	{
		BootToMainMenu();
		// Taken from the bank's data, so the sums in the tests follow a changed price.
		price = WaitFor(BankData::GetCardCraftingCost(CardId::CumulusRex)).at(0).cost;
		popup = Templates::Instantiate("rewards/purchase_item", &Find("MainMenu")).GetComponent<PurchaseItemPopup>();
		purchasesAtFirst = wire->CountOf(kPurchase);
	}

	static int Copies(const ZuvPlayer& player) { return player.GetCardCount(CardId::CumulusRex); }
	static int Slots(const ZuvPlayer& player) { return player.GetDeckCounts(ZuvPlayer::DeckFilter::All).slots; }

	void Offer(const std::string& productId, const std::vector<CraftingCost>& costs)
	{
		// A deck slot is counted in slots, any other product in copies of the card. The popup gets
		// the counter itself together with its value before the purchase.
		const auto count = productId == "DeckSlot" ? Slots : Copies;
		popup->SetupPurchase("Received", productId, costs, {count, count(Player())},
			{[this] { outcomes += "success "; }, [this] { outcomes += "failed "; }, [this] { outcomes += "cancelled "; }});
		Wait(500ms);
	}

	// The two parts add up to the price: OfferCard(40) asks for price - 40 of the card's own
	// tokens and 40 universal ones.
	void OfferCard(int universalTokens)
	{
		Offer(
			"CraftCard_CumulusRex", {Cost("LargePlimpToken", price - universalTokens), Cost("UniversalToken", universalTokens)});
	}

	// The way to the main menu can send requests to the same path, so those before the end of
	// SetUp are taken off.
	int Purchases() const { return wire->CountOf(kPurchase) - purchasesAtFirst; }

	Ref<PurchaseItemPopup> popup;
	std::string outcomes;
	int price = 0;
	int purchasesAtFirst = 0;
};

TEST_F(Purchase, ConvertsUniversalTokensAndBuysOnceHoweverItIsPressed)
{
	Give({{"Currencies", {{"LargePlimpToken", price - 40}}}});
	const int copies = Player().GetCardCount(CardId::CumulusRex);
	const int universal = Player().PlayerCurrencyManager->GetUniversalTokens();
	OfferCard(40);
	EXPECT_TRUE(IsShown("topBar/LargePlimpToken"));
	wire->Hold(kPurchase);
	// While the first purchase is held, a second confirmation and an Escape must do nothing.
	// Otherwise outcomes would hold more than one "success ".
	Press("purchaseItemPopup/confirm");
	popup->ConfirmClicked();
	PressKey(Key::Escape);
	wire->Release();
	Wait(3s);

	EXPECT_EQ(outcomes, "success ");
	// One request converts the 40 universal tokens, the other buys the card.
	EXPECT_EQ(Purchases(), 2);
	EXPECT_EQ(Player().GetCardCount(CardId::CumulusRex), copies + 1);
	EXPECT_EQ(Player().PlayerCurrencyManager->GetUniversalTokens(), universal - 40);
	EXPECT_FALSE(IsShown("purchaseItemPopup/question"));
	EXPECT_FALSE(IsShown("topBar/LargePlimpToken"));
}

// The bank would sell another.
TEST_F(Purchase, IsPaidOnceThoughNothingIsHeardOfItBeforeThePlayerTriesAgain)
{
	const LogCapture log;
	Give({{"Currencies", {{"DuziviRudid", 300}, {"LargePlimpToken", price - 40}}}});
	const auto balances = [] {
		const auto& currencies = *Player().PlayerCurrencyManager;
		return std::vector{Slots(Player()), currencies.GetCurrency("DuziviRudid"), Copies(Player()),
			currencies.GetCurrency("LargePlimpToken"), currencies.GetUniversalTokens()};
	};
	const std::vector<int> before = balances();
	// The line stays broken until offline is cleared, so the same product is offered anew without
	// a connection. The second confirmation then has to succeed without a second payment.
	const auto tryTwice = [&](const std::function<void()>& offer) {
		offer();
		wire->breaksAt = kPurchase;
		Press("purchaseItemPopup/confirm");
		Press("purchaseFailed/confirm");
		offer();
		wire->offline = false;
		Press("purchaseItemPopup/confirm");
		Wait(3s);
	};
	tryTwice([&] { Offer("DeckSlot", {Cost("DuziviRudid", 100)}); });
	tryTwice([&] { OfferCard(40); });
	EXPECT_EQ(outcomes, "failed success failed success ");
	// One slot for 100 coins and one card for the whole price, each paid once. The tokens given
	// above are used up to 0, and 40 universal ones are gone.
	EXPECT_EQ(balances(), (std::vector{before[0] + 1, before[1] - 100, before[2] + 1, 0, before[4] - 40}));
}

TEST_F(Purchase, WhatIsTooDearIsNeitherConvertedNorBought)
{
	const LogCapture log;
	OfferCard(price);
	Press("purchaseItemPopup/confirm");
	WaitForText("not have enough");
	EXPECT_EQ(outcomes, "failed ");

	// Set after the failure, so the one "closed " in outcomes comes from the button pressed next.
	popup->purchaseFailed->closed = [this] { outcomes += "closed "; };
	Press("purchaseFailed/confirm");
	for (const char* way : {"question/cancel", "question/backgroundButton"}) {
		OfferCard(40);
		Press(way);
	}
	EXPECT_EQ(outcomes, "failed closed cancelled cancelled ");
	EXPECT_EQ(Purchases(), 0);
}

TEST_F(Purchase, UniversalTokensAloneAreThePriceItself)
{
	// Here universal tokens are the price and not a substitute, so nothing is converted and one
	// request is enough.
	Offer("DeckSlot", {Cost("UniversalToken", 100)});
	Press("purchaseItemPopup/confirm");
	Wait(3s);
	EXPECT_EQ(Purchases(), 1);
}

TEST_F(Purchase, NeedsAProductAndAPrice)
{
	EXPECT_THROW(Offer(" ", {Cost("MagicToken", 1)}), std::invalid_argument);
	// A price needs at least one part above 0. A 0 beside a real cost is allowed, as
	// OfferCard(price) passes one.
	EXPECT_THROW(Offer("DeckSlot", {Cost("MagicToken", 0), Cost("UniversalToken", 0)}), std::logic_error);
	EXPECT_FALSE(IsShown("purchaseItemPopup/question"));
}

} // namespace
