/*
 * Plays through the card collection screen in a booted game, with scripted pointer, wheel and
 * keys, and checks what the player then sees, hears and keeps. Each test starts at the main menu,
 * goes to the collection by Open, EditDeck or the buttons on the way, and reads the grid through
 * Grid, Page and Views. Changes to what is owned come from Give, while the deck is read straight
 * from the player's data. Where something has to last, the test restarts the game and looks again.
 */
#include "menus/collection/cards.h"

#include "data/all_data.h"
#include "data/card_id.h"
#include "menus/collection/card_collection.h"
#include "menus/common/navigation.h"
#include "menus/common/open_records.h"
#include "menus/framework/menu_names.h"
#include "support/display/heard.h"
#include "support/game/game_test.h"
#include "user/wallets/currency_manager.h"
#include "user/wallets/ownership_managers.h"
#include "user/zuv_player.h"

namespace {

class CollectionCards : public GameTest {
protected:
	void SetUp() override { BootToMainMenu(); }

	void Open()
	{
		GoTo(MenuNames::CardCollection);
		WaitForScreen(MenuNames::CardCollection);
	}

	// The player's deck has all copies of all the player's cards, and these are among them.
	void EditDeck()
	{
		// Give adds to what is there, so the amount is the difference: with 1 copy owned it adds
		// 2. Ending at exactly 3, both owned and in the deck, means that there is no copy left to
		// add until a test takes one out.
		for (const CardId card : {CardId::Deckhand, CardId::Lookout}) {
			Give({{"Cards", {{ToString(card), 3 - Player().GetCardCount(card)}}}});
			Player().Decks().front().Cards[card] = 3;
		}
		Open();
		for (const char* button : {"showDecks", "shelf/deckEntry", "editButton"})
			Press(button);
	}

	static Collection::Cards& Grid() { return Find<Collection::Cards>("cardController"); }

	static std::vector<std::string> Page()
	{
		std::vector<std::string> names;
		for (const SceneObject* slot : Grid().cardCollectionContent->Children())
			names.push_back(slot->name);
		return names;
	}

	static std::vector<CardOverlay*> Views(const SceneObject& below)
	{
		// Inactive views are included so that cards drawn ahead of their turn are found too. The
		// view of cardSlot itself is dropped, as it is no card of a page.
		auto views = below.FindAllBelow<CardOverlay>(Search::IncludeInactive);
		std::erase(views, Grid().cardSlot->GetComponent<CardOverlay>());
		return views;
	}

	static int InDeck(CardId card)
	{
		// Find gives null when the deck has no entry for the card, which counts as 0 copies.
		const int* copies = Player().Decks().front().Cards.Find(card);
		return copies ? *copies : 0;
	}
};

TEST_F(CollectionCards, PagesGoRoundAndATurnShowsNoEmptyPlace)
{
	Open();
	Press("showNonCraftedTog");
	const int cards =
		static_cast<int>(std::ranges::count(AllData::Get().allCardsData.allCards, true, &CardData::availableToPlayer));
	// Rounds up to whole pages of ten: 41 cards would make (41 + 9) / 10 = 5 pages, the last
	// holding 41 - 40 = 1 card. Going back from the first page has to land on that last one.
	const int pages = (cards + 9) / 10;
	EXPECT_EQ(Grid().PageCount(), pages);
	const auto first = Page();
	ASSERT_EQ(first.size(), 10u);
	Press("prevCards");
	EXPECT_EQ(Grid().currentPage, pages);
	EXPECT_EQ(std::ssize(Page()), cards - 10 * (pages - 1));
	Press("nextCards");
	EXPECT_EQ(Page(), first);

	// The workers that draw the pictures take real time.
	for (int page = 2; page < 5; ++page) {
		Wait(500ms);
		// Waits for all views under the grid, not just those of the page on show. After the click
		// there is no further wait, so the next page passes only if its cards were already face up
		// before it was turned to.
		WaitUntil([] { return std::ranges::all_of(Views(Grid().Object()), &CardOverlay::IsFaceUp); });
		Click("nextCards");
		EXPECT_TRUE(std::ranges::all_of(Views(*Grid().cardCollectionContent), &CardOverlay::IsFaceUp)) << page;
	}
}

TEST_F(CollectionCards, AreNewUntilTheyWereOpened)
{
	Open();
	const auto cards = Page();
	const auto isNew = [](const std::string& card) { return IsShown(card + "/newCardObject"); };
	EXPECT_TRUE(isNew(cards[0]));
	// Opening a card takes the mark from that card alone; its neighbour, which was merely on show,
	// keeps it.
	Press(cards[0]);
	Press("closeCardBtn");
	EXPECT_FALSE(isNew(cards[0]));
	EXPECT_TRUE(isNew(cards[1]));
}

TEST_F(CollectionCards, TheWayThereGlowsUntilANewOneWasOnShow)
{
	GoTo(MenuNames::GameModes, std::make_shared<GameModesMenuData>(GameType::Adventure));
	const auto glows = [this] {
		WaitForScreen(MenuNames::GameModes);
		return IsShown("cardCollectionBtn/body/glow");
	};
	const auto open = [this](const char* tab) {
		Press("cardCollectionBtn");
		WaitForScreen(MenuNames::CardCollection);
		Press(tab);
	};
	// The glow ends once the collection has been visited, even on the way to the decks. A card
	// that arrives while the packs are on show has not been seen yet, so it brings the glow back.
	EXPECT_TRUE(glows());
	open("showDecks");
	Press("backButton");
	EXPECT_FALSE(glows());

	// As out of a pack.
	ASSERT_EQ(Player().GetCardCount(CardId::Blizzardame), 0);
	open("showCardPacks");
	Give({{"Cards", {{"Blizzardame", 1}}}});
	PressKey(Key::Escape);
	EXPECT_TRUE(glows());

	open("filterTextBox");
	player.Type("blizzard");
	EXPECT_TRUE(IsShown("Blizzardame/newCardObject"));
	// A second copy of a card that was already on show is no news, so the glow stays off. The mark
	// on the card itself lasts longer than the glow: it is still there at the end, because the
	// card was never opened.
	Give({{"Cards", {{"Blizzardame", 1}}}});
	PressKey(Key::Escape);
	PressKey(Key::Escape);
	EXPECT_FALSE(glows());
	open("filterTextBox");
	player.Type("blizzard");
	EXPECT_TRUE(IsShown("Blizzardame/newCardObject"));
}

TEST_F(CollectionCards, GoOnAsTheyWereAfterAnotherTabAndTheStore)
{
	Press("cardCollectionBtn");
	WaitForScreen(MenuNames::CardCollection);
	for (const char* button : {"showNonCraftedTog", "sortOrderToggle", "showOnlyPlimpsTog", "filterTextBox"})
		Press(button);
	player.Type("plimp");
	Grid().cardSortDropdown->SetIndex(int(Collection::CardSort::Name));
	Grid().cardSetDropdown->SetIndex(3);
	Press("nextCards");
	ASSERT_EQ(Grid().currentPage, 2);
	const auto page = Page();
	Press("showHeroes");
	Press("showCards");

	// The hand slips, as it may where no card can be carried.
	const Vector2 card = PositionOf(page.front());
	// A drag of only 12 still counts as a press and opens the card. The card is left open during
	// the visit to the store, and pressing closeCardBtn afterwards works only if it was reopened
	// on the way back.
	player.Drag(card, card + Vector2{12, 0});
	Press("balances/UniversalToken");
	WaitForScreen(MenuNames::Store);
	WaitUntil([] { return IsHeard("lamplighters_waltz"); });

	Press("backButton");
	WaitForScreen(MenuNames::CardCollection);
	Press("closeCardBtn");
	EXPECT_EQ(Page(), page);
	EXPECT_EQ(Grid().filterTextBox->GetText(), "plimp");
	EXPECT_TRUE(Grid().sortOrderToggle->IsOn() && Grid().showNonCraftedTog->IsOn());
	EXPECT_EQ(Grid().cardSortDropdown->Index(), int(Collection::CardSort::Name));
	EXPECT_EQ(Grid().cardSetDropdown->Index(), 3);
	// Choosing another type starts again at page 1, since the page reached before belonged to
	// another list.
	Press("showOnlyAllTog");
	EXPECT_EQ(Grid().currentPage, 1);

	for (const char* button : {"showDecks", "balances/DuziviRudid", "backButton", "showCards", "clearFilter"})
		Press(button);
	EXPECT_EQ(Grid().filterTextBox->GetText(), "");
}

TEST_F(CollectionCards, TheWheelTurnsThePagesUpToTheLast)
{
	Open();
	Wait(500ms);
	player.MoveTo(PositionOf("pageNumber"));
	const int last = Grid().PageCount();
	Grid().currentPage = last - 1;
	std::vector<int> pages;
	// Half notches add up: the first -0.5 turns nothing, and the second completes a notch and
	// reaches the last page. The next full notch stays there, as the wheel does not go round to
	// page 1 as the buttons do.
	for (const float notches : {-0.5f, -0.5f, -1.f, 1.f}) {
		player.TurnWheel(notches);
		pages.push_back(Grid().currentPage);
	}
	EXPECT_EQ(pages, (std::vector{last - 1, last, last, last - 1}));
}

TEST_F(CollectionCards, AreShownAlsoWhenTheirPricesCannotBeHad)
{
	Open();
	const LogCapture log;
	// Fails one frame after it is started and not at once, so the error arrives while the display
	// is waiting for the prices. The cards must appear all the same, with one message for the lot
	// and not one for each card.
	const auto failing = []() -> Task<Collection::CraftingCosts> {
		co_await NextFrame();
		throw std::runtime_error("offline");
	};
	WaitFor(Grid().DisplayCollection(Find<CardCollection>("CardCollection"), failing()));
	Step(2);
	EXPECT_EQ(Page().size(), 10u);
	EXPECT_EQ(log.Count("No card has a price!"), 1);
}

TEST_F(CollectionCards, ASearchOutlastsTheCardAndTheDeckThatItLedTo)
{
	EditDeck();
	Press("filterTextBox");
	player.Type("lookout");
	EXPECT_EQ(Page(), std::vector<std::string>{"Lookout"});
	Press("cardCollectionContent/Lookout");
	Press("removeCardBtn");
	PressKey(Key::Escape);
	EXPECT_EQ(Page(), std::vector<std::string>{"Lookout"});
	Press("doneButton");
	Wait(1s);
	Press("editButton");
	EXPECT_EQ(Page(), std::vector<std::string>{"Lookout"});

	Press("clearFilter");
	// Types without pressing the text box first, so clearing the filter has to leave the box ready
	// for typing as well as empty.
	player.Type("deckhand");
	EXPECT_EQ(Page(), std::vector<std::string>{"Deckhand"});
}

TEST_F(CollectionCards, EscapeClosesAnOpenListBeforeTheScreen)
{
	Open();
	Press("cardSetDropdown");
	PressKey(Key::Escape);
	EXPECT_FALSE(Grid().cardSetDropdown->IsOpen());
	// Gives a wrongly started change of screen time to happen; checked at once, the screen would
	// still be running either way.
	Wait(1s);
	EXPECT_TRUE(Find<CardCollection>("CardCollection").IsRunning());
	PressKey(Key::Escape);
	WaitForScreen(MenuNames::MainMenu);
}

TEST_F(CollectionCards, ACardUnderThePointerIsEnlargedToBeReadAndStaysOnTheScreen)
{
	EditDeck();
	// The last card of the page is taken because enlarging it could push its foot off the screen.
	// The foot is reckoned at 105 times the scale below the card's position, so at a scale of 1.4
	// the position has to be above 147.
	const SceneObject& slot = *Grid().cardCollectionContent->Children().back();
	const auto& lifted = *slot.FindDescendant("lifted");
	const SceneObject& classLine = *slot.FindDescendant("classLine");
	const float size = lifted.WorldScale().y;
	EXPECT_FALSE(classLine.IsActive());

	player.MoveTo(ScriptedPlayer::PositionOf(slot));
	Wait(1s);
	EXPECT_GT(lifted.WorldScale().y, 1.4f * size);
	EXPECT_GT(lifted.WorldPosition().y, 105 * lifted.WorldScale().y) << "its foot is on the screen";
	EXPECT_TRUE(classLine.IsActive());

	player.MoveTo({1, 1});
	Wait(1s);
	EXPECT_FLOAT_EQ(lifted.WorldScale().y, size);
	EXPECT_FALSE(classLine.IsActive());
}

TEST_F(CollectionCards, ACardIsDraggedOrRightClickedIntoTheDeckAndSaysWhenThereIsNoRoom)
{
	EditDeck();
	Press("filterTextBox");
	player.Type("deckhand");
	// EditDeck makes this 3. The count then goes to 1 by two removals, stays 1 when the card is
	// dropped beside the deck, and rises to 2 by the drag and 3 by the right click. The last click
	// is refused, and the ribbon must already show before it.
	const int copies = InDeck(CardId::Deckhand);
	Press("cardCollectionContent/Deckhand");
	Press("removeCardBtn");
	Press("removeCardBtn");
	PressKey(Key::Escape);
	EXPECT_EQ(InDeck(CardId::Deckhand), copies - 2);

	const Vector2 card = PositionOf("cardCollectionContent/Deckhand");
	player.Drag(card, card + Vector2{-80, -40});
	EXPECT_EQ(InDeck(CardId::Deckhand), copies - 2) << "it was let go beside the deck";
	EXPECT_FALSE(IsShown("cardInfo/card"));
	player.Drag(card, PositionOf("deckInfo/cards"));
	EXPECT_EQ(InDeck(CardId::Deckhand), copies - 1);
	player.MoveTo(card);
	Wait(200ms);
	EXPECT_FALSE(IsShown("Deckhand/refusalRibbon"));
	player.Click(card, PointerButton::Right);
	EXPECT_EQ(InDeck(CardId::Deckhand), copies);
	Wait(200ms);
	EXPECT_TRUE(IsShown("Deckhand/refusalRibbon"));
	player.Click(card, PointerButton::Right);
	EXPECT_EQ(InDeck(CardId::Deckhand), copies);

	QuitAndStartAgain();
	EXPECT_EQ(InDeck(CardId::Deckhand), copies);
}

TEST_F(CollectionCards, ACarriedCardStaysAboveThoseThatItPassesAndBringsNoneOfThem)
{
	EditDeck();
	DeckSaveData& deck = Player().Decks().front();
	// With an empty deck, no lack of room can be the reason that a card is not added, and a single
	// card let in by mistake would show in the count.
	deck.Cards = {};
	Wait(1s);
	const auto slots = Find("cardCollectionContent").FindAllBelow<CardCollectionSpacer>();
	const Vector2 passed = ScriptedPlayer::PositionOf(slots[1]->Object());
	player.MoveTo(ScriptedPlayer::PositionOf(slots[0]->Object()));
	player.Press();
	player.MoveTo(passed);
	Wait(1s);
	EXPECT_TRUE(slots[0]->lift->IsEnabled());
	EXPECT_FALSE(slots[1]->lift->IsEnabled());
	EXPECT_EQ(slots[1]->Object().FindDescendant("lifted")->localScale.x, 1);

	// A right click on the card beneath must do nothing while another is being carried. The
	// release happens over the grid and not over the deck, so the carried card is not added
	// either.
	player.Click(passed, PointerButton::Right);
	player.Release();
	EXPECT_EQ(deck.GetCardCount(), 0);
	Wait(100ms);
	EXPECT_TRUE(slots[1]->lift->IsEnabled()) << "the pointer is over it, and carries nothing any more";

	// The position is fed in directly and the press follows at once, so the card has to lift
	// without having been hovered over first.
	InputFeed::MovePointer(ScriptedPlayer::PositionOf(slots[0]->Object()));
	player.Press();
	EXPECT_TRUE(slots[0]->lift->IsEnabled()) << "a finger comes with its press";
}

TEST_F(CollectionCards, AnOpenedPackCountsAtOnceAndAfterARestart)
{
	Open();
	const auto counts = [this] {
		Step(2);
		return Find<Text>("collectionCounts").PlainText();
	};
	const std::string before = counts();
	Press("showCardPacks");
	EXPECT_EQ(Find<Text>("ClassicCardPack/packCount").PlainText(), "x2");
	EXPECT_FALSE(IsShown("IronveilCardPack/openPackButton"));
	// Packs are held as a currency. The button has to appear while the tab is already open,
	// without its being opened again.
	Give({{"Currencies", {{"IronveilCardPack", 1}}}});
	EXPECT_TRUE(IsShown("IronveilCardPack/openPackButton"));
	for (const char* button : {"ClassicCardPack/cards", "openAllBtn", "openNextBtn", "openAllBtn", "confirmButton"})
		Press(button);
	WaitUntil([] { return !IsShown("cardPackPanel"); });
	EXPECT_EQ(Find<Text>("ClassicCardPack/packCount").PlainText(), "x0");
	EXPECT_FALSE(IsShown("ClassicCardPack/openPackButton"));

	Press("showCards");
	const std::string after = counts();
	EXPECT_NE(after, before);
	QuitAndStartAgain();
	Open();
	EXPECT_EQ(counts(), after);
}

TEST_F(CollectionCards, ADeckWearsOnlyWhatIsAppliedAndMayBeWorn)
{
	Give({{"Cosmetics", {{"PetTeapot", 1}}}});
	// An id that stands for no card back; the deck is expected to have the default one by the time
	// its cosmetics are open. Trying on the Lanterns, which are not owned, must leave that default
	// in place.
	Player().Decks().front().cardBackId = CosmeticId(-1);
	Open();
	for (const char* button : {"showDecks", "shelf/deckEntry", "cosmeticsBtn", "CardBackLanterns"})
		Press(button);
	EXPECT_TRUE(IsHeard("card_play"));
	EXPECT_FALSE(IsShown("applyBtn"));
	EXPECT_TRUE(IsShown("storeBtn"));
	EXPECT_EQ(Player().Decks().front().cardBackId, CosmeticId::CardBackDefault);

	for (const char* button : {"showHeroPetSelect", "PetFirefly"})
		Press(button);
	EXPECT_TRUE(IsShown("storeBtn") && !IsShown("applyBtn"));
	for (const char* button : {"showHeroPlatformSelect", "HeroBaseWorkbench"})
		Press(button);
	EXPECT_TRUE(!IsShown("storeBtn") && !IsShown("applyBtn")) << "nobody buys Pyralis's bench for Harrow";
	// Trying on a second pet replaces the first, hence one child in the container. Choosing none
	// afterwards only empties the preview: it is not applied, so after the restart the deck still
	// has the Teapot.
	for (const char* button : {"showHeroPetSelect", "PetFirefly", "PetTeapot", "applyBtn"})
		Press(button);
	EXPECT_EQ(Find("petContainer").Children().size(), 1u);
	Press("heroPetSelectPopup/none");
	EXPECT_TRUE(Find("petContainer").Children().empty());
	PressKey(Key::Escape);
	EXPECT_FALSE(IsShown("cosmetics/panel"));

	QuitAndStartAgain();
	EXPECT_EQ(Player().Decks().front().heroPetId, CosmeticId::PetTeapot);
	EXPECT_EQ(Player().Decks().front().cardBackId, CosmeticId::CardBackDefault);
}

TEST_F(CollectionCards, WhatADeckWasToWearIsTriedOnAgainOnTheWayBackFromTheStore)
{
	Press("cardCollectionBtn");
	WaitForScreen(MenuNames::CardCollection);
	for (const char* button : {"showDecks", "shelf/deckEntry", "cosmeticsBtn", "showHeroPetSelect", "PetFirefly", "storeBtn"})
		Press(button);
	WaitForScreen(MenuNames::Store);
	// Stands in for the purchase. The pet has to be on show again without being chosen anew, and
	// now that it is owned it can be applied.
	Give({{"Cosmetics", {{"PetFirefly", 1}}}});
	Press("backButton");
	WaitForScreen(MenuNames::CardCollection);
	WaitUntil([] { return !Find("petContainer").Children().empty(); });
	Press("applyBtn");
	EXPECT_EQ(Player().Decks().front().heroPetId, CosmeticId::PetFirefly);
}

} // namespace
