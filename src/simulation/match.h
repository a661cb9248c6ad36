#pragma once

// The simulator with every class of object in it, for the source files of rules that touch many of them.

#include "simulation/match/match_simulator.h"
#include "simulation/objects/attachments.h"
#include "simulation/objects/card.h"
#include "simulation/objects/hero.h"
#include "simulation/player/play_field.h"
#include "simulation/player/zones.h"
