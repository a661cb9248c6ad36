/*
 * Lists the player's decks as rows, with a tile behind them for a new deck or a new slot.
 * BuildDecks makes the rows afresh and then updates the ornaments, the tile and the counter, while
 * DeckChanged refreshes only the row concerned. Presses are passed to the host, so Init must run
 * before any button is used. A slot sale locks the tile until DeckSlotPurchased reports how it
 * ended.
 */
#include "menus/collection/decks/decks.h"

#include "common/basics/task_extensions.h"
#include "common/localisation/localization_manager.h"
#include "menus/collection/decks/deck_rules.h"
#include "user/game.h"
#include "user/zuv_player.h"

#include <fmt/format.h>

REGISTER_KINDS(EmptyDeckButton, Decks);

// The next one would hide half of an ornament.
constexpr size_t kMostDecksBesideOrnaments = 8;

void EmptyDeckButton::UpdateState()
{
	const bool hasRoom = DeckRules::HasFreeSlot(*Game::Player());
	newDeckButton->Object().SetActive(hasRoom);
	purchaseDeckSlotButton->Object().SetActive(!hasRoom);
	Object().SetActive(true);
	// The tile shows at once with the purchase button, and is hidden later if the bank turns out
	// to sell no further slot.
	if (!hasRoom)
		TaskExtensions::RunAsync(HideWithoutOffer());
}

Task<> EmptyDeckButton::HideWithoutOffer()
{
	const auto player = Game::Player();
	const bool canBuySlot = co_await DeckRules::CanBuySlot(player);
	// The free slot is checked again because one may have come during the wait; hiding the tile
	// then would take away the button for a new deck.
	if (Exists())
		Object().SetActive(canBuySlot || DeckRules::HasFreeSlot(*player));
}

void EmptyDeckButton::OnPurchased()
{
	// The state comes first, so that the tile is active when its animation is triggered.
	UpdateState();
	purchasedSlotAnimator->SetTrigger("Purchased");
}

void EmptyDeckButton::SetInteractable(bool interactable)
{
	newDeckButton->interactable = interactable;
	purchaseDeckSlotButton->interactable = interactable;
}

void Decks::OnCreate()
{
	Listen(newDeckObject->newDeckButton->onClick, [this] { host->ShowCreateDeck(); });
	Listen(newDeckObject->purchaseDeckSlotButton->onClick, [this] {
		// One that came only after its sale was said to have failed.
		if (DeckRules::HasFreeSlot(*Game::Player()))
			return DeckSlotPurchased(true);
		newDeckObject->Lock();
		host->ShowPurchaseDeckSlotPopup();
	});
}

void Decks::Init(CollectionHost& newHost)
{
	host = &newHost;
	// The tile may still be locked from a sale that was begun before the screen was opened again.
	newDeckObject->Unlock();
	BuildDecks();
}

void Decks::BuildDecks()
{
	deckParent->Clear();
	for (const SavedDeck* deck : Game::Player()->GetDecks(ZuvPlayer::DeckFilter::All)) {
		auto& entry = deckParent->Add<DeckSelectButton>();
		// The row gets a function instead of a list, so it can ask the host for the banned cards
		// whenever it needs them.
		entry.Init(*deck, [this] { return host->GetBannedCards(); });
		Listen(Ref<Button>(entry.Object().GetComponent<Button>())->onClick, [this, entry = Ref(&entry)] {
			// The row may no longer have a deck when it is pressed; the press is then ignored.
			if (const DeckSaveData* clicked = entry->Deck())
				host->DeckClicked(*clicked);
		});
	}
	// Eight decks leave the ornaments standing, the ninth hides them.
	ornaments->SetActive(deckParent->Rows().size() <= kMostDecksBesideOrnaments);
	newDeckObject->Object().SetAsLastSibling();
	newDeckObject->UpdateState();
	ShowCounts();
}

void Decks::ShowCounts()
{
	const LocalizationManager& locs = LocalizationManager::Instance();
	const auto [decks, slots] = Game::Player()->GetDeckCounts(ZuvPlayer::DeckFilter::All);
	deckCounts->SetText(fmt::format("{}/{}", locs.FormatInt(decks), locs.FormatInt(slots)));
}

void Decks::DeckChanged(const DeckSaveData& deck)
{
	for (const Ref<SceneObject>& row : deckParent->Rows()) {
		auto* entry = row->GetComponent<DeckSelectButton>();
		// Decks are matched by their unique id, so the caller may pass a copy.
		if (const DeckSaveData* own = entry->Deck(); own && own->deckUniqueId == deck.deckUniqueId)
			entry->UpdateDeck();
	}
}

void Decks::DeleteDeck(const DeckSaveData& deck)
{
	// The argument may be the very deck that is removed, so nothing reads it after this call.
	Game::Player()->RemoveDeck(deck);
	BuildDecks();
}

void Decks::DeckSlotPurchased(bool valid)
{
	// A failed sale must unlock the tile too, or it would take no further press.
	newDeckObject->Unlock();
	if (valid)
		newDeckObject->OnPurchased();
	ShowCounts();
}
