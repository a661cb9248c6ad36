#pragma once

// What the save remembers of each campaign.

#include "simbridge/model/player_info.h"
#include "user/save/ordered_set.h"
#include "user/save/saved_deck.h"

// Steps are stored under the names of their ids. One that no longer exists never matches.
using StepNames = OrderedSet<std::string>;

struct AdventureSaveData {
	virtual ~AdventureSaveData() = default;

	// Its match has begun.
	virtual void BeginStep(CampaignStepId) {}
	virtual void CompleteStep(CampaignStepId step) { completedSteps.insert(ToString(step)); }
	virtual void ClaimReward(CampaignStepId step) { claimedRewards.insert(ToString(step)); }

	StepNames completedSteps;
	StepNames claimedRewards;

	FIELDS(completedSteps, claimedRewards)

protected:
	// False for a campaign that the content lacks.
	static bool CoversCampaign(size_t steps, CampaignId campaign);
};

using LunetPrologueSaveData = AdventureSaveData;
using TrainingAdventureSaveData = AdventureSaveData;

struct TutorialAdventureSaveData : AdventureSaveData {
	// A reward step is only ever claimed, so both kinds count.
	bool HasCompletedTutorial() const
	{
		return CoversCampaign(completedSteps.size() + claimedRewards.size(), CampaignId::TutorialCampaign);
	}
};

template <CampaignId campaign>
struct StarterCampaignSaveData : AdventureSaveData {
	bool CampaignComplete() const { return CoversCampaign(completedSteps.size(), campaign); }
};

using StarterCampaign1SaveData = StarterCampaignSaveData<CampaignId::Campaign1>;
using StarterCampaign2SaveData = StarterCampaignSaveData<CampaignId::Campaign2>;
using StarterCampaign3SaveData = StarterCampaignSaveData<CampaignId::Campaign3>;
using StarterCampaign4SaveData = StarterCampaignSaveData<CampaignId::Campaign4>;

// Lunet's adventure: the run that is on, and what all runs have added up to.
class LunetAdventureSaveData : public AdventureSaveData {
public:
	// A run has one ending, which the first match of a branch decides.
	void BeginStep(CampaignStepId step) override;
	void CompleteStep(CampaignStepId step) override;
	void ClaimReward(CampaignStepId step) override;

	// Starts a new run, in which the prologue stays completed, and marks the player's save.
	void Reset(bool runCompleted);

	// Moving the effects to those seen also counts the run.
	void ClearAdventureEffects(bool moveToSeen);
	void ClearAdventureStepEffectPicked() { cardPickedSteps.clear(); }
	void ClearChosenPath() { chosenPath = 0; }

	// Takes over what was done in the prologue's own campaign.
	void CheckPrologueProgress(const LunetPrologueSaveData& prologue);

	void AddAdventureCardPicked(int effectId, CampaignStepId step);
	void AddAdventureStepEffectPicked(CampaignStepId step) { cardPickedSteps.insert(step); }
	void AddAdventureActiveEffects(int effectId) { activeEffects.insert(effectId); }

	bool IsStepEffectPicked(CampaignStepId step) const { return cardPickedSteps.contains(step); }
	bool HasPlayerSeen(int effectId) const { return seenEffects.contains(effectId); }
	int GetSeenEffectsCount() const { return static_cast<int>(seenEffects.size()); }
	std::vector<MatchEffectId> GetAdventureActiveEffects() const;

	// 0 for none.
	int chosenPath = 0;
	int runsCompleted = 0;
	bool mirrorModeEnabled = false;

	// Completed or claimed, in any run.
	StepNames totalCompletedSteps;

	FIELDS_WITH_BASE(AdventureSaveData, cardPickedSteps, seenEffects, activeEffects, chosenPath, runsCompleted, mirrorModeEnabled,
		totalCompletedSteps)

private:
	OrderedSet<CampaignStepId> cardPickedSteps;
	OrderedSet<int> seenEffects;
	OrderedSet<int> activeEffects;
};

// The battleground: the run that is on, and the decks that runs have won and unlocked.
struct LancersBattlegroundMayhemSaveData : AdventureSaveData {
	void CompleteStep(CampaignStepId step) override;
	void Lose() { --lives; }

	// Spends the potions, and empties the list.
	void Win(std::vector<int>& usedPotions);
	void GainLives(int count);
	void ClaimDeck(int wonDeckId);

	// Also marks the player's save.
	void ResetRun();

	std::optional<SavedDeck> chosenDeck;
	int deckId = 0;

	// -1 until a run has one.
	int adventureSeed = -1;

	// Won and not yet claimed.
	OrderedSet<int> wonDecks;
	OrderedSet<int> claimedWonDecks;
	OrderedSet<int> potionIds;
	OrderedSet<int> itemIds;

	// As they were rolled for this run.
	std::vector<std::string> currentSteps;
	OrderedSet<int> seenUnlockedDecks;
	OrderedMap<int, int> deckProgress;
	int choiceRollsCompleted = 0;
	int currentStepIndex = 0;
	bool campaignCompleted = false;

	// Put into effect for the next match.
	int potionsActive = 0;
	bool potionUsed = false;
	int lives = 3;
	int maxLives = 3;

	// As the run's screen last showed them.
	int prevLives = 3;
	bool stageSeen = false;

	FIELDS_WITH_BASE(AdventureSaveData, chosenDeck, deckId, adventureSeed, wonDecks, claimedWonDecks, potionIds, itemIds,
		currentSteps, seenUnlockedDecks, deckProgress, choiceRollsCompleted, currentStepIndex, campaignCompleted, potionsActive,
		potionUsed, lives, maxLives, prevLives, stageSeen)
};
