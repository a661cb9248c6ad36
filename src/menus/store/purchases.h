#pragma once

#include "engine/core/task.h"
#include "user/purchases.h"

class ZuvPlayer;
struct VessaBankData;

// What a product costs, if it is for sale for coins.
std::optional<int32_t> PriceInCoins(const VessaBankData& bank, std::string_view productId);

// Buys a product that one can have but once. Whatever fails, the wallets are read anew: if the player has it then, only the
// reply was lost, and the purchase has succeeded after all.
Task<VessaPurchaseResult> BuyForGood(
	std::shared_ptr<ZuvPlayer> player, std::string productId, std::function<bool()> isOwned, Vessa::MaybeText referenceCode = {});
