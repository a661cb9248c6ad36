#include "menus/campaigns/battleground/deck_list.h"

#include "common/basics/debug.h"
#include "common/basics/task_extensions.h"
#include "data/all_data.h"
#include "menus/framework/menu_popups.h"

REGISTER_KINDS(DeckCardList);

namespace {

void ShowCard(const CardData& card)
{
	TaskExtensions::RunAsync(MenuPopups::ShowCardInfo(card), TaskExceptionHandling::LogError);
}

} // namespace

void DeckCardList::Show(const OrderedMap<CardId, int>& newCards)
{
	cards->Clear();
	cardButtons.clear();
	for (const DeckEntry& entry : ListCards(newCards))
		Add(entry.card->DataId, entry.copies, Animated::No);
	for (const auto& [id, copies] : newCards) {
		if (!AllData::Get().allCardsData.allCards.Find(id))
			QMDebug::LogErrorFormat("No Such Card found with ID: {0}", static_cast<int>(id));
	}
}

void DeckCardList::Add(CardId id, int copies, Animated animated)
{
	const CardData& card = *AllData::Get().allCardsData.GetCardWithId(id);
	const auto existing = std::ranges::find(cardButtons, &card, [](const auto& row) { return &row->Card(); });
	const bool isNew = existing == cardButtons.end();
	const Ref<DeckCardButton> row = isNew ? Ref(cards->Add<DeckCardButton>()) : *existing;
	if (isNew) {
		row->Init(card, {.ShowCardInfo = ShowCard});
		cardButtons.push_back(row);
	}
	row->SetAmount(isNew ? copies : row->Amount() + copies);
	if (animated == Animated::Yes)
		row->TriggerNew();
}

int DeckCardList::CountOf(CardType type) const
{
	int count = 0;
	for (const Ref<DeckCardButton>& row : cardButtons)
		count += row->Card().Type() == type ? row->Amount() : 0;
	return count;
}
