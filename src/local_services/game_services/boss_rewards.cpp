/*
 * Works out what an account can still get from a boss event, and pays it. StagesOf and PlaceIn put
 * together a Due, leaving out claims already taken, and Pay takes the claims it lists and grants
 * its rewards. The two routes do this at once for one event, while GiftsFor only lists what older
 * events left over.
 */
#include "local_services/game_services/boss_rewards.h"

#include "common/text/unicode.h"
#include "local_services/claims.h"
#include "local_services/economy/economy.h"
#include "local_services/economy/rewards.h"
#include "local_services/game_services/claim_reply.h"
#include "local_services/matches/leaderboards.h"
#include "local_services/routes.h"
#include "settings/document/sku.h"

#include <fmt/core.h>

using Orvel::BossEventSettings;

namespace Local {
namespace {

constexpr const char* kStageClaim = "bossStage";
constexpr const char* kEndClaim = "bossEnd";

// Each stage is a claim of its own: stage 2 of event "x" is "x:2". The claim for the place uses
// the bare id.
std::string StagePeriod(const BossEvent& event, int32_t stage)
{
	return fmt::format("{}:{}", event.id, stage);
}

} // namespace

BossRewards::BossRewards(LocalServices& services)
	: database(services.database), economy(services.Get<Economy>()), boards(services.Get<Leaderboards>()),
	  bank(services.Get<Bank>())
{
	// The handlers keep this pointer, so the object must live as long as the routes are used.
	services.routes->Add(Service::Game, "zuv/boss/claimStage", [this](const Call& call) { return ClaimStages(call); });
	services.routes->Add(Service::Game, "zuv/boss/claimEnd", [this](const Call& call) { return ClaimEnd(call); });
}

std::vector<BossRewards::Gift> BossRewards::GiftsFor(const std::string& account, DateTime now) const
{
	std::vector<Gift> gifts;
	const auto add = [&](Due due, const BossEvent& event, const char* prefix, const char* message, DateTime arrival) {
		if (!due.rewards.empty())
			gifts.push_back({std::move(due), prefix + Unicode::ToUpper(event.id), message, arrival});
	};
	BossEvent following = economy.calendar.BossEventAt(now);
	for (;;) {
		// A millisecond before one event's start lies the event before it, so the walk goes
		// backwards, beginning with the one before the present. A lapsed event is the only way
		// out.
		const BossEvent event = economy.calendar.BossEventAt(following.start - 1ms);
		if (HasLapsed(event, now))
			return gifts;
		if (boards.ScoreOf(BossEventSettings::GetLeaderboardId(event.id), account) > 0) {
			add(StagesOf(event, account), event, "STAGES", "BossStagesGift", event.next);
			// While the following event runs, this one is the latest that has ended, and its place
			// is still left to ClaimEnd.
			if (following.HasEnded(now))
				add(PlaceIn(event, account), event, "PLACE", "BossPlaceGift", following.next);
		}
		following = event;
	}
}

Granted BossRewards::Pay(AccountWallets& wallets, const Due& due)
{
	// What Take returns is ignored, so the Due must be fresh: paying the same one twice would
	// grant it twice.
	for (const std::string& period : due.periods)
		std::ignore = Claims::Take(database, wallets.account, due.kind, period);
	return bank.Grant(wallets, due.rewards);
}

// Also for a player without a score: the game asks when it first sees a stage beaten, and after a refusal never again.
Json BossRewards::ClaimStages(const Call& call)
{
	const BossEvent event = ClaimableEvent(call);
	// Stage 0 is the first to be beaten, so if nothing is due, its claim tells "already claimed"
	// from "nothing to claim".
	return Claim(call, StagesOf(event, call.account), StagePeriod(event, 0));
}

Json BossRewards::ClaimEnd(const Call& call)
{
	const BossEvent event = ClaimableEvent(call);

	// Not NOTHING_TO_CLAIM, after which a game whose clock is a little ahead would never ask again.
	if (!event.HasEnded(call.now))
		throw Refusal("EVENT_NOT_ENDED");
	return Claim(call, PlaceIn(event, call.account), event.id);
}

Json BossRewards::Claim(const Call& call, const Due& due, const std::string& firstPeriod)
{
	if (due.rewards.empty())
		throw Refusal(Claims::IsTaken(database, call.account, due.kind, firstPeriod) ? Refusals::kAlreadyClaimed
																					 : Refusals::kNothingToClaim);
	AccountWallets wallets = bank.WalletsOf(call.account);
	// ClaimReply gets the wallets by reference and runs after Pay, so it sees the new balances.
	return ClaimReply(Pay(wallets, due), wallets);
}

BossRewards::Due BossRewards::StagesOf(const BossEvent& event, const std::string& account) const
{
	const int32_t beaten = event.BeatenStages(boards.SumOf(BossEventSettings::GetGlobalLeaderboardId(event.id)));
	Due due{.kind = kStageClaim};
	for (const auto& [stage, lines] : event.rewards->StageIdRewards) {
		const std::string period = StagePeriod(event, stage);
		// With 2 stages beaten, stages 0 and 1 are due and stage 2 is not.
		if (stage >= beaten || Claims::IsTaken(database, account, kStageClaim, period))
			continue;
		due.periods.push_back(period);
		AddTo(due.rewards, RewardsOf(lines, event.settings->GetItemIdReplacements()));
	}
	return due;
}

BossRewards::Due BossRewards::PlaceIn(const BossEvent& event, const std::string& account) const
{
	const Vessa::RankModel place = boards.RankOf(BossEventSettings::GetLeaderboardId(event.id), account);
	if (place.score <= 0 || Claims::IsTaken(database, account, kEndClaim, event.id))
		return {.kind = kEndClaim};
	const Orvel::RewardLines lines = event.rewards->GetLeaderboardRewards(place.rank, place.total);
	return {kEndClaim, {event.id}, RewardsOf(lines, event.settings->GetItemIdReplacements())};
}

BossEvent BossRewards::ClaimableEvent(const Call& call) const
{
	const std::optional<BossEvent> event = economy.calendar.FindBossEvent(call.Text("EventId"));
	if (!event || HasLapsed(*event, call.now))
		throw Refusal(Refusals::kNothingToClaim);
	return *event;
}

bool BossRewards::HasLapsed(const BossEvent& event, DateTime now) const
{
	// Counted from event.next, not from the event's end. At exactly the limit it can still be
	// claimed.
	return now - event.next > economy.settings.GameEvents.Bosses.MaxRewardClaimTime;
}

} // namespace Local
