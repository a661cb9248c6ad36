/*
 * Lists the lessons of the four starter campaigns as tutorial matches, in the order of the
 * campaigns and their steps. The pupil gets the deck that LessonDeck has for the lesson's hero,
 * and the seed goes only into the match, not into the set-ups.
 */
#include "campaigns/steps.h"
#include "data/game_data.h"
#include "settings/setups/prepared_match.h"

std::vector<CampaignStep> StarterSteps()
{
	std::vector<CampaignStep> steps;
	const auto& campaigns = AllData::Get().allCampaignData;
	for (const CampaignId id : {CampaignId::Campaign1, CampaignId::Campaign2, CampaignId::Campaign3, CampaignId::Campaign4}) {
		for (const CampaignStepData* step : campaigns.GetCampaignById(id)->campaignSteps) {
			const auto& lesson = dynamic_cast<const StarterCampaignLevelStepData&>(*step);
			steps.push_back({step->name, [id, &lesson](int seed) {
								 auto [pupil, teacher] = PrepareTutorial(lesson, {}, CosmeticId::AvatarBaseScout);
								 pupil.deck = LessonDeck(lesson.playerHeroDataId);
								 return ExhibitionMatch(seed,
									 {.GameType = GameType::Tutorial, .CampaignId = id, .CampaignStepId = lesson.campaignStepId},
									 std::move(pupil), std::move(teacher));
							 }});
		}
	}
	return steps;
}
