#pragma once

#include "vessa/models/bank.h"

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
