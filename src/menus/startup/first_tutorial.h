#pragma once

#include "menus/common/open_records.h"

// Null while the catalogue has none.
const StarterCampaignLevelStepData* FirstTutorialStep();

// What the lobby needs for a new player's first match. The step's own effects deal the cards, so the player's deck is empty.
std::shared_ptr<TutorialLobbyMenuData> FirstTutorialMatch(
	const StarterCampaignLevelStepData& step, std::string playerId, CosmeticId avatar);
