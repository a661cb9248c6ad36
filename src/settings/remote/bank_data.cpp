/*
 * Holds one shared catalogue and answers the look-ups of VessaBankData from it asynchronously.
 * They all go through GetVessaBankData, which waits for a download while there is no catalogue and
 * otherwise hands out the present one, starting a refresh when it is too old. Download replaces
 * the shared pointer and leaves the old object untouched, so whoever still holds that can go on
 * reading it.
 */
#include "settings/remote/bank_data.h"

#include "common/basics/task_extensions.h"
#include "engine/core/global_state.h"
#include "settings/document/sku_settings.h"
#include "settings/remote/static_documents.h"

namespace BankData {
namespace {

constexpr TimeSpan kCacheTimeWithoutSettings = 2min;

struct State {
	std::shared_ptr<const VessaBankData> catalogue;

	// By the device's clock. A refresh that failed counts too, or every look-up would ask a server that is down.
	DateTime lastRefresh;
	// The first refresh can start only because a task that was never set counts as done.
	Task<> refresh;
};

State state;
const GlobalState reset([] { state = {}; });

bool IsCacheExpired()
{
	const auto sku = SkuSettings::Instance();
	// Strictly greater: with two minutes, a copy is still current at exactly 2:00.
	return Clock::UtcNow() - state.lastRefresh > (sku ? sku->settings.bankCacheTime : kCacheTimeWithoutSettings);
}

Task<> Download()
{
	// Must come before the wait, since nothing below it runs when the fetch throws.
	state.lastRefresh = Clock::UtcNow();
	const auto catalogue = co_await StorageDataFetcher::Get<VessaBankData>(kFolder, kFile);

	// Or the next refresh would be handed the same object.
	StorageDataFetcher::ClearCache(kFolder, kFile);
	if (catalogue)
		state.catalogue = catalogue;
}

} // namespace

Task<> RefreshVessaBankDataCache()
{
	if (state.refresh.IsDone())
		state.refresh = Download();
	return state.refresh;
}

Task<std::shared_ptr<const VessaBankData>> GetVessaBankData()
{
	// Without a catalogue the age plays no part: the look-up waits, and a failure reaches its
	// caller. With an old one the refresh runs unawaited, and this caller still gets the old
	// prices.
	if (!state.catalogue)
		co_await RefreshVessaBankDataCache();
	else if (IsCacheExpired() && state.refresh.IsDone())
		TaskExtensions::RunAsync(RefreshVessaBankDataCache());
	co_return state.catalogue ? state.catalogue : std::make_shared<VessaBankData>();
}

Task<BankItem::Costs> GetProductCost(std::string productId)
{
	// The costs are copied out, because the pointer held by this statement may be the last one to
	// the catalogue after a refresh. The id is taken by value, as the wait may outlast the
	// caller's string.
	co_return (co_await GetVessaBankData())->GetProductCost(productId);
}

Task<BankItem::Rewards> GetProductReward(std::string productId)
{
	co_return (co_await GetVessaBankData())->GetProductReward(productId);
}

Task<BankItem::Rewards> GetLevelReward(int level)
{
	co_return (co_await GetVessaBankData())->GetLevelReward(level);
}

Task<BankItem::Rewards> GetHeroLevelReward(HeroId hero, int level)
{
	co_return (co_await GetVessaBankData())->GetHeroLevelReward(hero, level);
}

Task<int32_t> GetHeroDuziviRudidCost(HeroId hero)
{
	// kNoCost passes through unchanged, and also comes from an empty catalogue.
	co_return (co_await GetVessaBankData())->GetHeroDuziviRudidCost(hero);
}

Task<int32_t> GetDeckSlotMMCost()
{
	co_return (co_await GetVessaBankData())->GetDeckSlotMMCost();
}

Task<int32_t> GetPlayerLevelXpCost(int level)
{
	co_return (co_await GetVessaBankData())->GetPlayerLevelXpCost(level);
}

Task<int32_t> GetHeroLevelXpCost(HeroId hero, int level)
{
	co_return (co_await GetVessaBankData())->GetHeroLevelXpCost(hero, level);
}

Task<std::vector<CraftingCost>> GetCardCraftingCost(CardId card)
{
	co_return (co_await GetVessaBankData())->GetCardCraftingCost(card);
}

Task<std::map<CardId, std::vector<CraftingCost>>> GetCardCraftingCosts()
{
	// All cards are priced from the same catalogue; separate calls could fall on both sides of a
	// refresh.
	co_return (co_await GetVessaBankData())->GetCardCraftingCosts();
}

Task<int32_t> GetProductMMReward(std::string productId)
{
	co_return (co_await GetVessaBankData())->GetProductMMReward(productId);
}

Task<int32_t> GetProductUTReward(std::string productId)
{
	co_return (co_await GetVessaBankData())->GetProductUTReward(productId);
}

Task<int32_t> GetProductOverUTReward(std::string productId)
{
	co_return (co_await GetVessaBankData())->GetProductOverUTReward(productId);
}

Task<int32_t> GetProductRewardCount(std::string productId)
{
	// A 0 may also mean that the product is unknown or that no catalogue has come yet.
	co_return (co_await GetVessaBankData())->GetProductRewardCount(productId);
}

Task<std::optional<int64_t>> GetCurrencyLimit(std::string currencyId)
{
	co_return (co_await GetVessaBankData())->GetCurrencyLimit(currencyId);
}

Task<std::optional<int64_t>> GetDeckSlotLimit()
{
	co_return (co_await GetVessaBankData())->GetDeckSlotLimit();
}

} // namespace BankData
