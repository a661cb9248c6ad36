/*
 * Shows a deck as rows of cards and keeps the counts behind them. Show replaces the whole map and
 * rebuilds the rows, and AddCopy goes through it too, so row objects do not outlast a change.
 * CountOf reads the kept map instead of the rows.
 */
#include "menus/campaigns/battleground/deck_list.h"

#include "common/basics/debug.h"
#include "common/basics/task_extensions.h"
#include "data/all_data.h"
#include "menus/framework/menu_popups.h"

REGISTER_KINDS(DeckCardList);

namespace {

void ShowCard(const CardData& card)
{
	TaskExtensions::RunAsync(MenuPopups::ShowCardInfo(card));
}

} // namespace

void DeckCardList::Show(const OrderedMap<CardId, int>& newCards)
{
	shown = newCards;
	for (const auto& [id, copies] : shown) {
		if (!AllData::Get().allCardsData.allCards.Find(id))
			QMDebug::LogErrorFormat("No Such Card found with ID: {0}", static_cast<int>(id));
	}
	cards->Clear();
	for (const auto& [card, copies] : ListCards(shown)) {
		auto& row = cards->Add<DeckCardButton>();
		row.Init(*card, {.ShowCardInfo = ShowCard});
		row.SetAmount(copies);
	}
}

void DeckCardList::AddCopy(CardId card)
{
	// A card that was not in the deck starts at 0 and becomes 1.
	++shown[card];
	// Show assigns its argument to `shown`, so it gets a copy and not the map itself.
	Show(OrderedMap(shown));
	// Searched only after the rebuild, since the earlier rows are gone by now.
	for (const Ref<SceneObject>& row : cards->Rows()) {
		if (auto* button = row->GetComponent<DeckCardButton>(); button->Card().DataId == card)
			button->TriggerNew();
	}
}

int DeckCardList::CountOf(CardType type) const
{
	int count = 0;
	for (const auto& [card, copies] : ListCards(shown))
		count += card->Type() == type ? copies : 0;
	return count;
}
