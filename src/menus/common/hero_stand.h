#pragma once

#include "engine/scene/component.h"
#include "ingame_ui/screen/match_screen_services.h"

// Shows a hero with its cosmetics, as on the board. Its object's scale is that of the board's units.
class HeroStand : public Component {
public:
	// At ease. Takes the place of the hero before, also of one that is still loading. True when it is still wanted by then.
	Task<bool> ShowHero(HeroId hero, std::vector<CosmeticId> cosmetics);

	// Of several calls the last counts.
	Task<> Dress(std::vector<CosmeticId> cosmetics);

	// The hero of a match: cheering, downcast or, after a draw, calm.
	Task<> LoadHero(MatchResult result);

private:
	std::vector<CosmeticId> worn;
	bool isDressing = false;
};
