#pragma once

#include "engine/scene/component.h"

class ZuvPlayer;

// Tells the player of each ranked season that has ended, for as long as the screen exists. A season whose rewards are left
// unclaimed is not noted as seen, so that the next screen offers them again. Gives the ids of all that it has dealt with.
Task<std::vector<std::string>> ShowEndedSeasons(std::shared_ptr<ZuvPlayer> player, Ref<Component> screen);
