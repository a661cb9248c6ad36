#pragma once

#include "local_services/bank/bank.h"
#include "local_services/call.h"

namespace Local {

constexpr const char* kNothingToClaim = "NOTHING_TO_CLAIM";
constexpr const char* kAlreadyClaimed = "ALREADY_CLAIMED";

// What every claim answers, even when it is empty. The game works out by itself what spare cards were paid.
Json ClaimReply(const Granted& granted, const AccountWallets& wallets);

// For a part of the game that the settings have switched off.
void RequireEnabled(bool isEnabled);

} // namespace Local
