#pragma once

#include "local_services/matches/match_terms.h"

// Chooses the AI for a duel by how the player's last ones went, so that everybody wins about half of them. Nobody is told.
//
// Each account has a place on a short scale. A win moves it up by one and a defeat down by two, so that after two defeats in a
// row the next AI is a friendly one. On a season's ladder the AIs are drawn by the tier instead. No tier is ever lost, so whoever
// wants its rewards gains nothing by losing.
namespace Local {

class AccountWallets;
struct Performance;

MatchTerms::Opponent FittingAI(const AccountWallets& wallets, GameType type, const Season& season);

// Inside the caller's transaction. Matches other than duels move nobody.
void NoteDuel(AccountWallets& wallets, GameType type, const Performance& performance);

} // namespace Local
