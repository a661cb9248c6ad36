#pragma once

#include "data/cosmetics.h"
#include "menus/collection/collection_host.h"
#include "menus/profile/cosmetic_tile.h"
#include "menus/widgets/kit.h"

class ZuvPlayer;

// One tab of the panel that dresses a deck: lists the cosmetics of one kind, tries any of them on, and applies those that the
// player may use for the deck's hero.
class CosmeticSelectPopup : public Component {
public:
	// Raised with whatever the deck is to be shown with.
	Event<CosmeticId> onPreviewed;

	void Init(CollectionHost& newHost) { host = &newHost; }

	// Begins with what is sought, or else with what the deck wears.
	void Show(const std::string& newDeckId, CosmeticId sought);

	// Stays undone when the deck is gone.
	void Apply();

	Ref<ItemList> cosmeticContainer;
	Ref<QM_TextUI> lockedMessageTxt;
	Ref<Button> applyBtn;
	Ref<Button> storeBtn;

	FIELDS(cosmeticContainer, lockedMessageTxt, applyBtn, storeBtn)

protected:
	void OnCreate() override;

	virtual bool Lists(const CosmeticObject& cosmetic) const = 0;
	virtual CosmeticId& WornBy(DeckSaveData& deck) const = 0;

	// What a deck has that was never dressed.
	virtual CosmeticId Default() const = 0;

	// In the analytics.
	virtual const char* KindName() const = 0;

private:
	struct Entry {
		// Null for "none".
		const CosmeticObject* cosmetic = nullptr;
		Ref<CosmeticTile> tile;

		CosmeticId Id() const { return cosmetic ? cosmetic->cosmeticId : CosmeticId::NoCosmetic; }
	};

	void BuildEntries(const ZuvPlayer& player);
	void AddEntry(const CosmeticObject* cosmetic);
	void Select(CosmeticId cosmetic);

	// The key of what stands in the way; empty when nothing does.
	std::string ReasonAgainst(const CosmeticObject& cosmetic, const ZuvPlayer& player, HeroId hero) const;

	CollectionHost* host = nullptr;
	std::string deckId;
	std::vector<Entry> cosmetics;
	CosmeticId selectedCosmetic = CosmeticId::NoCosmetic;
};
