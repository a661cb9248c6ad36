/*
 * Finds the first tutorial step in the catalogue and builds the lobby's data for a lesson from a
 * campaign step. FirstTutorialMatch goes through LessonMatch and adds only the dialogue.
 */
#include "menus/startup/first_tutorial.h"

#include "data/all_data.h"
#include "settings/setups/prepared_match.h"

const StarterCampaignLevelStepData* FirstTutorialStep()
{
	const CampaignData* campaign = AllData::Get().allCampaignData.GetCampaignById(CampaignId::Campaign1);
	return campaign ? campaign->GetCampaignStepData<StarterCampaignLevelStepData>(CampaignStepId::StarterCampaign1_Step1)
					: nullptr;
}

std::shared_ptr<TutorialLobbyMenuData> LessonMatch(
	CampaignId campaign, const StarterCampaignLevelStepData& step, std::string vessaId, CosmeticId avatar)
{
	auto [pupil, teacher] = PrepareTutorial(step, std::move(vessaId), avatar);
	auto match = std::make_shared<TutorialLobbyMenuData>(std::move(pupil), std::move(teacher),
		GameInfo{.GameType = GameType::Tutorial, .CampaignId = campaign, .CampaignStepId = step.campaignStepId});
	// Only the address is kept, so the step has to outlive the match. A step from the catalogue
	// fits; a local copy would not.
	match->tutorialStepData = &step;
	return match;
}

std::shared_ptr<TutorialLobbyMenuData> FirstTutorialMatch(
	const StarterCampaignLevelStepData& step, std::string vessaId, CosmeticId avatar)
{
	const auto match = LessonMatch(CampaignId::Campaign1, step, std::move(vessaId), avatar);
	// A step without a dialogue gives -1.
	match->dialogueId = step.dialogue ? step.dialogue->uniqueId : -1;
	return match;
}
