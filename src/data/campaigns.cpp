/*
 * Registers the campaign kinds, takes each record's id from its name once it is read, and looks up
 * steps and decks. GetCampaignStepData in the header hands FindStep a test for the wanted kind and
 * casts the result without checking it again. Lookups that find nothing give null.
 */
#include "data/campaigns.h"

#include "common/basics/debug.h"

#include <algorithm>

REGISTER_KINDS(CampaignData, CampaignLunetData, CampaignLancersBattlegroundData, CampaignStepData, CampaignRewardStepData,
	CampaignLunetRewardStepData, CampaignLevelStepData, CampaignLunetStepData, StarterCampaignLevelStepData,
	LancersBattlegroundHeroStepData, LancersBattlegroundStepData, LancersCampaignStepInfoData,
	LancersCampaignStepInfoData::SupplyDropOption, LancersCampaignStepInfoData::DialogueStep, DialogueData, DialogueStepData);

void CampaignStepData::AfterRead(JsonReader& reader)
{
	TakeIdFromName(campaignStepId, CampaignStepId::NoCampaignStep, *this, reader);
}

void CampaignData::AfterRead(JsonReader& reader)
{
	TakeIdFromName(campaignId, CampaignId::NoCampaign, *this, reader);
}

const CampaignStepData* CampaignData::FindStep(CampaignStepId id, RecordTest kind, std::string_view kindName) const
{
	for (const CampaignStepData* step : campaignSteps) {
		if (step->campaignStepId != id)
			continue;
		// Steps may share an id, so one of the wrong kind is logged and the search goes on. The
		// cast in GetCampaignStepData relies on this test.
		if (kind(*step))
			return step;
		QMDebug::LogErrorFormat(
			"Found matching {0}.{1} but it wasen't of the requested type {2}!", "CampaignStepId", ToString(id), kindName);
	}
	return nullptr;
}

const PlayableDeckData* CampaignLancersBattlegroundData::GetPlayableDeckWithId(int id) const
{
	const auto found = std::ranges::find(playableDecks, id, &PlayableDeckData::uniqueId);
	return found == playableDecks.end() ? nullptr : *found;
}
