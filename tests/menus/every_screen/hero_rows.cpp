/*
 * Brings up the gallery of heroes and single pages in it, after giving levels, a hero and a
 * statistic to show.
 */
#include "menus/every_screen/every_screen.h"
#include "menus/framework/menu_names.h"

namespace {

void OpenGallery(EveryScreen& game)
{
	game.BootToMainMenu();
	game.Give({{"Levels", {{"Harrow_Lvl", 7}, {"Harrow_XP", 260}, {"Pyralis_Lvl", 15}}}, {"Heroes", {{"Pyralis", 1}}},
		{"Stats", {{"WinGameWithHero:1", 12}}}});
	game.Press("cardCollectionBtn");
	game.WaitForScreen(MenuNames::CardCollection);
	game.Press("showHeroes");
}

// After so many steps to the right from Harrow.
auto OpenPage(int steps)
{
	return [=](EveryScreen& game) {
		OpenGallery(game);
		game.Press("hero");
		// Zero steps press nothing and leave Harrow's own page open; other pages depend on the
		// order of the heroes.
		for (int step = 0; step < steps; ++step)
			game.Press("nextHeroButton");
	};
}

} // namespace

SCREEN_ROWS(Heroes, {"Heroes", "CardCollection", OpenGallery}, {"HeroPage", "heroInfoPanel", OpenPage(0)},
	{"HeroPageAtTheTop", "heroInfoPanel", OpenPage(1)}, {"HeroPageUnmet", "heroInfoPanel", OpenPage(7)});
