#pragma once

#include "ingame_ui/screen/match_screen_services.h"
#include "menus/framework/menu.h"

// What the rewards screen is opened with.
struct EndGameMenuData : MenuData, MatchResult {
	explicit EndGameMenuData(MatchResult result) : MatchResult(std::move(result)) {}
};

// Opens the screen from which such a match is started. Without a result that is the main menu.
void ExitToAppropriateMenu(const MatchResult* result);
