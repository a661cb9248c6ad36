/*
 * Runs the grid of cards: it turns the controls into a query, cuts the shelf's answer into pages
 * and keeps a stock of card views. A changed control goes through StartAgain, which searches and
 * shows page one at once, while changes from outside ask for a refresh that OnUpdate carries out.
 * Nothing is shown until DisplayCollection has set the host. Views are kept by card id and move
 * between the page and the backstage. Each frame OnUpdate builds a few for the current and
 * neighbouring pages, then gives up some when there are too many.
 */
#include "menus/collection/cards.h"

#include "audio/audio.h"
#include "common/assets/resource_loader.h"
#include "common/basics/debug.h"
#include "common/basics/exceptions.h"
#include "common/basics/task_extensions.h"
#include "common/localisation/text_of.h"
#include "data/all_data.h"
#include "engine/scene/templates.h"
#include "engine/ui/layout_rules.h"
#include "menus/collection/decks/deck_rules.h"
#include "user/game.h"
#include "user/wallets/currency_manager.h"
#include "user/zuv_player.h"

#include <fmt/format.h>

namespace Collection {
namespace {

using TaskExtensions::RunAsync;

// In the order of the drop-down.
constexpr CardSet kSets[] = {CardSet::None, CardSet::Shadeveil, CardSet::Ironveil, CardSet::CoreSet_2024};

// A card takes a millisecond or two to build.
constexpr int kBuiltInAFrame = 2;

// Views beyond these are given up again.
constexpr size_t kMostViews = 80;
// With 90 views, the ten too many take at least five frames to go.
constexpr int kGivenUpInAFrame = 2;

DropDownOption OptionOf(std::string_view key, const SpriteReference& icon = {})
{
	return {.text = TextOf(key), .icon = ResourceLoader::LoadAsync(icon).Result()};
}

CardShelf::Copies CopiesOf(const ZuvPlayer& player)
{
	// The function refers to the player instead of holding it, so it must not be kept beyond the
	// player's life. Here it is used up within the call it is passed to.
	return [&player](CardId card) { return player.GetCardCount(card); };
}

} // namespace

void Cards::OnCreate()
{
	shelf.Fill();
	BuildOptions();
	for (size_t type = 0; type < showOnly.size(); ++type) {
		Listen(showOnly[type]->onValueChanged, [this, type](bool isOn) {
			// Only turning on counts. A toggle that is turned off would otherwise set the query to
			// its own type.
			if (!isOn)
				return;
			Audio::PlaySelect();
			query.type = ShowOnlyCards(type);
			StartAgain();
		});
	}
	Listen(showNonCraftedTog->onValueChanged, [this](bool isOn) {
		Audio::PlaySelect();
		query.showNotOwned = isOn;
		StartAgain();
	});
	Listen(sortOrderToggle->onValueChanged, [this](bool isOn) {
		Audio::PlaySelect();
		query.descending = isOn;
		StartAgain();
	});
	Listen(cardSortDropdown->onValueChanged, [this](int index) {
		query.sort = CardSort(index);
		StartAgain();
	});
	Listen(cardSetDropdown->onValueChanged, [this](int index) {
		query.cardSet = kSets[index];
		StartAgain();
	});
	Listen(filterTextBox->onValueChanged, [this](const std::string& text) {
		query.text = text;
		StartAgain();
	});
	Listen(clearFilter->onClick, [this] {
		Audio::PlaySelect();
		filterTextBox->SetText("");
		filterTextBox->Select();
	});
	Listen(prevCards->onClick, &Cards::PrevPage);
	Listen(nextCards->onClick, &Cards::NextPage);
	Listen(LocalizationManager::Instance().OnLanguageChanged, &Cards::ChangeLanguage);
	query.showNotOwned = showNonCraftedTog->IsOn();

	// A pack or a reward brings cards together with a change of some balance.
	Messaging<OnCardCrafted>::Register({this, [this](const CardData&) { RefreshLater(); }});
	Messaging<User::PlayerCurrencyManager::CurrencyBalanceChanged>::Register(
		{this, [this](const std::string&, int32_t, int32_t) { RefreshLater(); }});
}

void Cards::BuildOptions()
{
	cardSortDropdown->options.clear();
	for (const CardSort sort : EnumValues<CardSort>())
		cardSortDropdown->options.push_back(OptionOf(ToString(sort)));
	// Without notice, since the listener would start again at page one.
	cardSortDropdown->SetIndexWithoutNotify(int(query.sort));

	const AllArtData& art = AllData::Get().allArtData;
	// These must stand in the order of kSets, as the listener looks up the chosen index there.
	cardSetDropdown->options = {OptionOf("AllSets"), OptionOf("ShadeveilSet", art.shadeveilCardSetIcon),
		OptionOf("IronveilSet", art.ironveilCardSetIcon), OptionOf("ClassicSet", art.classicCardSetIcon)};
	cardSetDropdown->SetIndexWithoutNotify(int(std::ranges::find(kSets, query.cardSet) - kSets));
}

void Cards::ChangeLanguage()
{
	shelf.Fill();
	BuildOptions();
	// The views carry texts in the former language, so they are destroyed and made afresh when
	// next needed. The map is emptied first, so that no lookup meets a destroyed view.
	for (const auto& [id, overlay] : std::exchange(overlays, {}))
		overlay->Object().Destroy();
	RefreshLater();
}

Task<> Cards::DisplayCollection(CollectionHost& newHost, Task<CraftingCosts> cardsCostsTask)
{
	host = &newHost;
	// The cards appear before their prices have arrived. If the prices fail to come, the error is
	// logged and the cards stay without them.
	RefreshLater();
	try {
		cardsCosts = co_await cardsCostsTask;
	} catch (const std::exception&) {
		QMDebug::LogError("No card has a price! " + FullTextOf(std::current_exception()));
	}
	// The object may have been destroyed during the wait.
	if (!Exists())
		co_return;
	// Views made during the wait took an empty entry from cardsCosts and get the real costs now.
	// The refresh after this brings their display up to date.
	for (const auto& [id, overlay] : overlays)
		overlay->CraftingInfo->CraftingCosts = cardsCosts[id];
	RefreshLater();
}

void Cards::SetHero(HeroId heroId)
{
	// Setting the same hero again keeps the player's page.
	if (std::exchange(query.hero, heroId) != heroId)
		currentPage = 1;
	RefreshLater();
}

void Cards::Resume(const CardQuery& search, int page)
{
	query = search;
	BuildOptions();
	showOnly[size_t(query.type)]->SetIsOnWithoutNotify(true);
	showNonCraftedTog->SetIsOnWithoutNotify(query.showNotOwned);
	sortOrderToggle->SetIsOnWithoutNotify(query.descending);
	filterTextBox->SetText(query.text);
	// Set after the text box, whose listener goes back to page one if it hears of the new text.
	currentPage = page;
	RefreshLater();
}

void Cards::DeckChanged(const DeckSaveData&)
{
	// A deck does not affect which cards are found or their order, only the marks on them, so no
	// new search is needed.
	UpdatePage();
}

void Cards::UpdateCard(const CardData& card)
{
	// A card without a view needs nothing: UpdatePage refreshes each view that it puts on the
	// page.
	if (const auto found = overlays.find(card.DataId); found != overlays.end())
		found->second->UpdateCrafting();
}

// The page

void Cards::OnUpdate()
{
	if (!host)
		return;
	// The flag is cleared before the work, so a request made during it is kept for the next frame.
	// Several requests between two frames cost one search.
	if (std::exchange(isOutOfDate, false)) {
		UpdateSortOrder();
		UpdatePage();

		// A deck may have come beside the cards in this very frame.
		Layout::Arrange(Object().Root());
		// Comes after the arranging, because it reads the sizes that result from it.
		FitPage();
	}
	BuildCards();
	RetireCards();
}

void Cards::StartAgain()
{
	currentPage = 1;
	UpdateSortOrder();
	UpdatePage();
}

void Cards::UpdateSortOrder()
{
	// Without a player the last result is left as it was.
	if (const auto player = Game::PlayerWithWallets())
		orderedCards = shelf.Find(query, CopiesOf(*player));
}

void Cards::TurnPage(int direction)
{
	Audio::Play("UIWooshShort");
	// Goes round at both ends: with 5 pages, next on 5 leads to 1 and previous on 1 leads to 5.
	currentPage += direction;
	if (currentPage < 1)
		currentPage = PageCount();
	else if (currentPage > PageCount())
		currentPage = 1;
	UpdatePage();
	pageAnimator->SetTrigger(direction > 0 ? "Next" : "Previous");
}

void Cards::OnWheel(const PointerEvent& event)
{
	// Small turns add up: three of 0.4 downwards make 1.2 and turn one page forward, and the
	// remainder is dropped. Unlike the buttons, the wheel stops at the first and last page.
	wheelTurned -= event.wheel.y;
	if (std::abs(wheelTurned) < 1)
		return;
	const int direction = wheelTurned > 0 ? 1 : -1;
	wheelTurned = 0;
	if (currentPage + direction >= 1 && currentPage + direction <= PageCount())
		TurnPage(direction);
}

std::span<const CardData* const> Cards::CardsOn(int page) const
{
	// If a page held 10 cards and 23 were found, page 3 would start at 20 and hold 3, and page 4
	// would be empty. The span points into orderedCards, so it must not be used after a new
	// search.
	const size_t first = std::min(size_t(std::max(page - 1, 0)) * kCardsOnPage, orderedCards.size());
	return std::span(orderedCards).subspan(first, std::min<size_t>(kCardsOnPage, orderedCards.size() - first));
}

void Cards::UpdatePage()
{
	if (!host)
		return;
	// The upper bound is at least 1, as clamp needs bounds in order even when nothing was found.
	currentPage = std::clamp(currentPage, 1, std::max(PageCount(), 1));
	const auto shown = CardsOn(currentPage);
	// Views that leave the page are only moved, so turning back finds them already built.
	for (const auto& [id, overlay] : overlays) {
		if (overlay->Object().Parent() == cardCollectionContent.Get() && std::ranges::count(shown, id, &CardData::DataId) == 0)
			overlay->Object().SetParent(backstage);
	}
	for (const CardData* card : shown) {
		CardOverlay& overlay = OverlayOf(*card);
		overlay.Object().SetParent(cardCollectionContent);
		// RetireCards may have switched it off while it was backstage.
		overlay.Object().SetActive(true);
		overlay.UpdateCrafting();
		ShowMarks(overlay);
	}
	emptyNote->SetActive(shown.empty());
	clearFilter->Object().SetActive(!query.text.empty());
	UpdateCardCounts();
}

void Cards::UpdateCardCounts()
{
	const auto player = Game::PlayerWithWallets();
	if (!player)
		return;
	const LocalizationManager& texts = LocalizationManager::Instance();
	collectionCounts->SetText(texts.FormatInt(shelf.OwnedCopies(CopiesOf(*player))) + "/" + texts.FormatInt(shelf.MostCopies()));
	pageNumber->SetText(PageCount() > 1 ? fmt::format("{}/{}", currentPage, PageCount()) : "");
	prevCards->interactable = nextCards->interactable = PageCount() > 1;
	deckHint->SetActive(host->IsEditingDeck());
	otherHeroesNote->SetActive(host->IsEditingDeck());
}

// As large as there is room for beside whatever else the screen shows. The narrowest window has room for two even rows, too.
void Cards::FitPage()
{
	const Vector2 room = cardCollectionContent->Parent()->Size();
	const Vector2 size = cardCollectionContent->Size();
	// Room of 1200 by 600 for a content of 1000 by 800 gives the smaller of 1.2 and 0.75, so both
	// sides fit. The backstage gets the same scale, so a view has it under either parent.
	cardCollectionContent->localScale = backstage->localScale = Vector3::kOne * std::min(room.x / size.x, room.y / size.y);
}

// The views

CardOverlay& Cards::OverlayOf(const CardData& card)
{
	// The lookup adds an empty entry for a new card, which is filled below, so each card has one
	// view at most.
	Ref<CardOverlay>& overlay = overlays[card.DataId];
	if (overlay)
		return *overlay;

	SceneObject& slot = Instantiate(*cardSlot, backstage);
	slot.name = card.name;
	slot.SetActive(true);
	overlay = slot.GetComponent<CardOverlay>();
	// The listeners hold a reference to the card, so the card data must stay in place as long as
	// the view lives.
	Listen(overlay->onClicked, [this, &card] { host->CardClicked(card); });
	Listen(overlay->onRightClicked, [this, &card] {
		if (host->IsEditingDeck())
			host->AddCard(card);
	});
	auto& spacer = *slot.GetComponent<CardCollectionSpacer>();
	spacer.MayBeGrabbed = [this] { return host->IsEditingDeck(); };
	Listen(spacer.onReleased, [this, &card] { OnReleasedCard(card); });
	// SetCard creates the CraftingInfo that ShowCrafting and DisplayCollection dereference, so no
	// view may be handed out before this.
	overlay->SetCard(card, cardsCosts[card.DataId]);
	return *overlay;
}

// The page itself, then the next and the previous one.
std::array<int, 3> Cards::NearPages() const
{
	// The neighbours go round as in TurnPage: on page 5 of 5 they are 1 and 4. With a single page
	// it is named three times, which does no harm, as cards already begun are skipped.
	return {currentPage, currentPage < PageCount() ? currentPage + 1 : 1, currentPage > 1 ? currentPage - 1 : PageCount()};
}

void Cards::BuildCards()
{
	int built = 0;
	for (const int page : NearPages()) {
		for (const CardData* card : CardsOn(page)) {
			// The count runs on across the pages. The current page may begin two cards in a frame,
			// a neighbour one, and that only if nothing was begun before it in this frame.
			if (built >= (page == currentPage ? kBuiltInAFrame : 1))
				return;
			CardOverlay& overlay = OverlayOf(*card);
			// Build sets this as soon as it starts, so a card whose picture is still loading is
			// not begun twice.
			if (overlay.IsBegun())
				continue;
			RunAsync(overlay.Build());
			++built;
		}
	}
}

// What is ready and not on the page costs nothing more, and goes when there are too many.
void Cards::RetireCards()
{
	const auto isNear = [this](CardId id) {
		return std::ranges::any_of(
			NearPages(), [&](int page) { return std::ranges::count(CardsOn(page), id, &CardData::DataId) > 0; });
	};
	int givenUp = 0;
	for (auto entry = overlays.begin(); entry != overlays.end();) {
		const auto [id, overlay] = *entry;
		// A view that is not yet face up is still being built, and is neither switched off nor
		// destroyed.
		const bool isRetired = overlay->Object().Parent() == backstage.Get() && overlay->IsFaceUp();
		if (isRetired && overlay->Object().IsActive())
			overlay->Object().SetActive(false);
		// The size is read anew for each entry, so the loop stops giving up views at 80: of 83,
		// two go in this frame and one in the next. Views of the neighbouring pages are spared, or
		// BuildCards would have to make them again.
		const bool goes = isRetired && overlays.size() > kMostViews && givenUp < kGivenUpInAFrame && !isNear(id);
		if (goes) {
			overlay->Object().Destroy();
			++givenUp;
		}
		entry = goes ? overlays.erase(entry) : std::next(entry);
	}
}

void Cards::ShowMarks(CardOverlay& overlay) const
{
	const auto player = Game::Player();
	const DeckSaveData* deck = ActiveDeck();
	overlay.SetBanned(std::ranges::count(host->GetBannedCards(), overlay.Card()->DataId) > 0);
	overlay.SetInDeck(deck && deck->Cards.contains(overlay.Card()->DataId));
	// ActiveDeck gives no deck without a player, so a deck here means that there is a player to
	// dereference.
	const auto refusal = deck ? DeckRules::RefusalOf(*player, *deck, *overlay.Card()) : DeckRules::Refusal::None;
	overlay.SetRefusal(refusal == DeckRules::Refusal::None ? "" : "Collection.Refused." + ToString(refusal));
}

const DeckSaveData* Cards::ActiveDeck() const
{
	const auto player = Game::Player();
	return player && host->IsEditingDeck() ? player->FindDeck(host->Record().showDeckId) : nullptr;
}

void Cards::OnReleasedCard(const CardData& card)
{
	// Asked again on release, since the editing may have ended during the drag. A card let go
	// elsewhere is not added.
	if (host->IsEditingDeck() && host->IsMouseOverDeck())
		host->AddCard(card);
}

REGISTER_KINDS(Cards);

} // namespace Collection
