/*
 * Estimates from both boards how the next attacks will end for one side. LookAhead picks that
 * side's attackers by their delay and weighs their health against the enemy hero's life, the
 * defenders' damage and fire; only if that does not win does it work out the danger from the
 * enemy's attackers. Player::GetOutlook keeps the result and works it out anew once sim.happenings
 * has changed.
 */
#include "simulation/ai/outlook.h"

#include "simulation/ai/sum.h"
#include "simulation/match.h"

using Simulation::Monkey;
using Simulation::Player;
using Simulation::Plimp;

namespace {

int64_t HealthOf(const SmallList<Plimp*>& plimps)
{
	return Sum(plimps, [](const Plimp* plimp) { return plimp->GetInt(VariableId::CurrentHealth); });
}

int64_t LifeOf(const Player& player)
{
	return int64_t{player.hero->GetInt(VariableId::CurrentHealth)} + player.hero->GetInt(VariableId::CurrentShield);
}

// Those that attack in that many turns of their side, unless somebody stops them.
SmallList<Plimp*> AttackersOf(const Player& player, int turns)
{
	SmallList<Plimp*> attackers;
	for (Plimp* plimp : player.playField->GetAlivePlimps()) {
		const bool isHeld =
			plimp->GetBool(VariableId::Immobile) || plimp->GetBool(VariableId::IsStunned) || plimp->GetBool(VariableId::IsFrozen);
		if (plimp->GetInt(VariableId::CurrentDelay) == turns && !isHeld)
			attackers.push_back(plimp);
	}
	return attackers;
}

int64_t DefenceOf(const Player& player)
{
	return Sum(player.playField->GetAliveMonkeys(),
		[](const Monkey* monkey) { return monkey->CanDefend() ? monkey->GetInt(VariableId::BasicDamage) : 0; });
}

// What fire takes off them before they attack.
int64_t BurntOff(const SmallList<Plimp*>& plimps)
{
	return Sum(plimps, [](const Plimp* plimp) {
		return plimp->GetBool(VariableId::IsOnFire) ? plimp->GetInt(VariableId::FireDamageAmount) : 0;
	});
}

int64_t DangerFor(const Player& player)
{
	// A tenth more than it looks like, since Plimps grow and mend before they attack.
	const int64_t blow = HealthOf(AttackersOf(player.Opponent(), 0)) * 11 / 10;
	// Attackers with 30 health make a blow of 33. Against a life of 35 the danger is 33 + 4 - 35 =
	// 2; from 37 on it is 0.
	constexpr int kToSpare = 4;
	return std::max<int64_t>(0, blow + kToSpare - LifeOf(player));
}

} // namespace

Outlook LookAhead(const Player& player)
{
	const Player& enemy = player.Opponent();
	const SmallList<Plimp*> attackers = AttackersOf(player, 0);

	Outlook outlook;
	outlook.attackers = std::ssize(attackers);
	outlook.defence = DefenceOf(enemy);
	// With life 20, defence 6 and fire 3, attackers of 28 health leave 1, and those of 29 leave 0,
	// which wins.
	outlook.shortfall = LifeOf(enemy) + outlook.defence + BurntOff(attackers) - HealthOf(attackers);
	outlook.nextWave = HealthOf(AttackersOf(player, 1));
	outlook.danger = outlook.shortfall > 0 ? DangerFor(player) : 0;
	return outlook;
}

const Outlook& Player::GetOutlook()
{
	if (outlookHoldsAt != sim.happenings) {
		outlook = LookAhead(*this);
		outlookHoldsAt = sim.happenings;
	}
	return outlook;
}
