#pragma once

// The rules of a run, apart from what shows them.

#include "data/campaigns.h"
#include "user/save/campaign_saves.h"

class ZuvPlayer;

using RunSave = LancersBattlegroundMayhemSaveData;

namespace BattlegroundRun {

// The seeds are 32 bits wide, and go on from the other end.
int SeedOfRun(int hour, int second, int draw);
int SeedOfStep(const RunSave& run, int step);

// Names of steps, one for each place of the run. A seed always gives the same.
std::vector<std::string> RollSteps(const CampaignLancersBattlegroundData& campaign, int seed);

// A name that no longer exists stands for the easiest step.
const CampaignLevelStepData& StepAt(const CampaignLancersBattlegroundData& campaign, const RunSave& run, int step);

// A potion was drunk in the last match.
bool HasSpentPotion(const RunSave& run);

} // namespace BattlegroundRun

// What a player may do with one of the decks that start a run.
struct DeckStanding {
	static DeckStanding Of(const PlayableDeckData& deck, const ZuvPlayer& player);

	bool CanPlay() const { return isOwned && isEarned; }

	// A mark leads to it, in the place of the tick for a won run.
	bool HasNews() const { return isNew || canClaim; }

	// It is free, or the adventure was bought.
	bool isOwned = false;

	// Its statistic has come so far.
	bool isEarned = false;

	// It was earned since the player last looked at it.
	bool isNew = false;
	bool hasWon = false;

	// The reward of its won run waits.
	bool canClaim = false;
};
