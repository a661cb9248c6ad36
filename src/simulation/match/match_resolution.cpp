// Deaths, and the end of the match.

#include "common/basics/task_extensions.h"
#include "simulation/behaviours/firing_chain.h"
#include "simulation/match.h"

#include <fmt/core.h>

namespace {

constexpr TimeSpan kRewardsTimeout = 10s;

EndMatchWinner ResultOf(const Simulation::Player* winner)
{
	if (!winner)
		return EndMatchWinner::Draw;
	return winner->playerIndex == 0 ? EndMatchWinner::Player0 : EndMatchWinner::Player1;
}

} // namespace

void MatchSimulator::RunChecks()
{
	CheckForHeroDeath();
	CheckForPlimpDeath();
	CheckForMatchEnd();
}

// A session may give up on a match whose set-ups are still being checked.
bool MatchSimulator::HasHeroes() const
{
	return players[0]->hero && players[1]->hero;
}

void MatchSimulator::CheckForHeroDeath()
{
	if (!HasHeroes())
		return;

	for (const Player* player : players) {
		Hero& hero = *player->hero;
		if (hero.died || !hero.IsDead())
			continue;
		onHeroAboutToDieAction.Fire(hero);
		if (hero.IsDead()) {
			hero.Die();
			hero.Destroy();
		}
	}
}

void MatchSimulator::CheckForPlimpDeath()
{
	// One death may cause the next, on either side.
	const FiringChain chain;
	for (bool anyDied = HasHeroes(); anyDied;) {
		anyDied = false;
		for (Player* player : players)
			anyDied |= RemoveDeadPlimps(*player);
	}
}

bool MatchSimulator::RemoveDeadPlimps(Player& player)
{
	PlayField& field = *player.playField;
	if (field.UpdatePlimpPositions() && !field.traps.empty())
		onTrapOccupantsChangedActions.Fire(*player.hero);
	if (std::ranges::none_of(field.plimps, &Plimp::IsDead))
		return false;

	for (Plimp* plimp : SmallList<Plimp*>(field.plimps)) {
		if (!plimp->IsDead())
			continue;
		plimp->Die();
		field.RemovePlimp(*plimp);
		plimp->Destroy();
	}
	return true;
}

void MatchSimulator::CheckForMatchEnd()
{
	if (matchEnded)
		return;

	const auto prevails = [](const Player* player) { return player->HasWon() || player->Opponent().HasLost(); };
	if (!players.Any(prevails))
		return;
	Player* winner = players.All(prevails) ? nullptr : players[prevails(players[0]) ? 0 : 1];
	TaskExtensions::RunAsync(EndMatch({.winner = winner}), TaskExceptionHandling::Throw);
}

Task<> MatchSimulator::ConcedeMatch(int concedingSide, Concession reason)
{
	if (concedingSide != 0 && concedingSide != 1)
		throw std::out_of_range("Collection should only have 2 indexes");
	return EndMatch({.winner = &GetPlayer(concedingSide).Opponent(),
		.hasConceded = true,
		.wasDeckOut = reason.wasDeckOut,
		.wasDisconnect = reason.wasDisconnect});
}

Task<> MatchSimulator::EndMatch(Ending ending)
{
	if (std::exchange(matchEnded, true))
		return {};

	// All of this happens inside the caller's step, so a failure in it reaches the session like any other.
	const EndMatchWinner result = ResultOf(ending.winner);
	Log(DescribeEnding(ending));
	// A session may give up before there are heroes or a map, which those who listen here count on.
	if (HasHeroes() && activeMap)
		onMatchEndActions.Fire(ending.winner, gameInfo);
	AddSimEvent(EndMatchEvent{result, gameInfo, ending.hasConceded, ending.wasDeckOut, ending.wasDisconnect});
	return SendRewards(result);
}

Task<> MatchSimulator::SendRewards(EndMatchWinner result)
{
	const CancellationToken matchLifetime = Lifetime();
	std::array<EndGameXp, kSides> rewards = kEmptyEndGameXps;
	try {
		rewards = co_await TaskExtensions::WithTimeout(services.TryGiveXpAndStats(*this, result), kRewardsTimeout);
	} catch (const TimeoutException&) {
		// The screens wait for these records, so they get empty ones.
	}
	if (matchLifetime.IsCancellationRequested())
		co_return;

	for (int side = 0; side < kSides; ++side)
		AddSimEvent(EndMatchRewardsEvent{side, result, gameInfo, rewards[side]});
}

std::string MatchSimulator::DescribeEnding(const Ending& ending) const
{
	if (!ending.winner)
		return "Match ended in a Draw";

	const char* how = "Match ended!";
	if (ending.wasDeckOut)
		how = "Match ended from decking out!";
	else if (ending.hasConceded)
		how = "Match conceded!";
	const int side = ending.winner->playerIndex;
	return fmt::format("{} Player {} '{}' is victorious!", how, side + 1, GetPlayerVessaId(side));
}
