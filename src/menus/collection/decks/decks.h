#pragma once

#include "engine/animation/animator.h"
#include "menus/collection/collection_host.h"
#include "menus/common/deck_select_button.h"
#include "menus/widgets/kit.h"

// The tile behind the last deck: it begins a new one or, while every slot is taken, sells a further slot. With as many slots as
// one can have, it is gone.
class EmptyDeckButton : public Component {
public:
	void UpdateState();
	void Lock() { SetInteractable(false); }
	void Unlock() { SetInteractable(true); }

	// A slot has come.
	void OnPurchased();

	Ref<Button> newDeckButton;
	Ref<Button> purchaseDeckSlotButton;

	// Hears the trigger "Purchased".
	Ref<Animator> purchasedSlotAnimator;

	FIELDS(newDeckButton, purchaseDeckSlotButton, purchasedSlotAnimator)

private:
	Task<> HideWithoutOffer();
	void SetInteractable(bool interactable);
};

// The shelf of the player's decks.
class Decks : public Component {
public:
	void Init(CollectionHost& newHost);
	void BuildDecks();
	void DeckChanged(const DeckSaveData& deck);
	void DeleteDeck(const DeckSaveData& deck);

	// Whether the sale that the tile asked for has come about. Until then the tile takes no press.
	void DeckSlotPurchased(bool valid);

	// Its row is a "kit/deck" with a Button.
	Ref<ItemList> deckParent;
	Ref<EmptyDeckButton> newDeckObject;
	Ref<QM_TextUI> deckCounts;

	// They stand on the second board, while there is room beside the decks.
	Ref<SceneObject> ornaments;

	FIELDS(deckParent, newDeckObject, deckCounts, ornaments)

protected:
	void OnCreate() override;

private:
	void ShowCounts();

	CollectionHost* host = nullptr;
};
