#include "menus/common/top_bar.h"
#include "menus/every_screen/every_screen.h"

namespace {

void OpenOptions(EveryScreen& game)
{
	game.BootToMainMenu();
	game.Press("optionsBtn");
}

auto OptionsAnd(const char* button)
{
	return [button](EveryScreen& game) {
		OpenOptions(game);
		game.Press(button);
	};
}

void OpenCreatorCode(EveryScreen& game)
{
	game.BootToMainMenu();
	TopBar::Instance()->ToggleNexus();
	game.Press("confirmNexusCode");
}

} // namespace

SCREEN_ROWS(Options, {"Options", "optionsPage", OpenOptions}, {"ScreenSize", "screenSizePanel", OptionsAnd("screenSizeBtn")},
	{"Language", "languagePanel", OptionsAnd("languageBtn")}, {"CreatorCode", "nexusCreatorPanel", OpenCreatorCode},
	{"QuitFromOptions", "quitPopup", OptionsAnd("quitBtn")});
