#pragma once

#include "orvel/models/responses.h"

// Reports what a claimed quest or feat has paid, and reveals it to the player.
void ShowGoalRewards(const std::string& goalId, const Orvel::ClaimResponseBase& reply);
