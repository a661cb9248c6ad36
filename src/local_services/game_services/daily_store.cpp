/*
 * Runs the daily store and the opening of card packs. One row per account holds the day, the
 * number of rerolls and the drawn tokens; StockOfToday reads it, or has Restock write a new one
 * when the day has moved on. What was sold is not in that row but among the claims, under a name
 * built from day, rerolls, type and slot. Buy checks the offer, takes that claim, spends the coins
 * and grants the goods, in this order.
 */
#include "local_services/game_services/daily_store.h"

#include "common/basics/strings.h"
#include "common/random/random_sequences.h"
#include "local_services/accounts/secrets.h"
#include "local_services/claims.h"
#include "local_services/economy/card_rolls.h"
#include "local_services/economy/economy.h"
#include "local_services/game_services/claim_reply.h"
#include "local_services/routes.h"
#include "settings/days_ahead.h"
#include "settings/document/sku.h"

#include <fmt/core.h>

namespace Local {
namespace {

using namespace WalletKeys;
using SlotType = Orvel::DailyStoreClaimType;

// Claims are written and looked up under this name, so another name would put today's sold slots
// on sale again.
constexpr const char* kKind = "dailyStore";
// Bounds the slot of a purchase, the number of tokens drawn and the slots reported to the game, so
// these stay in step.
constexpr int32_t kSlots = 3;

// The day may have changed since the player saw the store, or the price. Older games do not say what they show.
void RequireShown(const Call& call, int32_t price, const std::string& token)
{
	// A missing price counts as the present one. If the player saw 50 and the price is now 60, the
	// purchase is refused; if he saw 70, it goes through at 60.
	const bool isDearer = call.body["Price"].As<std::optional<int32_t>>().value_or(price) < price;
	if (isDearer || call.OptionalText("Token").value_or(token) != token)
		throw Refusal(Refusals::kOfferChanged);
}

} // namespace

std::string DailyStore::Stock::NameOf(SlotType type, int64_t slot) const
{
	// The reroll count is part of the name, so a reroll puts every slot on sale again without
	// deleting a claim.
	return fmt::format("{}:{}:{}{}", day, rerolls, ToString(type), slot);
}

DailyStore::DailyStore(LocalServices& services)
	: database(services.database), sku(services.Get<Economy>().settings), settings(*sku.DailyStore), bank(services.Get<Bank>())
{
	database.Declare(R"(
		CREATE TABLE IF NOT EXISTS daily_stores (
			account TEXT PRIMARY KEY REFERENCES accounts ON DELETE CASCADE,
			day INTEGER NOT NULL,
			rerolls INTEGER NOT NULL,
			tokens TEXT NOT NULL))");

	Routes& routes = *services.routes;
	routes.Add(Service::Game, "zuv/dailyStore/get", [this](const Call& call) { return InfoOf(StockOfToday(call), call); });
	routes.Add(Service::Game, "zuv/dailyStore/reroll", [this](const Call& call) { return Reroll(call); });
	routes.Add(Service::Game, "zuv/dailyStore/claim", [this](const Call& call) { return Buy(call); });
	routes.Add(Service::Game, "cardPack/open", [this](const Call& call) { return OpenPack(call); });
}

// What was bought today stays sold.
void DailyStore::BringBackDays(DateTime now)
{
	// Only the day is changed; rerolls and tokens stay. If kMostDaysAhead were 2 and today were
	// day 100, a row of day 103 would go back to 100, while one of day 102 would stay.
	database.Run("UPDATE daily_stores SET day = ?1 WHERE day > ?1 + ?2", {DayOf(now, settings.DailyUtcOffset), kMostDaysAhead});
}

Json DailyStore::Reroll(const Call& call)
{
	const Stock stock = StockOfToday(call);
	// With a maximum of 2, a stock with 0 or 1 rerolls may be replaced and one with 2 may not. The
	// new stock keeps the day of the old one, which may lie ahead of the clock.
	if (stock.rerolls >= settings.MaxDailyRefresh)
		throw Refusal("NO_REROLLS_LEFT");
	return InfoOf(Restock(call, stock.day, stock.rerolls + 1), call);
}

Json DailyStore::Buy(const Call& call)
{
	const auto type = static_cast<SlotType>(call.Integer("Type", 0, static_cast<int64_t>(SlotType::Token)));

	// The "rarity" of a bundle of cards is its slot.
	const int64_t slot = call.Integer(type == SlotType::Card ? "CardType" : "TokenIndex", 0, kSlots - 1);
	const int32_t price = settings.Costs.Find(type)->at(slot);

	// The game hides a slot without a price.
	RequireEnabled(price > 0);

	const Stock stock = StockOfToday(call);
	RequireShown(call, price, type == SlotType::Token && stock.wasShown ? stock.tokens.at(slot) : "");
	// The slot is taken before the coins are spent. A refusal for want of coins undoes the claim,
	// as it undoes a stock drawn by the same request.
	if (!Claims::Take(database, call.account, kKind, stock.NameOf(type, slot)))
		throw Refusal(Refusals::kAlreadyClaimed);
	AccountWallets wallets = bank.WalletsOf(call.account);
	if (!wallets.TrySpend({{kCurrencies, {{kDuziviRudid, price}}}}))
		throw Refusal(Refusals::kNotEnoughCoins);

	Json reply = ClaimReply(bank.Grant(wallets, GoodsIn(stock, type, slot)), wallets);
	reply.update(InfoOf(stock, call));
	return reply;
}

Wallets DailyStore::GoodsIn(const Stock& stock, SlotType type, int64_t slot)
{
	if (type == SlotType::Token)
		return {{kCurrencies, {{stock.tokens.at(slot), settings.TokenRewards[slot]}}}};
	// Tokens are fixed when the stock is drawn, but cards are rolled only here, at the purchase.
	const CardRoll& roll = *sku.TryGetCardRollWeights(settings.CardRollWeightsId);
	Random random = Secrets::NewRandom();
	return {{kCards, DrawCards(roll, settings.CardPackContents[slot], random)}};
}

Json DailyStore::OpenPack(const Call& call)
{
	const std::string pack = call.Text("CardPackId");
	AccountWallets wallets = bank.WalletsOf(call.account);
	// A pack is paid with one unit of the currency that bears its name. The name comes from the
	// request, so it has to be a known pack before it is spent; otherwise one unit of some other
	// currency would buy the roll.
	if (!sku.CardPacks->Packs.contains(pack) || !wallets.TrySpend({{kCurrencies, {{pack, 1}}}}))
		throw Refusal(Refusals::kNoPackLeft);
	Random random = Secrets::NewRandom();
	const Wallet cards = DrawCards(*sku.TryGetCardRollWeights(pack), sku.CardPacks->CardPackContents, random);
	return ClaimReply(bank.Grant(wallets, {{kCards, cards}}), wallets);
}

// After the clock was set back, the stock of the latest day stays until that day is over.
DailyStore::Stock DailyStore::StockOfToday(const Call& call)
{
	RequireEnabled(settings.IsEnabled);
	const int64_t today = DayOf(call.now, settings.DailyUtcOffset);
	// A row of an earlier day does not match and is replaced by a new stock with no rerolls. A row
	// of a later day matches and keeps its own day.
	const auto row = database.One<int64_t, int32_t, std::string>(
		"SELECT day, rerolls, tokens FROM daily_stores WHERE account = ? AND day >= ?", {call.account, today});
	if (!row)
		return Restock(call, today, 0);
	const auto& [day, rerolls, tokens] = *row;
	return {.day = day, .rerolls = rerolls, .tokens = Strings::Split(tokens, ','), .wasShown = true};
}

DailyStore::Stock DailyStore::Restock(const Call& call, int64_t day, int32_t rerolls)
{
	Random random = Secrets::NewRandom();
	Stock stock = {.day = day, .rerolls = rerolls, .tokens = TakeRandom(settings.PossibleDailyTokens, random, kSlots).ToList()};
	// The account is the primary key, so this overwrites the stock of the former day or reroll.
	// The tokens are joined with commas and split again by StockOfToday, so no token name may
	// contain one.
	database.Run("INSERT OR REPLACE INTO daily_stores VALUES (?, ?, ?, ?)",
		{call.account, day, rerolls, Strings::Join(stock.tokens, ",")});
	return stock;
}

Json DailyStore::InfoOf(const Stock& stock, const Call& call) const
{
	// The refresh follows the day of the stock, not the clock: a stock of day 12 read on day 10
	// lasts until day 13 starts.
	Orvel::DailyStoreInfo info = {.DailyTokenNames = stock.tokens,
		.ReRollCount = stock.rerolls,
		.NextRefreshAt = StartOfDay(stock.day + 1, settings.DailyUtcOffset)};
	for (int32_t slot = 0; slot < kSlots; ++slot) {
		info.CardSlotsAvailable.push_back({!Claims::IsTaken(database, call.account, kKind, stock.NameOf(SlotType::Card, slot))});
		info.TokenSlotsAvailable.push_back(
			{!Claims::IsTaken(database, call.account, kKind, stock.NameOf(SlotType::Token, slot))});
	}
	return {{"DailyStoreInfo", JsonOf(info)}};
}

} // namespace Local
