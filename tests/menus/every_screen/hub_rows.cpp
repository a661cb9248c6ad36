/*
 * Brings up the main menu, and the inventory over it with a hint on one of its currencies.
 */
#include "menus/every_screen/every_screen.h"

namespace {

void OpenMainMenu(EveryScreen& game)
{
	game.BootToMainMenu();
}

void OpenInventory(EveryScreen& game)
{
	game.BootToMainMenu();
	game.Give({{"Currencies", {{"DuziviRudid", 1'234'567}, {"MagicToken", 40}}}});
	game.Press("inventoryBtn");
	// The popup has to come to rest first, or the pointer may miss the item.
	game.Wait(1s);
	game.Hover("inventoryPopup/MagicToken");
}

} // namespace

SCREEN_ROWS(Hub, {"MainMenu", "MainMenu", OpenMainMenu}, {"Inventory", "inventoryPopup", OpenInventory});
