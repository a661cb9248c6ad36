#include "menus/every_screen/every_screen.h"
#include "menus/framework/menu_manager.h"
#include "user/zuv_player.h"

namespace {

void OpenCollection(EveryScreen& game)
{
	game.BootToMainMenu();
	game.Press("cardCollectionBtn");
	game.WaitForScreen(MenuNames::CardCollection);
}

auto Tab(const char* toggle)
{
	return [=](EveryScreen& game) {
		OpenCollection(game);
		game.Press(toggle);
	};
}

void OpenDeck(EveryScreen& game)
{
	Tab("showDecks")(game);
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

void OpenFullShelf(EveryScreen& game)
{
	game.BootToMainMenu();
	while (game.Player().GetDeckCounts(ZuvPlayer::DeckFilter::All).decks < 5)
		game.Player().GiveHarrowStarterDeck();
	game.Press("cardCollectionBtn");
	game.WaitForScreen(MenuNames::CardCollection);
	game.Press("showDecks");
	game.Press("purchaseDeckSlotButton");
}

} // namespace

SCREEN_ROWS(Collection, {"CollectionCards", "CardCollection", OpenCollection},
	{"CollectionDecks", "CardCollection", Tab("showDecks")}, {"CollectionHeroes", "CardCollection", Tab("showHeroes")},
	{"CollectionPacks", "CardCollection", Tab("showCardPacks")}, {"Deck", "CardCollection", OpenDeck},
	{"DeckEditor", "CardCollection", PressInDeck({"editButton"})},
	{"DeckHero", "heroAbilityPopup", PressInDeck({"editButton", "heroButton"})},
	{"DeckInspect", "deckInspectPopup", PressInDeck({"inspectButton"})},
	{"DeckDelete", "genericPopup", PressInDeck({"deleteButton"})},
	{"DeckCreate", "createDeckPopup",
		[](EveryScreen& game) {
			Tab("showDecks")(game);
			game.Press("newDeckButton");
		}},
	{"DeckSlot", "deckSlotPurchasePopup", OpenFullShelf});
