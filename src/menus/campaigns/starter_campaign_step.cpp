/*
 * Fills one lesson's tile in two stages: state, texts and icon at once, then the rewards when the
 * bank has answered. The chart reads the completed state after the first stage and the rewards
 * after the second. A click passes the step to the callback that Init was given.
 */
#include "menus/campaigns/starter_campaign_step.h"

#include "audio/audio.h"
#include "common/assets/resource_loader.h"
#include "common/localisation/localization_manager.h"
#include "data/all_data.h"
#include "user/game.h"
#include "user/wallets/reward_group.h"
#include "user/zuv_player.h"

using User::RewardGroup;

Task<> StarterCampaignStep::Init(
	int stage, CampaignId campaignId, const CampaignStepData& stepData, bool unlocked, OnPlay newOnPlay)
{
	step = &stepData;
	onPlay = std::move(newOnPlay);
	locked = !unlocked;
	// This has to stay ahead of the first co_await: the chart asks GetCompleted right after
	// starting Init, to decide whether the next lesson is open.
	completed = Game::Player()->HasCompletedCampaignStep(campaignId, step->campaignStepId);
	animator->SetBool("Locked", locked);
	animator->SetBool("Complete", completed);

	LocalizationManager& texts = LocalizationManager::Instance();
	const auto showTexts = [this, stage, &texts] {
		stepTitle->SetText(texts.GetText(step->stepName));
		stepNumber->SetText(texts.Format("StageX", stage));
	};
	showTexts();
	// The same lambda runs again at each change of language, with the stage kept by value.
	Listen(texts.OnLanguageChanged, showTexts);
	ResourceLoader::LoadSpriteFromSpriteReference(step->icon, stepIcon.Get());
	if (step->bankId.empty())
		co_return;

	const auto group = RewardGroup::BuildRewards(co_await RewardGroup::GetDictionaryFromProduct(step->bankId));
	co_await group->ParseAndValidate();
	// Published only after validation, so whoever finds `rewards` set can rely on a parsed group.
	rewards = group;
	if (Exists())
		ShowRewards();
}

void StarterCampaignStep::ShowRewards()
{
	// Heroes take precedence: if the group has any, only their portraits are shown.
	if (rewards->heroes.empty())
		return RewardUtils::BuildRewardItems(rewards.get(), *normalRewards, RewardUtils::ShowIn(tooltip));
	for (const HeroId id : rewards->heroes) {
		if (const HeroData* hero = AllData::Get().allHeroesData.GetHero(id))
			ResourceLoader::LoadSpriteFromSpriteReference(hero->heroArtData->heroPortrait, &specialRewards->Add<Image>());
	}
}

void StarterCampaignStep::Click()
{
	Audio::PlayClick();
	// A locked tile still clicks audibly but starts nothing.
	if (!locked)
		onPlay(*step);
}

REGISTER_KINDS(StarterCampaignStep);
