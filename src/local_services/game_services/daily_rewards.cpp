#include "local_services/game_services/daily_rewards.h"

#include "local_services/claims.h"
#include "local_services/economy/economy.h"
#include "local_services/economy/rewards.h"
#include "local_services/game_services/claim_reply.h"
#include "local_services/routes.h"
#include "settings/document/sku.h"

namespace Local {
namespace {

constexpr const char* kKind = "dailyReward";

} // namespace

DailyRewards::DailyRewards(LocalServices& services)
	: database(services.database), settings(*services.Get<Economy>().settings.DailyRewards), bank(services.Get<Bank>())
{
	services.routes->Add(Service::Game, "dailyRewards/claim", [this](const Call& call) { return Claim(call); });
}

void DailyRewards::BringBackDays(DateTime now)
{
	Claims::BringBackDays(database, kKind, DayOf(now, settings.DailyUtcOffset));
}

Json DailyRewards::Claim(const Call& call)
{
	RequireEnabled(settings.IsEnabled);
	const bool isDue = Claims::TakeDay(database, call.account, kKind, DayOf(call.now, settings.DailyUtcOffset));
	const Claims::Days taken = Claims::DaysTaken(database, call.account, kKind);
	const int64_t index = (taken.count - 1) % std::ssize(settings.Rewards);

	// A refusal carries these too, and so puts the game's calendar right.
	const Json standing = {
		{"NextClaimTime", JsonOf(StartOfDay(taken.latest + 1, settings.DailyUtcOffset))}, {"CurrentRewardIndex", index}};
	if (!isDue)
		throw Refusal(Refusals::kNothingToClaim, Vessa::JsonValue::Parse(standing.dump()));

	AccountWallets wallets = bank.WalletsOf(call.account);
	Json reply = ClaimReply(bank.Grant(wallets, RewardsOf(settings.Rewards[index])), wallets);
	reply.update(standing);
	return reply;
}

} // namespace Local
