#pragma once

#include "data/campaigns.h"
#include "simbridge/model/player_info.h"

// What a player may bring into an adventure. Only the player's save knows what was won on the way, so the client says it; but
// nothing is played that the content could not have offered by that step.
namespace Local {

SimBridge::PlayerInfo SettleLunetSetup(
	SimBridge::PlayerInfo sent, const CampaignLunetData& campaign, const CampaignLunetStepData& step);

SimBridge::PlayerInfo SettleBattlegroundSetup(SimBridge::PlayerInfo sent, const CampaignLancersBattlegroundData& campaign,
	const CampaignLevelStepData& step, const GameInfo& game);

// What was taken out of a set-up, for the reports.
std::vector<SetupRemoval> RemovalsOf(SimBridge::PlayerInfo sent, SimBridge::PlayerInfo settled, GameType type);

} // namespace Local
