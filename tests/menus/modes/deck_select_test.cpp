/*
 * Opens the deck selection with decks made to order and checks which it lists, which it has chosen
 * at the start and which it hands to the callback. HaveDecks replaces the player's decks and sets
 * the number of slots, Open shows the screen with a callback that notes the name of each confirmed
 * deck, and Choose clicks an entry. Tests change the saved decks between or after these steps, so
 * the order of calls decides whether the screen sees a change on opening or has to cope with it
 * while open.
 */
#include "menus/modes/deck_select.h"

#include "data/all_data.h"
#include "data/card_id.h"
#include "menus/common/deck_select_button.h"
#include "menus/modes/modes_test.h"

namespace {

using testing::ElementsAre;

class DeckSelectTest : public ModesTest {
protected:
	// Named "A", "B" and so on, with Harrow and Pyralis in turn.
	void HaveDecks(int count, int slots)
	{
		// Gives the difference, so the player ends with exactly the slots asked for: someone who
		// has 5 and should have 3 gets -2.
		Give({{"Misc", {{"DeckSlot", slots - Player().GetDeckCounts(ZuvPlayer::DeckFilter::All).slots}}}});
		Player().Decks().clear();
		for (int index = 0; index < count; ++index) {
			index % 2 == 0 ? Player().GiveHarrowStarterDeck() : Player().GivePyrelStarterDeck();
			Deck(index).deckName = char('A' + index);
		}
	}

	void Open(std::vector<CardId> banned = {})
	{
		const auto record = std::make_shared<DeckSelect::DeckSelectMenuData>(
			[this](const DeckSaveData& deck) { confirmed.push_back(deck.deckName); }, GameType::BossBattle, std::move(banned));
		WaitFor(MenuManager::Instance()->OpenMenu(MenuNames::DeckSelect, record, {.unloadCurrentScene = true}));
		Wait(500ms);
	}

	// A reference into the list itself, so it must not be kept while decks are added or removed.
	static SavedDeck& Deck(int index) { return Player().Decks().at(index); }
	static std::vector<DeckSelectButton*> Entries() { return Find("decks").FindAllBelow<DeckSelectButton>(); }
	// Counts the entries on the screen, not the saved decks; the two differ once a deck is left
	// out of the list.
	void Choose(int index) { player.Click(ScriptedPlayer::PositionOf(Entries().at(index)->Object())); }

	static std::string Listed()
	{
		std::string names;
		for (const DeckSelectButton* entry : Entries())
			names += entry->deckName->GetText();
		return names;
	}

	std::vector<std::string> confirmed;
};

TEST_F(DeckSelectTest, ListsCompleteDecksUpToTheSlotsAndRemembersTheChoice)
{
	HaveDecks(5, 3);
	Deck(1).Cards.clear();
	Save().selectedDeckId = Deck(4).deckUniqueId;
	Open();
	// B is incomplete and takes up none of the three places, so D still fits and E does not. E was
	// the saved choice, and as it is not listed the first entry is chosen.
	EXPECT_EQ(Listed(), "ACD");
	EXPECT_EQ(TextOf("chosenDeckName"), "A");

	Choose(2);
	EXPECT_EQ(TextOf("heroName"), "Pyralis");
	DoubleClick("confirmDeckButton");
	EXPECT_THAT(confirmed, ElementsAre("D"));

	Wait(2s);
	// The callback only notes the name and opens nothing, so the player is still here and must be
	// able to confirm again.
	EXPECT_TRUE(Find<Button>("confirmDeckButton").interactable) << "the choice led nowhere";
	PressKey(Key::Escape);
	WaitForScreen(MenuNames::MainMenu);
	Open();
	EXPECT_EQ(TextOf("chosenDeckName"), "D");
}

TEST_F(DeckSelectTest, BeginsWithTheChosenDeckInSight)
{
	HaveDecks(14, 14);
	Save().selectedDeckId = Deck(13).deckUniqueId;
	Open();
	// Nothing scrolls first, so the click reaches the fourteenth entry only if the list opens with
	// it in view.
	player.Click(ScriptedPlayer::PositionOf(Entries().back()->editDeckBtn->Object()));
	WaitForScreen(MenuNames::CardCollection);
}

TEST_F(DeckSelectTest, WhoeverMakesOrEditsADeckOnTheWayPlaysItUnlessItLacksCards)
{
	HaveDecks(3, 4);
	Open();
	const auto edit = [this](int index) {
		player.Click(ScriptedPlayer::PositionOf(Entries().at(index)->editDeckBtn->Object()));
		WaitForScreen(MenuNames::CardCollection);
	};
	const auto chosenAfterwards = [this] {
		Press("doneButton");
		WaitForScreen(MenuNames::DeckSelect);
		return TextOf("chosenDeckName");
	};
	edit(1);
	EXPECT_EQ(chosenAfterwards(), "B");

	Choose(0);
	edit(2);
	// Emptied while it is being edited, so the choice stays with A, which was made before.
	Deck(2).Cards.clear();
	EXPECT_EQ(chosenAfterwards(), "A");

	PressFor("unfinishedDecks", MenuNames::CardCollection);
	EXPECT_TRUE(IsShown("incompleteDeck"));
	PressFor("backButton", MenuNames::DeckSelect);

	Press("newDeckButton");
	WaitForScreen(MenuNames::CardCollection);
	Press("createDeckPopup/confirmButton");
	WaitUntil([] { return IsShown("doneButton"); });
	// The new deck needs a full set of cards to be chosen on return, so it borrows those of the
	// first.
	Deck(3).Cards = Deck(0).Cards;
	EXPECT_EQ(chosenAfterwards(), "New Deck");
}

TEST_F(DeckSelectTest, ADeckThatIsBannedOrGoneCannotBeConfirmed)
{
	HaveDecks(2, 3);
	const auto onlyInTheFirst = [&](const auto& card) { return !Deck(1).Cards.contains(card.first); };
	// Bans a card that the second deck lacks, so that only the first becomes unplayable.
	Open({std::ranges::find_if(Deck(0).Cards, onlyInTheFirst)->first});
	EXPECT_TRUE(Entries()[0]->bannedDeckObject->IsActive() && IsShown("bannedNote"));
	EXPECT_FALSE(Entries()[1]->bannedDeckObject->IsActive());
	Click("confirmDeckButton");

	Choose(1);
	EXPECT_FALSE(IsShown("bannedNote"));
	// The entry is still on the screen and chosen, but its deck is gone by the time of the click.
	Player().RemoveDeck(Deck(1));
	Click("confirmDeckButton");
	EXPECT_THAT(confirmed, testing::IsEmpty());
}

TEST_F(DeckSelectTest, WithoutACompleteDeckOffersOnlyANewOne)
{
	HaveDecks(1, 3);
	Deck(0).Cards.clear();
	Open();
	EXPECT_EQ(Listed(), "");
	EXPECT_TRUE(IsShown("noValidDecks") && IsShown("newDeckButton"));
	EXPECT_FALSE(IsShown("confirmDeckButton"));
}

TEST_F(DeckSelectTest, AnEntryGivesDefaultCosmeticsAndFollowsEdits)
{
	HaveDecks(1, 3);
	Deck(0).cardBackId = CosmeticId::UNDEFINED;
	Deck(0).heroPlatformId = CosmeticId::NoCosmetic;
	Open();
	EXPECT_EQ(Deck(0).cardBackId, CosmeticId::CardBackDefault);
	EXPECT_EQ(Deck(0).heroPlatformId, CosmeticId::HeroBaseDefault);
	EXPECT_FALSE(IsShown("petIcon") || IsShown("platformIcon") || IsShown("incompleteDeck"));

	// The list of decks moves in memory as well.
	Player().Decks().insert(Player().Decks().begin(), 100, SavedDeck());
	// A hundred decks went in before it, so the deck that was at 0 is now at 100. The entry has to
	// find it there, not at its old place or address.
	Deck(100).deckName = "Renamed";
	Deck(100).Cards.clear();
	Entries()[0]->UpdateDeck();
	Step();
	EXPECT_EQ(Listed(), "Renamed");
	EXPECT_TRUE(IsShown("incompleteDeck"));
	EXPECT_EQ(Find<Text>("incompleteText").GetText(), "Incomplete");

	// The deck was emptied above, so this single card alone makes it one over the limit.
	Deck(100).Cards[CardId::Puffling] = AllData::Get().deckData.deckSize + 1;
	Entries()[0]->UpdateDeck();
	EXPECT_EQ(Find<Text>("incompleteText").GetText(), "1 too many");
}

TEST_F(DeckSelectTest, RefusesAnotherRecordAndOneWithoutACallback)
{
	EXPECT_THROW(DeckSelect::DeckSelectMenuData(nullptr, GameType::RankedDuel), std::invalid_argument);
	const auto open = [&] {
		WaitFor(MenuManager::Instance()->OpenMenu(MenuNames::DeckSelect, std::make_shared<StoreMenuData>(StoreTab::Heroes)));
	};
	EXPECT_THAT(open, testing::ThrowsMessage<std::invalid_argument>("Invalid deck select menu data! Type: StoreMenuData"));
	// The refused record must leave the player on the screen they came from.
	EXPECT_TRUE(IsOnScreen(MenuNames::MainMenu));
}

} // namespace
