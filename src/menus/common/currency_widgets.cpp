/*
 * Draws amounts of currency, either a live balance or a fixed number. PlayerCurrency learns its
 * currency from Init or from the scene, and both ways lead to ShowCurrency, which does nothing
 * until there is a currency and a player who is set up. From then on balance messages reach
 * UpdateText directly.
 */
#include "menus/common/currency_widgets.h"

#include "audio/audio.h"
#include "common/assets/resource_loader.h"
#include "common/basics/debug.h"
#include "common/localisation/localization_manager.h"
#include "data/rewards.h"
#include "menus/widgets/tooltip.h"
#include "user/game.h"
#include "user/wallets/currency_manager.h"
#include "user/zuv_player.h"

void PlayerCurrency::Init(const CurrencyObject& counted, HoverCallback OnHover, std::function<void()> OnClick)
{
	// A second currency is logged but still takes over. The callbacks are added to the earlier
	// ones, which keep firing.
	if (currency)
		QMDebug::LogError("Initializing player currency twice?? Something is wrong...");
	currency = &counted;
	ShowCurrency();
	if (OnHover)
		onHover.Add(std::move(OnHover));
	if (OnClick)
		onClick.Add(std::move(OnClick));
}

void PlayerCurrency::OnCreate()
{
	ShowCurrency();
	if (btn) {
		Listen(btn->onHoverChanged, [this](bool hovered) { onHover(hovered); });
		Listen(btn->onClick, &PlayerCurrency::OnClicked);
	}
	// The number is formatted for the language, so it is drawn anew when that changes.
	Listen(LocalizationManager::Instance().OnLanguageChanged, &PlayerCurrency::ShowCurrency);
	Messaging<User::PlayerCurrencyManager::CurrencyBalanceChanged>::Register({this, &PlayerCurrency::UpdateText});
}

void PlayerCurrency::ShowCurrency()
{
	const auto player = Game::Player();
	if (!currency || !player || !player->IsSetUp())
		return;
	ResourceLoader::LoadSpriteFromSpriteReference(currency->icon, icon.Get());
	UpdateText(currency->name, player->PlayerCurrencyManager->GetCurrency(currency->name), 0);
}

void PlayerCurrency::UpdateText(const std::string& currencyId, int32_t currencyBalance, int32_t)
{
	// Messages arrive for other currencies too, and those are dropped here by name.
	if (currency && currencyId == currency->name)
		text->SetText(LocalizationManager::Instance().FormatInt(currencyBalance));
}

void PlayerCurrency::OnClicked()
{
	Audio::PlayClick();
	onClick();
}

void CurrencyUI::Init(int32_t amount, const CurrencyObject& type, HoverCallback OnHover)
{
	ResourceLoader::LoadSpriteFromSpriteReference(type.icon, icon.Get());
	// An amount of 0 gives an empty count and 250 gives "250", whereas the overload that takes a
	// name writes "0".
	Show(amount ? std::to_string(amount) : "", LocalizationManager::Instance().GetText(type.title), std::move(OnHover));
}

void CurrencyUI::Init(int32_t amount, std::string name, HoverCallback OnHover)
{
	Show(std::to_string(amount), std::move(name), std::move(OnHover));
}

void CurrencyUI::Show(std::string amount, std::string name, HoverCallback OnHover)
{
	if (count)
		count->SetText(std::move(amount));
	if (title)
		title->SetText(std::move(name));
	if (button && OnHover)
		Listen(button->onHoverChanged, std::move(OnHover));
}

HoverCallback DescribeCurrency(Ref<Tooltip> tooltip, Ref<SceneObject> anchor, const CurrencyObject& currency)
{
	// The currency is held by reference and must outlive the callback. The texts are looked up on
	// each hover, so they follow the current language.
	return [tooltip, anchor, &currency](bool hovered) {
		const LocalizationManager& texts = LocalizationManager::Instance();
		if (tooltip)
			tooltip->OnHovered(
				hovered, anchor.Get(), texts.GetText(currency.title), texts.GetText(currency.description), currency.icon);
	};
}

REGISTER_KINDS(PlayerCurrency, CurrencyUI);
