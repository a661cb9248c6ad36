/*
 * Checks look-ups in the downloaded catalogue of prices and rewards, and how that catalogue is
 * cached. Most look-ups return a task that waits for the first download; afterwards it is ready at
 * once from the copy in memory. An outdated copy still answers while one refresh runs behind it,
 * which the later tests show by counting requests.
 */
#include "data/card_id.h"
#include "data/game_data.h"
#include "settings/remote/bank_data.h"
#include "settings/served_documents.h"
#include "vessa/errors/errors.h"

using namespace BankData;

namespace {

constexpr const char* kPath = "/storage/static/appdocs/21/appdocs/bank_purchasable_items";

class Bank : public ServedDocumentsTest {
protected:
	void ServeSlotFor(int price)
	{
		documents[kPath] = R"({"items": {"DeckSlot": {"costs": [{"wallet": "Currencies", "cost": {"DuziviRudid": )" +
			std::to_string(price) + "}}]}}}";
	}
};

TEST_F(Bank, LookUpsFindTheirProductsOrFallBack)
{
	GameData::Shipped().Install();
	// Null entries, missing parts and unsuitable wallets are mixed in on purpose, since one odd
	// entry must not spoil the others. The first limit does not fit in 32 bits.
	documents[kPath] = R"({"currencyLimits": {"Currencies": {"DuziviRudid": 5000000000}, "Cards": {"Puffling": 3}}, "items": {
		"Gone": null,
		"Hero_Harrow": {"costs": [null, {"wallet": "Levels"}, {"wallet": "Currencies", "cost": {"DuziviRudid": 900}}]},
		"Hero_Lunet": {"costs": [{"wallet": "Currencies", "cost": {}}, {"wallet": "Currencies", "cost": {"DuziviRudid": 1}}]},
		"Level_2": {"costs": [{"wallet": "Levels", "cost": {"XP": 40}}], "overMaximumReward": [{"reward": {"UniversalToken": 7}}],
			"rewards": [{"reward": {"DuziviRudid": 100}}, null, {"wallet": "Misc"}, {"reward": {"UniversalToken": 5}}]},
		"LevelHarrow_3": {"costs": [{"wallet": "Levels", "cost": {"XP": 1, "Harrow_XP": 60}}],
			"rewards": [{"wallet": "Misc", "itemReward": true, "reward": {"Card_Puffling": 1}}]},
		"CraftCard_Puffling": {"costs": [{"wallet": "Levels", "cost": {"MagicToken": 1}},
			{"wallet": "Currencies", "cost": {"Buttons": 4, "MagicToken": 0, "SupportToken": 30}},
			{"wallet": "Currencies", "cost": {"DuziviRudid": 2}}]}}})";

	// -1 stands for no price. Harrow's 900 is found past a null and another wallet, but Lunet gets
	// -1 because her first Currencies entry is empty and the later one is not tried. A hero's
	// level costs that hero's own XP, 60 and not 1. The rewards of Level_2 add up to 100 + 5,
	// without the 7 for going over the maximum.
	const std::pair<Task<int32_t>, int> cases[] = {{GetHeroDuziviRudidCost(HeroId::Harrow), 900},
		{GetHeroDuziviRudidCost(HeroId::Lunet), -1}, {GetDeckSlotMMCost(), -1}, {GetPlayerLevelXpCost(2), 40},
		{GetHeroLevelXpCost(HeroId::Harrow, 3), 60}, {GetProductMMReward("Level_2"), 100}, {GetProductUTReward("Level_2"), 5},
		{GetProductOverUTReward("Level_2"), 7}, {GetProductRewardCount("Level_2"), 105}, {GetProductRewardCount("Gone"), 0}};
	for (const auto& [lookUp, expected] : cases)
		EXPECT_EQ(Outcome(lookUp), expected);
	// All the look-ups above were started before any answer came, and they share one download.
	EXPECT_EQ(services->calls.size(), 1);

	EXPECT_EQ(GetCurrencyLimit("DuziviRudid").Result(), 5'000'000'000);
	// Puffling has a limit, but under Cards and not under Currencies.
	EXPECT_EQ(GetCurrencyLimit("Puffling").Result(), std::nullopt);
	// Four entries are listed and only the null is dropped; the one that holds just a wallet still
	// counts.
	EXPECT_EQ(GetLevelReward(2).Result().size(), 3);

	const BankItem::Reward card = GetHeroLevelReward(HeroId::Harrow, 3).Result().at(0);
	EXPECT_TRUE(card.IsCardReward());
	EXPECT_FALSE(card.IsHeroReward() || card.IsLevelReward());

	const auto crafting = GetCardCraftingCosts().Result();
	// Each usable Currencies entry gives one line, and the Levels entry gives none. A card without
	// a crafting item has an empty list, while EmptyCard has no entry at all.
	EXPECT_EQ(ToJsonText(crafting.at(CardId::Puffling)),
		R"([{"currency":"SupportToken","cost":30},{"currency":"DuziviRudid","cost":2}])");
	EXPECT_TRUE(crafting.at(CardId::Drizzlet).empty());
	EXPECT_FALSE(crafting.contains(CardId::EmptyCard));
}

TEST_F(Bank, PricesAreComparedInAnyOrder)
{
	const BankItem item = {.costs = {{"Currencies", {{"A", 1}, {"B", 2}}}, {"Levels", {}}}};
	// Neither the order of the entries nor that of the currencies matters, but each amount must
	// stay with its currency, as the next check shows.
	EXPECT_TRUE(item.HasSameCosts({.costs = {{"Levels", {}}, {"Currencies", {{"B", 2}, {"A", 1}}}}}));
	EXPECT_FALSE(item.HasSameCosts({.costs = {{"Levels", {}}, {"Currencies", {{"B", 1}, {"A", 2}}}}}));
	EXPECT_FALSE(item.HasSameCosts({.costs = {{"Misc", {}}, {"Currencies", {{"A", 1}, {"B", 2}}}}}));
	EXPECT_FALSE(BankItem().HasSameCosts(item));
}

TEST_F(Bank, AnOldCatalogueAnswersAtOnceAndIsRefreshedOnce)
{
	ServeSlotFor(100);
	EXPECT_EQ(Outcome(GetDeckSlotMMCost()), 100);
	ServeSlotFor(200);
	StepFor(100s, 1s);
	// After 100 seconds without settings the catalogue still counts as fresh, so this sends no
	// request.
	GetDeckSlotMMCost();
	EXPECT_EQ(services->calls.size(), 1);

	// With settings, the usual cache time is shorter.
	InstallSettings("{}");
	// The catalogue is now too old: both calls get the old price at once and together start a
	// single refresh, which lands within the five frames.
	EXPECT_EQ(GetDeckSlotMMCost().Result(), 100);
	EXPECT_EQ(GetDeckSlotMMCost().Result(), 100);
	StepFrames(5);
	EXPECT_EQ(GetDeckSlotMMCost().Result(), 200);
	EXPECT_EQ(services->calls.size(), 2);
}

TEST_F(Bank, ABadReplyNeitherWipesThePricesNorStartsAFlood)
{
	const LogCapture log;
	InstallSettings("{}");
	EXPECT_THROW(Outcome(GetDeckSlotMMCost()), Vessa::NotFoundException);
	documents[kPath] = "[]";
	// A readable reply without the item means no price. Neither this nor the failure before it is
	// kept, so the next call downloads again.
	EXPECT_EQ(Outcome(GetDeckSlotMMCost()), -1);
	ServeSlotFor(100);
	EXPECT_EQ(Outcome(GetDeckSlotMMCost()), 100);

	for (const char* reply : {"<html>", "{broken"}) {
		documents[kPath] = reply;
		services->calls.clear();
		// Forty look-ups, one a second, may cost only one request for each bad reply, and the last
		// good price goes on answering.
		for (int second = 0; second < 40; ++second) {
			StepFor(1s, 100ms);
			EXPECT_EQ(GetDeckSlotMMCost().Result(), 100);
		}
		EXPECT_EQ(services->calls.size(), 1) << reply;
	}
}

} // namespace
