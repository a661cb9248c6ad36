#pragma once

#include "engine/ui/toggle.h"
#include "menus/collection/decks/cosmetic_select_popup.h"
#include "menus/common/hero_stand.h"

// The panel in which a deck is given its card back, platform and pet. The deck is shown with whatever is tried on.
class DeckCosmeticsSelect : public Component {
public:
	void Init(CollectionHost& host);

	// The one that Open is for.
	void SetDeck(const DeckSaveData& deck);

	// Begins with the card backs, or where what is sought can be tried on.
	void Open(CosmeticId sought = CosmeticId::UNDEFINED);
	void Close() { panel->SetActive(false); }

	Ref<SceneObject> panel;
	Ref<Button> closeBtn;
	Ref<Button> closeBG;

	// One toggle for each picker, in the same order.
	std::vector<Ref<Toggle>> tabs;
	std::vector<Ref<CosmeticSelectPopup>> pickers;

	// The cards' back has a stage of its own; platform and pet share the hero's.
	Ref<Image> deckBackImage;
	Ref<SceneObject> heroStage;
	Ref<HeroStand> heroContainer;

	FIELDS(panel, closeBtn, closeBG, tabs, pickers, deckBackImage, heroStage, heroContainer)

protected:
	void OnCreate() override;

private:
	enum Kind { CardBack, Platform, Pet };

	void ShowTab(size_t tab, CosmeticId sought = CosmeticId::UNDEFINED);
	void Preview(size_t kind, CosmeticId cosmetic);

	std::string deckId;

	// What the hero stands on and with, tried on or worn.
	std::array<CosmeticId, 3> shown = {};
};
