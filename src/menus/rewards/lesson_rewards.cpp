/*
 * Claims what won lessons pay, either one lesson at a time or all that were missed.
 * ClaimMissedLessonRewards looks for lessons that are completed but not marked as claimed, and
 * sends each through ClaimLessonReward. That function buys the product first and marks the save
 * only after a success, so a failed claim is found again on the next call.
 */
#include "menus/rewards/lesson_rewards.h"

#include "data/all_data.h"
#include "menus/framework/menu_popups.h"
#include "user/wallets/ownership_managers.h"
#include "user/wallets/reward_group.h"
#include "user/wallets/xp_manager.h"
#include "user/zuv_player.h"

using User::PlayerXPManager;

namespace {

constexpr const char* kSecondHerosDeck = "PyralisStarter";

Task<bool> BringsDeck(std::string productId)
{
	const auto rewards =
		User::RewardGroup::BuildRewards(co_await User::RewardGroup::GetDictionaryFromProduct(std::move(productId)));
	co_await rewards->ParseAndValidate();
	co_return std::ranges::count(rewards->preMadeDecks, kSecondHerosDeck) > 0;
}

} // namespace

Task<VessaPurchaseResult> ClaimLessonReward(std::shared_ptr<ZuvPlayer> player, CampaignId campaign, const CampaignStepData& step)
{
	// Looked up before the purchase, so that a lookup that throws ends the claim with nothing
	// bought.
	const bool bringsDeck = co_await BringsDeck(step.bankId);
	const VessaPurchaseResult result = co_await player->TryClaimProduct(step.bankId);
	// The save is checked after the waits, so that a step marked meanwhile does not give the deck
	// a second time.
	if (!result.success || player->HasClaimedAdventureReward(campaign, step.campaignStepId))
		co_return result;
	if (bringsDeck)
		player->GivePyrelStarterDeck();
	player->ClaimRewardStep(campaign, step.campaignStepId);
	co_return result;
}

Task<std::vector<CampaignId>> ClaimMissedLessonRewards(std::shared_ptr<ZuvPlayer> player, Ref<Component> asker)
{
	std::vector<CampaignId> ended;
	PlayerXPManager::RewardList rewards, spares;
	User::PlayerAdventureManager& bank = *player->PlayerAdventureManager;
	bool isReadAnew = false;
	for (const CampaignId id : kStarterCampaigns) {
		const CampaignData* campaign = AllData::Get().allCampaignData.GetCampaignById(id);
		for (const CampaignStepData* step : campaign ? campaign->campaignSteps : std::vector<const CampaignStepData*>()) {
			if (step->bankId.empty() || !player->HasCompletedCampaignStep(id, step->campaignStepId) ||
				player->HasClaimedAdventureReward(id, step->campaignStepId))
				continue;
			// The bank is read anew at most once per call. If two lessons are unknown to it, the
			// first causes the refresh, and the second is judged by what that brought.
			if (!bank.PaysForLesson(step->campaignStepId) && !std::exchange(isReadAnew, true))
				co_await bank.TryRefreshAdventures();
			if (!bank.PaysForLesson(step->campaignStepId))
				continue;
			const VessaPurchaseResult result = co_await ClaimLessonReward(player, id, *step);
			rewards.push_back(result.rewards);
			spares.push_back(result.sharedRewards);
			// Only a last step claimed in this call ends its campaign; one claimed earlier was
			// skipped above.
			if (result.success && step == campaign->campaignSteps.back())
				ended.push_back(id);
		}
	}
	// Merged so that the player sees one panel for all lessons. If the asker is gone, the claims
	// stand and only the panel is left out.
	const Vessa::Wallets all = PlayerXPManager::GetMergedRewards(rewards);
	if (asker && !all.empty())
		co_await MenuPopups::ShowRewardsPanel(all, PlayerXPManager::GetMergedRewards(spares));
	co_return ended;
}
