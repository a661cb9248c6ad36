#pragma once

#include "ingame_ui/screen/match_screen_services.h"
#include "menus/common/navigation.h"

// What the rewards screen is opened with.
struct EndGameMenuData : MenuData, MatchResult {
	explicit EndGameMenuData(MatchResult result) : MatchResult(std::move(result)) {}

	// Not when the match ran in the game's own process, since the services did not see it.
	bool wasHosted = true;
};

// A screen, and how it is opened.
struct Destination {
	std::string sceneName;
	MenuDataPtr data;
	Cover cover = Cover::No;
};

// The screen from which the next match of that kind is started. Without a result that is the main menu.
Destination DestinationAfter(const MatchResult* result);
void ExitToAppropriateMenu(const MatchResult* result);
