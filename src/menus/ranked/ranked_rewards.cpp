/*
 * Fills the list of a season's rewards and claims those that were reached. Showing the popup runs
 * UpdateTierRewards, which walks the rungs of the ladder and hands each to a line, and the line
 * paints itself through its own Show. A claim goes out through ClaimSeasonRewards; once it is
 * paid, the same walk refreshes the lines in place and onClaimed tells the listeners. Lines are
 * matched to rungs by index alone, so the order of rungs and their kinds must hold from one
 * refresh to the next.
 */
#include "menus/ranked/ranked_rewards.h"

#include "analytics/events/analytics_manager.h"
#include "audio/audio.h"
#include "common/basics/task_extensions.h"
#include "common/localisation/localization_manager.h"
#include "menus/framework/menu_names.h"
#include "menus/ranked/season_claim.h"
#include "user/game.h"
#include "user/wallets/rank_season_manager.h"
#include "user/wallets/reward_group.h"
#include "user/zuv_player.h"

using User::RewardGroup;

// The lines.

void RankedRewards::ShowProgress(const Rung& rung)
{
	progressFillbar->ShowAtOnce(rung.progress, "");
	activeProgressionObject->SetActive(rung.isNext);
	canClaimObject->SetActive(rung.canClaim);
	hasClaimedObject->SetActive(rung.hasClaimed);
}

void TierStepRewards::Show(const RankedSeasonEvent&, const Rung& rung, const RewardHoverCallback& OnHovered)
{
	ShowProgress(rung);
	title->SetText(LocalizationManager::Instance().Format("Ranked.Points", rung.requiredPoints));
	RewardUtils::ShowRewards(RewardGroup::BuildRewards(rung.rewards), rewardContainer, OnHovered);
}

void TierRewards::Show(const RankedSeasonEvent& season, const Rung& rung, const RewardHoverCallback& OnHovered)
{
	ShowProgress(rung);
	// The rung belongs to the tier below the one it rewards: a rung of tier 3 shows the rank of
	// tier 4 with 0 points.
	const Rank reached = Rank::Of(season, rung.tier + 1, 0);
	const LocalizationManager& texts = LocalizationManager::Instance();
	emblem->Show(season, reached);
	title->SetText(texts.Format(
		"Ranked.TierAt", texts.GetText(reached.IsParagon() ? "Paragon" : "Tier"), reached.Number(), rung.requiredPoints));
	TaskExtensions::RunAsync(ShowRewards(rung.rewards, OnHovered));
}

// Takes the table and the callback by value, since it goes on after Show has returned and the
// caller's references may be gone by then.
Task<> TierRewards::ShowRewards(Orvel::RewardTable rewards, RewardHoverCallback OnHovered)
{
	const RewardGroup::Ptr main = RewardGroup::BuildRewards(rewards);
	co_await main->ParseAndValidate();
	// The line may have been destroyed during the wait.
	if (!Exists())
		co_return;

	const RewardGroup::Ptr bonus = RewardGroup::BuildEmptyRewards();
	// The exchange empties these lists in the main group, so each card back and avatar shows once,
	// under the bonus.
	bonus->cardBacks = std::exchange(main->cardBacks, {});
	bonus->avatars = std::exchange(main->avatars, {});
	bonusRewardObject->SetActive(!bonus->cardBacks.empty() || !bonus->avatars.empty());
	RewardUtils::ShowRewards(main, rewardContainer, OnHovered);
	RewardUtils::ShowRewards(bonus, bonusRewardContainer, OnHovered);
}

// The list.

void RankedRewardsPopup::OnCreate()
{
	Listen(closeButton->onClick, &RankedRewardsPopup::Hide);
	Listen(backgroundButton->onClick, &RankedRewardsPopup::TryHide);
	Listen(claimButton->onClick, &RankedRewardsPopup::ClaimRankedRewards);
	Listen(scrollRect->onDragBegin, [this] { tooltip->Hide(); });
}

void RankedRewardsPopup::Show(std::shared_ptr<const RankedSeasonEvent> shownSeason)
{
	season = std::move(shownSeason);
	Object().SetActive(true);
	UpdateTierRewards();
	AnalyticsManager::OpenPopup(Object().name, MenuNames::Ranked);
}

void RankedRewardsPopup::Hide()
{
	Audio::PlayClick();
	Object().SetActive(false);
}

void RankedRewardsPopup::TryHide()
{
	if (!busy->IsBusy())
		Hide();
}

// The kind picks the template when the line is made, and a reused line keeps it. The result refers
// to the component and not to its slot in the vector, so it holds when the vector grows.
RankedRewards& RankedRewardsPopup::AddLine(Rung::Kind kind)
{
	SceneObject& line = Instantiate(kind == Rung::Kind::Step ? *stepTemplate : *tierTemplate, scrollRect->content);
	line.SetActive(true);
	return *rankedRewards.emplace_back(line.GetComponent<RankedRewards>());
}

void RankedRewardsPopup::UpdateTierRewards()
{
	const auto player = Game::PlayerWithWallets();
	if (!player)
		return;
	tooltip->Hide();
	// During a drag each hover is passed on as its end, so lines that slide under the pointer
	// don't bring back the tooltip that the start of the drag has hidden.
	const RewardHoverCallback describe = [this, show = RewardUtils::ShowIn(tooltip)](bool hovered, auto&&... reward) {
		show(hovered && !scrollRect->IsDragging(), reward...);
	};

	// With the rungs claimed, ready, ready, ahead, ahead, lastReady ends at the third and
	// firstAhead stays at the fourth. The list scrolls to the third, or to the fourth if none is
	// ready. When all are claimed it stays where it is.
	const RankedRewards* lastReady = nullptr;
	const RankedRewards* firstAhead = nullptr;
	size_t index = 0;
	for (const Rung& rung : RungsOf(*season, *player->PlayerRankSeasonManager)) {
		RankedRewards& line = index < rankedRewards.size() ? *rankedRewards[index] : AddLine(rung.kind);
		++index;
		line.Show(*season, rung, rung.hasClaimed ? RewardHoverCallback() : describe);
		if (rung.canClaim)
			lastReady = &line;
		else if (!rung.hasClaimed && !firstAhead)
			firstAhead = &line;
	}

	claimButton->Object().SetActive(lastReady != nullptr);
	if (const RankedRewards* line = lastReady ? lastReady : firstAhead)
		scrollRect->ScrollTo(line->Object());
}

Task<> RankedRewardsPopup::ClaimRankedRewards()
{
	BusyFlag::Scope scope = busy->Begin();
	if (!scope)
		co_return;
	Audio::PlayClick();
	// The callback runs before the rewards are shown, so the cover lifts and the lines are fresh
	// while the player still looks at them. It may hold scope by reference because this coroutine
	// waits for the claim to end.
	const ClaimOutcome outcome = co_await ClaimSeasonRewards(season, this, [this, &scope] {
		scope.reset();
		UpdateTierRewards();
		onClaimed();
	});
	// A paid claim has told the listeners already, and a failed one leaves the popup open for
	// another try. With nothing to claim the list was out of date, so it closes and has them look
	// again.
	if (!Exists() || outcome != ClaimOutcome::NothingToClaim)
		co_return;
	Object().SetActive(false);
	onClaimed();
}

REGISTER_KINDS(TierStepRewards, TierRewards, RankedRewardsPopup);
