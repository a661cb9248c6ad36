#pragma once

#include "menus/collection/collection_host.h"
#include "menus/common/deck_card_button.h"
#include "menus/rewards/hero_displays.h"
#include "menus/widgets/kit.h"

// A panel of the deck page that only shows something. Its templates are based on "kit/popup".
class DeckPanel : public Component {
public:
	Ref<Button> closeButton;
	Ref<Button> backgroundButton;

	FIELDS(closeButton, backgroundButton)

protected:
	void OnCreate() override;

private:
	void Close();
};

class HeroAbilityPopup : public DeckPanel {
public:
	void Show(HeroId hero);

	Ref<HeroAbilityInfoDisplay> heroAbilityInfo;

	FIELDS_WITH_BASE(DeckPanel, heroAbilityInfo)
};

// All of a deck at a glance: monkeys, then Plimps, then powers.
class DeckInspectPopup : public DeckPanel {
public:
	void ShowDeck(const DeckSaveData& deck);

	Ref<QM_TextUI> deckName;
	Ref<Image> background;
	Ref<Image> heroBanner;
	Ref<Image> heroIcon;
	Ref<QM_TextUI> monkeyCount;
	Ref<QM_TextUI> plimpCount;
	Ref<QM_TextUI> powerCount;

	// One column for each type of card.
	std::vector<Ref<ItemList>> columns;

	FIELDS_WITH_BASE(DeckPanel, deckName, background, heroBanner, heroIcon, monkeyCount, plimpCount, powerCount, columns)
};
