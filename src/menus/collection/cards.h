#pragma once

#include "engine/input/pointer.h"
#include "engine/ui/drop_down.h"
#include "engine/ui/input_field.h"
#include "engine/ui/toggle.h"
#include "menus/collection/card_overlay.h"
#include "menus/collection/card_shelf.h"
#include "menus/collection/collection_host.h"
#include "settings/remote/bank_data.h"

#include <map>

namespace Collection {

using CraftingCosts = std::map<CardId, std::vector<CraftingCost>>;

// The grid of all cards, ten to a page. A card gets its view when its page is shown or next to that.
class Cards : public Component, public WheelHandler {
public:
	static constexpr int kCardsOnPage = 10;

	// May be repeated. Without the costs, the cards are shown all the same.
	Task<> DisplayCollection(CollectionHost& host, Task<CraftingCosts> cardsCostsTask);

	// Leaves out what only other heroes may play; None leaves out nothing.
	void SetHero(HeroId heroId);

	// What is looked for, so that the way back can go on with it.
	const CardQuery& Search() const { return query; }
	void Resume(const CardQuery& search, int page);

	void DeckChanged(const DeckSaveData& currentDeck);
	void UpdateCard(const CardData& card);

	int CardCount() const { return int(orderedCards.size()); }
	int PageCount() const { return (CardCount() + kCardsOnPage - 1) / kCardsOnPage; }

	void NextPage() { TurnPage(1); }
	void PrevPage() { TurnPage(-1); }

	// Unlike the buttons, the wheel stops at the first page and at the last.
	void OnWheel(const PointerEvent& event) override;

	// Counted from 1.
	int currentPage = 1;

	Ref<SceneObject> cardCollectionContent;

	// Where cards that may soon be on the page are made ready, unseen.
	Ref<SceneObject> backstage;
	Ref<SceneObject> cardSlot;
	Ref<SceneObject> emptyNote;
	Ref<Animator> pageAnimator;

	// In the order of ShowOnlyCards.
	std::vector<Ref<Toggle>> showOnly;
	Ref<Toggle> showNonCraftedTog;
	Ref<Toggle> sortOrderToggle;
	Ref<DropDown> cardSetDropdown;
	Ref<DropDown> cardSortDropdown;
	Ref<InputField> filterTextBox;
	Ref<Button> clearFilter;
	Ref<Button> prevCards;
	Ref<Button> nextCards;
	Ref<QM_TextUI> collectionCounts;
	Ref<QM_TextUI> pageNumber;
	Ref<SceneObject> deckHint;
	Ref<SceneObject> otherHeroesNote;

	FIELDS(cardCollectionContent, backstage, Required(cardSlot), emptyNote, pageAnimator, showOnly, showNonCraftedTog,
		sortOrderToggle, cardSetDropdown, cardSortDropdown, filterTextBox, clearFilter, prevCards, nextCards, collectionCounts,
		pageNumber, deckHint, otherHeroesNote)

protected:
	void OnCreate() override;
	void OnEnable() override { RefreshLater(); }
	void OnUpdate() override;
	void OnLateUpdate() override { FitPage(); }

private:
	void BuildOptions();
	void ChangeLanguage();
	void RefreshLater() { isOutOfDate = true; }

	// From the first page, as after any change of the search.
	void StartAgain();
	void UpdateSortOrder();
	void UpdatePage();
	void UpdateCardCounts();
	void TurnPage(int direction);
	void FitPage();

	std::span<const CardData* const> CardsOn(int page) const;
	CardOverlay& OverlayOf(const CardData& card);
	void BuildCards();
	void RetireCards();
	std::array<int, 3> NearPages() const;
	void ShowMarks(CardOverlay& overlay) const;
	const DeckSaveData* ActiveDeck() const;
	void OnReleasedCard(const CardData& card);

	CollectionHost* host = nullptr;
	CraftingCosts cardsCosts;
	CardShelf shelf;
	CardQuery query;

	// All that the search has found.
	CardShelf::Cards orderedCards;
	std::map<CardId, Ref<CardOverlay>> overlays;
	bool isOutOfDate = false;

	// Notches towards the next page. A touchpad sends them in small parts.
	float wheelTurned = 0;
};

} // namespace Collection
