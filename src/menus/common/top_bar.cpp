/*
 * Puts a title and a chosen set of currency counters on the bar, and opens and closes the options
 * and inventory panels from its buttons. SetCurrency clears the bar before it adds counters, and
 * can make them lead to the store, with TabThatSells choosing the tab. Calls about quitting and
 * the nexus are handed on to the options panel.
 */
#include "menus/common/top_bar.h"

#include "audio/audio.h"
#include "common/basics/task_extensions.h"
#include "data/rewards.h"
#include "menus/common/currency_widgets.h"
#include "menus/common/navigation.h"
#include "menus/common/open_records.h"
#include "menus/framework/menu_names.h"
#include "user/wallets/currency_manager.h"

namespace {

StoreTab TabThatSells(const CurrencyObject& currency)
{
	using Names = User::PlayerCurrencyManager::CurrencyNames;
	return currency.name == Names::DuziviRudid ? StoreTab::DuziviRudid : StoreTab::DailyItems;
}

} // namespace

void TopBar::OnStart()
{
	Listen(inventoryBtn->onClick, [this] { inventoryPopup->ShowOrHide(); });
	Listen(optionsBtn->onClick, &TopBar::ToggleOptions);
}

void TopBar::SetTitle(const std::string& titleKey)
{
	title->localizeKey = titleKey;
	TaskExtensions::RunAsync(title->LocalizeTextAndFontAsync());
}

void TopBar::SetCurrency(const std::vector<const CurrencyObject*>& currencyToShow, MoveToStore allowMoveToStore)
{
	ClearCurrency();
	for (const CurrencyObject* currency : currencyToShow) {
		std::function<void()> onClick;
		// The handler keeps a pointer to the record, not a copy, so the record must outlive the
		// counter. Otherwise the handler stays empty.
		if (allowMoveToStore == MoveToStore::Yes)
			onClick = [currency] {
				GoTo(MenuNames::Store, std::make_shared<StoreMenuData>(TabThatSells(*currency)), Cover::Yes);
			};
		auto& counter = currencyContainer->Add<PlayerCurrency>();
		counter.Object().name = currency->name;
		counter.Init(*currency, {}, std::move(onClick));
	}
}

void TopBar::ShowButtons(bool canShowButtons)
{
	optionsBtn->Object().SetActive(canShowButtons);
	inventoryBtn->Object().SetActive(canShowButtons);
}

void TopBar::ToggleOptions()
{
	if (optionsPanel->Object().IsActive())
		return optionsPanel->Hide();
	Audio::PlayClick();
	optionsPanel->Show();
}

void TopBar::ToggleQuit()
{
	optionsPanel->ToggleQuit();
}

void TopBar::ToggleNexus()
{
	optionsPanel->ToggleNexus();
}

void TopBar::SetNexusCallback(std::function<void()> onNexusClosed)
{
	optionsPanel->SetNexusClosed(std::move(onNexusClosed));
}

bool TopBar::TryHidePanel()
{
	// Deals with at most one panel per call, the options first. The inventory closes only on a
	// call for which the options have nothing to hide.
	if (optionsPanel->TryHide())
		return true;
	if (!inventoryPopup->Object().IsActive())
		return false;
	inventoryPopup->Close();
	return true;
}

REGISTER_KINDS(TopBar);
