/*
 * Fills a popup with one counter per currency when it is created, then opens, closes or toggles it
 * by switching its object on and off. Both close buttons lead to Close, and whatever disables the
 * popup also hides the tooltip that its counters share.
 */
#include "menus/common/inventory_popup.h"

#include "analytics/events/analytics_manager.h"
#include "audio/audio.h"
#include "data/rewards.h"
#include "engine/scene/scene.h"
#include "menus/common/currency_widgets.h"
#include "user/wallets/currency_manager.h"

void InventoryPopup::Show()
{
	Object().SetActive(true);
	AnalyticsManager::OpenPopup(Object().name, Object().GetScene()->name);
}

void InventoryPopup::Close()
{
	Audio::PlayClick();
	Object().SetActive(false);
}

void InventoryPopup::ShowOrHide()
{
	Audio::PlayClick();
	if (Object().IsActive())
		Close();
	else
		Show();
}

void InventoryPopup::OnCreate()
{
	Listen(close->onClick, &InventoryPopup::Close);
	Listen(bgClose->onClick, &InventoryPopup::Close);

	using Names = User::PlayerCurrencyManager::CurrencyNames;
	// Counters are added in the order of these calls: the two named here, then the other
	// currencies, then the card packs.
	AddCounter(Names::DuziviRudid);
	AddCounter(Names::UniversalToken);
	for (const char* name : Names::AllNonUniversalCurrencies)
		AddCounter(name);
	for (const char* name : Names::CardPackCurrencies)
		AddCounter(name);
}

void InventoryPopup::OnDisable()
{
	if (tooltip)
		tooltip->Hide();
}

void InventoryPopup::AddCounter(std::string_view currencyName)
{
	const CurrencyObject* currency = AllCurrencyData::GetCurrencyWithName(currencyName);
	// A name without a record is passed over, and the other counters are still made.
	if (!currency)
		return;
	auto& counter = currencyContainer->Add<PlayerCurrency>();
	counter.Object().name = currency->name;
	counter.Init(*currency, DescribeCurrency(tooltip, counter.Object(), *currency), {});
}

REGISTER_KINDS(InventoryPopup);
