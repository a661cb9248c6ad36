/*
 * Lets the player choose a deck and hands it to the callback in the record. OnOpen checks the
 * record and builds one entry for each valid deck; an entry's toggle goes to DeckSelected, which
 * keeps only the id in activeDeckId and shows the deck. ConfirmDeck looks the deck up again by
 * that id before it calls back, while the collection buttons leave through OpenCollection.
 */
#include "menus/modes/deck_select.h"

#include "audio/audio.h"
#include "common/basics/strings.h"
#include "common/basics/task_extensions.h"
#include "common/localisation/localization_manager.h"
#include "data/all_data.h"
#include "engine/core/type_name.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/toggle.h"
#include "menus/common/deck_select_button.h"
#include "menus/common/navigation.h"
#include "menus/common/open_records.h"
#include "menus/framework/menu_names.h"
#include "user/game.h"
#include "user/zuv_player.h"

namespace {

// A screen that still stands this long after its deck was confirmed has led nowhere, and takes a choice again.
constexpr TimeSpan kConfirmPause = 1s;

DeckSaveData* FindDeck(const std::string& deckId)
{
	const auto player = Game::Player();
	return player ? player->FindDeck(deckId) : nullptr;
}

} // namespace

DeckSelect::DeckSelectMenuData::DeckSelectMenuData(Callback callback, GameType gameType, std::vector<CardId> bannedCards)
	: onDeckSelected(std::move(callback)), gameType(gameType), bannedCards(std::move(bannedCards))
{
	// Tests the member, because the parameter has been moved from by now.
	if (!onDeckSelected)
		throw std::invalid_argument("onDeckSelected");
}

void DeckSelect::OnCreate()
{
	Menu::OnCreate();
	Audio::PlayMusic("MusicMainMenu");
	Listen(newDeckButton->onClick, &DeckSelect::CardCollectionClicked);
	Listen(unfinishedDecks->onClick, [this] {
		auto record = std::make_shared<CardCollectionMenuData>();
		record->selectedTab = CardCollectionTab::Decks;
		OpenCollection(std::move(record));
	});
	Listen(confirmDeckButton->onClick, [this] { TaskExtensions::RunAsync(ConfirmDeck(), TaskExceptionHandling::Throw); });
}

Task<> DeckSelect::OnOpen(MenuDataPtr openData)
{
	co_await Menu::OnOpen(std::move(openData));
	// The cast gives null both for a record of another kind and for none at all; the message tells
	// the two apart by the type name or "null".
	deckSelectData = std::dynamic_pointer_cast<const DeckSelectMenuData>(data);
	if (!deckSelectData) {
		const MenuData* given = data.get();
		throw std::invalid_argument("Invalid deck select menu data! Type: " + (given ? SimpleTypeName(typeid(*given)) : "null"));
	}
	topBar->SetTitle(GameTypeExtensions::ToTitleLocsKey(deckSelectData->gameType));

	const auto player = Game::Player();
	const std::vector<SavedDeck*> decks = player->GetDecks(ZuvPlayer::DeckFilter::Valid);
	// Without the saved deck the first one is taken. With no decks both are end(), and the loop
	// below then never dereferences it.
	auto selected = std::ranges::find(decks, player->Data().selectedDeckId, &SavedDeck::deckUniqueId);
	if (selected == decks.end())
		selected = decks.begin();

	deckButtonContainer->Clear();
	for (const SavedDeck* deck : decks)
		AddEntry(*deck, deck == *selected);
	newDeckButton->Object().SetAsLastSibling();
	if (selected != decks.end()) {
		// Relies on one row per deck in the same order: the third deck is at index 2 of both.
		const SceneObject& entry = *deckButtonContainer->Rows()[selected - decks.begin()];
		entry.FindAbove<ScrollView>()->ScrollTo(entry);
	}
	noValidDecks->SetActive(decks.empty());
	hasValidDecks->SetActive(!decks.empty());
	ShowUnfinishedDecks();
}

void DeckSelect::ShowUnfinishedDecks()
{
	std::vector<std::string> names;
	for (const SavedDeck* deck : Game::Player()->GetDecks(ZuvPlayer::DeckFilter::All)) {
		if (!ZuvPlayer::ValidateDeck(*deck))
			names.push_back(deck->deckName);
	}
	unfinishedDecks->Object().SetActive(!names.empty());
	unfinishedNote->SetText(LocalizationManager::Instance().Format("Deck.Unfinished", Strings::Join(names, ", ")));
}

void DeckSelect::AddEntry(const DeckSaveData& deck, bool isSelected)
{
	auto& entry = deckButtonContainer->Add<DeckSelectButton>();
	entry.Init(
		deck, [record = deckSelectData] { return record->bannedCards; }, std::bind_front(&DeckSelect::EditDeckClicked, this));

	const Ref<Toggle> toggle = entry.Object().GetComponent<Toggle>();
	// Set before the listener is added and without notifying, so opening the screen plays no
	// select sound; DeckSelected is called directly instead.
	toggle->SetIsOnWithoutNotify(isSelected);
	if (isSelected)
		DeckSelected(deck.deckUniqueId);
	// The id is captured by value because the listener runs long after this call. A toggle going
	// off is ignored, since only the one going on names the choice.
	Listen(toggle->onValueChanged, [this, deckId = deck.deckUniqueId](bool isOn) {
		if (!isOn)
			return;
		Audio::PlaySelect();
		DeckSelected(deckId);
	});
}

// Takes the id by value because callers also pass activeDeckId itself. An id without a deck only
// disables confirming and hides the note; the names on show stay as they were.
void DeckSelect::DeckSelected(std::string deckId)
{
	activeDeckId = std::move(deckId);
	const DeckSaveData* deck = FindDeck(activeDeckId);
	const bool isBanned = deck && HasBannedCard(*deck, deckSelectData->bannedCards);
	confirmDeckButton->interactable = deck && !isBanned;
	bannedNote->SetActive(isBanned);
	if (!deck)
		return;

	const HeroData* hero = AllData::Get().allHeroesData.GetHero(deck->heroId);
	deckName->SetText(deck->deckName);
	heroName->SetText(hero ? LocalizationManager::Instance().GetText(hero->heroArtData->heroName) : "");
	heroAbilityInfoDisplay->ShowHeroAbilities(deck->heroId);
}

Task<> DeckSelect::ConfirmDeck()
{
	// A sync may have changed the deck since it was chosen.
	const DeckSaveData* deck = FindDeck(activeDeckId);
	if (!deck || HasBannedCard(*deck, deckSelectData->bannedCards)) {
		DeckSelected(activeDeckId);
		co_return;
	}

	Audio::PlayClick();
	// Switched off so that a second click does not run the callback again; the choice is saved
	// before the callback runs. If the screen still stands after 1 s, DeckSelected judges the deck
	// anew and may turn the button on.
	confirmDeckButton->interactable = false;
	Game::Player()->Data().selectedDeckId = activeDeckId;
	Game::Player()->Save();
	deckSelectData->onDeckSelected(*deck);
	co_await Delay(kConfirmPause);
	if (Exists())
		DeckSelected(activeDeckId);
}

void DeckSelect::CardCollectionClicked()
{
	auto record = std::make_shared<CardCollectionMenuData>();
	record->canShowDeckCreation = true;
	OpenCollection(std::move(record));
}

void DeckSelect::EditDeckClicked(const DeckSaveData& deck)
{
	auto record = std::make_shared<CardCollectionMenuData>();
	record->isEditingDeck = true;
	record->showDeckId = deck.deckUniqueId;
	record->selectedTab = CardCollectionTab::Decks;
	OpenCollection(std::move(record));
}

void DeckSelect::OpenCollection(std::shared_ptr<CardCollectionMenuData> record) const
{
	// Shared by the three ways out to the collection: whatever else the record asks for, it gets
	// this match's banned cards and leavesWithDeck.
	Audio::PlayClick();
	record->bannedCards = deckSelectData->bannedCards;
	record->leavesWithDeck = true;

	// For whoever comes back without another.
	Game::Player()->Data().selectedDeckId = activeDeckId;
	GoTo(MenuNames::CardCollection, std::move(record), Cover::Yes);
}

REGISTER_KINDS(DeckSelect);
