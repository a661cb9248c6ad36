#pragma once

#include "common/basics/messaging.h"
#include "data/cards.h"
#include "data/rewards.h"
#include "menus/widgets/busy.h"

class PurchaseResult;
class ZuvPlayer;

// How many copies of a card the player has, and how far the tokens go towards the next one. Universal tokens fill in for any
// others, one for one.
struct CardCraftingInfo {
	CardCraftingInfo(const CardData& card, std::vector<CraftingCost> costs) : cardData(&card), CraftingCosts(std::move(costs)) {}

	// Without arguments it asks for whoever is signed in. Until the first call every number is 0.
	void Refresh();
	void Refresh(const ZuvPlayer& player);

	bool IsMaxed() const { return OwnedCardCount >= MaxAllowed; }

	// There is a price, and another copy to be had.
	bool IsValid() const { return RequiredTokens > 0; }
	bool CanAffordToCraft() const { return IsValid() && UniversalCurrencyCraftPercent >= 1; }

	// What the card's own tokens cover.
	int CoveredTokens() const { return RequiredTokens - RequiredUniversalTokens; }

	// "150/400": what they cover together with universal tokens, and the price.
	std::string Progress() const;

	// The card's own currency, unless universal tokens alone pay for it so far.
	const CurrencyObject& ShownCurrency() const;

	std::vector<const CurrencyObject*> Currencies() const;

	const CardData* cardData;
	std::vector<CraftingCost> CraftingCosts;

	int OwnedCardCount = 0;
	int MaxAllowed = 0;
	int AvailableTokens = 0;
	int RequiredTokens = 0;
	int RequiredUniversalTokens = 0;

	// What even they do not cover.
	int MissingTokens = 0;

	// The share of the price that the card's own tokens cover, and that with universal tokens.
	float CurrencyCraftPercent = 0;
	float UniversalCurrencyCraftPercent = 0;
};

// What the next copy takes of each currency, the universal tokens last.
std::vector<CraftingCost> GetFinalCraftingCosts(const CardCraftingInfo& info, const ZuvPlayer& player);

struct OnCardCrafted : Message<const CardData&> {};
struct OnCardCraftFailed : Message<> {};

// Buys the next copy at the price given, which the player has been shown. It buys one at most, however often it is called and
// whichever replies are lost, and goes on when the player leaves the screen.
Task<> CraftCard(CardCraftingInfo info, Ref<BusyCover> processing, Ref<PurchaseResult> purchaseFailed);
