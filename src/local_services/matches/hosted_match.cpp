#include "local_services/matches/hosted_match.h"

#include "common/basics/debug.h"
#include "local_services/accounts/users.h"
#include "local_services/bank/bank.h"
#include "local_services/economy/economy.h"
#include "local_services/matches/match_grant.h"
#include "settings/document/sku.h"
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
	: terms(std::move(terms)), services(services), settings(services.Get<Economy>().settings)
{
	const DedicatedServerSettings& server = settings.serverSettings;
	serverSettings = {server.maxStartWaitTime, server.maxStartWaitTimePrivateMatch, server.canKillStaleSessions};
}

bool HostedMatch::EnforcesValidDecks() const
{
	return settings.serverSettings.enforceValidDeck;
}

bool HostedMatch::IsOnNaughtyList(std::string_view vessaId) const
{
	return std::ranges::count(settings.settings.naughtyList, vessaId) > 0;
}

const StormSets* HostedMatch::GetStormSets() const
{
	return settings.StormSettings ? &settings.StormSettings->stormSets : nullptr;
}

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

void HostedMatch::TrackProgress(Simulation::Player& player)
{
	MatchSimulator& sim = player.sim;
	if (GameTypeExtensions::CanEarnStatsAndXp(sim.gameInfo.GameType) && !sim.playerInfos[player.playerIndex].isAIControlled)
		progress[player.playerIndex] = &sim.Create<PlayerProgressStats>(sim, player);
}

Task<std::array<EndGameXp, 2>> HostedMatch::TryGiveXpAndStats(MatchSimulator& sim, EndMatchWinner winner)
{
	// Without a map the match never began.
	if (!sim.activeMap || !progress.AnySet())
		co_return kEmptyEndGameXps;
	try {
		std::array<EndGameXp, 2> earned;
		Transaction transaction(services.database);
		for (int side = 0; side < kSides; ++side) {
			// An account may have been deleted during the match.
			if (progress[side] && Users::Exists(services.database, sim.GetPlayerVessaId(side)))
				earned[side] = GrantMatch(services, terms, *progress[side], ResultFor(side, winner, wasGivenUp));
		}
		transaction.Commit();
		co_return earned;
	} catch (const DatabaseError& error) {
		QMDebug::LogErrorFormat("The rewards of match {} could not be stored: {}", sim.matchId, error.what());
	}
	co_return kEmptyEndGameXps;
}

} // namespace Local
