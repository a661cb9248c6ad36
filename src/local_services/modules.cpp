/*
 * Decides which modules the local services consist of and the order in which they are added, with
 * those that others build on ahead of their users.
 */
#include "local_services/accounts/accounts.h"
#include "local_services/accounts/cloud_saves.h"
#include "local_services/accounts/profiles.h"
#include "local_services/bank/gifts.h"
#include "local_services/documents/documents.h"
#include "local_services/economy/economy.h"
#include "local_services/game_services/boss_rewards.h"
#include "local_services/game_services/daily_rewards.h"
#include "local_services/game_services/daily_store.h"
#include "local_services/game_services/feats.h"
#include "local_services/game_services/quests.h"
#include "local_services/game_services/ranked_rewards.h"
#include "local_services/local_services.h"
#include "local_services/matches/leaderboards.h"
#include "local_services/matches/matchmaking.h"
#include "local_services/matches/payouts.h"

using namespace Local;

void LocalServices::AddModules()
{
	Add<Documents>();
	Add<Economy>();

	Add<Accounts>();
	Add<Profiles>();
	Add<CloudSaves>();
	Add<Leaderboards>();

	Add<Bank>();
	Add<Quests>();
	Add<Feats>();
	Add<DailyRewards>();
	Add<DailyStore>();
	Add<RankedRewards>();
	Add<BossRewards>();
	Add<Gifts>();

	// Payouts need the economy's modules and the Leaderboards, and Matchmaking needs the Payouts,
	// so these two come last and in this order.
	Add<Payouts>();
	Add<Matchmaking>();
}
