#pragma once

#include "menus/common/open_records.h"

// Null while the catalogue has none.
const StarterCampaignLevelStepData* FirstTutorialStep();

// What the lobby needs for a lesson. The deck is empty: whoever runs the match lends one.
std::shared_ptr<TutorialLobbyMenuData> LessonMatch(
	CampaignId campaign, const StarterCampaignLevelStepData& step, std::string vessaId, CosmeticId avatar);

// A new player's first, which begins with its dialogue.
std::shared_ptr<TutorialLobbyMenuData> FirstTutorialMatch(
	const StarterCampaignLevelStepData& step, std::string vessaId, CosmeticId avatar);
