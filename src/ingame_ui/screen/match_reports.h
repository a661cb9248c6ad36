#pragma once

// What the match screen tells analytics about the course of its match.

#include "ingame_ui/screen/forward.h"

#include <string_view>

struct MatchResult;

namespace MatchReports {

struct Start {
	bool goingFirst = false;
	int bossStage = 0;
};

// Both also count the match in the player's save.
void Started(const InGameUI& screen, Start start);
void Restored(const InGameUI& screen, Start start);

void TurnEnded(const PlayerUI& ownHalf);
void BossScore(const InGameUI& screen, std::string_view eventId);
void Ended(const InGameUI& screen, const MatchResult& result, int playerXp);

} // namespace MatchReports
