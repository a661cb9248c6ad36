#include "local_services/matches/hosted_match.h"

#include "common/basics/debug.h"
#include "local_services/accounts/users.h"
#include "local_services/bank/bank.h"
#include "local_services/economy/economy.h"
#include "local_services/matches/match_grant.h"
#include "simulation/match/match_simulator.h"
#include "user/stats/trackers/player_progress_stats.h"

namespace Local {
namespace {

MatchResult ResultFor(int side, EndMatchWinner winner, bool wasGivenUp)
{
	if (winner == EndMatchWinner::Draw)
		return MatchResult::Draw;
	if ((winner == EndMatchWinner::Player0) == (side == 0))
		return MatchResult::Win;
	return wasGivenUp ? MatchResult::Quit : MatchResult::Loss;
}

} // namespace

HostedMatch::HostedMatch(LocalServices& services, MatchTerms terms)
	: ConfiguredServices(services.Get<Economy>().settings), terms(std::move(terms)), services(services)
{}

Task<PlayerWalletsResult> HostedMatch::RequestWallets(std::string vessaId)
{
	const AccountWallets wallets = services.Get<Bank>().WalletsOf(std::move(vessaId));
	PlayerWalletsResult owned = {ForRules(wallets.Read(WalletKeys::kCards)), ForRules(wallets.Read(WalletKeys::kHeroes)),
		ForRules(wallets.Read(WalletKeys::kCosmetics))};
	if (terms.lentDeck) {
		owned.herosWallet[ToString(terms.lentDeck->heroId)] = 1;
		for (const auto& [card, copies] : terms.lentDeck->Cards)
			owned.cardsWallet[ToString(card)] = copies;
	}
	co_return owned;
}

Task<std::array<EndGameXp, 2>> HostedMatch::TryGiveXpAndStats(MatchSimulator& sim, EndMatchWinner winner)
{
	// Without a map the match never began.
	if (!sim.activeMap || !Progress().AnySet())
		co_return kEmptyEndGameXps;
	try {
		std::array<EndGameXp, 2> earned;
		Transaction transaction(services.database);
		for (int side = 0; side < kSides; ++side) {
			// An account may have been deleted during the match.
			if (Progress()[side] && Users::Exists(services.database, sim.GetPlayerVessaId(side)))
				earned[side] = GrantMatch(services, terms, *Progress()[side], ResultFor(side, winner, wasGivenUp));
		}
		transaction.Commit();
		co_return earned;
	} catch (const DatabaseError& error) {
		QMDebug::LogErrorFormat("The rewards of match {} could not be stored: {}", sim.matchId, error.what());
	}
	co_return kEmptyEndGameXps;
}

} // namespace Local
