#include "local_services/game_services/boss_rewards.h"

#include "local_services/claims.h"
#include "local_services/economy/economy.h"
#include "local_services/economy/rewards.h"
#include "local_services/game_services/claim_reply.h"
#include "local_services/matches/leaderboards.h"
#include "local_services/routes.h"
#include "settings/document/sku.h"

#include <fmt/core.h>

namespace Local {

BossRewards::BossRewards(LocalServices& services)
	: database(services.database), economy(services.Get<Economy>()), boards(services.Get<Leaderboards>()),
	  bank(services.Get<Bank>())
{
	services.routes->Add(Service::Game, "zuv/boss/claimStage", [this](const Call& call) { return ClaimStages(call); });
	services.routes->Add(Service::Game, "zuv/boss/claimEnd", [this](const Call& call) { return ClaimEnd(call); });
}

// Also for a player without a score: the game asks when it first sees a stage beaten, and after a refusal never again.
Json BossRewards::ClaimStages(const Call& call)
{
	const BossEvent event = ClaimableEvent(call);
	const int32_t beaten = event.BeatenStages(boards.SumOf(Orvel::BossEventSettings::GetGlobalLeaderboardId(event.id)));
	if (beaten == 0)
		throw Refusal(kNothingToClaim);

	Wallets due;
	for (const auto& [stage, lines] : event.rewards->StageIdRewards) {
		if (stage < beaten && Claims::Take(database, call.account, "bossStage", fmt::format("{}:{}", event.id, stage)))
			AddTo(due, RewardsOf(lines, event.settings->GetItemIdReplacements()));
	}
	if (due.empty())
		throw Refusal(kAlreadyClaimed);
	AccountWallets wallets = bank.WalletsOf(call.account);
	return ClaimReply(bank.Grant(wallets, due), wallets);
}

Json BossRewards::ClaimEnd(const Call& call)
{
	const BossEvent event = ClaimableEvent(call);

	// Not NOTHING_TO_CLAIM, after which a game whose clock is a little ahead would never ask again.
	if (!event.HasEnded(call.now))
		throw Refusal("EVENT_NOT_ENDED");

	const Vessa::RankModel place = boards.RankOf(Orvel::BossEventSettings::GetLeaderboardId(event.id), call.account);
	const Orvel::RewardLines lines =
		place.score > 0 ? event.rewards->GetLeaderboardRewards(place.rank, place.total) : Orvel::RewardLines();
	if (lines.empty())
		throw Refusal(kNothingToClaim);
	if (!Claims::Take(database, call.account, "bossEnd", event.id))
		throw Refusal(kAlreadyClaimed);
	AccountWallets wallets = bank.WalletsOf(call.account);
	return ClaimReply(bank.Grant(wallets, RewardsOf(lines, event.settings->GetItemIdReplacements())), wallets);
}

BossEvent BossRewards::ClaimableEvent(const Call& call) const
{
	const std::optional<BossEvent> event = economy.calendar.FindBossEvent(call.Text("EventId"));
	if (!event || call.now - event->next > economy.settings.GameEvents.Bosses.MaxRewardClaimTime)
		throw Refusal(kNothingToClaim);
	return *event;
}

} // namespace Local
