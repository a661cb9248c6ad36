#pragma once

#include "engine/scene/component.h"
#include "ingame_ui/screen/match_screen_services.h"

// Shows the hero of a match with its cosmetics, cheering, downcast or, after a draw, calm.
// Its object's scale is that of the board's units.
class HeroStand : public Component {
public:
	Task<> LoadHero(MatchResult result);

private:
	Task<> Dress(std::vector<CosmeticId> cosmetics);
};
