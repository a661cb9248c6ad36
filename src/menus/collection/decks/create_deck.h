#pragma once

#include "engine/ui/input_field.h"
#include "engine/ui/toggle.h"
#include "menus/collection/collection_host.h"
#include "menus/rewards/hero_displays.h"
#include "menus/widgets/busy.h"
#include "menus/widgets/kit.h"

// A hero to choose for a new deck.
class HeroSelectButton : public Component {
public:
	Ref<Toggle> selectBtn;
	Ref<Image> heroPortraitImg;

	FIELDS(selectBtn, heroPortraitImg)
};

// Asks for a new deck's hero and name. A hero who is still to be won leads to where that is done.
class CreateDeck : public Component {
public:
	using Confirmed = std::function<void(std::string deckName, HeroId selectedHero)>;

	void Init(CollectionHost& newHost);

	// Show begins with this one, or else with the last.
	void ChooseHero(HeroId hero) { selectedHero = hero; }
	void Show(Confirmed newOnConfirmDeck);

	// Its row is a HeroSelectButton.
	Ref<ItemList> heroContainer;
	Ref<InputField> deckName;
	Ref<QM_TextUI> heroName;
	Ref<HeroAbilityInfoDisplay> heroAbilityInfo;
	Ref<Button> confirmButton;
	Ref<Button> storeButton;
	Ref<QM_TextUI> storeButtonText;
	Ref<Button> closeButton;
	Ref<Button> backgroundButton;

	FIELDS(heroContainer, deckName, heroName, heroAbilityInfo, confirmButton, storeButton, Required(storeButtonText), closeButton,
		backgroundButton)

protected:
	void OnCreate() override;

private:
	void SelectHero(HeroId hero);
	void GetHeroClicked();
	Task<> CreateDeckClicked();

	CollectionHost* host = nullptr;
	BusyFlag creating;
	HeroId selectedHero = HeroId::None;
	Confirmed OnConfirmDeck;
};
