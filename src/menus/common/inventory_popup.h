#pragma once

#include "engine/ui/widget.h"
#include "menus/widgets/kit.h"
#include "menus/widgets/tooltip.h"

// Every balance of the player in one place. It belongs to the top bar.
class InventoryPopup : public Component {
public:
	void Show();
	void Close();
	void ShowOrHide();

	Ref<Button> close;
	Ref<Button> bgClose;
	Ref<ItemList> currencyContainer;
	Ref<Tooltip> tooltip;

	FIELDS(close, bgClose, currencyContainer, tooltip)

protected:
	void OnCreate() override;
	void OnDisable() override;

private:
	void AddCounter(std::string_view currencyName);
};
