/*
 * Supplies the defaults of a host without a backend: a random AI seed, empty rewards, and a wallet
 * request that fails through its task, not by throwing.
 */
#include "simulation/match/match_services.h"

#include "common/random/random.h"

int MatchServices::NextAISeed()
{
	return GlobalRandom().Next();
}

Task<PlayerWalletsResult> MatchServices::RequestWallets(std::string)
{
	TaskCompletionSource<PlayerWalletsResult> wallets;
	wallets.SetFailure(std::make_exception_ptr(std::logic_error("This host cannot ask for wallets")));
	return wallets.GetTask();
}

Task<std::array<EndGameXp, 2>> MatchServices::TryGiveXpAndStats(MatchSimulator&, EndMatchWinner)
{
	return TaskFromResult(kEmptyEndGameXps);
}
