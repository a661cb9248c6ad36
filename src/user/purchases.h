#pragma once

#include "vessa/models/bank.h"

class ZuvPlayer;

// A member's name is also the key of the text that tells the player.
// clang-format off
NAMED_ENUM(VessaPurchaseFailedReason, int32_t,
	None, PurchaseTooSoon, PurchaseItemNotFound, RequestParameterMissing, NotLoggedIn, AppInvalidPip, AppInvalidQuantity,
	AppInvalidPop, AppMaximumPurchaseLimit, InternetException, InvalidResponseException, InvalidSessionException,
	NetworkException, ApiUnavailableException, ApiDisabledException, NotEnoughFunds, PurchaseMissingIAP, UnknownError = 99);
// clang-format on

// How a purchase at the bank went. After a failure both tables are empty.
struct VessaPurchaseResult {
	bool success = false;
	VessaPurchaseFailedReason purchaseFailedReason = VessaPurchaseFailedReason::None;

	// What went into the wallets.
	Vessa::Wallets rewards;

	// What the catalogue lists and the bank held back, such as copies of a card beyond the limit.
	Vessa::Wallets sharedRewards;
};

// Some of a product of the bank, for the price of them all that the player has been shown.
struct ProductOrder {
	std::string productId;
	int price = 0;
	int quantity = 1;
	Vessa::MaybeText referenceCode = {};
};

// Whether the player's wallets show a purchase. An empty one never finds it there.
using ArrivalCheck = std::function<bool(const ZuvPlayer&)>;
