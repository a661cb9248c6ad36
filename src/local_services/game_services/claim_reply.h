#pragma once

#include "local_services/bank/bank.h"
#include "local_services/call.h"
#include "orvel/refusals.h"

namespace Local {

namespace Refusals = Orvel::Refusals;

// What every claim answers, even when it is empty. The game works out by itself what spare cards were paid.
Json ClaimReply(const Granted& granted, const AccountWallets& wallets);

// For a part of the game that the settings have switched off.
void RequireEnabled(bool isEnabled);

} // namespace Local
