#pragma once

#include "engine/core/task.h"
#include "user/purchases.h"

class ZuvPlayer;

// Something that a player may buy again and again, such as the next copy of a card, but only once at each press.
struct OncePurchase {
	// Those that change with it.
	std::vector<std::string> wallets;

	// These two look at the player's wallets.
	std::function<bool()> HasArrived;
	std::function<bool()> CanPay;

	// None is a success.
	std::function<Task<VessaPurchaseFailedReason>()> Buy;
};

// The wallets alone tell whether a purchase went through whose reply was lost, so they are read before it and after a failure.
Task<VessaPurchaseFailedReason> BuyOnce(ZuvPlayer& player, const OncePurchase& purchase);
