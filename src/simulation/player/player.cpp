/*
 * Answers how a side stands in the match, and passes simple changes on to its hero's variables or
 * the match's events. Turn, win and loss are worked out from live state at each call. The two
 * questions about picking read the last record of legal actions instead, which FinishCommand
 * renews.
 */
#include "simulation/player/player.h"

#include "simbridge/events/choice_events.h"
#include "simulation/match/match_simulator.h"
#include "simulation/objects/hero.h"

#include <fmt/core.h>

namespace Simulation {

Player::Player(MatchSimulator& sim, int playerIndex, std::string vessaID)
	: SimulationObject(sim, ObjectKind::Player), playerIndex(playerIndex), vessaID(std::move(vessaID)),
	  availableActions(std::make_shared<AvailableActions>())
{}

Player& Player::Opponent() const
{
	return sim.GetOpponentPlayer(*this);
}

bool Player::IsPlayerTurn() const
{
	return playerIndex == sim.playerTurn && !sim.IsSwitchPending() && isActive;
}

bool Player::MayAct() const
{
	return IsPlayerTurn() && !sim.matchEnded;
}

bool Player::IsPickingCards() const
{
	return !availableActions->canSelectPreviewCard.empty();
}

bool Player::IsPickingTargets() const
{
	return !availableActions->canSelectTarget.empty();
}

// A granted win counts only while the hero lives.
bool Player::HasWon() const
{
	return hasWon && hero->IsAlive();
}

// A side without a hero has not lost.
bool Player::HasLost() const
{
	return hero && (hero->died || hero->IsDead());
}

void Player::Log(std::string_view message) const
{
	sim.Log(message);
}

void Player::LogTag(std::string_view tag, std::string_view message) const
{
	Log(fmt::format("[{}] {}", tag, message));
}

void Player::LockInputs(int inputLock)
{
	sim.AddSimEvent(LockPlayerInputsEvent{playerIndex, inputLock, playerIndex});
}

void Player::SetPlayerHealth(int health)
{
	hero->SetValue(VariableId::CurrentHealth, health);
}

void Player::SetPlayerGold(int gold)
{
	hero->SetValue(VariableId::CurrentGold, gold);
}

void Player::SetPlayerPlimptonium(int value)
{
	hero->SetValue(VariableId::CurrentPlimptonium, value);
}

void Player::SetDrawDisabled(bool disabled)
{
	// Saved before the 0 overwrites it, so that enabling can write it back: 2 becomes 0, then 2
	// again.
	if (disabled)
		prevDrawValue = hero->GetInt(VariableId::TurnDrawCount);
	hero->SetValue(VariableId::TurnDrawCount, disabled ? 0 : prevDrawValue);
}

void Player::FinishCommand()
{
	// The checks may end the match, and the actions compiled next must already reflect that.
	sim.RunChecks();
	CompileAndSendAvailableActions();
}

} // namespace Simulation
