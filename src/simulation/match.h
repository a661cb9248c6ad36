#pragma once

// The simulator with every class of object in it, for the source files of rules that touch many of them.

#include "simulation/attachments.h"
#include "simulation/card.h"
#include "simulation/hero.h"
#include "simulation/match_simulator.h"
#include "simulation/play_field.h"
#include "simulation/zones.h"
