/*
 * Lists the reward brackets of a boss event's leaderboard, one entry each with its title, medal
 * and rewards. Init marks the bracket that the player's own rank earns, and it clears the old
 * entries first, so it can run again after each load of the boards.
 */
#include "menus/boss/boss_leaderboard_rewards_popup.h"

#include "common/assets/resource_loader.h"
#include "data/rewards.h"
#include "user/wallets/reward_group.h"

void BossLeaderboardRewardEntry::SetDetails(
	const FinalBracket& bracket, const BossBattleEvent& event, const RewardHoverCallback& OnHoveredReward)
{
	title->SetText(GetLocalizedRankText(bracket));
	const MedalData* medalData = MedalOf(bracket, event);
	medal->Object().SetActive(medalData != nullptr);
	if (medalData)
		ResourceLoader::LoadSpriteFromSpriteReference(medalData->medalIcon, medal.Get());
	if (bracket.Rewards)
		RewardUtils::ShowRewards(User::RewardGroup::BuildRewards(Orvel::BossRewards::ParseBossRewards(*bracket.Rewards)),
			rewardContainer, OnHoveredReward);
}

void BossLeaderboardRewardsPopup::OnCreate()
{
	BossPanel::OnCreate();
	Listen(scrollRect->onDragBegin, [this] { tooltip->Hide(); });
}

void BossLeaderboardRewardsPopup::Init(
	const BossBattleEvent& event, const BossBattleLeaderboardHandler::BossBattleLeaderboardRank& own)
{
	const std::vector<FinalBracket> brackets = FinalBracketsOf(event);
	const FinalBracket* earned = EarnedBracket(brackets, own.rank, own.total);
	// While the list is dragged a hover counts as none, so that no tooltip opens over moving
	// entries.
	const RewardHoverCallback OnHoveredReward = [this, show = RewardUtils::ShowIn(tooltip)](bool hovered, auto&&... reward) {
		show(hovered && !scrollRect->IsDragging(), reward...);
	};
	entries->Clear();
	for (const FinalBracket& bracket : brackets) {
		auto& entry = entries->Add<BossLeaderboardRewardEntry>();
		entry.SetDetails(bracket, event, OnHoveredReward);
		// The earned bracket is found by its address in the list, so the loop must go by
		// reference: a copy would never match. Null marks no entry.
		entry.activeReward->SetActive(&bracket == earned);
	}
}

REGISTER_KINDS(BossLeaderboardRewardEntry, BossLeaderboardRewardsPopup);
