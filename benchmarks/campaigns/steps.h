#pragma once

#include "local_services/host/exhibition_match.h"

#include <span>

// A match of a campaign, with the deck that a player would have by then.
struct CampaignStep {
	std::string name;
	std::function<ExhibitionMatch(int seed)> matchOf;

	// For a step that is played for points.
	std::function<int(std::span<const SimEventPtr>)> pointsOf;
};

// Each in the order of play.
std::vector<CampaignStep> StarterSteps();
std::vector<CampaignStep> LunetSteps();
std::vector<CampaignStep> BattlegroundSteps();
std::vector<CampaignStep> BossStages();
