#pragma once

#include "engine/animation/animator.h"
#include "engine/ui/scroll_view.h"
#include "ingame_ui/animation/info_layout.h"
#include "menus/collection/card_display.h"
#include "menus/collection/collection_host.h"
#include "menus/widgets/kit.h"

// The panel of one card: what it does, how many copies there are, and its crafting. While a deck is shown, also the copies in
// that. Its animator hears the bool "CardCrafted" and the trigger "CraftCard".
class CardInfo : public CardDisplay {
public:
	void Init(CollectionHost& newHost) { host = &newHost; }

	// Ends when the card is in view. Of two calls, the later one counts.
	Task<> SetCard(const CardData& card, std::vector<CraftingCost> craftingCosts);

	// As the button does. Ends when the card has been bought, or the player told why not.
	Task<> Craft();

	// Null while no deck is shown.
	void DeckChanged(const DeckSaveData* deck);

	Ref<Animator> animator;
	Ref<SceneObject> cardContainer;
	Ref<Button> closeCardBtn;
	Ref<Button> closeCardBackgroundBtn;

	Ref<Image> cardSetIcon;
	Ref<QM_TextUI> cardSetText;
	Ref<QM_TextUI> cardsOwned;
	Ref<QM_TextUI> onlyFor;

	// What stands there instead of a price for a card that has none, or of which the player has enough.
	Ref<SceneObject> craftObject;
	Ref<SceneObject> maxObject;
	Ref<SceneObject> noCraftObject;

	Ref<Image> craftBar;
	Ref<Image> universalBar;
	Ref<QM_TextUI> craftCosts;
	Ref<ItemList> finalCosts;
	Ref<Button> craftButton;
	Ref<QM_TextUI> missingTokens;

	Ref<InfoLayout> keywords;
	Ref<QM_TextUI> flavourText;
	Ref<ScrollView> keywordScroll;

	Ref<SceneObject> deckBuildingGroup;
	Ref<QM_TextUI> cardsInDeck;
	Ref<Button> addCardBtn;
	Ref<Button> removeCardBtn;
	Ref<QM_TextUI> refusal;

	FIELDS(animator, cardContainer, closeCardBtn, closeCardBackgroundBtn, cardSetIcon, cardSetText, cardsOwned, onlyFor,
		craftObject, maxObject, noCraftObject, craftBar, universalBar, craftCosts, finalCosts, craftButton, missingTokens,
		keywords, flavourText, keywordScroll, deckBuildingGroup, cardsInDeck, addCardBtn, removeCardBtn, refusal)

protected:
	void OnCreate() override;
	void ShowCrafting() override;

private:
	void SetCardSet(CardSet cardSet);
	void ShowHero();
	void ShowFlavour();
	void ShowPrice();

	// If it is not, the new price is shown.
	Task<bool> IsPriceCurrent();
	void Celebrate(const CardData& crafted);

	CollectionHost* host = nullptr;
	TimeSpan nextCraft = {};
};
