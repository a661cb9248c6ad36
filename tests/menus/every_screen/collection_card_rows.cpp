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

} // namespace

SCREEN_ROWS(CollectionCards, {"Cards", "CardCollection", OpenCards}, {"MissingCards", "CardCollection", ShowMissingCards},
	{"NoCards", "CardCollection", FindNothing});
