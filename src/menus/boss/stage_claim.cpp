/*
 * Claims the rewards of the stages beaten since the last claim and splits the single sum in the
 * reply into one payment for each stage. No request is made when the saved stage is already up to
 * the last beaten one. Otherwise the reply decides whether the save moves on, and the payments are
 * reported to analytics and returned. The list is empty when there was nothing to claim or the
 * claim failed.
 */
#include "menus/boss/stage_claim.h"

#include "analytics/events/analytics_manager.h"
#include "common/basics/debug.h"
#include "common/basics/exceptions.h"
#include "common/basics/saturate.h"
#include "menus/framework/menu_popups.h"
#include "orvel/endpoints.h"
#include "orvel/refusals.h"
#include "user/zuv_player.h"

namespace {

// Takes the lines of a stage out of what was paid for all. What was paid already, on another device, is not there.
Vessa::Wallets TakeShare(Vessa::Wallets& paid, const Orvel::RewardLines& promised)
{
	Vessa::Wallets share;
	for (const auto& [wallet, items] : Orvel::BossRewards::ParseBossRewards(promised)) {
		for (const auto& [item, count] : items) {
			Vessa::Wallet* held = paid.Find(wallet);
			int64_t* left = held ? held->Find(item) : nullptr;
			if (!left)
				continue;
			// If 100 are promised but only 60 are left, the stage gets 60. What it takes is
			// deducted from paid, so a later stage cannot count it again.
			const int64_t taken = std::min<int64_t>(*left, count);
			share[wallet][item] = taken;
			*left -= taken;
			if (*left == 0)
				held->erase(item);
		}
	}
	return share;
}

std::vector<StagePayment> ShareOut(
	const Orvel::RewardsClaimResponse& reply, const Orvel::BossRewards* promised, int first, int last)
{
	std::vector<StagePayment> payments;
	Vessa::Wallets rest = *reply.Rewards;
	for (int stage = first; stage < last; ++stage) {
		const Orvel::RewardLines* lines = promised ? promised->StageIdRewards.Find(stage) : nullptr;
		payments.push_back({stage, lines ? TakeShare(rest, *lines) : Vessa::Wallets()});
	}
	// The last stage takes all that is left, so nothing paid goes missing when it differs from the
	// promised lines. With first 2 and last 4, stages 2 and 3 get their own lines and 4 the rest.
	payments.push_back({last, std::move(rest), reply.ShardedRewards.value_or(Vessa::Wallets())});
	return payments;
}

void Report(const std::string& eventId, const std::vector<StagePayment>& payments)
{
	for (const StagePayment& payment : payments) {
		for (const auto& [wallet, items] : payment.rewards) {
			for (const auto& [item, amount] : items) {
				AnalyticsManager::GainCurrency(
					"Boss Rewards" + eventId + std::to_string(payment.stage), item, item, Saturate<int>(amount));
			}
		}
	}
}

} // namespace

Task<std::vector<StagePayment>> TryClaimStageRewards(
	std::shared_ptr<ZuvPlayer> player, BossProgress progress, Ref<Component> asker)
{
	const std::string eventId = progress.event->id;
	const int beaten = progress.LastBeatenStage();
	const int claimed = player->Data().bossBattleSaveData.GetLastCompletedStage(eventId);
	if (claimed >= beaten)
		co_return {};

	Orvel::RewardsClaimResponse reply;
	// C++ forbids co_await inside a catch block, so the exception is kept here and the popup shown
	// after the block.
	std::exception_ptr failure;
	try {
		reply = co_await player->Collect(Orvel::ZUV_BOSS_ClaimStageRewards(*player, eventId));
	} catch (const std::exception&) {
		failure = std::current_exception();
	}
	if (failure) {
		QMDebug::LogError("Failed claiming boss battle stage rewards! " + FullTextOf(failure));
		if (asker)
			co_await MenuPopups::ShowInternetErrorPopup(failure);
		co_return {};
	}

	const std::string error = reply.Error.value_or("");
	// These refusals count as final, like a success, and the stages are saved as done. After any
	// other error the save stays as it is, so the next call asks again.
	const bool isSettled = reply.Success() || error == Orvel::Refusals::kNothingToClaim ||
		error == Orvel::Refusals::kAlreadyClaimed || error == "NO_SCORE";
	if (isSettled) {
		player->Data().bossBattleSaveData.SetLastCompletedStage(eventId, beaten);
		player->SaveAndSync();
	}
	if (!reply.Success()) {
		QMDebug::LogError("Unsuccessful boss battle claim " + error);
		co_return {};
	}
	// The claimed stage was read before the save moved on, so the split still starts at the first
	// stage not yet paid out.
	const std::vector<StagePayment> payments = ShareOut(reply, progress.event->GetRewards(), claimed + 1, beaten);
	Report(eventId, payments);
	co_return payments;
}
