/*
 * Shared by the claims: builds their reply from the grant and the balances it touched, and refuses
 * what is switched off.
 */
#include "local_services/game_services/claim_reply.h"

#include "local_services/routes.h"

namespace Local {

Json ClaimReply(const Granted& granted, const AccountWallets& wallets)
{
	return {{"Rewards", JsonOf(granted.rewards)}, {"ShardedRewards", JsonOf(granted.spares)},
		{"NewBalances", JsonOf(wallets.Touched())}};
}

void RequireEnabled(bool isEnabled)
{
	if (!isEnabled)
		throw Refusal("NOT_ENABLED");
}

} // namespace Local
