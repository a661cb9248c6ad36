#pragma once

#include "menus/collection/card_crafting.h"

// The base of what shows a card with the state of its crafting, and keeps that in step with the player's wallets.
class CardDisplay : public Component {
public:
	const CardData* Card() const { return CraftingInfo ? CraftingInfo->cardData : nullptr; }

	std::optional<CardCraftingInfo> CraftingInfo;

protected:
	void OnCreate() override;

	// Once for all changes of a frame, since one purchase changes several balances.
	void OnUpdate() override;

	// Hears of a fresh CraftingInfo.
	virtual void ShowCrafting() = 0;

	void RefreshCraftingInfo();
	void RefreshLater() { isOutOfDate = true; }

private:
	bool isOutOfDate = false;
};
