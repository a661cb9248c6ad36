#pragma once

#include "engine/core/task.h"
#include "settings/remote/bank_catalogue.h"

// The game's copy of the bank's catalogue, which outlasts a restart and a log-out. Only while there is none does a look-up wait
// for the download, and fail with it; an old copy answers at once, and is refreshed meanwhile.
namespace BankData {

constexpr const char* kFolder = "appdocs";
constexpr const char* kFile = "bank_purchasable_items";

// Whoever calls during a refresh shares its outcome. A reply that is no catalogue leaves the copy as it was.
Task<> RefreshVessaBankDataCache();

// Never null: while the server has sent no catalogue, it is an empty one. Ask it for many things after one wait.
Task<std::shared_ptr<const VessaBankData>> GetVessaBankData();

// Each is the look-up of that name in VessaBankData.
Task<BankItem::Costs> GetProductCost(std::string productId);
Task<BankItem::Rewards> GetProductReward(std::string productId);
Task<BankItem::Rewards> GetLevelReward(int level);
Task<BankItem::Rewards> GetHeroLevelReward(HeroId hero, int level);
Task<int32_t> GetHeroDuziviRudidCost(HeroId hero);
Task<int32_t> GetDeckSlotMMCost();
Task<int32_t> GetPlayerLevelXpCost(int level);
Task<int32_t> GetHeroLevelXpCost(HeroId hero, int level);
Task<std::vector<CraftingCost>> GetCardCraftingCost(CardId card);
Task<std::map<CardId, std::vector<CraftingCost>>> GetCardCraftingCosts();
Task<int32_t> GetProductMMReward(std::string productId);
Task<int32_t> GetProductUTReward(std::string productId);
Task<int32_t> GetProductOverUTReward(std::string productId);
Task<int32_t> GetProductRewardCount(std::string productId);
Task<std::optional<int64_t>> GetCurrencyLimit(std::string currencyId);
Task<std::optional<int64_t>> GetDeckSlotLimit();

} // namespace BankData
