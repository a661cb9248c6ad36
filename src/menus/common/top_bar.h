#pragma once

#include "menus/common/inventory_popup.h"
#include "menus/framework/menu.h"
#include "menus/profile/options_panel.h"
#include "menus/widgets/kit.h"

// Along the top of a screen: its title, the balances that matter there, the inventory and the options.
class TopBar : public MenuBar {
public:
	// Whether a press on a balance opens the store.
	enum class MoveToStore { No, Yes };

	// The bar that was made last; null without one.
	static TopBar* Instance() { return static_cast<TopBar*>(MenuBar::Instance()); }

	void SetTitle(const std::string& titleKey);
	void SetCurrency(const std::vector<const CurrencyObject*>& currencyToShow, MoveToStore allowMoveToStore);
	void ClearCurrency() { currencyContainer->Clear(); }
	void ShowButtons(bool canShowButtons);
	bool TryHidePanel() override;

	void ToggleOptions();
	void ToggleQuit();

	// The page for a creator's code, and who hears that it was closed.
	void ToggleNexus();
	void SetNexusCallback(std::function<void()> onNexusClosed);

	Ref<QM_TextUI> title;
	Ref<ItemList> currencyContainer;
	Ref<InventoryPopup> inventoryPopup;
	Ref<OptionsPanel> optionsPanel;
	Ref<Button> optionsBtn;
	Ref<Button> inventoryBtn;

	FIELDS(title, currencyContainer, inventoryPopup, optionsPanel, optionsBtn, inventoryBtn)

protected:
	void OnStart() override;
};
