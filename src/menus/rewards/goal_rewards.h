#pragma once

#include "menus/rewards/purchase_popups.h"
#include "orvel/models/responses.h"

class FeatSelectButton;

// Reports what a claimed quest or feat has paid, and reveals it to the player.
void ShowGoalRewards(const std::string& goalId, const Orvel::ClaimResponseBase& reply);

// Claims the row's feat, shows what it pays, and marks the row; a failure is told in the popup. The caller keeps the screen busy
// and counts its badges anew.
Task<> ClaimFeat(Ref<FeatSelectButton> row, Ref<PurchaseResult> errorPopup);
