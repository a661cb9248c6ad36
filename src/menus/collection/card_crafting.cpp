/*
 * Works out what the next copy of a card costs, and buys it. Refresh turns wallet balances into
 * totals for display, and GetFinalCraftingCosts splits the price over the currencies. CraftCard
 * places the order and announces the outcome by message, which makes the card displays refresh.
 */
#include "menus/collection/card_crafting.h"

#include "analytics/events/analytics_manager.h"
#include "audio/audio.h"
#include "common/basics/strings.h"
#include "common/basics/task_extensions.h"
#include "menus/rewards/purchase_popups.h"
#include "settings/remote/bank_catalogue.h"
#include "user/game.h"
#include "user/wallets/currency_manager.h"
#include "user/wallets/stats_manager.h"
#include "user/zuv_player.h"

#include <fmt/format.h>

namespace {

bool IsUniversal(const CraftingCost& cost)
{
	return cost.currency->name == WalletKeys::kUniversalToken;
}

int BalanceOf(const ZuvPlayer& player, const CurrencyObject& currency)
{
	return player.PlayerCurrencyManager->GetCurrency(currency.name);
}

// For a cost of 300, a balance of 200 gives 100 and a balance of 350 gives 0.
int ShortfallOf(const ZuvPlayer& player, const CraftingCost& cost)
{
	return std::max(cost.cost - BalanceOf(player, *cost.currency), 0);
}

float Share(int part, int whole)
{
	return std::clamp(float(part) / float(whole), 0.f, 1.f);
}

void CardCraftedAnalytics(const ZuvPlayer& player, const CardCraftingInfo& info, const std::vector<CraftingCost>& finalCosts)
{
	std::vector<std::string> names;
	int remaining = 0;
	for (const CraftingCost& cost : finalCosts) {
		names.push_back(cost.currency->name);
		remaining += BalanceOf(player, *cost.currency);
	}
	AnalyticsManager::CardCrafted(ToString(info.cardData->DataId), Strings::Join(names, ", "), info.RequiredTokens,
		info.AvailableTokens, remaining, player.GetCardCount(info.cardData->DataId), "crafted", 1);
}

} // namespace

void CardCraftingInfo::Refresh()
{
	if (const auto player = Game::PlayerWithWallets())
		Refresh(*player);
}

void CardCraftingInfo::Refresh(const ZuvPlayer& player)
{
	MaxAllowed = cardData->MaxOwneable();
	OwnedCardCount = std::min(player.GetCardCount(cardData->DataId), MaxAllowed);
	AvailableTokens = RequiredTokens = RequiredUniversalTokens = MissingTokens = 0;
	CurrencyCraftPercent = UniversalCurrencyCraftPercent = 0;
	// The token numbers stay at 0 here, so IsValid is false and no price is shown.
	if (CraftingCosts.empty() || IsMaxed())
		return;

	// A surplus of one currency pays for no other.
	int universal = player.PlayerCurrencyManager->GetUniversalTokens();
	// With costs of 300 and 100, balances of 200 and 150 and 60 universal tokens, the price is
	// 400, the shortfall 100 and MissingTokens 40. The shares become 0.75 and 0.9.
	for (const CraftingCost& cost : CraftingCosts) {
		RequiredTokens += cost.cost;
		AvailableTokens += BalanceOf(player, *cost.currency);
		RequiredUniversalTokens += ShortfallOf(player, cost);
		// A price in universal tokens uses them up first, so the same token cannot also fill in
		// for another currency.
		if (IsUniversal(cost))
			universal = std::max(universal - cost.cost, 0);
	}
	MissingTokens = std::max(RequiredUniversalTokens - universal, 0);
	CurrencyCraftPercent = Share(CoveredTokens(), RequiredTokens);
	UniversalCurrencyCraftPercent = Share(RequiredTokens - MissingTokens, RequiredTokens);
}

std::string CardCraftingInfo::Progress() const
{
	return fmt::format("{}/{}", RequiredTokens - MissingTokens, RequiredTokens);
}

const CurrencyObject& CardCraftingInfo::ShownCurrency() const
{
	const bool isUniversal = CoveredTokens() == 0 && MissingTokens < RequiredTokens;
	// Taking the front needs at least one cost, so this is for cards that have a price.
	return isUniversal ? *AllCurrencyData::GetCurrencyWithName(WalletKeys::kUniversalToken) : *CraftingCosts.front().currency;
}

std::vector<const CurrencyObject*> CardCraftingInfo::Currencies() const
{
	std::vector<const CurrencyObject*> currencies;
	for (const CraftingCost& cost : CraftingCosts)
		currencies.push_back(cost.currency);
	return currencies;
}

std::vector<CraftingCost> GetFinalCraftingCosts(const CardCraftingInfo& info, const ZuvPlayer& player)
{
	std::vector<CraftingCost> costs;
	// What remains is the part that the balance covers: 200 of a cost of 300 if the player has
	// 200. An entry can be 0.
	for (const CraftingCost& cost : info.CraftingCosts)
		costs.push_back({cost.currency, cost.cost - ShortfallOf(player, cost)});
	if (info.RequiredUniversalTokens > 0)
		costs.push_back({AllCurrencyData::GetCurrencyWithName(WalletKeys::kUniversalToken), info.RequiredUniversalTokens});
	return costs;
}

Task<> CraftCard(CardCraftingInfo info, Ref<BusyCover> processing, Ref<PurchaseResult> purchaseFailed)
{
	const auto player = Game::PlayerWithWallets();
	const BusyFlag::Scope scope = processing->Begin();
	if (!scope || !player)
		co_return;

	Audio::PlayClick();
	// Worked out before Buy, since the split depends on balances that the purchase changes.
	const std::vector<CraftingCost> finalCosts = GetFinalCraftingCosts(info, *player);
	const CardId card = info.cardData->DataId;
	const ProductOrder order = {
		ProductIds::CraftCard(card), info.RequiredTokens, {}, info.CraftingCosts, info.RequiredUniversalTokens};
	// Pairs a way to read the count now with the count before the order, so that the two can be
	// compared.
	const ArrivalCheck hasArrived = {[card](const ZuvPlayer& buyer) { return buyer.GetCardCount(card); }, info.OwnedCardCount};
	// Stands as the result when the price cannot be paid and no order is sent.
	VessaPurchaseResult result = {.purchaseFailedReason = VessaPurchaseFailedReason::NotEnoughFunds};
	if (info.CanAffordToCraft())
		result = co_await player->Buy(order, hasArrived);
	// The player may have been deactivated during the wait; then nothing is announced.
	if (player->IsDeactivated())
		co_return;
	if (result.success) {
		CardCraftedAnalytics(*player, info, finalCosts);
		Messaging<OnCardCrafted>::Send(*info.cardData);
		TaskExtensions::RunAsync(player->PlayerStatsManager->Refresh());
		co_return;
	}
	Messaging<OnCardCraftFailed>::Send();
	// The popup may be gone if the screen was left during the purchase.
	if (purchaseFailed)
		purchaseFailed->ShowFailure(result.purchaseFailedReason);
}
