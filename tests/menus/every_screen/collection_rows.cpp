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

} // namespace

SCREEN_ROWS(Collection, {"CollectionCards", "CardCollection", OpenCollection},
	{"CollectionDecks", "CardCollection", Tab("showDecks")}, {"CollectionHeroes", "CardCollection", Tab("showHeroes")},
	{"CollectionPacks", "CardCollection", Tab("showCardPacks")});
