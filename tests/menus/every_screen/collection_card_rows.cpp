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
	game.player.Type("zzz");
}

void FindAndOpenCard(EveryScreen& game, const std::string& card)
{
	game.Press("showNonCraftedTog");
	game.Press("filterTextBox");
	game.player.Type(LocalizationManager::Instance().GetText(card + ".Name"));
	game.Press("cardCollectionContent/" + card);
}

void OpenCostlyCard(EveryScreen& game)
{
	OpenCards(game);
	FindAndOpenCard(game, "Blizzardame");
}

void OpenCraftableCard(EveryScreen& game)
{
	game.BootToMainMenu();
	game.Give({{"Currencies", {{"LargePlimpToken", 450}}}});
	OpenCollection(game);
	FindAndOpenCard(game, "CumulusRex");
}

void OpenCardOfDeck(EveryScreen& game)
{
	OpenCards(game);
	game.Press("showDecks");
	game.Press("shelf/deckEntry");
	game.Press("editButton");
	game.Press("cardCollectionContent/Lookout");
}

void OpenPacks(EveryScreen& game)
{
	game.BootToMainMenu();
	game.Give({{"Currencies", {{"ClassicCardPack", 10}, {"IronveilCardPack", 1}}}});
	OpenCollection(game, CardCollectionTab::CardPacks);
}

auto OpenWardrobe(const char* tab, const char* cosmetic)
{
	return [=](EveryScreen& game) {
		game.BootToMainMenu();
		game.Give({{"Cosmetics", {{"HeroBaseRoofGarden", 1}, {"PetTeapot", 1}, {"CardBackTeatime", 1}}}});
		OpenCollection(game);
		for (const char* button : {"showDecks", "shelf/deckEntry", "cosmeticsBtn", tab, cosmetic})
			game.Press(button);
	};
}

void EditDeck(EveryScreen& game)
{
	OpenCards(game);
	game.Press("showDecks");
	game.Press("shelf/deckEntry");
	game.Press("editButton");
	game.Hover("cardCollectionContent/Lookout");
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
