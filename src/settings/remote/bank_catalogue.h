#pragma once

#include "data/ids.h"
#include "data/rewards.h"
#include "orvel/models/rewards.h"

#include <map>

// The ids of the products that the game finds by itself.
namespace ProductIds {

constexpr const char* kDeckSlot = "DeckSlot";
constexpr std::string_view kCardPrefix = "Card_";
constexpr std::string_view kHeroPrefix = "Hero_";

std::string Card(CardId card);
std::string CraftCard(CardId card);
std::string Hero(HeroId hero);
std::string PlayerLevel(int level);
std::string HeroLevel(HeroId hero, int level);

} // namespace ProductIds

// In a reward, the items of a container wallet are products. This is one of them.
constexpr const char* kProductsWallet = "BankPurchaseItem";
bool IsContainerWallet(std::string_view wallet);

// A product of the bank.
struct BankItem {
	struct Cost {
		std::string wallet;
		Orvel::ItemCounts cost;

		FIELDS(wallet, cost)
	};

	struct Reward {
		bool IsCardReward() const;
		bool IsHeroReward() const;
		bool IsLevelReward() const;

		std::string wallet;
		Orvel::ItemCounts reward;

		// The names are other products, each given that many times.
		bool isSubItemReward = false;

		FIELDS(wallet, reward, Named("itemReward", isSubItemReward))
	};

	using Costs = std::vector<Cost>;
	using Rewards = std::vector<Reward>;

	// In whatever order they are listed.
	bool HasSameCosts(const BankItem& other) const;

	std::string description;
	Costs costs;
	Rewards rewards;

	// Given instead to a player who has the most that one can have.
	Rewards overMaximumReward;

	// Only the bank reads these two: how often one account may buy it, and whether it can be bought or only be given.
	std::optional<int32_t> purchaseLimit;
	bool forSale = true;

	FIELDS(description, costs, rewards, overMaximumReward, purchaseLimit, forSale)
};

// A price as a screen shows it.
struct CurrencyCost {
	std::string name;
	const CurrencyObject* currency = nullptr;
	int32_t requiredCount = 0;
};

// The bank's catalogue, as a plain value. The game's own copy is in BankData.
struct VessaBankData {
	// What a price is when the catalogue has none.
	static constexpr int32_t kNoCost = -1;

	// In what a server sends, a null entry counts as none.
	void ReadJson(const Json& json, JsonReader& reader);

	// Null when there is none.
	const BankItem* Find(std::string_view productId) const;

	// Empty for an unknown product.
	const BankItem::Costs& GetProductCost(std::string_view productId) const;
	const BankItem::Rewards& GetProductReward(std::string_view productId) const;
	const BankItem::Rewards& GetLevelReward(int level) const;
	const BankItem::Rewards& GetHeroLevelReward(HeroId hero, int level) const;

	int32_t GetHeroDuziviRudidCost(HeroId hero) const;
	int32_t GetDeckSlotMMCost() const;
	int32_t GetPlayerLevelXpCost(int level) const;
	int32_t GetHeroLevelXpCost(HeroId hero, int level) const;

	// Without the currencies that the installed content lacks.
	std::vector<CraftingCost> GetCardCraftingCost(CardId card) const;
	std::map<CardId, std::vector<CraftingCost>> GetCardCraftingCosts() const;

	// What a product gives of coins (MM), of universal tokens (UT), and of both together.
	int32_t GetProductMMReward(std::string_view productId) const;
	int32_t GetProductUTReward(std::string_view productId) const;
	int32_t GetProductOverUTReward(std::string_view productId) const;
	int32_t GetProductRewardCount(std::string_view productId) const;

	// Nothing where there is none.
	std::optional<int64_t> GetCurrencyLimit(std::string_view currencyId) const;
	std::optional<int64_t> GetDeckSlotLimit() const;

	std::map<std::string, BankItem, std::less<>> items;

	// The greatest balances, by wallet.
	Vessa::Wallets currencyLimits;

	FIELDS(items, currencyLimits)
};
