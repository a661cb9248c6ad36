/*
 * Buys one-off products and lets ownership, read after a refresh, overrule a reply that reports
 * failure.
 */
#include "menus/store/purchases.h"

#include "user/wallets/reward_group.h"
#include "user/zuv_player.h"

namespace {

// What the catalogue says that the product gives.
Task<Vessa::Wallets> ListedRewards(std::string productId)
{
	Vessa::Wallets rewards;
	for (const auto& [wallet, items] : co_await User::RewardGroup::GetDictionaryFromProduct(productId)) {
		for (const auto& [item, count] : items)
			rewards[wallet][item] = count;
	}
	co_return rewards;
}

} // namespace

Task<VessaPurchaseResult> BuyForGood(std::shared_ptr<ZuvPlayer> player, std::string productId, int price,
	std::function<bool()> isOwned, Vessa::MaybeText referenceCode)
{
	VessaPurchaseResult result = co_await player->TryPurchaseProduct(productId, 1, std::move(referenceCode), price);
	if (result.success)
		co_return result;
	// Must finish before isOwned is asked, or the answer would come from the old caches.
	co_await player->RefreshWalletCaches();
	if (isOwned())
		co_return {.success = true, .rewards = co_await ListedRewards(productId)};
	// Not owned, so the caller gets the first failure with its details.
	co_return result;
}
