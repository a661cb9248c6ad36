/*
 * Messages about crafting and balances only set a flag. The next OnUpdate recalculates
 * CraftingInfo and hands over to the subclass through ShowCrafting.
 */
#include "menus/collection/card_display.h"

#include "user/wallets/currency_manager.h"

void CardDisplay::OnCreate()
{
	Messaging<OnCardCrafted>::Register({this, [this](const CardData&) { RefreshLater(); }});
	Messaging<OnCardCraftFailed>::Register({this, [this] { RefreshLater(); }});
	Messaging<User::PlayerCurrencyManager::CurrencyBalanceChanged>::Register(
		{this, [this](const std::string&, int32_t, int32_t) { RefreshLater(); }});
}

void CardDisplay::OnUpdate()
{
	if (isOutOfDate)
		RefreshCraftingInfo();
}

void CardDisplay::RefreshCraftingInfo()
{
	isOutOfDate = false;
	// Before a first card is set there is nothing to recalculate.
	if (!CraftingInfo)
		return;
	CraftingInfo->Refresh();
	ShowCrafting();
}
