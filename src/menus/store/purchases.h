#pragma once

#include "engine/core/task.h"
#include "user/purchases.h"

class ZuvPlayer;

// Buys a product that one can have but once, for the price that the player has been shown. Whatever fails, the wallets are read
// anew: if the player has it then, only the reply was lost, and the purchase has succeeded after all.
Task<VessaPurchaseResult> BuyForGood(std::shared_ptr<ZuvPlayer> player, std::string productId, int price,
	std::function<bool()> isOwned, Vessa::MaybeText referenceCode = {});
