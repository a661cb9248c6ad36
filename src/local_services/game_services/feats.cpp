/*
 * Pays for an achievement after checking the player's statistics, with a claim under the
 * achievement's id to keep it from being paid twice.
 */
#include "local_services/game_services/feats.h"

#include "local_services/claims.h"
#include "local_services/economy/economy.h"
#include "local_services/economy/rewards.h"
#include "local_services/game_services/claim_reply.h"
#include "local_services/routes.h"
#include "settings/document/sku.h"

namespace Local {

Feats::Feats(LocalServices& services)
	: database(services.database), settings(*services.Get<Economy>().settings.AchievementsSettings), bank(services.Get<Bank>())
{
	services.routes->Add(Service::Game, "achievements/claim", [this](const Call& call) { return Claim(call); });
}

Json Feats::Claim(const Call& call)
{
	RequireEnabled(settings.IsEnabled);
	const std::string id = call.Text("AchievementId");
	AccountWallets wallets = bank.WalletsOf(call.account);
	const Wallet stats = wallets.Read(WalletKeys::kStats);
	// Having no progress is refused like having too little. With 10 required, a score of 9 is
	// refused and 10 passes.
	const auto progress = settings.TryGetAchievementProgress(id, &stats);
	if (!progress || progress->CurrentScore < progress->RequiredScore)
		throw Refusal(Refusals::kNothingToClaim);
	// The id alone names the claim, with no day in it, so it does not open again in a later
	// period.
	if (!Claims::Take(database, call.account, "feat", id))
		throw Refusal(Refusals::kAlreadyClaimed);

	wallets.Set(Orvel::AchievementsSettings::kAchievementsWalletId, id, 1);
	return ClaimReply(bank.Grant(wallets, RewardsOf(*settings.TryGetAchievementDetails(id))), wallets);
}

} // namespace Local
