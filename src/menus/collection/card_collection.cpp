/*
 * Runs the collection screen. A record holds the selected tab, the open deck and card and the last
 * search; actions write to it, then have the views redrawn. OnOpen hooks up the panels, which call
 * back through the host interface, starts loading the crafting prices and ends with Restore, which
 * replays the record. ShowTab and ShowViews turn the state into visible panels, so a change of
 * state has to come before them. HasCustomEscKey closes one layer at a time, and BackClicked
 * leaves when it finds none.
 */
#include "menus/collection/card_collection.h"

#include "audio/audio.h"
#include "common/basics/task_extensions.h"
#include "common/localisation/text_of.h"
#include "data/all_data.h"
#include "menus/collection/card_crafting.h"
#include "menus/collection/decks/deck_rules.h"
#include "menus/common/navigation.h"
#include "menus/framework/menu_names.h"
#include "menus/rewards/card_packs.h"
#include "settings/application.h"
#include "user/game.h"
#include "user/wallets/currency_manager.h"
#include "user/wallets/ownership_managers.h"
#include "user/zuv_player.h"

REGISTER_KINDS(CardCollection);

using TaskExtensions::RunAsync;
using User::PlayerCurrencyManager;

namespace {

const char* GetTitleLocKey(CardCollectionTab tab)
{
	switch (tab) {
	case CardCollectionTab::Heroes:
		return "HEROES";
	case CardCollectionTab::CardPacks:
		return "CARDPACKS";
	default:
		return "CARDCOLLECTION";
	}
}

} // namespace

void CardCollection::OnCreate()
{
	Menu::OnCreate();
	Listen(backBtn->onClick, &CardCollection::BackClicked);
	// The position in tabs is taken as the value of CardCollectionTab. The lambda copies tab,
	// since index has moved on by the time a toggle is clicked.
	for (size_t index = 0; index < tabs.size(); ++index) {
		Listen(tabs[index].toggle->onValueChanged, [this, tab = CardCollectionTab(index)](bool isOn) {
			// A toggle reports being switched off too, and the tab being left must not open.
			if (isOn)
				TabChosen(tab);
		});
	}
	Messaging<PlayerCurrencyManager::CurrencyBalanceChanged>::Register(
		{this, [this](const std::string&, int32_t, int32_t) { SetCardPackAmounts(); }});
	Messaging<OnCardCrafted>::Register({this, [this](const CardData&) { deckInfo->RefreshDeck(); }});
}

Task<> CardCollection::OnOpen(MenuDataPtr openData)
{
	co_await Menu::OnOpen(openData);
	// The cast gives null for missing data and for data of another type. A fresh record then
	// stands in, so the code below needs no check.
	record = std::dynamic_pointer_cast<const CardCollectionMenuData>(openData);
	if (!record)
		record = std::make_shared<CardCollectionMenuData>();
	// Kept in a member because DisplayCollection and CardClicked both use it, and set before
	// Restore, which may call CardClicked.
	cardsCraftingCostsTask = BankData::GetCardCraftingCosts();
	cardInfo->Init(*this);
	deckController->Init(*this);
	deckInfo->Init(*this);
	createDeckPopup->Init(*this);
	deckSlotPurchasePopup->Init(processing, purchaseFailed, std::bind_front(&CardCollection::OnDeckSlotClosed, this));
	heroController->Init(*this);
	cardPackController->Init([this](std::string pack) { RunAsync(OpenCardPack(std::move(pack), processing)); });
	RunAsync(cardController->DisplayCollection(*this, *cardsCraftingCostsTask), TaskExceptionHandling::Throw);
	SetCurrencies({});
	SetCardPackAmounts();
	Audio::FadeMusic();
	Audio::PlayMusic("MusicCollectionMenu");
	// Comes last, since it opens decks, cards and popups that need the Init calls above.
	Restore();
}

// No deck counts as open before it is opened here.
void CardCollection::Restore()
{
	// The id is taken out of the record so that ShowTab below draws the plain tab. OpenDeck writes
	// it back if the deck is found.
	const std::string deckId = std::exchange(record->showDeckId, "");
	const std::optional<CardId> cardId = record->showCardId;
	const bool wasEditing = record->isEditingDeck;
	if (record->canShowDeckCreation || !deckId.empty())
		record->selectedTab = CardCollectionTab::Decks;
	isShowingHero = false;
	ShowTab(record->selectedTab);
	if (record->canShowDeckCreation)
		OfferNewDeck();

	// A deck that no longer exists leaves the Decks tab as it is. This follows ShowTab, which
	// would undo the title and hero that EditDeck sets.
	if (const DeckSaveData* deck = Game::Player()->FindDeck(deckId))
		wasEditing ? EditDeck(*deck, Mute::Yes) : DeckClicked(*deck, Mute::Yes);
	// ShowStore leaves this id for the way back. It is reset as it is read, so the cosmetic opens
	// once.
	if (record->showCosmeticId != CosmeticId::NoCosmetic)
		deckInfo->cosmetics->Open(std::exchange(record->showCosmeticId, CosmeticId::NoCosmetic));
	if (const CardData* card = cardId ? AllData::Get().allCardsData.allCards.Find(*cardId) : nullptr)
		CardClicked(*card, Mute::Yes);
	// The query and page come from OnClose, and are resumed after EditDeck has set the hero.
	if (record->cardSearch)
		cardController->Resume(*record->cardSearch, record->cardPage);
}

// The way back. What is open closes first, from the front to the back.

bool CardCollection::HasCustomEscKey()
{
	// True means that the press was used up, by closing a layer for instance; false lets
	// BackClicked leave the screen.
	if (PressEscapeButton())
		return true;
	if (cardInfo->Object().IsActive())
		CloseCardInfo();
	else if (IsEditingDeck())
		deckInfo->ReturnToDeck();
	else if (IsViewingDeck())
		CloseDeckInfo();
	else
		return record->selectedTab == CardCollectionTab::Heroes && heroController->TryEscape();
	return true;
}

void CardCollection::BackClicked()
{
	if (!HasCustomEscKey())
		Leave();
}

void CardCollection::Leave()
{
	Audio::PlayClick();
	CloseAsync();
}

Task<> CardCollection::Close()
{
	// shownCards holds the counts from when the Cards tab was last shown, so copies gained since
	// then are not in what is passed on.
	if (const auto player = Game::Player()) {
		player->Data().seenCards.UpdateSeenCards(record->shownCards);
		player->SaveAndSync();
	}
	return Menu::Close();
}

void CardCollection::OnClose()
{
	Menu::OnClose();
	record->cardSearch = std::make_shared<Collection::CardQuery>(cardController->Search());
	record->cardPage = cardController->currentPage;

	// Not every other screen asks for its music again.
	Audio::FadeMusic();
	Audio::PlayMusic("MusicMainMenu");
}

void CardCollection::ShowStore(const StoreMenuData& where)
{
	Audio::PlayClick();
	record->showCosmeticId = where.cosmetic;
	GoTo(MenuNames::Store, std::make_shared<StoreMenuData>(where), Cover::Yes);
}

void CardCollection::GoToTutorial()
{
	Audio::PlayClick();
	const bool isPastTutorial = Game::Player()->Data().starterCampaign1SaveData.CampaignComplete();
	GoTo(isPastTutorial ? std::string(ToString(CampaignId::Campaign2)) : MenuNames::TutorialCampaign);
}

// Tabs and the top bar.

void CardCollection::TabChosen(CardCollectionTab tab)
{
	Audio::PlayClick();
	// Both go before ShowTab: with a deck id still recorded, ShowViews would keep the deck on
	// screen.
	record->showDeckId.clear();
	record->showHeroId = HeroId::None;
	ShowTab(tab);
}

void CardCollection::ShowTab(CardCollectionTab tab)
{
	record->selectedTab = tab;
	// Setting the toggles with notification would call TabChosen again, with its click and its
	// clearing of the record.
	for (size_t index = 0; index < tabs.size(); ++index)
		tabs[index].toggle->SetIsOnWithoutNotify(CardCollectionTab(index) == tab);
	topBar->SetTitle(GetTitleLocKey(tab));
	cardController->SetHero(HeroId::None);
	// Taken for Close to use. On the other tabs the earlier counts stay.
	if (const auto player = Game::PlayerWithWallets(); player && tab == CardCollectionTab::Cards)
		record->shownCards = player->PlayerCardManager->GetAllCardCounts();
	ShowViews();
}

// There are three layouts: a viewed deck shows deckInfo alone, an edited deck shows it with the
// Cards panel, and without a deck the panel of the selected tab shows.
void CardCollection::ShowViews()
{
	tabRow->SetActive(!IsShowingDeck() && !isShowingHero);
	deckInfo->Object().SetActive(IsShowingDeck());
	for (size_t index = 0; index < tabs.size(); ++index) {
		const auto tab = CardCollectionTab(index);
		tabs[index].panel->SetActive(
			IsShowingDeck() ? IsEditingDeck() && tab == CardCollectionTab::Cards : tab == record->selectedTab);
	}
}

void CardCollection::SetCurrencies(const std::vector<const CurrencyObject*>& currencies)
{
	const auto& all = AllData::Get().allCurrencyData;
	topBar->SetCurrency(
		currencies.empty() ? std::vector{all.GetDuziviRudid(), all.GetUniversalToken()} : currencies, TopBar::MoveToStore::Yes);
}

void CardCollection::SetCardPackAmounts()
{
	const auto player = Game::Player();
	cardPacksPip->ShowCount(player ? player->PlayerCurrencyManager->GetTotalCardPacks() : 0);
}

// Cards.

void CardCollection::CardClicked(const CardData& card, Mute mute)
{
	record->showCardId = card.DataId;
	// Active before SetCard, because CardInfo::ShowCrafting stops short of the top bar while its
	// object is inactive.
	cardInfo->Object().SetActive(true);
	std::vector<CraftingCost> costs;
	// While prices are loading, after a failed load, or for a card without an entry, costs stays
	// empty and no crafting is offered.
	if (cardsCraftingCostsTask->Succeeded()) {
		const Collection::CraftingCosts& all = cardsCraftingCostsTask->Result();
		if (const auto found = all.find(card.DataId); found != all.end())
			costs = found->second;
	}
	RunAsync(cardInfo->SetCard(card, std::move(costs)));
	// Needs the card that SetCard puts in place; without a deck it hides the deck group.
	cardInfo->DeckChanged(Game::Player()->FindDeck(record->showDeckId));
	if (mute == Mute::No)
		Audio::Play("CardSelect");
}

void CardCollection::CloseCardInfo()
{
	// With the copies that were crafted meanwhile.
	const CardData& card = *cardInfo->Card();
	const auto player = Game::Player();
	player->Data().seenCards.SeenCards[card.DataId] = player->GetCardCount(card.DataId);
	player->Save();
	cardController->UpdateCard(card);
	record->showCardId.reset();
	cardInfo->Object().SetActive(false);
	SetCurrencies({});
	Audio::Play("CardSelect");
}

Task<> CardCollection::CraftCard(const CardCraftingInfo& info)
{
	// The leading :: picks the free function, since the plain name finds this method. It takes its
	// own copy of info, so the caller's may change during the purchase.
	return ::CraftCard(info, processing, purchaseFailed);
}

// Every change is on the device within a moment; the cloud hears of it when the editing ends.
void CardCollection::AddCard(const CardData& card)
{
	deckInfo->AddCard(card);
	Game::Player()->Save();
}

void CardCollection::RemoveCard(const CardData& card)
{
	deckInfo->RemoveCard(card);
	Game::Player()->Save();
}

// Decks.

void CardCollection::DeckClicked(const DeckSaveData& deck, Mute mute)
{
	OpenDeck(deck, false);
	topBar->SetTitle("CARDCOLLECTION");
	if (mute == Mute::No)
		Audio::Play("CardSelect");
}

void CardCollection::EditDeck(const DeckSaveData& deck, Mute mute)
{
	OpenDeck(deck, true);
	topBar->SetTitle("EDITINGDECK");
	cardController->SetHero(deck.heroId);
	if (mute == Mute::No)
		Audio::PlayClick();
}

void CardCollection::OpenDeck(const DeckSaveData& deck, bool isEditing)
{
	record->showDeckId = deck.deckUniqueId;
	record->isEditingDeck = isEditing;
	ShowViews();
	deckInfo->SetDeck(deck);
}

void CardCollection::CloseDeckInfo()
{
	record->showDeckId.clear();
	ShowTab(record->selectedTab);
	Audio::Play("CardSelect");
}

void CardCollection::DeckChanged(const DeckSaveData& deck)
{
	cardInfo->DeckChanged(&deck);
	cardController->DeckChanged(deck);
	deckController->DeckChanged(deck);
}

void CardCollection::ComfirmedDeck(const DeckSaveData& deck)
{
	// Here the screen closes with the choice of a deck. An invalid deck does not become the
	// selected one, but the screen closes all the same.
	if (record->leavesWithDeck) {
		if (ZuvPlayer::ValidateDeck(deck))
			Game::Player()->Data().selectedDeckId = deck.deckUniqueId;
		return Leave();
	}
	Game::Player()->SaveAndSync();
	DeckClicked(deck, Mute::No);
}

void CardCollection::DeleteDeck(const DeckSaveData& deck)
{
	Audio::PlayClick();
	// The id is bound by value, since the deck may be gone when the answer comes.
	// ConfirmDeleteDeck therefore looks it up again.
	RunAsync(MenuPopups::Ask({.title = TextOf("Deck.Delete.Question"),
		.body = TextOf("Deck.Delete.Note"),
		.right = {TextOf("Cancel"), [] {}},
		.left = {TextOf("Deck.Delete"), std::bind_front(&CardCollection::ConfirmDeleteDeck, this, deck.deckUniqueId)}}));
}

void CardCollection::ConfirmDeleteDeck(const std::string& deckId)
{
	const auto player = Game::Player();
	const DeckSaveData* deck = player ? player->FindDeck(deckId) : nullptr;
	if (!deck || !DeckRules::CanDelete(*player, *deck))
		return;
	deckController->DeleteDeck(*deck);
	Audio::Play("CardDestroy");
	CloseDeckInfo();
}

// New decks, and room for them.

void CardCollection::ShowCreateDeck(Mute mute)
{
	// Stays set while the popup is open, so that Restore offers it again if the screen is reopened
	// meanwhile.
	record->canShowDeckCreation = true;
	createDeckPopup->Show(std::bind_front(&CardCollection::OnCreateDeck, this));
	if (mute == Mute::No)
		Audio::PlayClick();
}

void CardCollection::CloseCreateDeck()
{
	record->canShowDeckCreation = false;
	createDeckPopup->Object().SetActive(false);
	Audio::PlayClick();
}

void CardCollection::OnCreateDeck(std::string deckName, HeroId selectedHero)
{
	const auto player = Game::Player();
	CloseCreateDeck();

	// With a deck open, a debug build changes that one's hero.
	if (IsShowingDeck() && QMApplication::Current().IsDebug)
		return deckInfo->SetHero(selectedHero);
	// The popup can stay open for a while, so the slot is checked again before a deck is added.
	if (!DeckRules::HasFreeSlot(*player))
		return;
	SavedDeck& deck = player->AddNewDeck();
	deck.heroId = selectedHero;
	deck.deckName = std::move(deckName);
	deckController->BuildDecks();
	EditDeck(deck, Mute::Yes);
}

void CardCollection::OfferNewDeck()
{
	if (DeckRules::HasFreeSlot(*Game::Player()))
		ShowCreateDeck(Mute::Yes);
	else
		RunAsync(OfferDeckSlot());
}

Task<> CardCollection::OfferDeckSlot()
{
	const bool canBuySlot = co_await DeckRules::CanBuySlot(Game::Player());
	// The screen may have gone during the wait, and its members with it.
	if (!Exists())
		co_return;
	// On this branch canShowDeckCreation stays as it is until OnDeckSlotClosed clears it.
	if (canBuySlot)
		co_return ShowPurchaseDeckSlotPopup();
	record->canShowDeckCreation = false;
	co_await MenuPopups::ShowOkPopup(TextOf("Deck.Slots"), TextOf("Deck.Slots.Full"));
}

void CardCollection::OnDeckSlotClosed(bool purchased)
{
	record->canShowDeckCreation = false;
	deckController->DeckSlotPurchased(purchased);
}

// Heroes.

void CardCollection::OnHeroClicked(HeroId hero, bool open)
{
	// The flag hides the tab row only once ShowViews runs, so without open just the title changes
	// for now.
	isShowingHero = true;
	topBar->SetTitle(ToString(hero) + ".BigName");
	if (open)
		ShowViews();
}

void CardCollection::OnCloseHeroInfo()
{
	// Reset before ShowTab, or the tab row would stay hidden.
	isShowingHero = false;
	ShowTab(CardCollectionTab::Heroes);
	topBar->SetTitle("CARDCOLLECTION");
}

void CardCollection::MoveToCreateDeck(HeroId hero)
{
	isShowingHero = false;
	record->showHeroId = hero;
	createDeckPopup->ChooseHero(hero);
	ShowTab(CardCollectionTab::Decks);
	// Without the deck slot item only the Decks tab opens, and nothing is offered.
	if (Game::Player()->PlayerMiscManager->TryGetMiscItem(User::PlayerMiscManager::kDeckSlotKey))
		OfferNewDeck();
}
