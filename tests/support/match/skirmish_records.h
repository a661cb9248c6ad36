#pragma once

// Two small games that are complete, and that do not change when the real cards are balanced.

#include "data/game_data.h"

// The base rules, two heroes with an ability each, and ten plain cards that make a deck of thirty.
const GameData& SkirmishRecords();

// The same with cards that upset the board in the middle of other effects: they summon on death, swap,
// return, block, and ask for picks.
const GameData& BrawlRecords();
