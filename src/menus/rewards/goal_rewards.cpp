/*
 * Claims a feat and presents what a goal has paid. ClaimFeat sends the request, passes a
 * successful reply to ShowGoalRewards and then marks the row.
 */
#include "menus/rewards/goal_rewards.h"

#include "analytics/events/analytics_manager.h"
#include "common/basics/debug.h"
#include "common/basics/exceptions.h"
#include "common/basics/saturate.h"
#include "common/basics/task_extensions.h"
#include "menus/common/feat_select_button.h"
#include "menus/framework/menu_popups.h"
#include "orvel/refusals.h"
#include "user/progress/feats_manager.h"

using TaskExtensions::RunAsync;

namespace {

void ShowClaimFailure(PurchaseResult& popup, std::exception_ptr failure)
{
	QMDebug::LogError("Failed claiming feat! Error: " + FullTextOf(failure));
	popup.ShowFailure(failure);
}

} // namespace

// Absent rewards count as empty. Each amount is reported on its own, and the panel is started
// without waiting for it, so the caller goes on at once.
void ShowGoalRewards(const std::string& goalId, const Orvel::ClaimResponseBase& reply)
{
	const Vessa::Wallets rewards = reply.Rewards.value_or(Vessa::Wallets());
	const Vessa::Wallets spares = reply.ShardedRewards.value_or(Vessa::Wallets());
	for (const auto& [wallet, items] : rewards) {
		for (const auto& [item, amount] : items)
			AnalyticsManager::GainReward(goalId, wallet, item, Saturate<int>(amount));
	}
	if (!rewards.empty() || !spares.empty())
		RunAsync(MenuPopups::ShowRewardsPanel(rewards, spares));
}

Task<> ClaimFeat(Ref<FeatSelectButton> row, Ref<PurchaseResult> errorPopup)
{
	// Copied before the wait, because the row may be gone when the reply comes.
	const std::string id = row->featId;
	Orvel::ClaimAchievementResponse reply;
	try {
		reply = co_await User::PlayerFeatsManager::ClaimFeat(id);
	} catch (const std::exception&) {
		if (errorPopup)
			ShowClaimFailure(*errorPopup, std::current_exception());
		co_return;
	}
	if (!row)
		co_return;

	if (reply.Success()) {
		ShowGoalRewards(id, reply);
		AnalyticsManager::CompleteFeat(id);
	}
	// A feat that was claimed earlier pays nothing now, but its row is still marked, so that it
	// stops offering the claim.
	if (reply.Success() || reply.Error == Orvel::Refusals::kAlreadyClaimed)
		row->SetClaimed();
}
