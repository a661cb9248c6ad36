/*
 * Brings up the card collection: its cards, the info on a single card, packs and cosmetics.
 * OpenCollection goes there with a record that names the tab, and expects the game to be past the
 * main menu. Whatever a row needs to own is given between the boot and that call, so that the
 * collection opens with it. Cards are then found through the filter, and decks through the shelf.
 */
#include "common/localisation/localization_manager.h"
#include "menus/common/navigation.h"
#include "menus/common/open_records.h"
#include "menus/every_screen/every_screen.h"
#include "menus/framework/menu_names.h"

namespace {

void OpenCollection(EveryScreen& game, CardCollectionTab tab = CardCollectionTab::Cards)
{
	const auto record = std::make_shared<CardCollectionMenuData>();
	record->selectedTab = tab;
	GoTo(MenuNames::CardCollection, record);
	game.WaitForScreen(MenuNames::CardCollection);
}

void OpenCards(EveryScreen& game)
{
	game.BootToMainMenu();
	OpenCollection(game);
}

void ShowMissingCards(EveryScreen& game)
{
	OpenCards(game);
	game.Press("showNonCraftedTog");
	game.Press("nextCards");
}

void FindNothing(EveryScreen& game)
{
	OpenCards(game);
	game.Press("filterTextBox");
	// No card has this in its text, so the page stays empty.
	game.player.Type("zzz");
}

void FindAndOpenCard(EveryScreen& game, const std::string& card)
{
	game.Press("showNonCraftedTog");
	game.Press("filterTextBox");
	// The filter is fed with the name in the active language, because the table can run in any.
	// The object pressed afterwards is named by the card's id, which is the same in all of them.
	game.player.Type(LocalizationManager::Instance().GetText(card + ".Name"));
	game.Press("cardCollectionContent/" + card);
}

void OpenCostlyCard(EveryScreen& game)
{
	OpenCards(game);
	// No tokens are given, so the card can't be paid for. OpenCraftableCard gives 450 before it
	// opens the collection.
	FindAndOpenCard(game, "Blizzardame");
}

void OpenCraftableCard(EveryScreen& game)
{
	game.BootToMainMenu();
	game.Give({{"Currencies", {{"LargePlimpToken", 450}}}});
	OpenCollection(game);
	FindAndOpenCard(game, "CumulusRex");
}

// The Red Plimp costs nothing, so it is on the first page in every language.
void EditDeck(EveryScreen& game)
{
	game.BootToMainMenu();
	game.Give({{"Cards", {{"RedPlimp", 1}}}});
	OpenCollection(game);
	// The order is the way into the editor: the shelf, a deck on it, then its button.
	for (const char* button : {"showDecks", "shelf/deckEntry", "editButton"})
		game.Press(button);
	game.Hover("cardCollectionContent/RedPlimp");
}

void OpenCardOfDeck(EveryScreen& game)
{
	EditDeck(game);
	// EditDeck has left the editor open, so this shows the card as part of a deck.
	game.Press("cardCollectionContent/RedPlimp");
}

void OpenPacks(EveryScreen& game)
{
	game.BootToMainMenu();
	game.Give({{"Currencies", {{"ClassicCardPack", 10}, {"IronveilCardPack", 1}}}});
	OpenCollection(game, CardCollectionTab::CardPacks);
}

auto OpenWardrobe(const char* tab, const char* cosmetic)
{
	// Only the pointers are copied, so tab and cosmetic have to be literals or live as long as the
	// table.
	return [=](EveryScreen& game) {
		game.BootToMainMenu();
		// The same gifts serve all three rows, so that each tab has something beside what a new
		// player owns.
		game.Give({{"Cosmetics", {{"HeroBaseRoofGarden", 1}, {"PetTeapot", 1}, {"CardBackTeatime", 1}}}});
		OpenCollection(game);
		for (const char* button : {"showDecks", "shelf/deckEntry", "cosmeticsBtn", tab, cosmetic})
			game.Press(button);
	};
}

} // namespace

SCREEN_ROWS(CollectionCards, {"Cards", "CardCollection", OpenCards}, {"MissingCards", "CardCollection", ShowMissingCards},
	{"NoCards", "CardCollection", FindNothing}, //
	{"CardToCraft", "CardCollection/cardInfo", OpenCraftableCard}, {"CardTooDear", "CardCollection/cardInfo", OpenCostlyCard},
	{"CardOfDeck", "CardCollection/cardInfo", OpenCardOfDeck}, {"CardsBesideDeck", "CardCollection", EditDeck},
	{"Packs", "CardCollection", OpenPacks}, //
	{"CardBacks", "cosmetics/panel", OpenWardrobe("showCardBackSelect", "CardBackLanterns")},
	{"Platforms", "cosmetics/panel", OpenWardrobe("showHeroPlatformSelect", "HeroBaseRoofGarden")},
	{"Pets", "cosmetics/panel", OpenWardrobe("showHeroPetSelect", "PetTeapot")});
