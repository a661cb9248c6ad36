/*
 * Answers questions about prices, rewards and limits from a catalogue that has been read from
 * JSON. A look-up builds the product's id with ProductIds, fetches the item through ItemOrEmpty,
 * and passes its costs to PriceIn or its rewards to SumOf. An unknown product behaves like one
 * without costs and rewards, so the answer is kNoCost, 0 or an empty list and not an error. The
 * look-ups are const and hand out references into the catalogue, which must outlive them.
 */
#include "settings/remote/bank_catalogue.h"

#include "data/all_data.h"
#include "data/card_id.h"
#include "data/wallet_keys.h"
#include "settings/json_nulls.h"

#include <fmt/core.h>

namespace {

using namespace WalletKeys;

constexpr std::string_view kContainerWallets[] = {"BankCards", "BankHeroes", kProductsWallet, "BankIAPS", "_BankItems"};

const BankItem& ItemOrEmpty(const VessaBankData& catalogue, std::string_view productId)
{
	// Static, because the getters return references to its lists after this call has ended.
	static const BankItem empty;
	const BankItem* item = catalogue.Find(productId);
	return item ? *item : empty;
}

// Only the first cost of a wallet counts.
const Orvel::ItemCounts* CostIn(const BankItem::Costs& costs, std::string_view wallet)
{
	const auto found = std::ranges::find(costs, wallet, &BankItem::Cost::wallet);
	return found == costs.end() ? nullptr : &found->cost;
}

int32_t PriceIn(const BankItem::Costs& costs, std::string_view wallet, std::string_view key)
{
	// A missing wallet and a missing key both end as kNoCost, while a listed 0 stays 0. Callers
	// must check for -1 before they add or compare prices.
	const Orvel::ItemCounts* cost = CostIn(costs, wallet);
	const int32_t* price = cost ? cost->Find(key) : nullptr;
	return price ? *price : VessaBankData::kNoCost;
}

int32_t SumOf(const BankItem::Rewards& rewards, std::initializer_list<std::string_view> keys)
{
	// Added up in 64 bits and clamped at the end: two rewards of 2,000,000,000 give 2,147,483,647
	// and do not wrap round. The wallet of a reward is not looked at, and products inside a reward
	// are not followed to what they give.
	int64_t sum = 0;
	for (const BankItem::Reward& reward : rewards) {
		for (const std::string_view key : keys) {
			if (const int32_t* amount = reward.reward.Find(key))
				sum += *amount;
		}
	}
	return std::clamp<int64_t>(sum, INT32_MIN, INT32_MAX);
}

bool Gives(const BankItem::Reward& reward, std::string_view wallet, std::string_view productPrefix)
{
	// A reward qualifies directly by its wallet, or as a list of products in which at least one
	// name has the prefix. With "Card_" as the prefix, a sub-item reward of one card and one hero
	// is a card reward and a hero reward alike.
	if (reward.wallet == wallet && !reward.reward.empty())
		return true;
	return reward.isSubItemReward &&
		std::ranges::any_of(reward.reward, [productPrefix](const auto& entry) { return entry.first.starts_with(productPrefix); });
}

std::optional<int64_t> LimitIn(const Vessa::Wallets& limits, std::string_view wallet, std::string_view item)
{
	const Vessa::Wallet* found = limits.Find(wallet);
	const int64_t* limit = found ? found->Find(item) : nullptr;
	// A stored 0 is a real limit of 0; only a missing entry gives nothing.
	return limit ? std::optional(*limit) : std::nullopt;
}

} // namespace

// The ids built here must equal the catalogue's keys letter for letter. If ToString gave another
// text, the product would simply count as unknown.
std::string ProductIds::Card(CardId card)
{
	return std::string(kCardPrefix) + ToString(card);
}

std::string ProductIds::CraftCard(CardId card)
{
	return "CraftCard_" + ToString(card);
}

std::string ProductIds::Hero(HeroId hero)
{
	return std::string(kHeroPrefix) + ToString(hero);
}

std::string ProductIds::PlayerLevel(int level)
{
	return fmt::format("Level_{}", level);
}

std::string ProductIds::HeroLevel(HeroId hero, int level)
{
	// The hero stands before the underscore, which keeps this apart from the player's own
	// "Level_5".
	return fmt::format("Level{}_{}", ToString(hero), level);
}

bool IsContainerWallet(std::string_view wallet)
{
	return std::ranges::count(kContainerWallets, wallet) > 0;
}

bool BankItem::Reward::IsCardReward() const
{
	return Gives(*this, kCards, ProductIds::kCardPrefix);
}

bool BankItem::Reward::IsHeroReward() const
{
	return Gives(*this, kHeroes, ProductIds::kHeroPrefix);
}

// Goes by the wallet alone, so a level that comes through another product is not seen.
bool BankItem::Reward::IsLevelReward() const
{
	return wallet == kLevels && !reward.empty();
}

bool BankItem::HasSameCosts(const BankItem& other) const
{
	// Only this item's costs are walked, so without the comparison of sizes an item with one cost
	// would equal another that has the same cost and a second one besides. Within a wallet, names
	// and amounts must both agree, in any order.
	return costs.size() == other.costs.size() && std::ranges::all_of(costs, [&other](const Cost& own) {
		const Orvel::ItemCounts* others = CostIn(other.costs, own.wallet);
		return others && std::ranges::is_permutation(own.cost, *others);
	});
}

void VessaBankData::ReadJson(const Json& json, JsonReader& reader)
{
	// Copied, since the caller's document is const and DropNulls works on the document itself.
	Json catalogue = json;
	if (reader.mode == JsonReader::Mode::Lenient)
		DropNulls(catalogue);
	reader.ReadFields(catalogue, Fields());
}

const BankItem* VessaBankData::Find(std::string_view productId) const
{
	// The map's std::less<> lets a string_view be looked up without building a string.
	const auto found = items.find(productId);
	return found == items.end() ? nullptr : &found->second;
}

const BankItem::Costs& VessaBankData::GetProductCost(std::string_view productId) const
{
	return ItemOrEmpty(*this, productId).costs;
}

const BankItem::Rewards& VessaBankData::GetProductReward(std::string_view productId) const
{
	return ItemOrEmpty(*this, productId).rewards;
}

const BankItem::Rewards& VessaBankData::GetLevelReward(int level) const
{
	return GetProductReward(ProductIds::PlayerLevel(level));
}

const BankItem::Rewards& VessaBankData::GetHeroLevelReward(HeroId hero, int level) const
{
	return GetProductReward(ProductIds::HeroLevel(hero, level));
}

int32_t VessaBankData::GetHeroDuziviRudidCost(HeroId hero) const
{
	return PriceIn(GetProductCost(ProductIds::Hero(hero)), kCurrencies, kDuziviRudid);
}

// The MM of this name is the same currency as in GetHeroDuziviRudidCost.
int32_t VessaBankData::GetDeckSlotMMCost() const
{
	return PriceIn(GetProductCost(ProductIds::kDeckSlot), kCurrencies, kDuziviRudid);
}

int32_t VessaBankData::GetPlayerLevelXpCost(int level) const
{
	// Experience is listed as a cost in the levels wallet. A level without a product gives
	// kNoCost.
	return PriceIn(GetProductCost(ProductIds::PlayerLevel(level)), kLevels, kPlayerXp);
}

int32_t VessaBankData::GetHeroLevelXpCost(HeroId hero, int level) const
{
	return PriceIn(GetProductCost(ProductIds::HeroLevel(hero, level)), kLevels, HeroXp(hero));
}

std::vector<CraftingCost> VessaBankData::GetCardCraftingCost(CardId card) const
{
	const BankItem& crafted = ItemOrEmpty(*this, ProductIds::CraftCard(card));
	// Costs alone do not make a card craftable. An unknown product passes this test, as forSale is
	// true by default, but has no costs and ends with an empty list too.
	if (!crafted.forSale)
		return {};
	std::vector<CraftingCost> crafting;
	for (const BankItem::Cost& cost : crafted.costs) {
		// All costs of this wallet are gathered here, whereas PriceIn stops at the first.
		if (cost.wallet != kCurrencies)
			continue;
		for (const auto& [name, amount] : cost.cost) {
			if (const CurrencyObject* currency = AllData::Get().allCurrencyData.GetCurrencyFromName(name); currency && amount > 0)
				crafting.push_back({.currency = currency, .cost = amount});
		}
	}
	return crafting;
}

std::map<CardId, std::vector<CraftingCost>> VessaBankData::GetCardCraftingCosts() const
{
	std::map<CardId, std::vector<CraftingCost>> costs;
	for (const CardId card : EnumValues<CardId>()) {
		// A card that cannot be crafted still gets its key, with an empty list.
		if (card != CardId::UNDEFINED && card != CardId::EmptyCard)
			costs[card] = GetCardCraftingCost(card);
	}
	return costs;
}

int32_t VessaBankData::GetProductMMReward(std::string_view productId) const
{
	return SumOf(GetProductReward(productId), {kDuziviRudid});
}

int32_t VessaBankData::GetProductUTReward(std::string_view productId) const
{
	return SumOf(GetProductReward(productId), {kUniversalToken});
}

int32_t VessaBankData::GetProductOverUTReward(std::string_view productId) const
{
	return SumOf(ItemOrEmpty(*this, productId).overMaximumReward, {kUniversalToken});
}

int32_t VessaBankData::GetProductRewardCount(std::string_view productId) const
{
	// One plain total of two currencies: 300 coins and 20 tokens give 320.
	return SumOf(GetProductReward(productId), {kDuziviRudid, kUniversalToken});
}

std::optional<int64_t> VessaBankData::GetCurrencyLimit(std::string_view currencyId) const
{
	return LimitIn(currencyLimits, kCurrencies, currencyId);
}

std::optional<int64_t> VessaBankData::GetDeckSlotLimit() const
{
	// Deck slots are limited in the kMisc wallet, not among the currencies.
	return LimitIn(currencyLimits, kMisc, kDeckSlot);
}
