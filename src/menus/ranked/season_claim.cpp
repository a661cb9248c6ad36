/*
 * Sends one claim for a season and turns the reply into an outcome. Each payment is reported to
 * analytics whether or not the asker still exists; what the player sees depends on the asker,
 * which may vanish during the request.
 */
#include "menus/ranked/season_claim.h"

#include "analytics/events/analytics_manager.h"
#include "common/basics/debug.h"
#include "common/basics/exceptions.h"
#include "common/basics/saturate.h"
#include "common/localisation/localization_manager.h"
#include "menus/framework/menu_popups.h"
#include "orvel/endpoints.h"
#include "orvel/refusals.h"
#include "settings/document/sku_settings.h"
#include "user/game.h"
#include "user/zuv_player.h"

namespace {

void LogFailure(const std::string& reason)
{
	QMDebug::LogError("Failed claiming ranked rewards! " + reason);
}

Task<> ShowRefusal(const std::string& error)
{
	LogFailure(error);
	const LocalizationManager& texts = LocalizationManager::Instance();
	return MenuPopups::ShowOkPopup(texts.GetText("DEZ.Error"), texts.GetText("UnknownError") + "\n\n" + error);
}

Task<> ShowFailure(std::exception_ptr failure)
{
	LogFailure(FullTextOf(failure));
	return MenuPopups::ShowInternetErrorPopup(failure);
}

// One event for each item in each wallet. An amount too large for an int is reported as the
// largest int.
void ReportRewards(const RankedSeasonEvent& season, const Vessa::Wallets& rewards)
{
	for (const auto& [wallet, items] : rewards) {
		for (const auto& [item, amount] : items)
			AnalyticsManager::GainReward("Ranked:" + season.id, wallet, item, Saturate<int>(amount));
	}
}

} // namespace

Task<ClaimOutcome> ClaimSeasonRewards(
	std::shared_ptr<const RankedSeasonEvent> season, Ref<Component> asker, std::function<void()> onPaid)
{
	const auto player = Game::PlayerWithWallets();
	if (!player)
		co_return ClaimOutcome::Failed;

	Orvel::RewardsClaimResponse reply;
	std::exception_ptr failure;
	try {
		reply = co_await player->Collect(Orvel::RANKED_ClaimRewards(*player, season->id));
	} catch (const std::exception&) {
		// Kept for later, because a catch block can't co_await the popup. The reply then keeps its
		// defaults and is handled below as a failure.
		failure = std::current_exception();
	}

	// Returned without a popup, so that the caller decides what it means.
	if (reply.Error == Orvel::Refusals::kNothingToClaim)
		co_return ClaimOutcome::NothingToClaim;
	if (!reply.Success()) {
		if (asker)
			co_await (failure ? ShowFailure(failure) : ShowRefusal(reply.Error.value_or("")));
		co_return ClaimOutcome::Failed;
	}

	ReportRewards(*season, *reply.Rewards);
	if (asker && onPaid)
		onPaid();
	// Tested again, since onPaid may have destroyed the asker.
	if (asker)
		co_await MenuPopups::ShowRewardsPanel(*reply.Rewards, reply.ShardedRewards.value_or(Vessa::Wallets()));
	co_return ClaimOutcome::Paid;
}
