/*
 * Fills the popup for a finished boss event and closes it once the player has seen the rewards.
 * The rewards are handed in and kept from the start, while the progress and the player's rank are
 * loaded one after the other and reach the widgets only when both are there. Either button and
 * Escape end in the same claim, which fades the popup, waits for the rewards panel and then
 * destroys the object.
 */
#include "menus/boss/boss_battle_ended_popup.h"

#include "audio/audio.h"
#include "common/assets/resource_loader.h"
#include "common/localisation/localization_manager.h"
#include "data/rewards.h"
#include "engine/animation/tween.h"
#include "menus/boss/stage_widgets.h"
#include "menus/common/final_brackets.h"
#include "menus/framework/menu_popups.h"
#include "user/game.h"
#include "user/leaderboards/boss_leaderboard_handler.h"
#include "user/zuv_player.h"

void BossBattleEndedPopup::OnCreate()
{
	for (const Ref<Button>& button : {claimAllButton, closeButton})
		Listen(button->onClick, &BossBattleEndedPopup::ClaimBossBattleRewards);
}

Task<> BossBattleEndedPopup::ShowBossBattleEnded(
	std::shared_ptr<const BossBattleEvent> event, Vessa::Wallets paidRewards, Vessa::Wallets paidSharedRewards)
{
	using namespace BossBattleLeaderboardHandler;
	rewards = std::move(paidRewards);
	sharedRewards = std::move(paidSharedRewards);
	frame->SetActive(false);
	const auto player = Game::Player();
	const BossProgress progress = co_await BossProgress::Load(event);
	const BossBattleLeaderboardRank standing = co_await LoadRank(player ? player->ID() : "", GetLeaderboardId(event->id));
	// The popup may have been destroyed while the two loads ran, so no widget is filled before
	// this check.
	if (!Exists())
		co_return;
	ShowReachedStage(progress);
	ShowStanding(*event, standing);
	frame->SetActive(true);
	IsShowing = true;
}

void BossBattleEndedPopup::ShowReachedStage(const BossProgress& progress)
{
	const LocalizationManager& texts = LocalizationManager::Instance();
	// LastBeatenStage counts from 0: with 5 stages a 4 means that the boss is beaten, while a 2
	// shows stage 3. The -1 from before the first victory is raised to 0 and shows stage 1.
	const int reached = std::max(progress.LastBeatenStage(), 0);
	const bool isDefeated = progress.LastBeatenStage() + 1 == progress.StageCount();
	stageCompletedText->SetText(isDefeated ? texts.GetText("BossDefeated") : texts.Format("StageX", reached + 1));
	globalScore->SetText(texts.FormatInt(progress.globalScore));
	ResourceLoader::LoadSpriteFromSpriteReference(
		PictureOf({reached, progress.event->GetStageSettings(reached)}), bossIcon.Get());
}

void BossBattleEndedPopup::ShowStanding(
	const BossBattleEvent& event, const BossBattleLeaderboardHandler::BossBattleLeaderboardRank& standing)
{
	const LocalizationManager& texts = LocalizationManager::Instance();
	currentScore->SetText(standing.score < 0 ? "-" : texts.FormatInt(standing.score));
	currentRank->SetText(standing.rank < 0 ? "-" : texts.FormatInt(standing.rank + 1));

	const std::vector<FinalBracket> brackets = FinalBracketsOf(event);
	// This points into brackets, so the list must live as long as the pointer is used.
	const FinalBracket* earned = EarnedBracket(brackets, standing.rank, standing.total);
	const MedalData* medal = earned ? MedalOf(*earned, event) : nullptr;
	rankText->SetText(earned ? GetLocalizedRankText(*earned) : "");
	currentMedal->Object().SetActive(medal != nullptr);
	if (medal)
		ResourceLoader::LoadSpriteFromSpriteReference(medal->medalIcon, currentMedal.Get());
}

Task<> BossBattleEndedPopup::ClaimBossBattleRewards()
{
	// The scope lasts until the coroutine ends, so a second click or Escape meanwhile returns at
	// once and the rewards panel opens only once.
	const BusyFlag::Scope scope = claiming.Begin();
	if (!scope)
		co_return;
	Audio::PlayClick();

	// Or it would be seen once more while the rewards fade.
	Tween::Fade(Object(), 0);
	co_await MenuPopups::ShowRewardsPanel(rewards, sharedRewards);
	if (!Exists())
		co_return;
	IsShowing = false;
	Object().Destroy();
}

REGISTER_KINDS(BossBattleEndedPopup);
