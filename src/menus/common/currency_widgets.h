#pragma once

#include "common/localisation/localised_text.h"
#include "engine/graphics/image.h"
#include "engine/ui/widget.h"

class Tooltip;
struct CurrencyObject;

using HoverCallback = std::function<void(bool hovered)>;

// Follows the player's balance of one currency. Its template is "kit/currency".
class PlayerCurrency : public Component {
public:
	void Init(const CurrencyObject& counted, HoverCallback OnHover, std::function<void()> OnClick);

	Ref<QM_TextUI> text;
	Ref<Image> icon;
	Ref<Button> btn;

	// The scene may name it in place of Init.
	const CurrencyObject* currency = nullptr;

	FIELDS(text, icon, Optional(btn), currency)

protected:
	void OnCreate() override;

private:
	void ShowCurrency();
	void UpdateText(const std::string& currencyId, int32_t currencyBalance, int32_t previousBalance);
	void OnClicked();

	Event<bool> onHover;
	Event<> onClick;
};

// A fixed amount of a currency, as in a reward. Its template is "kit/currency_amount"; each part may be missing.
class CurrencyUI : public Component {
public:
	// The first leaves the count empty for none. Callbacks add up.
	void Init(int32_t amount, const CurrencyObject& type, HoverCallback OnHover = {});
	void Init(int32_t amount, std::string name, HoverCallback OnHover = {});

	Ref<QM_TextUI> count;
	Ref<QM_TextUI> title;
	Ref<Image> icon;
	Ref<Button> button;

	FIELDS(Optional(count), Optional(title), Optional(icon), Optional(button))

private:
	void Show(std::string amount, std::string name, HoverCallback OnHover);
};

// Has the tooltip tell of the currency while the anchor is hovered.
HoverCallback DescribeCurrency(Ref<Tooltip> tooltip, Ref<SceneObject> anchor, const CurrencyObject& currency);
