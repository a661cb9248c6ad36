/*
 * Brings up the decks in the collection: the shelf, a deck's page, its editor and the popups
 * around them. OpenDecks is the start of each way, and the others add presses to it. Rows that
 * need a special set of decks boot first, change the decks and only then open the shelf.
 */
#include "menus/every_screen/every_screen.h"
#include "menus/framework/menu_manager.h"
#include "user/zuv_player.h"

namespace {

void OpenDecks(EveryScreen& game)
{
	// Boots only if the main menu isn't there yet. A second boot would come between a caller's
	// changes and the shelf.
	if (!game.IsShown("cardCollectionBtn"))
		game.BootToMainMenu();
	game.Press("cardCollectionBtn");
	game.WaitForScreen(MenuNames::CardCollection);
	game.Press("showDecks");
}

void OpenDeck(EveryScreen& game)
{
	OpenDecks(game);
	game.Press("shelf/deckEntry");
}

// In the deck's page, or with "editButton" first in its editor.
auto PressInDeck(std::vector<const char*> buttons)
{
	return [=](EveryScreen& game) {
		OpenDeck(game);
		for (const char* button : buttons)
			game.Press(button);
	};
}

void OpenEditorWithHint(EveryScreen& game)
{
	PressInDeck({"editButton"})(game);
	game.Hover("cards/addButton");
}

void OpenCreateDeck(EveryScreen& game)
{
	OpenDecks(game);
	game.Press("newDeckButton");
}

void OpenNewDeck(EveryScreen& game)
{
	OpenCreateDeck(game);
	game.Press("createDeckPopup/confirmButton");
}

void OpenLockedHero(EveryScreen& game)
{
	OpenCreateDeck(game);
	// Picked by its place and not by a name, so this has to follow the layout of the popup.
	game.player.Click({360, 270});
}

void OpenFullShelf(EveryScreen& game)
{
	game.BootToMainMenu();
	// Counts anew after each gift, so it ends at five decks however many the player starts with.
	while (game.Player().GetDeckCounts(ZuvPlayer::DeckFilter::All).decks < 5)
		game.Player().GiveHarrowStarterDeck();
	OpenDecks(game);
	game.Press("purchaseDeckSlotButton");
}

void OpenDeletion(EveryScreen& game)
{
	game.BootToMainMenu();
	game.Player().GivePyrelStarterDeck();
	// A new deck is put at the end, hence back(). The name is long and has an open tag in it, as a
	// player could type.
	game.Player().Decks().back().deckName = "<b>My very best deck of all";
	OpenDeck(game);
	game.Press("deleteButton");
}

} // namespace

SCREEN_ROWS(Collection, {"CollectionDecks", "CardCollection", OpenDecks}, {"Deck", "CardCollection", OpenDeck},
	{"DeckEditor", "CardCollection", OpenEditorWithHint}, {"DeckNew", "CardCollection", OpenNewDeck},
	{"DeckLockedHero", "createDeckPopup", OpenLockedHero}, {"DeckCreate", "createDeckPopup", OpenCreateDeck},
	{"DeckHero", "heroAbilityPopup", PressInDeck({"editButton", "heroButton"})},
	{"DeckInspect", "deckInspectPopup", PressInDeck({"inspectButton"})}, {"DeckDelete", "genericPopup", OpenDeletion},
	{"DeckSlot", "deckSlotPurchasePopup", OpenFullShelf});
