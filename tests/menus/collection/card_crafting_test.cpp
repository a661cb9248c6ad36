/*
 * Buys copies of a card for tokens, with universal tokens filling in for what is missing. Such a
 * purchase takes two requests, a conversion and then the card, and most tests interrupt or repeat
 * it at an awkward moment. SetUp notes the price and the universal tokens, OpenCard brings the
 * card up and starts the count of purchases, and the tests then compare copies, tokens and
 * requests. The rule throughout is one copy for one price, and no request for a card that cannot
 * be paid.
 */
#include "menus/collection/card_crafting.h"

#include "data/all_data.h"
#include "data/card_id.h"
#include "menus/collection/card_collection.h"
#include "menus/collection/card_info.h"
#include "menus/common/navigation.h"
#include "menus/common/open_records.h"
#include "menus/framework/menu_names.h"
#include "settings/remote/bank_data.h"
#include "support/display/heard.h"
#include "support/game/game_test.h"
#include "support/game/sent_events.h"
#include "user/wallets/currency_manager.h"
#include "user/zuv_player.h"

#include <fmt/format.h>

namespace {

constexpr const char* kPurchase = "bank/purchase/item";

// The player has one copy of it, too few universal tokens for another, and no others. The card costs its own token.
constexpr CardId kCard = CardId::Thunderbanquet;
constexpr const char* kToken = "LargePlimpToken";

class Crafting : public GameTest {
protected:
	void SetUp() override
	{
		BootToMainMenu();
		Give({{"Cards", {{"Thunderbanquet", 1}}}});
		price = WaitFor(BankData::GetCardCraftingCost(kCard)).at(0).cost;
		// Read after the wallet has been filled. A test that gives more universal tokens has to
		// add them here as well.
		universal = Tokens("UniversalToken");
	}

	void OpenCard()
	{
		GoTo(MenuNames::CardCollection);
		WaitForScreen(MenuNames::CardCollection);
		Press("showNonCraftedTog");
		Press("filterTextBox");
		// The filter brings the card into view, whatever else the collection holds.
		player.Type("thunderb");
		Press("cardCollectionContent/Thunderbanquet");
		// Purchases made before this point are left out of the count.
		purchasesAtFirst = wire->CountOf(kPurchase);
	}

	int Purchases() const { return wire->CountOf(kPurchase) - purchasesAtFirst; }
	static int Copies() { return Player().GetCardCount(kCard); }
	static int Tokens(const char* name) { return Player().PlayerCurrencyManager->GetCurrency(name); }
	static std::string TextOf(std::string_view path) { return Find<Text>(path).PlainText(); }

	int price = 0;
	int universal = 0;
	int purchasesAtFirst = 0;
};

TEST_F(Crafting, UniversalTokensFillInForEachCurrencyByItself)
{
	const auto& currencies = AllData::Get().allCurrencyData;
	const CardData& card = *AllData::Get().allCardsData.GetCardWithId(kCard);
	struct Case {
		std::vector<std::pair<const char*, int>> costs;
		// What the wallet holds, not what the card costs.
		int primary, magic, universal;
		const char* result;
	};
	for (const Case& c : {
			 // Of 10 tokens 4 are there, so 6 universal ones are needed and 5 are too few. A
			 // surplus does not count: 12 cover 10, and 20 primary tokens do nothing for the magic
			 // ones. Where universal tokens are themselves part of the price, 14 pay the 10 and
			 // leave 4 for the 5 still missing. A card without costs cannot be crafted, so an
			 // empty list does not mean free.
			 Case{{{"PrimaryToken", 10}}, 4, 0, 6, "4/10 and 6: affordable"},
			 Case{{{"PrimaryToken", 10}}, 4, 0, 5, "4/10 and 6: too dear"},
			 Case{{{"PrimaryToken", 10}}, 12, 0, 0, "10/10 and 0: affordable"},
			 Case{{{"PrimaryToken", 10}, {"MagicToken", 10}}, 20, 0, 9, "10/20 and 10: too dear"},
			 Case{{{"PrimaryToken", 10}, {"MagicToken", 10}}, 20, 0, 10, "10/20 and 10: affordable"},
			 Case{{{"UniversalToken", 10}, {"MagicToken", 5}}, 0, 0, 14, "10/15 and 5: too dear"},
			 Case{{}, 50, 50, 50, "0/0 and 0: too dear"},
		 }) {
		Player().UpdateWalletCaches(
			{{"Currencies", {{"PrimaryToken", c.primary}, {"MagicToken", c.magic}, {"UniversalToken", c.universal}}}});
		std::vector<CraftingCost> costs;
		for (const auto& [currency, cost] : c.costs)
			costs.push_back({currencies.GetCurrencyFromName(currency), cost});
		CardCraftingInfo info(card, costs);
		info.Refresh();
		EXPECT_EQ(fmt::format("{}/{} and {}: {}", info.CoveredTokens(), info.RequiredTokens, info.RequiredUniversalTokens,
					  info.CanAffordToCraft() ? "affordable" : "too dear"),
			c.result);
	}
}

TEST_F(Crafting, ADoubleClickBuysOneCopyAtThePriceShown)
{
	// The card's own token falls 40 short, and the universal tokens have to make up for just that.
	Give({{"Currencies", {{kToken, price - 40}, {"UniversalToken", price}}}});
	universal += price;
	const int copies = Copies();
	OpenCard();
	EXPECT_EQ(TextOf("cardInfo/craftCosts"), fmt::format("{}/{}", price, price));
	EXPECT_EQ(Find("cardInfo/finalCosts").FindAllBelow<Price>().size(), 2u);
	const SentEvents sent;
	// Kept from the start, since the later clicks must land there whatever the button does
	// meanwhile.
	const Vector2 button = PositionOf("craftButton");
	player.Click(button);
	player.Click(button);
	// The third click comes later than a double click would, to catch a purchase that is still
	// under way.
	Wait(400ms);
	player.Click(button);
	WaitUntil([&] { return Copies() > copies && IsHeard("card_play"); });
	Wait(2s);

	EXPECT_EQ(Copies(), copies + 1);
	EXPECT_EQ(Purchases(), 2) << "the conversion, and the card";
	EXPECT_EQ(Tokens(kToken), 0);
	EXPECT_EQ(Tokens("UniversalToken"), universal - 40);
	EXPECT_EQ(sent.CountOf("CardCrafted"), 1u);
	EXPECT_EQ(TextOf("cardInfo/cardsOwned"), fmt::format("You have {} of 3", copies + 1));

	// The numbers so far could be the running game's own. After a new start they have to hold
	// again.
	QuitAndStartAgain();
	EXPECT_EQ(Copies(), copies + 1);
	EXPECT_EQ(Tokens("UniversalToken"), universal - 40);
}

TEST_F(Crafting, ACardOfOneHeroSaysSo)
{
	OpenCard();
	EXPECT_FALSE(IsShown("cardInfo/onlyFor"));
	for (const char* button : {"closeCardBtn", "clearFilter"})
		Press(button);
	// Typing follows directly on clearFilter, without a press on filterTextBox.
	player.Type("seed sower");
	Press("cardCollectionContent/SeedSower");
	WaitForText("Only for Fernwald.");
}

TEST_F(Crafting, ACardThatIsTooDearSendsNoRequest)
{
	OpenCard();
	EXPECT_FALSE(IsShown("craftButton"));
	WaitForText(fmt::format("{} more tokens", price - universal));
	// The button is hidden, so the purchase is started directly, and the refusal has to come
	// before a request is sent.
	WaitFor(Find<CardInfo>("CardCollection/cardInfo").Craft());
	WaitForText("not have enough");
	EXPECT_EQ(Purchases(), 0);
}

// The screen still shows what another device has spent.
TEST_F(Crafting, NothingIsConvertedForACardThatHasBecomeTooDear)
{
	OpenCard();
	const auto& screen = Find<CardCollection>("CardCollection");
	const auto& currencies = AllData::Get().allCurrencyData;
	Player().UpdateWalletCaches({{"Currencies", {{"UniversalToken", universal + 10}}}});
	// The costs add up to universal + 10, just what the cache claims and 10 more than the bank
	// holds. The first cost could be converted by itself, which would spend the tokens on a card
	// that stays out of reach. The real balance must therefore be known before the conversion.
	CardCraftingInfo info(*AllData::Get().allCardsData.GetCardWithId(kCard),
		{{currencies.GetCurrencyFromName(kToken), universal}, {currencies.GetCurrencyFromName("MagicToken"), 10}});
	info.Refresh();
	WaitFor(CraftCard(info, screen.processing, screen.purchaseFailed));
	WaitForText("not have enough");
	EXPECT_EQ(Purchases(), 0);
}

TEST_F(Crafting, ALostReplyNeitherLosesTheCardNorCostsItTwice)
{
	const LogCapture log;
	// More than the price in the card's own token, so no conversion is needed.
	Give({{"Currencies", {{kToken, 2'000}}}});
	const int copies = Copies();
	OpenCard();
	wire->LoseReplies(kPurchase);
	Press("craftButton");
	WaitUntil([&] { return Copies() > copies; });
	// The bank has sold the card although its reply was lost. The game finds the copy by itself
	// and reports no failure.
	EXPECT_FALSE(IsShown("purchaseFailed"));

	// Nor when the wallets cannot be read until the player tries again.
	const int asked = Purchases();
	wire->Fail("bank/balances");
	Wait(1s);
	Press("craftButton");
	WaitUntil([] { return IsShown("purchaseFailed/confirm"); });
	// With the balances out of reach the second press must end before a purchase is sent, or it
	// could buy another copy.
	EXPECT_EQ(Purchases(), asked);
	PressKey(Key::Escape);
	EXPECT_TRUE(IsShown("cardInfo"));
	wire->Mend();
	EXPECT_EQ(Copies(), copies + 1);
	// Paid once, over both presses.
	EXPECT_EQ(Tokens(kToken), 2'000 - price);
}

TEST_F(Crafting, TheCardArrivesAlsoWhenThePlayerLeavesDuringTheConversion)
{
	Give({{"Currencies", {{kToken, price - 40}}}});
	const int copies = Copies();
	OpenCard();
	wire->Hold(kPurchase);
	Press("craftButton");
	// The one request held is the conversion. The card itself has not been asked for when the
	// player leaves.
	WaitUntil([&] { return wire->held == 1; });
	GoTo(MenuNames::GameModes, std::make_shared<GameModesMenuData>(GameType::RankedSeason));
	WaitForScreen(MenuNames::GameModes);
	wire->Release();
	// The purchase has to go on to its second request without the screen that started it, or the
	// tokens would be converted and no card bought.
	WaitUntil([&] { return Copies() > copies; });
	EXPECT_EQ(Tokens("UniversalToken"), universal - 40);
	EXPECT_EQ(Tokens(kToken), 0);
}

} // namespace
