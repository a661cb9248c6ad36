#pragma once

#include "vessa/models/bank.h"

struct RankedSeasonEvent;

// For a player who has not played in any season: what puts them at that place, with all below it reached and nothing claimed.
Vessa::Wallets StandingIn(const RankedSeasonEvent& season, int tier, int points);
