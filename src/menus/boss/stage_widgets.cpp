/*
 * Turns the state of a boss battle into text, pictures and stage widgets. The free functions work
 * out the end of play, a stage's title and its picture, with an empty result for a stage without
 * art. BossStageInfo::Show fills the plain bar through its base and then adds the title, the claim
 * mark and the rewards. Stages count from 0 in the data and from 1 on the screen.
 */
#include "menus/boss/stage_widgets.h"

#include "common/assets/resource_loader.h"
#include "common/localisation/localization_manager.h"
#include "menus/common/boss_art.h"
#include "user/wallets/reward_group.h"

#include <fmt/format.h>

namespace {

constexpr int kDaysWithTime = 7;

} // namespace

DateTime EndOfPlay(const BossBattleEvent& event)
{
	return DateTime(event.endDate) - event.metadata.endGraceTime;
}

void CountDownToEndOfPlay(Countdown& timer, const BossBattleEvent& event)
{
	// The callback captures nothing, so the countdown does not need the event to live on after
	// this call.
	timer.Start(EndOfPlay(event), [](TimeSpan left) {
		return left > TimeSpan{} ? ZuvTimeUtil::GetDisplayTimeRemaining(left, kDaysWithTime, ZuvTimeUtil::TimerDisplayType::Ends)
								 : LocalizationManager::Instance().GetText("EventEnded");
	});
}

std::string TitleOf(const BossBattleEvent::Stage& stage)
{
	const LocalizationManager& texts = LocalizationManager::Instance();
	const BossArtData* art = BossArtOf(stage);
	return art ? texts.Format("DreadPlimpStageX", stage.index + 1, texts.GetText(art->heroName)) : "";
}

SpriteReference PictureOf(const BossBattleEvent::Stage& stage, std::vector<SpriteReference> BossArtData::* pictures)
{
	const BossArtData* art = BossArtOf(stage);
	if (!art || (art->*pictures).empty())
		return {};
	// With three pictures, stage index 1 takes the second, and index 5 is cut to 2, the last.
	return (art->*pictures)[std::min<int>(stage.index, std::ssize(art->*pictures) - 1)];
}

void BossStageBar::Show(const BossProgress& progress, int stageIndex)
{
	const BossBattleEvent::Stage stage = {stageIndex, progress.event->GetStageSettings(stageIndex)};
	const bool isBeaten = stageIndex <= progress.LastBeatenStage();
	const LocalizationManager& texts = LocalizationManager::Instance();
	const std::string needed = stage.settings ? texts.FormatInt(stage.settings->CompletionScore) : "";
	// Only the current stage shows the shared score before its goal. Beaten and later stages show
	// the goal alone, which is empty without settings.
	const bool isCurrent = !isBeaten && stageIndex == progress.CurrentStage().index;
	stageFillbar->Show(
		progress.FillOf(stageIndex), isCurrent ? fmt::format("{} / {}", texts.FormatInt(progress.globalScore), needed) : needed);
	completedObject->SetActive(isBeaten);
	ResourceLoader::LoadSpriteFromSpriteReference(PictureOf(stage, &BossArtData::stageIcon), stageIcon.Get());
}

void BossStageInfo::Show(const BossProgress& progress, int stageIndex, const RewardHoverCallback& OnHoveredReward)
{
	// Named in full because this Show hides the one of the base.
	BossStageBar::Show(progress, stageIndex);
	stageTitle->SetText(LocalizationManager::Instance().Format("StageX", stageIndex + 1));
	claimedObject->SetActive(stageIndex <= progress.LastBeatenStage());

	const Orvel::BossRewards* rewards = progress.event->GetRewards();
	if (const Orvel::RewardLines* lines = rewards ? rewards->StageIdRewards.Find(stageIndex) : nullptr)
		RewardUtils::ShowRewards(
			User::RewardGroup::BuildRewards(Orvel::BossRewards::ParseBossRewards(*lines)), stageRewardContainer, OnHoveredReward);
}

REGISTER_KINDS(BossStageBar, BossStageInfo);
