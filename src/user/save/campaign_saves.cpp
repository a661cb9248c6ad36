/*
 * Carries campaign progress from the start of a step to its completion, its reward and the reset
 * of a run. Lunet's data keeps the current run apart from the totals of all runs, and the
 * battleground keeps its won decks apart from the run that won them. Both resets mark the player's
 * save themselves; the other changes here do not.
 */
#include "user/save/campaign_saves.h"

#include "data/all_data.h"
#include "user/game.h"
#include "user/zuv_player.h"

namespace {

void MarkPlayersSave()
{
	if (const auto player = Game::Player())
		player->Save();
}

StepNames LunetPrologueSteps()
{
	StepNames names;
	const CampaignData* campaign = AllData::Get().allCampaignData.GetCampaignById(CampaignId::LunetTheAmazing);
	// The cast gives null both for a missing campaign and for one of another type. The set is then
	// empty, and Reset keeps no completed step.
	if (const auto* adventure = dynamic_cast<const CampaignLunetData*>(campaign)) {
		for (const CampaignStepData* step : adventure->prologueSteps)
			names.insert(ToString(step->campaignStepId));
	}
	return names;
}

} // namespace

bool AdventureSaveData::CoversCampaign(size_t steps, CampaignId campaign)
{
	const CampaignData* data = AllData::Get().allCampaignData.GetCampaignById(campaign);
	// Only numbers are compared: for a campaign of 6 steps, 6 stored names suffice and 5 do not,
	// whatever the names are.
	return data && steps >= data->campaignSteps.size();
}

void LunetAdventureSaveData::BeginStep(CampaignStepId step)
{
	const CampaignData* campaign = AllData::Get().allCampaignData.GetCampaignById(CampaignId::LunetTheAmazing);
	const auto* match = campaign ? campaign->GetCampaignStepData<CampaignLunetStepData>(step) : nullptr;
	// A step without a path leaves the earlier choice in place.
	if (match && match->path != LunetCampaignPath::None)
		chosenPath = static_cast<int>(match->path);
}

void LunetAdventureSaveData::CompleteStep(CampaignStepId step)
{
	AdventureSaveData::CompleteStep(step);
	// The base fills the set of this run, which Reset cuts back; this one outlasts it.
	totalCompletedSteps.insert(ToString(step));
}

void LunetAdventureSaveData::ClaimReward(CampaignStepId step)
{
	AdventureSaveData::ClaimReward(step);
	totalCompletedSteps.insert(ToString(step));
}

void LunetAdventureSaveData::Reset(bool runCompleted)
{
	const StepNames prologue = LunetPrologueSteps();
	// The exchange empties the set before the loop, so prologue steps can be put back while the
	// old names are walked. Claimed rewards are not touched.
	for (const std::string& step : std::exchange(completedSteps, {})) {
		if (prologue.contains(step))
			completedSteps.insert(step);
	}
	ClearAdventureEffects(runCompleted);
	ClearAdventureStepEffectPicked();
	ClearChosenPath();
	MarkPlayersSave();
}

void LunetAdventureSaveData::ClearAdventureEffects(bool moveToSeen)
{
	// Otherwise the effects are dropped without counting as seen, and the run is not counted.
	if (moveToSeen) {
		seenEffects.InsertAll(activeEffects);
		++runsCompleted;
	}
	activeEffects.clear();
}

void LunetAdventureSaveData::CheckPrologueProgress(const LunetPrologueSaveData& prologue)
{
	// These are unions, so calling this again with the same prologue adds nothing.
	completedSteps.InsertAll(prologue.completedSteps);
	claimedRewards.InsertAll(prologue.claimedRewards);
	totalCompletedSteps.InsertAll(completedSteps);
	totalCompletedSteps.InsertAll(claimedRewards);
}

void LunetAdventureSaveData::AddAdventureCardPicked(int effectId, CampaignStepId step)
{
	AddAdventureActiveEffects(effectId);
	AddAdventureStepEffectPicked(step);
}

std::vector<MatchEffectId> LunetAdventureSaveData::GetAdventureActiveEffects() const
{
	std::vector<MatchEffectId> effects;
	for (const int id : activeEffects)
		effects.push_back({id});
	return effects;
}

void LancersBattlegroundMayhemSaveData::CompleteStep(CampaignStepId step)
{
	AdventureSaveData::CompleteStep(step);
	stageSeen = false;
	++currentStepIndex;
}

void LancersBattlegroundMayhemSaveData::Win(std::vector<int>& usedPotions)
{
	for (const int potion : std::exchange(usedPotions, {}))
		potionIds.erase(potion);
}

void LancersBattlegroundMayhemSaveData::GainLives(int count)
{
	// The sum is made in 64 bits so that it cannot overflow, and the upper bound is at least 0
	// because clamp needs ordered bounds. With 2 lives, a gain of 5 and a maximum of 3, the result
	// is 3.
	lives = static_cast<int>(std::clamp<int64_t>(int64_t{lives} + count, 0, std::max(maxLives, 0)));
}

void LancersBattlegroundMayhemSaveData::ClaimDeck(int wonDeckId)
{
	claimedWonDecks.insert(wonDeckId);
	wonDecks.erase(wonDeckId);
}

void LancersBattlegroundMayhemSaveData::ResetRun()
{
	// Won, claimed and seen decks and the deck progress are left out on purpose of the run: they
	// outlast it.
	chosenDeck.reset();
	currentSteps.clear();
	completedSteps.clear();
	potionIds.clear();
	itemIds.clear();
	choiceRollsCompleted = currentStepIndex = deckId = potionsActive = 0;
	potionUsed = stageSeen = false;
	lives = prevLives = maxLives;
	MarkPlayersSave();
}
