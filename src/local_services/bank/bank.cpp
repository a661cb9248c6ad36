/*
 * Tells balances, sells products and pays out rewards. Purchase finds the product, checks quantity
 * and price, and then, in one transaction, claims the limit, takes the costs and pays through
 * Grant. Grant leaves the work to a Payment, which opens products and random draws until plain
 * items are left, and notes what fitted and what was spare. One AccountWallets goes through all
 * these steps, and the wallets it touched make up the reply. Products, limits and the calendar
 * come from Economy.
 */
#include "local_services/bank/bank.h"

#include "common/text/unicode.h"
#include "local_services/accounts/secrets.h"
#include "local_services/claims.h"
#include "local_services/economy/card_rolls.h"
#include "local_services/economy/content.h"
#include "local_services/economy/economy.h"
#include "local_services/routes.h"
#include "settings/days_ahead.h"
#include "settings/remote/bank_catalogue.h"

namespace Local {
namespace {

constexpr const char* kItemNotFound = "ERR_BANK_PURCHASE_ITEM_NOT_FOUND";
constexpr const char* kInvalidQuantity = "ERR_BANK_APP_INVALID_QUANTITY";
constexpr const char* kLimitReached = "ERR_BANK_APP_MAXIMUM_PURCHASE_LIMIT";
constexpr const char* kPriceRaised = "ERR_BANK_APP_INVALID_PIP";
constexpr const char* kTooSoon = "ERR_BANK_PURCHASE_TOO_SOON";

// Taken with the product's id as its period, which is how AddProgress can list what was bought.
constexpr const char* kPurchaseClaim = "purchase";

// And then the product.
constexpr const char* kDailyPurchaseClaim = "daily:";
constexpr size_t kMostWalletsAtOnce = 32;

// Amounts in the content have 32 bits, so none times this overflows.
constexpr int64_t kLargestQuantity = 1'000'000;

// Stops at what 32 bits hold, so that products within products cannot overflow either.
int64_t Multiplied(int64_t amount, int64_t times)
{
	// The product of two 64-bit numbers always fits in 128 bits. 3 times 1,000,000 stays as it is;
	// 5,000 times 1,000,000 becomes 2147483647.
	return std::min<__int128>(__int128(amount) * times, INT32_MAX);
}

int64_t RoomFor(const std::string& wallet, const std::string& item, const AccountWallets& wallets, const EconomyContent& content)
{
	const int64_t most = content.LimitOf(wallet, item).value_or(AccountWallets::MostIn(wallet));
	// With a limit of 10, holding 7 leaves room for 3. Holding 12, as after the limit was lowered,
	// leaves 0 and not -2.
	return std::max<int64_t>(most - wallets.Amount(wallet, item), 0);
}

// One grant under way.
class Payment {
public:
	Payment(const EconomyContent& content, AccountWallets& wallets) : content(content), wallets(wallets) {}

	void Pay(const Wallets& rewards, int64_t times = 1)
	{
		for (const auto& [wallet, items] : rewards) {
			for (const auto& [item, amount] : items)
				Pay(wallet, item, Multiplied(amount, times));
		}
	}

	// The rewards are what was really added, including what was given in place of spares; the
	// spares are listed apart.
	Granted granted;

private:
	void Pay(const std::string& wallet, const std::string& item, int64_t amount)
	{
		// The wallet decides what the item means: in a container wallet it is a product's id, in
		// the random one the name of a table to draw from, and elsewhere a thing to deposit.
		if (IsContainerWallet(wallet))
			return PayProduct(item, amount);
		if (wallet != Orvel::kRandomRewardsWallet)
			return PayItem(wallet, item, amount);
		// Each unit is a draw of its own, so an amount of 3 may give three different products. The
		// content must have a table of that name.
		for (int64_t drawn = 0; drawn < amount; ++drawn)
			PayProduct(Draw(*content.settings.RandomItems.Find(item), random), 1);
	}

	void PayProduct(const std::string& id, int64_t times)
	{
		const Product& product = content.products.at(id);
		// A level pays only when the account stands just below it: number 5 needs an amount of 4.
		// Otherwise it gives nothing and notes no spare. It pays once whatever the times, and
		// products inside it are not opened.
		if (product.level) {
			if (wallets.Amount(WalletKeys::kLevels, product.level->item) == product.level->number - 1)
				Pay(product.rewards);
			return;
		}
		Pay(product.rewards, times);
		// Counts multiply on the way down: 2 bundles with 3 of a product each pay it 6 times. A
		// product must not contain itself, even through others, or this would not end.
		for (const auto& [inner, count] : product.products)
			PayProduct(inner, Multiplied(count, times));
	}

	void PayItem(const std::string& wallet, const std::string& item, int64_t amount)
	{
		// With 5 to pay and room for 3, the spare is 2, and an overMaximum of 50 coins for each
		// adds 100 coins. If the item has no product of its own, the spare is dropped without a
		// note.
		const int64_t spare = amount - Deposit(wallet, item, amount);
		const Product* product = spare > 0 ? content.FindProduct(ProductIdOf(wallet, item)) : nullptr;
		if (!product)
			return;
		granted.spares[wallet][item] += spare;
		for (const auto& [otherWallet, items] : product->overMaximum) {
			// Deposits directly and not through PayItem, so what finds no room here is dropped and
			// cannot be exchanged again and again.
			for (const auto& [otherItem, each] : items)
				Deposit(otherWallet, otherItem, Multiplied(each, spare));
		}
	}

	// Says how much of it had room.
	int64_t Deposit(const std::string& wallet, const std::string& item, int64_t amount)
	{
		const int64_t fitting = std::min(amount, RoomFor(wallet, item, wallets, content));
		if (fitting <= 0)
			return 0;
		wallets.Add(wallet, item, fitting);
		granted.rewards[wallet][item] += fitting;
		return fitting;
	}

	const EconomyContent& content;
	AccountWallets& wallets;
	// One generator serves all draws of a payment, and the next payment takes a new one.
	Random random = Secrets::NewRandom();
};

Json BankModelOf(const Wallets& wallets)
{
	Json model = Json::object();
	for (const auto& [name, wallet] : wallets)
		model[name] = {{"walletName", name}, {"currencies", JsonOf(wallet)}};
	return model;
}

} // namespace

Bank::Bank(LocalServices& services) : database(services.database), economy(services.Get<Economy>())
{
	AccountWallets::Declare(database);
	// The handlers hold this, so the Bank must stay in place as long as its routes are used.
	services.routes->Add(Service::Account, "bank/balances", [this](const Call& call) { return Balances(call); });
	services.routes->Add(Service::Account, "bank/purchase/item", [this](const Call& call) { return Purchase(call); });
	services.routes->Add(Service::Account, "payment/nexus/creator", [this](const Call& call) { return FindCreator(call); });
}

void Bank::BringBackDays(DateTime now)
{
	Claims::BringBackDays(
		database, std::string(kDailyPurchaseClaim) + '*', DayOf(now, economy.settings.DailyStore->DailyUtcOffset));
	// Lowers a challenge index to the current one only when it is more than kMostDaysAhead above
	// it; smaller leads stay. Each wallet row has an account already, so the subselect excludes
	// none, but it names the first column of the primary key, by which SQLite can find the rows
	// without reading the whole table.
	database.Run(R"(UPDATE wallets SET amount = ?1
		WHERE account IN (SELECT id FROM accounts) AND wallet = ?2 AND item = ?3 AND amount > ?1 + ?4)",
		{economy.settings.DailyChallenge.GetCurrentId(now), WalletKeys::kDailyChallenge, WalletKeys::kDailyChallengeIndex,
			kMostDaysAhead});
}

Granted Bank::Grant(AccountWallets& wallets, const Wallets& rewards)
{
	Payment payment(economy.content, wallets);
	payment.Pay(rewards);
	return payment.granted;
}

bool Bank::CanCraft(const AccountWallets& wallets, const Vessa::Texts& stats, int64_t copies) const
{
	// Takes the room for each fitting card off copies and stops once nothing is left to place. For
	// 5 copies and cards with room for 2 and 4, copies goes to 3, then to -1, and the answer is
	// yes. Only the first card of a product is looked at, so its cards must not be empty.
	return std::ranges::any_of(economy.content.products, [&](const auto& entry) {
		const Wallet* cards = entry.second.rewards.Find(WalletKeys::kCards);
		const Wallet* counted = entry.second.rewards.Find(WalletKeys::kStats);
		if (entry.second.forSale && cards && counted &&
			std::ranges::any_of(stats, [&](const std::string& stat) { return counted->contains(stat); }))
			copies -= RoomFor(WalletKeys::kCards, cards->begin()->first, wallets, economy.content);
		return copies <= 0;
	});
}

Json Bank::Balances(const Call& call) const
{
	// The check of ownership is left out only if the list is exactly the ranked wallet. One more
	// name beside it brings the check back.
	const Texts names = call.TextList("wallets", kMostWalletsAtOnce);

	// Opponents see each other's rank.
	if (names != Texts{Orvel::RankedSeasonSettings::WalletKeys::WalletId})
		call.RequireOwn("accountHolder");

	const AccountWallets wallets = WalletsOf(call.Text("accountHolder"));
	Wallets balances;
	for (const std::string& name : names)
		balances[name] = wallets.Read(name);

	// Null unless the adventure wallet was asked for, so other requests do not look up any claims.
	if (Wallet* adventures = balances.Find(WalletKeys::kAdventure))
		AddProgress(*adventures, wallets.account);
	return {{"wallets", BankModelOf(balances)}};
}

// The game's save tells of these too. It may lack the latest if the game was ended too early, and have too much after an older
// copy of the database was put back.
void Bank::AddProgress(Wallet& adventures, const std::string& account) const
{
	// These entries are set, not added to, so what was claimed wins over an amount stored in the
	// wallet.
	for (const std::string& lesson : Claims::PeriodsTaken(database, account, kLessonWon))
		adventures[WalletKeys::kWonPrefix + lesson] = 1;
	const std::string paid = WalletKeys::kPaidPrefix;
	for (const std::string& product : Claims::PeriodsTaken(database, account, kPurchaseClaim))
		adventures[paid + product] = 1;
	const auto latestDay = [&](const std::string& kind) { return Claims::DaysTaken(database, account, kind).latest; };
	// Must build the same kind as ClaimWithinLimit does, the prefix and then the product's id.
	adventures[paid + WalletKeys::kDailyAdReward] = latestDay(kDailyPurchaseClaim + std::string(WalletKeys::kDailyAdReward));
	adventures[paid + WalletKeys::kDailyReward] = latestDay(kDailyReward);
}

Json Bank::Purchase(const Call& call)
{
	call.RequireOwn("accountHolder");
	const std::string id = call.Text("item");
	// Read without bounds, so that a bad quantity is answered below with an error of its own.
	const int64_t quantity = call.Integer("quantity", INT64_MIN, INT64_MAX);
	const Product& product = ProductOnSale(id, call);

	// A claim is taken once whatever the quantity, and a level pays once, so such products must be
	// bought one at a time.
	const bool isSoldSingly = product.limit != PurchaseLimit::None && product.limit != PurchaseLimit::WhileThereIsRoom;
	if (quantity < 1 || quantity > (isSoldSingly ? 1 : kLargestQuantity))
		throw Refusal(kInvalidQuantity);

	Wallets costs = product.costs;
	int64_t price = 0;
	// Turns each cost into that of the whole quantity and adds it to the price. Costs of 100 and 5
	// at quantity 3 become 300 and 15, and the price is 315, across all currencies.
	for (auto& [wallet, items] : costs) {
		for (auto& [item, cost] : items)
			price += cost *= quantity;
	}
	// The price that the game showed may be higher than the real one but not lower: for a price of
	// 300, 250 is refused, and 350 passes and costs 300. If none is sent, there is nothing to
	// compare.
	if (call.body["price"].As<std::optional<int64_t>>().value_or(price) < price)
		throw Refusal(kPriceRaised);

	// Being too poor is no refusal, so what was claimed by then has to be undone here.
	Transaction purchase(database);
	AccountWallets wallets = WalletsOf(call.account);
	ClaimWithinLimit(id, quantity, wallets, call.now);
	// Returns without Commit, which drops the claim. The reply still holds the wallets that were
	// asked to pay, so the game can correct its copy.
	if (!wallets.TrySpend(costs))
		return {{"purchaseSuccess", false}, {"wallets", BankModelOf(wallets.Touched())}};

	// Comes before the commit, so that costs, claim and rewards are kept together or not at all.
	// If this throws, the player has paid nothing.
	const Granted granted = Grant(wallets, {{kProductsWallet, {{id, quantity}}}});
	purchase.Commit();
	const Json receipt = {{"name", id}, {"rewardCount", quantity}, {"finalRewards", JsonOf(granted.rewards)}};
	return {{"purchaseSuccess", true}, {"wallets", BankModelOf(wallets.Touched())},
		{"wholePurchaseRewardList", Json::array({receipt})}};
}

Json Bank::FindCreator(const Call& call) const
{
	const std::string code = call.Text("nexusCreator");
	return {{"valid", std::ranges::any_of(economy.content.creators, [&](const auto& creator) {
				 return Unicode::EqualsIgnoreCase(creator.first, code);
			 })}};
}

// Gives the same error for a product that is unknown, not for sale, out of its offer or still
// locked. The reference points into the economy's content.
const Product& Bank::ProductOnSale(const std::string& id, const Call& call) const
{
	const Product* product = economy.content.FindProduct(id);
	if (!product || !product->forSale)
		throw Refusal(kItemNotFound);
	if (!product->offerKey.empty() && std::ranges::count(economy.calendar.OffersAt(call.now), product->offerKey) == 0)
		throw Refusal(kItemNotFound);
	const auto isWon = [&](const std::string& lesson) { return Claims::IsTaken(database, call.account, kLessonWon, lesson); };
	// One won lesson out of the list is enough, and an empty list asks for none.
	if (!product->lessons.empty() && std::ranges::none_of(product->lessons, isWon))
		throw Refusal(kItemNotFound);
	return *product;
}

// Once and OncePerDay write a claim, while the other limits only look. It therefore has to run
// inside the purchase's transaction, and after ProductOnSale, which makes sure that the id exists.
void Bank::ClaimWithinLimit(const std::string& id, int64_t quantity, const AccountWallets& wallets, DateTime now)
{
	const Product& product = economy.content.products.at(id);
	switch (product.limit) {
	case PurchaseLimit::None:
		return;
	case PurchaseLimit::Once:
		if (!Claims::Take(database, wallets.account, kPurchaseClaim, id))
			throw Refusal(kLimitReached);
		return;
	case PurchaseLimit::OncePerDay:
		// Days change at the store's own offset from UTC. BringBackDays has to use the same one,
		// or it would measure these claims by another day.
		if (!Claims::TakeDay(
				database, wallets.account, kDailyPurchaseClaim + id, DayOf(now, economy.settings.DailyStore->DailyUtcOffset)))
			throw Refusal(kTooSoon);
		return;
	// Judged by the first reward alone, so the product must have one. All of it has to fit: 5 each
	// at quantity 3 need room for 15, and with room for 14 the purchase is refused rather than cut
	// down.
	case PurchaseLimit::WhileThereIsRoom: {
		const auto& [wallet, items] = *product.rewards.begin();
		const auto& [item, amount] = *items.begin();
		if (amount * quantity > RoomFor(wallet, item, wallets, economy.content))
			throw Refusal(kLimitReached);
		return;
	}
	case PurchaseLimit::NextLevel:
		// For level 5, an amount of 4 passes, 5 or more means that it was bought already, and 3 or
		// less is answered as if the product did not exist.
		if (const int64_t level = wallets.Amount(WalletKeys::kLevels, product.level->item); level != product.level->number - 1)
			throw Refusal(level >= product.level->number ? kLimitReached : kItemNotFound);
		return;
	}
}

} // namespace Local
