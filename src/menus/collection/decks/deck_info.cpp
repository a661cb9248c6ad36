/*
 * Shows one deck, to look at or to edit, and carries out the changes to its cards, hero and name.
 * It keeps the deck's id and finds the deck again through GetActiveDeck for each action. Clicks on
 * the rows go to the host, while AddCard, RemoveCard and SetHero here change the deck in memory,
 * then the rows, and end in CardsChanged, which redraws the sums and tells the host. Init must
 * come before SetDeck, as both use the host.
 */
#include "menus/collection/decks/deck_info.h"

#include "audio/audio.h"
#include "common/assets/resource_loader.h"
#include "common/basics/debug.h"
#include "common/basics/task_extensions.h"
#include "common/localisation/text_of.h"
#include "data/all_data.h"
#include "menus/collection/decks/deck_rules.h"
#include "menus/common/deck_select_button.h"
#include "settings/remote/profanity_filter.h"
#include "user/game.h"
#include "user/wallets/ownership_managers.h"
#include "user/zuv_player.h"

#include <fmt/format.h>

REGISTER_KINDS(CostGroupingsBreakdown, DeckInfo);

using DeckRules::Refusal;
using TaskExtensions::RunAsync;

namespace {

constexpr Color kCompleteColor = Color::kWhite;
constexpr Color kIncompleteColor = {1, 0.137f, 0.357f};

LocalizationManager& Locs()
{
	return LocalizationManager::Instance();
}

} // namespace

void CostGroupingsBreakdown::UpdateDeck(const DeckSaveData& deck)
{
	const auto groups = DeckRules::CostGroups(deck);
	// The fullest group gets a full bar and the others their share of it: groups of 2, 8 and 4
	// fill 0.25, 1 and 0.5. In an empty deck the greatest is 0, and the test below avoids dividing
	// by it.
	const int most = std::ranges::max(groups);
	for (size_t index = 0; index < groups.size(); ++index) {
		counts.at(index)->SetText(std::to_string(groups[index]));
		fills.at(index)->fillAmount = most > 0 ? float(groups[index]) / float(most) : 0;
	}
}

void DeckInfo::OnCreate()
{
	// Looks the deck up at the click and not when the listener is made, since the panel shows many
	// decks in its life. If the deck is gone, the click does nothing.
	const auto onDeck = [this](Button& button, std::function<void(const DeckSaveData&)> act) {
		Listen(button.onClick, [this, act = std::move(act)] {
			if (const DeckSaveData* deck = GetActiveDeck())
				act(*deck);
		});
	};
	onDeck(*editButton, [this](const DeckSaveData& deck) { host->EditDeck(deck); });
	onDeck(*deleteButton, [this](const DeckSaveData& deck) { host->DeleteDeck(deck); });
	onDeck(*inspectButton, [this](const DeckSaveData& deck) { deckInspectPopup->ShowDeck(deck); });
	Listen(cosmeticsBtn->onClick, [this] {
		Audio::PlayClick();
		cosmetics->Open();
	});
	Listen(doneButton->onClick, &DeckInfo::ReturnToDeck);
	Listen(heroButton->onClick, &DeckInfo::OnShowHeroInfo);
	Listen(deckName->onSelect, [this] { deckName->Select(); });
	Listen(deckName->onEndEdit, [this](const std::string& text) { RunAsync(SetName(text)); });
}

void DeckInfo::Init(CollectionHost& newHost)
{
	host = &newHost;
	cosmetics->Init(newHost);

	// A name that is entered as the player leaves has no time to wait for it.
	ProfanityFilter::Init().IgnoreFailure();
}

// Null without a player or when the deck no longer exists, so callers must test it. The pointer
// leads into the player's own data, and writing through it changes the deck.
DeckSaveData* DeckInfo::GetActiveDeck() const
{
	const auto player = Game::Player();
	return player ? player->FindDeck(deckId) : nullptr;
}

void DeckInfo::SetDeck(const DeckSaveData& deck)
{
	const auto player = Game::Player();
	// Set early, because GetActiveDeck goes by this id, also when the host asks something of the
	// panel from within CardsChanged below.
	deckId = deck.deckUniqueId;
	// The mode is read here once for the buttons and the portrait, so SetDeck must run again when
	// it switches.
	const bool isEditing = host->IsEditingDeck();
	portrait->SetActive(!isEditing);
	layout->grow = isEditing ? 0 : 1;
	doneButton->Object().SetActive(isEditing);
	editButton->Object().SetActive(!isEditing);
	deleteButton->Object().SetActive(!isEditing);
	deleteButton->interactable = DeckRules::CanDelete(*player, deck);
	keepsOneNote->Object().SetActive(!deleteButton->interactable);
	keepsOneNote->SetText(TextOf(ZuvPlayer::ValidateDeck(deck) ? "Deck.KeepsOne" : "Deck.KeepsLast"));
	deckWins->SetText(std::to_string(player->Data().GetWinsForDeck(deckId)));
	// Filling in the name is no input by the player, hence no notice. The placeholder holds the
	// name too, as SetName ignores an emptied field.
	deckName->SetTextWithoutNotify(deck.deckName);
	deckName->placeholder->SetText(deck.deckName);
	ShowHero(deck.heroId);
	cosmetics->SetDeck(deck);

	// An unknown card is logged and stays in the deck.
	for (const auto& [card, copies] : deck.Cards) {
		if (!AllData::Get().allCardsData.allCards.Find(card))
			QMDebug::LogErrorFormat("No Such Card found with ID: {}", ToString(card));
	}
	ShowCards(deck);
	scrollView->ScrollToTop();
	// Needs the rows that ShowCards has made. The host hears of a change here too, although the
	// deck is merely shown.
	CardsChanged(deck);
}

void DeckInfo::ShowHero(HeroId hero)
{
	heroAbilityInfoExpanded->ShowHeroAbilities(hero);
	heroCardContainer->DestroyChildren();
	const HeroData* record = AllData::Get().allHeroesData.GetHero(hero);
	heroName->SetText(record ? TextOf(record->heroArtData->heroName) : "");
	// Hidden at first, and shown again only for a hero without a card template; an unknown hero
	// gets no picture at all.
	heroCardImage->Object().SetActive(false);
	if (!record)
		return;

	const HeroArtData& art = *record->heroArtData;
	const bool hasMaster = Game::Player()->PlayerCosmeticManager->HasUnlockedHeroCardCosmetic(hero);
	ResourceLoader::LoadSpriteFromSpriteReference(art.heroPortrait, heroIcon.Get());
	if (art.heroCardTemplate.RuntimeKeyIsValid()) {
		// A card that loads until the next deck is shown finds its place gone.
		const auto edition = hasMaster ? HeroCard::Edition::Master : HeroCard::Edition::Plain;
		const Ref<SceneObject> place = SceneObject::Create("place", heroCardContainer);
		return RunAsync(HeroCard::Build(*record, edition, place));
	}
	heroCardImage->Object().SetActive(true);
	ResourceLoader::LoadSpriteFromSpriteReference(hasMaster ? art.heroAltCard : art.heroLargePortrait, heroCardImage.Get());
}

// The other page shows them anyway.
void DeckInfo::OnShowHeroInfo()
{
	if (const DeckSaveData* deck = GetActiveDeck(); deck && host->IsEditingDeck())
		heroAbilityPopup->Show(deck->heroId);
}

// The cards.

void DeckInfo::AddCard(const CardData& card)
{
	const auto player = Game::Player();
	DeckSaveData* deck = GetActiveDeck();
	if (!deck)
		return;
	// Asked before the count goes up, so a refused card leaves the deck as it was and the player
	// sees the reason.
	if (const Refusal refusal = DeckRules::RefusalOf(*player, *deck, card); refusal != Refusal::None)
		return Explain("Collection.Refused." + ToString(refusal));

	RunAsync(player->CheckAndAwardAddedToDeckFeat());
	// With two copies in the deck, this makes three and the row that is there shows it. A first
	// copy gets a new row, which is kept in "row" for the steps below.
	const int copies = ++deck->Cards[card.DataId];
	DeckCardButton* row = FindRow(card.DataId);
	if (row)
		row->SetAmount(copies);
	else
		Fill(*(row = &AddRow()), card, copies);
	Audio::Play("CollectionCardAdded");
	CardsChanged(*deck);
	// After CardsChanged, because OrderCards may just have moved the row to another place.
	scrollView->Reveal(row->addButton->Object());
	row->TriggerNew();
}

void DeckInfo::RemoveCard(const CardData& card)
{
	DeckSaveData* deck = GetActiveDeck();
	DeckCardButton* row = FindRow(card.DataId);
	// Points at the count inside the deck, so lowering it changes the deck. It must not be used
	// once the entry is erased.
	int* copies = deck ? deck->Cards.Find(card.DataId) : nullptr;
	if (!row || !copies)
		return;

	if (*copies > 1) {
		row->SetAmount(--*copies);
	} else {
		// The last copy takes the entry and the row with it, so no card stays listed with a count
		// of 0.
		deck->Cards.erase(card.DataId);
		RemoveRow(*row);
	}
	Audio::Play("CollectionCardAdded");
	CardsChanged(*deck);
}

void DeckInfo::SetHero(HeroId hero)
{
	DeckSaveData* deck = GetActiveDeck();
	if (!deck)
		return;
	deck->heroId = hero;
	ShowHero(hero);
	// Goes through a copy of the list, since RemoveRow takes rows out of cardButtons during the
	// loop.
	for (const Ref<DeckCardButton>& row : std::vector(cardButtons)) {
		if (row->Card().IsUsableBy(hero))
			continue;
		// The card must leave the deck before its row is destroyed, as the row is what tells which
		// card it is.
		deck->Cards.erase(row->Card().DataId);
		RemoveRow(*row);
	}
	CardsChanged(*deck);
}

void DeckInfo::RefreshDeck()
{
	for (const Ref<DeckCardButton>& row : cardButtons)
		row->UpdateMaxAmounts();
}

// The rows of the last deck serve again, since a new one costs more than all else here.
void DeckInfo::ShowCards(const DeckSaveData& deck)
{
	const std::vector<DeckEntry> entries = ListCards(deck.Cards);
	// From 12 rows to 9 entries, the last three rows go; from 9 to 12, the loop below adds three.
	// The rest are filled anew with other cards.
	while (cardButtons.size() > entries.size())
		RemoveRow(*cardButtons.back());
	for (size_t index = 0; index < entries.size(); ++index)
		Fill(index < cardButtons.size() ? *cardButtons[index] : AddRow(), *entries[index].card, entries[index].copies);
}

void DeckInfo::Fill(DeckCardButton& row, const CardData& card, int copies)
{
	// The row asks for the mode and the banned cards through functions, so it gets the present
	// answer and not that of the time when it was filled. Adding goes by way of the host, not
	// straight to AddCard.
	row.Init(card,
		{.ShowCardInfo = [this](const CardData& shown) { host->CardClicked(shown); },
			.AddCard = [this](const CardData& added) { host->AddCard(added); },
			.RemoveCard = [this](const CardData& removed) { host->RemoveCard(removed); },
			.IsEditingDeck = [this] { return host->IsEditingDeck(); },
			.GetBannedCards = [this] { return host->GetBannedCards(); }});
	row.SetAmount(copies);
}

DeckCardButton& DeckInfo::AddRow()
{
	auto& row = cardParent->Add<DeckCardButton>();
	// Belongs here and not in Fill, which runs again for a row that is reused and would add one
	// more listener each time. The card is read at the moment of hovering, so it is the one that
	// the row shows then.
	Listen(row.addButton->onHoverChanged, [this, row = Ref(&row)](bool hovered) {
		const DeckSaveData* edited = GetActiveDeck();
		if (hovered && edited && !row->addButton->interactable)
			Explain("Collection.Refused." + ToString(DeckRules::RefusalOf(*Game::Player(), *edited, row->Card())));
	});
	cardButtons.push_back(&row);
	return row;
}

DeckCardButton* DeckInfo::FindRow(CardId card) const
{
	const auto found = std::ranges::find(cardButtons, card, [](const auto& row) { return row->Card().DataId; });
	return found == cardButtons.end() ? nullptr : found->Get();
}

void DeckInfo::RemoveRow(DeckCardButton& row)
{
	// Out of the list before it is destroyed, so that FindRow and the loops never meet a dead row.
	std::erase_if(cardButtons, [&](const Ref<DeckCardButton>& other) { return other.Get() == &row; });
	row.Object().Destroy();
}

// The common end of all changes to the cards. Rows must already match the deck, since the note for
// an empty deck and the order go by them. The host comes last, when the panel is up to date.
void DeckInfo::CardsChanged(const DeckSaveData& deck)
{
	cardParent->emptyNote->SetActive(cardButtons.empty());
	UpdateCardCount(deck);
	OrderCards(deck);
	costBreakdown->UpdateDeck(deck);
	host->DeckChanged(deck);
}

void DeckInfo::UpdateCardCount(const DeckSaveData& deck)
{
	cardCountTxt->SetText(fmt::format("{}/{}", deck.GetCardCount(), AllData::Get().deckData.deckSize));
	cardCountTxt->color = ZuvPlayer::ValidateDeck(deck) ? kCompleteColor : kIncompleteColor;
	monkeyCountTxt->SetText(std::to_string(DeckRules::CopiesOf(deck, CardType::Monkey)));
	plimpCountTxt->SetText(std::to_string(DeckRules::CopiesOf(deck, CardType::Plimp)));
	powerCountTxt->SetText(std::to_string(DeckRules::CopiesOf(deck, CardType::Power)));
	stateText->SetText(StateOf(deck));
}

void DeckInfo::OrderCards(const DeckSaveData& deck)
{
	int place = 0;
	// The place goes up only when a row is found, so an entry without one leaves no gap: with rows
	// for the first and third entries, they get places 0 and 1.
	for (const DeckEntry& entry : ListCards(deck.Cards)) {
		if (const DeckCardButton* row = FindRow(entry.card->DataId))
			row->Object().SetSiblingIndex(place++);
	}
}

// What it says, and why not.

std::string DeckInfo::StateOf(const DeckSaveData& deck) const
{
	// A banned card outweighs the count: a deck of the right size is still not called ready.
	if (HasBannedCard(deck, host->GetBannedCards()))
		return TextOf("Deck.State.Banned");
	const int missing = DeckRules::MissingCards(deck);
	if (missing == 0)
		return TextOf("Deck.State.Ready");
	// The sign tells the direction and the text gets the bare number: -2 reads as two too many.
	return Locs().Format(missing > 0 ? "Deck.State.TooFew" : "Deck.State.TooMany", std::abs(missing));
}

void DeckInfo::Explain(std::string_view locsKey)
{
	explanationText->SetText(TextOf(locsKey));
	explanation->SetTrigger("Shown");
}

// The text is taken by value, because the coroutine may outlive the string that the input field
// passed in.
Task<> DeckInfo::SetName(std::string text)
{
	const auto player = Game::Player();
	// The player may open another deck during the wait; the new name still goes to the one it was
	// typed for.
	const std::string renamed = deckId;
	if (text.empty() || !player)
		co_return;

	const bool isBlocked = co_await ProfanityFilter::Contains(text);
	// Found only after the wait, since the deck may have been deleted meanwhile. An unchanged name
	// ends here without saving.
	DeckSaveData* deck = player->FindDeck(renamed);
	if (!deck || deck->deckName == text)
		co_return;
	// The renaming goes on even if the panel is gone or shows another deck; only the text fields
	// are then left alone. Exists comes first, so deckId is not read from a panel that is gone.
	const bool isShown = Exists() && deckId == renamed;
	if (isBlocked) {
		if (isShown)
			deckName->SetTextWithoutNotify(deck->deckName);
		co_return;
	}
	deck->deckName = text;
	player->SaveAndSync();
	if (isShown)
		deckName->placeholder->SetText(text);
}

// The way out.

void DeckInfo::ReturnToDeck()
{
	// Without a deck there is nothing to confirm, but the player must still get out of the page.
	if (const DeckSaveData* deck = GetActiveDeck())
		host->ComfirmedDeck(*deck);
	else
		host->CloseDeckInfo();
}

bool DeckInfo::IsMouseOverDeck() const
{
	const SceneObject& object = Object();
	// A hidden panel is never under the mouse, whatever its rectangle. The pointer is brought into
	// the panel's own space, where LocalRect is measured.
	return object.IsActiveInHierarchy() && object.LocalRect().Contains(object.ToLocal(WithZ(Input::PointerPosition())).XY());
}
