/*
 * Builds, edits, deletes and chooses decks in a booted game, and buys the slots that hold them.
 * DecksTest has the steps that its tests share, from opening the deck tab to filling a new deck by
 * pointer. AnEdit repeats one unfinished edit for each way of leaving, and DeckSlots begins with
 * every slot taken, so that the screen offers a slot for sale instead of a new deck. Results are
 * read from both the screen and the player's data, often after a restart or on another device.
 */
#include "data/all_data.h"
#include "data/card_id.h"
#include "engine/ui/input_field.h"
#include "menus/collection/card_collection.h"
#include "menus/collection/decks/deck_rules.h"
#include "menus/framework/menu_manager.h"
#include "menus/modes/deck_select.h"
#include "support/game/game_test.h"
#include "user/game.h"
#include "user/wallets/currency_manager.h"
#include "user/zuv_player.h"

#include <gmock/gmock.h>

namespace {

class DecksTest : public GameTest {
protected:
	void SetUp() override { BootToMainMenu(); }

	void OpenDecks()
	{
		Press("cardCollectionBtn");
		WaitForScreen(MenuNames::CardCollection);
		Press("showDecks");
	}

	// Leaves the first deck open in the editor. A failed assertion in here ends only this helper
	// and not the test that called it.
	void EditFirstDeck()
	{
		OpenDecks();
		Press("shelf/deckEntry");
		Wait(1s);

		// The second half of a double click finds "Done" under the pointer.
		const Vector2 button = PositionOf("editButton");
		player.Click(button);
		player.Click(button);
		Wait(1s);
		ASSERT_TRUE(IsShown("doneButton"));
	}

	// With every card that the player has, by pointer.
	void BuildDeck(const std::string& name)
	{
		// Expects the deck tab to be open, and leaves the editor open, so the caller still has to
		// press "Done". Each card gets one right click per owned copy, and cards that are not
		// owned get none.
		Press("newDeckButton");
		Press("createDeckPopup/deckName");
		player.Type(name);
		PressKey(Key::Enter);
		WaitUntil("the editor", [] { return IsShown("doneButton"); });
		for (int page = 0; page < Screen().cardController->PageCount(); ++page) {
			Wait(1s);
			for (const CardOverlay* overlay : Find("cardCollectionContent").FindAllBelow<CardOverlay>()) {
				for (int copy = 0; copy < Player().GetCardCount(overlay->Card()->DataId); ++copy)
					player.Click(ScriptedPlayer::PositionOf(overlay->Object()), PointerButton::Right);
			}
			Press("nextCards");
		}
	}

	static std::string TextOf(std::string_view path) { return Find<Text>(path).GetText(); }
	static CardCollection& Screen() { return Find<CardCollection>("CardCollection"); }
	// The result is dereferenced unchecked, so the id has to be one that the loaded cards contain.
	static const CardData& Card(CardId id) { return *AllData::Get().allCardsData.GetCardWithId(id); }
};

TEST_F(DecksTest, EachPressOnBackCountsHoweverFast)
{
	EditFirstDeck();

	// Out of the editor, the deck and the collection.
	const Vector2 button = PositionOf("backButton");
	for (int press = 0; press < 3; ++press) {
		player.Click(button);
		Wait(200ms);
	}
	WaitForScreen(MenuNames::MainMenu);
}

TEST_F(DecksTest, ADeckBuiltHereIsThereAfterARestartAndWinsAMatch)
{
	OpenDecks();
	BuildDeck("Tea Party");
	EXPECT_EQ(TextOf("cardCountTxt"), "30/30");
	Press("doneButton");
	QuitAndStartAgain();
	// A new deck goes to the end of the list, both in the player's data and among the buttons of
	// the deck choice, which is why both are looked up with back().
	ASSERT_EQ(Player().Decks().back().deckName, "Tea Party");

	Give({{"Levels", {{"CurrentLvl", 3}}}});
	Press("playBtn");
	WaitForScreen(MenuNames::GameModes);
	Press("multiplayerToggle");
	Press("duelGameMode");
	WaitForScreen(MenuNames::DeckSelect);
	Wait(500ms);
	player.Click(ScriptedPlayer::PositionOf(Find("decks").FindAllBelow<DeckSelectButton>().back()->Object()));
	EXPECT_EQ(TextOf("chosenDeckName"), "Tea Party");
	Press("confirmDeckButton");
	PlayMatch(Ending::Win);
	EXPECT_EQ(Player().Data().GetWinsForDeck(Player().Decks().back().deckUniqueId), 1);
}

// Whichever way the player goes, the cloud has the cards and the name, though that is still being typed.
NAMED_ENUM(WayOut, int, Escape, Back, ClosingTheWindow, LoggingOut);

class AnEdit : public DecksTest, public testing::WithParamInterface<WayOut> {
protected:
	void Leave()
	{
		switch (GetParam()) {
		case WayOut::Escape:
		case WayOut::Back:
			// The number of presses needed is left open, with ten as a limit so that a stuck
			// screen fails the test instead of hanging it. The check comes before each press, so
			// none is sent once the main menu is reached.
			for (int presses = 0; presses < 10 && !IsOnScreen(MenuNames::MainMenu); ++presses) {
				GetParam() == WayOut::Back ? Click("backButton") : PressKey(Key::Escape);
				Wait(1s);
			}
			return Wait(5s);
		case WayOut::LoggingOut:
			Click("optionsBtn");
			Game::Instance()->LogoutAndRestartGameAsync();
			// The old game has to be gone before the title is waited for, so that what follows
			// belongs to the new one.
			WaitUntil([] { return !Game::Instance(); });
			return WaitForScreen(MenuNames::Title);
		case WayOut::ClosingTheWindow:
			// Nothing is pressed or waited for here: the move to another device follows straight
			// after the typing.
			return;
		}
	}
};

TEST_P(AnEdit, IsNeverLost)
{
	EditFirstDeck();
	Press("cards/removeButton");
	Press("list/deckName");
	// No Enter follows, so the name is still being typed when the player leaves. It has to be kept
	// even by Escape, which here does not undo the typing.
	player.Type("Half Done");
	Leave();
	MoveToDevice("another");
	BootToMainMenu();
	EXPECT_EQ(Player().Decks().front().deckName, "Half Done");
	EXPECT_EQ(Player().Decks().front().GetCardCount(), 29);
}

// The names of the values become part of the test names, so they have to be unique and free of
// spaces. A new way out needs an entry here as well as a case in Leave.
INSTANTIATE_TEST_SUITE_P(Leaving, AnEdit,
	testing::Values(WayOut::Escape, WayOut::Back, WayOut::ClosingTheWindow, WayOut::LoggingOut),
	[](const auto& info) { return ToString(info.param); });

TEST_F(DecksTest, CardsGoInAndOutUnderTheRules)
{
	using enum CardId;
	GiveOnService({{"Cards", {{"Puffling", 2}}}});
	Give({{"Cards", {{"CumulusRex", 1}}}});
	EditFirstDeck();
	DeckSaveData& deck = Player().Decks().front();
	// Replaces the cards behind the editor's back, so EditDeck is called again to make the screen
	// take up the deck with its single Lookout.
	deck.Cards = {{Lookout, 1}};
	Screen().EditDeck(deck, Mute::Yes);

	const auto copies = [&](CardId card) {
		const int* found = deck.Cards.Find(card);
		return found ? *found : 0;
	};
	for (int press = 0; press < 4; ++press) {
		Screen().AddCard(Card(Puffling));
		Screen().AddCard(Card(CumulusRex));
		Screen().AddCard(Card(Broodcloud));
	}
	// Four presses give as many copies as are owned, but 3 at most: 2 owned give 2, and 5 owned
	// would give 3. Of Broodcloud there is none, so it gets no entry and the player is told why.
	EXPECT_EQ(copies(Puffling), std::min(Player().GetCardCount(Puffling), 3));
	EXPECT_EQ(copies(CumulusRex), 1);
	EXPECT_EQ(copies(Broodcloud), 0);
	Step();
	EXPECT_TRUE(ShowsText("no copy"));

	Screen().RemoveCard(Card(Lookout));
	// The second removal finds nothing left and has to do no harm. The entry must be gone and not
	// stay at 0, which leaves two rows, Puffling and CumulusRex.
	Screen().RemoveCard(Card(Lookout));
	EXPECT_FALSE(deck.Cards.contains(Lookout));
	EXPECT_EQ(Find("cards/content").FindAllBelow<DeckCardButton>().size(), 2);
}

TEST_F(DecksTest, QuickClicksOnMinusTakeAllCopiesButNotTheNextCard)
{
	EditFirstDeck();
	const DeckSaveData& deck = Player().Decks().front();
	const int copies = Find<DeckCardButton>("cards/deckCard").Amount();
	const int others = deck.GetCardCount() - copies;
	const Vector2 minus = PositionOf("cards/removeButton");
	// Clicks once more than there are copies. With 3 copies, the fourth click falls on the row
	// that has moved up under the pointer and must not take that card. Only the click after the
	// loop does.
	for (int click = 0; click <= copies; ++click) {
		player.Click(minus);
		Wait(200ms);
	}
	EXPECT_EQ(deck.GetCardCount(), others);

	player.Click(minus);
	EXPECT_EQ(deck.GetCardCount(), others - 1) << "whoever goes on clicking is heard";
}

TEST_F(DecksTest, PlusStaysUnderThePointerInARowThatIsHalfHidden)
{
	EditFirstDeck();
	const DeckCardButton& row = **std::next(Find("cards/content").FindAllBelow<DeckCardButton>().begin(), 8);
	// Taken before the first click, because the row moves when it is used. It may move only so far
	// that its plus still covers this point, or the second click would miss.
	const Vector2 plus = ScriptedPlayer::PositionOf(row.addButton->Object());
	player.Click(ScriptedPlayer::PositionOf(row.removeButton->Object()));
	player.Click(plus);
	Wait(1s);
	EXPECT_NE(ScriptedPlayer::PositionOf(row.addButton->Object()).y, plus.y);
	EXPECT_TRUE(Pointer::ObjectAt(plus)->IsWithin(row.addButton->Object()));
}

TEST_F(DecksTest, ARudeOrEmptyNameIsNotTaken)
{
	// Empties the field before typing, so an empty name really leaves it empty. It returns what
	// the field shows after Enter, which is the old name if the new one was refused.
	const auto type = [&](const char* field, const char* name) {
		Press(field);
		player.PressKeys({Key::Control, Key::A});
		player.PressKeys({Key::Delete});
		player.Type(name);
		PressKey(Key::Enter);
		Wait(1s);
		return Find<InputField>(field).GetText();
	};
	OpenDecks();
	Press("newDeckButton");
	type("createDeckPopup/deckName", "Big Idiot");
	EXPECT_EQ(Find<InputField>("createDeckPopup/deckName").GetText(), "New Deck");
	EXPECT_EQ(Player().Decks().size(), 1);
	type("createDeckPopup/deckName", "");
	EXPECT_FALSE(Find<Button>("createDeckPopup/confirmButton").interactable);
	PressKey(Key::Escape);

	Press("shelf/deckEntry");
	const std::string name = Player().Decks().front().deckName;
	EXPECT_EQ(type("list/deckName", "Big Idiot"), name);
	type("list/deckName", "");
	EXPECT_EQ(Player().Decks().front().deckName, name);
	type("list/deckName", "Small Genius");
	EXPECT_EQ(Player().Decks().front().deckName, "Small Genius");
}

// A deck that may be deleted, among complete and unfinished ones.
TEST_F(DecksTest, TheLastPlayableDeckStays)
{
	// Each letter makes one deck, 'c' a complete one and 'u' one without cards, and the answers
	// come back in the same order. In "cu" only the complete deck is kept, as the last that can be
	// played. A sole deck always stays, but in "uuu" there is no playable one to protect, so any
	// may go.
	const auto canDelete = [&](const std::string& decks) {
		std::string answers;
		Player().Decks().clear();
		for (const char kind : decks) {
			Player().GiveHarrowStarterDeck();
			if (kind == 'u')
				Player().Decks().back().Cards.clear();
		}
		for (const SavedDeck& deck : Player().Decks())
			answers += DeckRules::CanDelete(Player(), deck) ? 'y' : 'n';
		return answers;
	};
	EXPECT_EQ(canDelete("c"), "n");
	EXPECT_EQ(canDelete("u"), "n");
	EXPECT_EQ(canDelete("cc"), "yy");
	EXPECT_EQ(canDelete("cu"), "ny");
	EXPECT_EQ(canDelete("uuu"), "yyy");
}

TEST_F(DecksTest, ADeckIsDeletedOnlyWhenThePlayerAgrees)
{
	// A second deck is needed, since a sole one cannot be deleted. The right button of the popup
	// declines and the left one agrees.
	Player().GivePyrelStarterDeck();
	OpenDecks();
	Press("shelf/deckEntry");
	Press("deleteButton");
	Press("genericPopup/rightButton");
	Wait(1s);
	EXPECT_TRUE(IsShown("deckInfo"));
	Press("deleteButton");
	Press("genericPopup/leftButton");
	Wait(1s);
	EXPECT_FALSE(IsShown("deckInfo"));
	EXPECT_EQ(Player().Decks().size(), 1);
	QuitAndStartAgain();
	EXPECT_EQ(Player().Decks().size(), 1);
}

// The sale of deck slots.

class DeckSlots : public DecksTest {
protected:
	void SetUp() override
	{
		BootToMainMenu();
		// Fills every slot, because the purchase button takes the place of the new deck button
		// only when none is free. Slots and money are noted after that, and Bought and Paid are
		// the differences from them.
		while (Player().GetDeckCounts(ZuvPlayer::DeckFilter::All).decks < Slots())
			Player().GiveHarrowStarterDeck();
		slots = Slots();
		money = Money();
		OpenDecks();
	}

	static int Slots() { return Player().GetDeckCounts(ZuvPlayer::DeckFilter::All).slots; }
	static int Money() { return Player().PlayerCurrencyManager->GetCurrency("DuziviRudid"); }
	int Bought() const { return Slots() - slots; }
	int Paid() const { return money - Money(); }

	int slots = 0;
	int money = 0;
};

TEST_F(DeckSlots, CostWhatTheyAreSaidToCostAndOnlyOnce)
{
	Press("purchaseDeckSlotButton");
	WaitUntil([] { return IsShown("deckSlotPurchasePrice"); });
	EXPECT_EQ(TextOf("deckSlotPurchasePrice/amount"), "100");
	const Vector2 confirm = PositionOf("deckSlotPurchaseConfirm");
	// Both clicks go to the place where the button was at first, as an impatient player's would.
	// The second must not buy another slot.
	player.Click(confirm);
	player.Click(confirm);
	Wait(2s);
	EXPECT_EQ(Bought(), 1);
	EXPECT_EQ(Paid(), 100);
	EXPECT_TRUE(IsShown("newDeckButton"));
}

TEST_F(DeckSlots, AreForTheHeroWhoseDeckHadNoRoom)
{
	// With no slot free, this leads to the offer of one instead of a new deck. The hero has to be
	// remembered although the offer is closed and the store visited before the slot is bought.
	Screen().MoveToCreateDeck(HeroId::Pyralis);
	Press("deckSlotPurchasePopup/closeButton");

	// Off for the money, and back.
	Press("topBar/DuziviRudid");
	WaitForScreen(MenuNames::Store);
	Wait(500ms);
	Press("backButton");
	WaitForScreen(MenuNames::CardCollection);
	Press("purchaseDeckSlotButton");
	Press("deckSlotPurchaseConfirm");
	Press("newDeckButton");
	EXPECT_EQ(TextOf("createDeckPopup/heroName"), "Pyralis");
}

TEST_F(DeckSlots, ArriveThoughTheReplyIsLost)
{
	const LogCapture log;
	// The purchase goes through and only the answer to it is lost, so the slot has to be found by
	// other means, and paid for once.
	wire->LoseReplies("bank/purchase/item");
	Press("purchaseDeckSlotButton");
	Press("deckSlotPurchaseConfirm");
	WaitUntil([] { return IsShown("newDeckButton"); });
	EXPECT_EQ(Bought(), 1);
	EXPECT_EQ(Paid(), 100);
	EXPECT_FALSE(IsShown("purchaseFailed"));
}

TEST_F(DeckSlots, AreNotSoldAgainWhenTheyArriveAfterTheBadNews)
{
	const LogCapture log;
	Press("purchaseDeckSlotButton");
	wire->breaksAt = "bank/purchase/item";
	Press("deckSlotPurchaseConfirm");
	Press("purchaseFailed/confirm");
	// Back online, the purchase that was reported as failed still brings its slot. The button on
	// the screen is still the old one, and pressing it has to lead to the new slot and not to a
	// second sale.
	wire->offline = false;
	WaitUntil([&] { return Bought() == 1; });
	Press("purchaseDeckSlotButton");
	EXPECT_TRUE(IsShown("newDeckButton"));
	EXPECT_FALSE(IsShown("deckSlotPurchasePopup"));
}

TEST_F(DeckSlots, AreNotSoldAtAPriceThatThePlayerHasNotSeen)
{
	Press("purchaseDeckSlotButton");
	WaitUntil([] { return IsShown("deckSlotPurchaseConfirm"); });
	constexpr const char* kCatalogue = "storage/static/appdocs/21/appdocs/bank_purchasable_items";
	// Repeats the catalogue request that the game made earlier and changes the first "100" after
	// the slot's entry to "250". If either text were absent, replace would throw instead of
	// leaving the price as it was.
	WebResponse dearer =
		WaitFor(Services().Handle(std::ranges::find(wire->calls, kCatalogue, &TestWire::Call::path)->request, {}));
	dearer.body.replace(dearer.body.find("100", dearer.body.find("\"DeckSlot\":{\"desc")), 3, "250");
	wire->Answer(kCatalogue, dearer);
	// The popup was opened at 100, so confirming has to look at the catalogue again. It then shows
	// 250 and buys nothing until the player agrees to that.
	Press("deckSlotPurchaseConfirm");
	Wait(1s);
	EXPECT_EQ(TextOf("deckSlotPurchasePrice/amount"), "250");
	EXPECT_EQ(Bought(), 0);
}

TEST_F(DeckSlots, AreNotAskedForWithTooLittleMoney)
{
	// Brings the balance to 99, one short of the price. The amount may be negative: with 500 to
	// begin with it is -401.
	Give({{"Currencies", {{"DuziviRudid", 99 - money}}}});
	Press("purchaseDeckSlotButton");
	WaitUntil([] { return IsShown("tooLittleNote"); });
	EXPECT_FALSE(IsShown("deckSlotPurchaseConfirm"));
	PressKey(Key::Escape);
	Wait(500ms);
	EXPECT_FALSE(IsShown("deckSlotPurchasePopup"));
	EXPECT_TRUE(Find<Button>("purchaseDeckSlotButton").interactable);
}

TEST_F(DeckSlots, AreNotOfferedBeyondTheMostThatOneCanHave)
{
	// Tops the slots up to 29, one below the most. The decks have to be filled up again before
	// each look, since a free slot would hide the offer whatever the limit.
	Give({{"Misc", {{"DeckSlot", 29 - slots}}}});
	const auto isOffered = [&] {
		while (Player().GetDeckCounts(ZuvPlayer::DeckFilter::All).decks < Slots())
			Player().GiveHarrowStarterDeck();
		Screen().deckController->BuildDecks();
		Step();
		return IsShown("purchaseDeckSlotButton");
	};
	EXPECT_TRUE(isOffered());
	Give({{"Misc", {{"DeckSlot", 1}}}});
	EXPECT_FALSE(isOffered());

	WaitFor(MenuManager::Instance()->OpenMenu(MenuNames::DeckSelect,
		std::make_shared<DeckSelect::DeckSelectMenuData>([](auto&) {}, GameType::RankedDuel), {.unloadCurrentScene = true}));
	WaitForScreen(MenuNames::DeckSelect);
	Find<Button>("newDeckButton").Click();
	WaitForText("Take a deck apart first");
	EXPECT_FALSE(IsShown("deckSlotPurchasePopup"));
}

// The ways in and out.

TEST_F(DecksTest, TheDeckChoiceLeadsToADeckAndGetsThePlayerBack)
{
	// A card that is surely in the deck, so that its row in the editor has to carry the marker.
	const CardId banned = Player().Decks().front().Cards.begin()->first;
	WaitFor(MenuManager::Instance()->OpenMenu(MenuNames::DeckSelect,
		std::make_shared<DeckSelect::DeckSelectMenuData>([](auto&) {}, GameType::RankedDuel, std::vector{banned}),
		{.unloadCurrentScene = true}));
	Press("editDeckBtn");
	WaitForScreen(MenuNames::CardCollection);
	EXPECT_TRUE(IsShown("doneButton") && IsShown("cardsTab"));
	EXPECT_TRUE(IsShown("cards/bannedMarker"));

	// Another screen on the way, and everything is as it was.
	WaitFor(MenuManager::Instance()->OpenMenu(
		MenuNames::GameModes, std::make_shared<GameModesMenuData>(GameType::RankedDuel), {.unloadCurrentScene = true}));
	Wait(500ms);
	Press("backButton");
	WaitForScreen(MenuNames::CardCollection);
	EXPECT_TRUE(IsShown("doneButton"));

	Press("doneButton");
	WaitForScreen(MenuNames::DeckSelect);
	Press("newDeckButton");
	WaitForScreen(MenuNames::CardCollection);
	EXPECT_TRUE(IsShown("createDeckPopup"));
}

TEST_F(DecksTest, AHeroToBeHiredIsStillChosenOnTheWayBackFromTheStore)
{
	OpenDecks();
	Press("newDeckButton");
	player.Click(ScriptedPlayer::PositionOf(Find("heroContainer").FindAllBelow<HeroSelectButton>().back()->Object()));
	// The name is read from the popup and not written out here, so the test holds whichever hero
	// is last in the list.
	const std::string hero = TextOf("createDeckPopup/heroName");
	Press("storeButton");
	WaitForScreen(MenuNames::Store);
	Wait(500ms);
	Press("backButton");
	WaitForScreen(MenuNames::CardCollection);
	EXPECT_EQ(TextOf("createDeckPopup/heroName"), hero);
}

} // namespace
