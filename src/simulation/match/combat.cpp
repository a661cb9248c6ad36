// Attacks of monkeys and of Plimps, and the defence against the latter.

#include "simbridge/events/announcement_events.h"
#include "simbridge/events/combat_events.h"
#include "simbridge/events/play_events.h"
#include "simulation/behaviours/firing_chain.h"
#include "simulation/match.h"

namespace {

// A monkey would rather keep its ammunition than take a shot that weighs less.
constexpr float kLeastAutoAttackWeight = 0.25f;

// A monkey that spends no ammunition would never stop. It is stopped instead of making the attack or the
// defence of this number.
constexpr int kAutoAttackLimit = 50;
constexpr int kDefenceLimit = 501;

// The first of the heaviest targets; null when none is worth a shot.
VariableObject* ChooseAutoAttackTarget(Simulation::Monkey& monkey)
{
	VariableObject* best = nullptr;
	float bestWeight = 0;
	for (ObjectId id : monkey.GetAttackTargets()) {
		VariableObject* target = monkey.sim.FindObject(id);
		const float weight = monkey.GetAttackWeight(monkey.player, monkey.player.Opponent(), target);
		if (weight > bestWeight) {
			best = target;
			bestWeight = weight;
		}
	}
	return bestWeight >= kLeastAutoAttackWeight ? best : nullptr;
}

bool WillAttack(Simulation::Plimp& plimp, Hero& hero)
{
	return plimp.CanAttack(hero) && !plimp.GetAttackTargets().empty();
}

} // namespace

void MatchSimulator::PerformMonkeyAttack(Player& player, Monkey& monkey, VariableObject& target)
{
	AddSimEvent(StartMonkeyAttackEvent{player.playerIndex, monkey.id, target.id, GetNextActionIndex()});
	monkey.Attack(target);
	AddSimEvent(EndMonkeyAttackEvent{player.playerIndex, monkey.id, target.id});
	RunChecks();
}

void MatchSimulator::PerformHeroAbilityUse(Player& player, int abilityIndex, VariableObject* target)
{
	PerformHeroAbilityUse(player, abilityIndex, target, IdOrNone(target));
}

void MatchSimulator::PerformHeroAbilityUse(Player& player, int abilityIndex, VariableObject* target, ObjectId targetId)
{
	AddSimEvent(HeroStartUseAbilityEvent{player.playerIndex, targetId, false, abilityIndex, GetNextActionIndex()});
	player.hero->UseAbility(target, abilityIndex);
	AddSimEvent(EndHeroAbilityEvent{player.playerIndex, targetId, abilityIndex});
	RunChecks();
	player.CompileAndSendAvailableActions();
}

void MatchSimulator::RunMonkeyAutoAttack()
{
	const Player& player = GetCurrentPlayer();
	if (!player.hero->GetBool(VariableId::IsAutoAttacking))
		return;

	// However many attack, what they set off is one chain.
	for (const FiringChain chain; auto* monkey : GetAllFriendlyMonkeys(player))
		AutoAttackWith(*monkey);
}

void MatchSimulator::AutoAttackWith(Monkey& monkey)
{
	for (int attack = 1; !matchEnded && monkey.CanAttack() && monkey.IsAlive(); ++attack) {
		VariableObject* target = ChooseAutoAttackTarget(monkey);
		if (!target)
			return;
		if (attack == kAutoAttackLimit) {
			services.LoopEscaped(
				{EscapedLoop::Kind::EscapedInfiniteRunMonkeyAutoAttackLoop, monkey, *target, playerTurn, attack});
			return;
		}
		PerformMonkeyAttack(monkey.player, monkey, *target);
	}
}

MatchSimulator::PlimpMovement MatchSimulator::RunPlimpAttack()
{
	Player& player = GetCurrentPlayer();
	Hero& hero = *player.Opponent().hero;
	onStartPlimpAttackSequenceActions.Fire(player);
	const SmallList<Plimp*> plimps(player.playField->plimps);

	PlimpMovement movement;
	for (Plimp* plimp : plimps) {
		if (WillAttack(*plimp, hero))
			movement.attacked = true;
		else if (!plimp->GetBool(VariableId::Immobile))
			movement.advanced = true;
	}
	if (movement.attacked || movement.advanced)
		AddSimEvent(MessageAnnouncementEvent{movement.attacked ? "PlimpsAttack" : "PlimpsAdvance"});

	// Each is asked again, because the attacks before it may have changed it.
	bool hasAttacked = false;
	for (const FiringChain chain; auto* plimp : plimps) {
		if (matchEnded || !WillAttack(*plimp, hero))
			continue;
		if (!std::exchange(hasAttacked, true))
			onPrePlimpAttackActions.Fire(player);
		if (plimp->IsAlive() && !matchEnded)
			PerformPlimpAttack(player, *plimp, hero);
		CheckForPlimpDeath();
	}
	onPostPlimpAttackActions.Fire(player, hasAttacked);
	return movement;
}

void MatchSimulator::PerformPlimpAttack(Player& player, Plimp& plimp, Hero& hero)
{
	AddSimEvent(PlimpStartAttackEvent{player.playerIndex, plimp.id, hero.id, GetNextActionIndex()});
	plimp.StartAttack(hero);

	SmallList<Monkey*> defenders = GetAllFriendlyMonkeys(hero.player);
	defenders.StableSortBy([](const Monkey* monkey) { return monkey->GetInt(VariableId::CostToPlayCard); });
	for (Monkey* monkey : defenders)
		DefendWith(*monkey, plimp);
	onPlimpPostDefendActions.Fire(plimp, hero);

	// No death check has run since the defence, so the health counts as well as the flags.
	if (PlayField::IsPlimpAlive(plimp)) {
		plimp.PreLeak(hero);
		plimp.Leak(hero);
		plimp.Expire();
		player.playField->RemovePlimp(plimp);
		plimp.Destroy();
	}
	AddSimEvent(PlimpEndAttackEvent{player.playerIndex, plimp.id, hero.id});
}

void MatchSimulator::DefendWith(Monkey& monkey, Plimp& plimp)
{
	const int side = monkey.player.playerIndex;
	for (int defence = 1; CheckMonkeyDefend(monkey, plimp); ++defence) {
		if (defence == kDefenceLimit) {
			services.LoopEscaped({EscapedLoop::Kind::EscapedInfinitePerformPlimpAttackLoop, monkey, plimp, playerTurn, defence});
			return;
		}
		AddSimEvent(StartMonkeyDefendEvent{side, monkey.id, plimp.id, GetNextActionIndex()});
		monkey.Defend(plimp);
		AddSimEvent(EndMonkeyDefendEvent{side, monkey.id, plimp.id});
	}
}

bool MatchSimulator::CheckMonkeyDefend(Monkey& monkey, Plimp& plimp)
{
	return PlayField::IsPlimpAlive(plimp) && monkey.IsAlive() && monkey.CanDefend() && canDefendWithMonkey.Ask(monkey, plimp);
}
