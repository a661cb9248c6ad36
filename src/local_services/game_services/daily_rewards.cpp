/*
 * Answers the claim of a daily reward. It first tries to take the claim for the day, then reads
 * the place in the reward list from the number of days taken, so the list advances per claim and
 * not per calendar day. Paid or refused, the player learns when the next claim is due.
 */
#include "local_services/game_services/daily_rewards.h"

#include "local_services/claims.h"
#include "local_services/economy/economy.h"
#include "local_services/economy/rewards.h"
#include "local_services/game_services/claim_reply.h"
#include "local_services/routes.h"
#include "settings/days_ahead.h"
#include "settings/document/sku.h"

namespace Local {

DailyRewards::DailyRewards(LocalServices& services)
	: database(services.database), settings(*services.Get<Economy>().settings.DailyRewards), bank(services.Get<Bank>())
{
	services.routes->Add(Service::Game, "dailyRewards/claim", [this](const Call& call) { return Claim(call); });
}

void DailyRewards::BringBackDays(DateTime now)
{
	Claims::BringBackDays(database, Bank::kDailyReward, DayOf(now, settings.DailyUtcOffset));
}

Json DailyRewards::Claim(const Call& call)
{
	RequireEnabled(settings.IsEnabled);
	const int64_t today = DayOf(call.now, settings.DailyUtcOffset);
	const bool isDue = Claims::TakeDay(database, call.account, Bank::kDailyReward, today);
	// The count already includes the day just taken, so the first claim gives (1 - 1) = 0. With 7
	// rewards the eighth gives 7 % 7 = 0, and the round starts over. TakeDay must therefore run
	// before this line.
	const int64_t index =
		(Claims::DaysTaken(database, call.account, Bank::kDailyReward).count - 1) % std::ssize(settings.Rewards);

	// The game would take a longer wait for the fault of a clock.
	const int64_t next = std::min(Claims::NextDay(database, call.account, Bank::kDailyReward, today), today + kMostDaysAhead + 1);

	// A refusal carries these too, and so puts the game's calendar right.
	const Json standing = {{"NextClaimTime", JsonOf(StartOfDay(next, settings.DailyUtcOffset))}, {"CurrentRewardIndex", index}};
	if (!isDue)
		throw Refusal(Refusals::kNothingToClaim, Vessa::JsonValue::Parse(standing.dump()));

	AccountWallets wallets = bank.WalletsOf(call.account);
	Json reply = ClaimReply(bank.Grant(wallets, RewardsOf(settings.Rewards[index])), wallets);
	reply.update(standing);
	return reply;
}

} // namespace Local
