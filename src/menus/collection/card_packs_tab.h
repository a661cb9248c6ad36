#pragma once

#include "common/localisation/localised_text.h"
#include "engine/graphics/image.h"
#include "engine/ui/widget.h"
#include "menus/widgets/kit.h"

// The player's unopened packs of one kind.
class CardPackOpenButton : public Component {
public:
	// The product is the currency in which such packs are counted.
	void Init(std::string newProductName, std::function<void(std::string cardPackId)> TryOpenPack);
	void UpdateState();

	Ref<QM_TextUI> packCount;
	Ref<QM_TextUI> packName;

	// An empty place for none, then a pack for each up to three.
	std::vector<Ref<Image>> cards;
	Ref<Button> openPackButton;

	// The packs themselves, which open too.
	Ref<Button> pile;

	FIELDS(packCount, packName, cards, openPackButton, pile)

private:
	std::string productName;
};

// The tab with a tile for each kind of card pack.
class CardPacks : public Component {
public:
	// May be repeated.
	void Init(std::function<void(std::string cardPackId)> TryOpenPack);

	Ref<ItemList> cardPackParent;

	// What is in a pack, which is the same for every kind.
	Ref<QM_TextUI> odds;

	FIELDS(cardPackParent, odds)

protected:
	void OnCreate() override;

private:
	void UpdateCardPacks();
	void ShowOdds();

	std::vector<Ref<CardPackOpenButton>> activeCardPacks;
};
