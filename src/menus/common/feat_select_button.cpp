/*
 * Fills the row of a feat and orders such rows. Init turns the score into progress and SetClaimed
 * overrides it, and both end in ShowState, which sets what is visible from claimed and progress.
 * The sort keys read the same two fields, so rows need sorting again after a claim.
 */
#include "menus/common/feat_select_button.h"

#include "common/assets/resource_loader.h"
#include "common/localisation/localization_manager.h"
#include "menus/rewards/reward_item.h"
#include "user/wallets/reward_group.h"

void FeatSelectButton::OnCreate()
{
	// claimFeat may be empty, but ShowState then hides this button.
	Listen(collectFeatReward->onClick, [this] { claimFeat(*this); });
}

void FeatSelectButton::Init(std::string id, const FeatArtData& artData, const Orvel::AchievementProgress& featProgress,
	Claimed isClaimed, std::function<void(FeatSelectButton&)> ClaimFeat)
{
	featId = std::move(id);
	category = artData.featCategory;
	claimFeat = std::move(ClaimFeat);

	const LocalizationManager& texts = LocalizationManager::Instance();
	ResourceLoader::LoadSpriteFromSpriteReference(artData.featIcon, featIcon.Get());
	featTitle->SetText(texts.GetText(artData.featName));
	featDescription->SetText(texts.GetText(artData.featDescription));
	RewardUtils::ShowRewards(
		User::RewardGroup::BuildRewards(featProgress.Rewards), currencyContent, RewardUtils::ShowIn(tooltip));
	if (isClaimed == Claimed::Yes)
		return SetClaimed();

	const int64_t goal = std::max(featProgress.RequiredScore, 0);
	claimed = false;
	// A score of 30 for a goal of 20 gives 1.5, while the bar stops at 20. A goal of 0 counts as
	// reached.
	progress = goal > 0 ? double(featProgress.CurrentScore) / double(goal) : 1;
	progressSlider->Show(std::clamp<int64_t>(featProgress.CurrentScore, 0, goal), goal);
	ShowState();
}

void FeatSelectButton::SetClaimed()
{
	claimed = true;
	progress = 1;
	progressSlider->Show(1.f, LocalizationManager::Instance().GetText("Claimed"));
	ShowState();
}

int FeatSelectButton::GetProgressInverseNormalized() const
{
	constexpr double kSteps = 10'000;
	// A progress of 0.25 gives -2500 and 0.5 gives -5000, which sorts first. Rounding up keeps the
	// slightest progress ahead of none, and the cap keeps the value within an int.
	return -int(std::min<double>(std::ceil(progress * kSteps), INT32_MAX));
}

void FeatSelectButton::ShowState()
{
	claimedObject->SetActive(claimed);
	claimObject->SetActive(IsReadyToClaim());
	progressObject->SetActive(progress < 1);
	collectFeatReward->Object().SetActive(IsReadyToClaim() && claimFeat);
}

int SortByCompleted(const Ref<FeatSelectButton>& row)
{
	// Lies beyond the -10,000 that an unfinished feat can reach, so the groups never mix.
	constexpr int kFarthest = 99'999;
	if (row->IsClaimed())
		return kFarthest;
	return row->IsReadyToClaim() ? -kFarthest : row->GetProgressInverseNormalized();
}

void SortFeatsBy(const std::vector<Ref<FeatSelectButton>>& ordered)
{
	int index = 0;
	for (const Ref<FeatSelectButton>& row : ordered)
		row->Object().SetSiblingIndex(index++);
}

REGISTER_KINDS(FeatSelectButton);
