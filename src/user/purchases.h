#pragma once

#include "data/rewards.h"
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

// A product of the bank, for the price that the player has been shown.
struct ProductOrder {
	std::string productId;
	int price = 0;
	Vessa::MaybeText referenceCode = {};

	// The price by currency, where universal tokens make up for what is missing, and how many of those the player was shown.
	std::vector<CraftingCost> parts = {};
	int universalTokens = 0;
};

// Tells whether a purchase has arrived: the player has more of it than the screen showed. What one can have but once counts 0
// or 1.
class ArrivalCheck {
public:
	ArrivalCheck(std::function<int(const ZuvPlayer&)> count, int shown) : count(std::move(count)), shown(shown) {}

	bool operator()(const ZuvPlayer& player) const { return count(player) > shown; }

private:
	std::function<int(const ZuvPlayer&)> count;
	int shown;
};
