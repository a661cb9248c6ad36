#include "menus/rewards/goal_rewards.h"

#include "analytics/events/analytics_manager.h"
#include "common/basics/saturate.h"
#include "common/basics/task_extensions.h"
#include "menus/framework/menu_popups.h"

void ShowGoalRewards(const std::string& goalId, const Orvel::ClaimResponseBase& reply)
{
	const Vessa::Wallets rewards = reply.Rewards.value_or(Vessa::Wallets());
	const Vessa::Wallets spares = reply.ShardedRewards.value_or(Vessa::Wallets());
	for (const auto& [wallet, items] : rewards) {
		for (const auto& [item, amount] : items)
			AnalyticsManager::GainReward(goalId, wallet, item, Saturate<int>(amount));
	}
	if (!rewards.empty() || !spares.empty())
		TaskExtensions::RunAsync(MenuPopups::ShowRewardsPanel(rewards, spares), TaskExceptionHandling::LogError);
}
