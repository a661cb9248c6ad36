/*
 * Runs the life of the units on the board, from taking on a record through attack, defence and
 * reload to death. Most steps are announced rather than carried out here: a method fires a
 * simulator hook or adds an event for the screens, and the rest is up to whatever has subscribed.
 * The death of a monkey or plimp keeps one order: check IsAlive, set died, send the event, enter
 * the graveyard, fire the hook. Subscribers therefore meet a unit that already counts as dead.
 */
#include "simulation/objects/board_units.h"

#include "data/match_records.h"
#include "simbridge/events/board_events.h"
#include "simbridge/events/combat_events.h"
#include "simulation/behaviours/evaluation.h"
#include "simulation/match.h"
#include "simulation/match/target_queries.h"
#include "simulation/objects/card_records.h"

// Sends the event and leaves died as it is; Plimp sets that flag before it calls this.
void PlayFieldObject::Expire()
{
	sim.AddSimEvent(ExpiredEvent{player.playerIndex, id});
}

void PlayFieldObject::Die()
{
	sim.AddSimEvent(DiedEvent{player.playerIndex, id});
}

void PlayFieldObject::Remove()
{
	sim.AddSimEvent(RemovedEvent{player.playerIndex, id});
}

namespace Simulation {

// The one map serves as both the base and the current variables.
void Monkey::SetData(const MonkeyCardData& cardData, const VariableMap& overrideVariables)
{
	SetData(cardData, overrideVariables, overrideVariables);
}

void Monkey::SetData(const MonkeyCardData& cardData, const VariableMap& coreBaseVariables, const VariableMap& coreVariables)
{
	data = &cardData;
	// Reset gets no overrides because SetVariables brings both maps right after it. The triggers
	// come last, when the variables are in place.
	Reset(cardData, {});
	SetVariables(coreBaseVariables, coreVariables);
	AddRecordTriggers(cardData.coreTriggers, cardData.customTriggers);
}

TargetIds Monkey::GetAttackTargets()
{
	return GetAttackTargets(WithoutMonkeys(LivingUnits(sim)));
}

TargetIds Monkey::GetAttackTargets(const Candidates& attackableUnits)
{
	return IdsOfValid(attackableUnits, sim.canAttackWithMonkey, *this);
}

void Monkey::Attack(VariableObject& target)
{
	sim.onPreMonkeyAttackActions.Fire(*this, target);
	// The pre-attack hook above still finds this false; the two hooks below find it true.
	attacking = true;
	PlayCardSound(sim, *data, &AudioCardData::attackCardData);
	sim.onMonkeyAttackActions.Fire(*this, target);
	// Any other target, such as a hero, gets no hook of its own for being attacked.
	if (Plimp* plimp = target.As<Plimp>())
		sim.onPlimpAttackedActions.Fire(*plimp, *this);
	attacking = false;
}

void Monkey::Defend(Plimp& target)
{
	sim.onMonkeyDefendActions.Fire(*this, target);
}

bool Monkey::DoesMonkeyAbilityRequiresTarget()
{
	return sim.monkeyAbilityRequiresTarget.Ask(*this);
}

TargetIds Monkey::GetAbilityTargets()
{
	return IdsOfValid(AllUnits(sim), sim.canUseMonkeyAbility, *this);
}

void Monkey::Activate(VariableObject* target)
{
	sim.onMonkeyAbilityUsedActions.Fire(*this, target);
}

int Monkey::GetAmmoCount() const
{
	return GetInt(VariableId::CurrentAmmo) + GetInt(VariableId::TempAmmo);
}

// With 2 temporary and 5 current rounds, spending 3 takes 2 from the first store and the remaining
// 1 from the second. What both stores together can't cover is dropped.
void Monkey::SpendAmmo(int ammoToSpend)
{
	if (const int left = ammoToSpend - SpendFrom(VariableId::TempAmmo, ammoToSpend))
		SpendFrom(VariableId::CurrentAmmo, left);
}

int Monkey::SpendFrom(VariableId store, int wanted)
{
	const int held = GetInt(store);
	// An empty store is left alone, and no hook fires for it.
	if (held <= 0)
		return 0;

	const int spent = std::min(held, wanted);
	// Keeps the store from going below zero: holding 2 with 3 wanted sets it to 0 and returns 2,
	// while holding 5 leaves 2 and returns 3.
	if (held < wanted)
		SetValue(store, 0);
	else
		SubtractValue(store, wanted);
	// Reports the amount really taken, not the amount wanted. The last argument is false for this
	// loss and true for the gain in Reload.
	sim.onVariableInflictedActions.Fire(*this, *this, store, spent, false);
	return spent;
}

// A monkey whose maximum is 0 can't reload at all. Temporary ammunition doesn't count towards
// being full.
bool Monkey::CanReload() const
{
	const int maxAmmo = GetInt(VariableId::MaxAmmo);
	return maxAmmo > 0 && GetInt(VariableId::CurrentAmmo) < maxAmmo;
}

void Monkey::Reload()
{
	// Has to be worked out before the store is refilled, since the last hook reports it: going
	// from 1 to a maximum of 4 is a gain of 3.
	const int gain = GetInt(VariableId::MaxAmmo) - GetInt(VariableId::CurrentAmmo);
	SetValue(VariableId::CurrentAmmo, GetInt(VariableId::MaxAmmo));
	SetValue(VariableId::CurrentReloadDelay, GetInt(VariableId::MaxReloadDelay));
	PlayCardSound(sim, *data, &AudioCardData::loadAmmoCardData);
	sim.onMonkeyReloadedActions.Fire(*this);
	sim.onVariableInflictedActions.Fire(*this, *this, VariableId::CurrentAmmo, gain, true);
}

float Monkey::GetAttackWeight(Player& player, Player& opponent, VariableObject* target)
{
	// A target that isn't a plimp weighs a flat 1, and the card's calculators aren't consulted.
	return ::As<Plimp>(target) ? Weigh(data->attackCalulators, player, opponent, *this, target) : 1;
}

float Monkey::GetReplaceWeight(Player& player, Player& opponent, VariableObject* target, int index)
{
	return Weigh(data->replaceCalculators, player, opponent, *this, target, index);
}

void Monkey::Die()
{
	if (!IsAlive())
		return;
	// Set before the event and the hook, so that a subscriber that calls Die again is stopped by
	// the check above and the graveyard gets one entry.
	died = true;
	PlayFieldObject::Die();
	player.graveyard->AddMonkey(*this);
	sim.onMonkeyDestroyedActions.Fire(*this);
}

bool Monkey::HasInfo(int64_t infoId) const
{
	return HasKeyword(*data, infoId) || VariableObject::HasInfo(infoId);
}

void Plimp::SetData(const PlimpCardData& cardData, const VariableMap& overrideVariables)
{
	SetData(cardData, overrideVariables, overrideVariables);
}

void Plimp::SetData(const PlimpCardData& cardData, const VariableMap& coreBaseVariables, const VariableMap& coreVariables)
{
	data = &cardData;
	Reset(cardData, {});
	SetVariables(coreBaseVariables, coreVariables);
	AddRecordTriggers(cardData.coreTriggers, cardData.customTriggers);
}

bool Plimp::CanAttack(Hero& hero)
{
	return IsAlive() && sim.canAttackWithPlimp.Ask(*this, hero);
}

// Unlike CanAttack, this doesn't look at IsAlive and goes by the hook alone. The hook is asked
// about the hero of each side, the plimp's own included.
TargetIds Plimp::GetAttackTargets()
{
	TargetIds heroes;
	for (const Player* side : sim.players) {
		if (sim.canAttackWithPlimp.Ask(*this, *side->hero))
			heroes.push_back(side->hero->id);
	}
	return heroes;
}

void Plimp::StartAttack(Hero& hero)
{
	attacking = true;
	// Fires first, so that events added by its triggers come before the move to staging.
	sim.onPlimpAttackActions.Fire(*this, hero);
	sim.AddSimEvent(PlimpTransitionToStagingEvent{player.playerIndex, id, hero.id});
}

void Plimp::PreLeak(Hero& hero)
{
	sim.onPlimpPreLeakActions.Fire(*this, hero);
	sim.AddSimEvent(PlimpTransitionToTargetEvent{player.playerIndex, id, hero.id});
}

void Plimp::Leak(Hero& hero)
{
	sim.onPlimpLeakedActions.Fire(*this, hero);
}

// A delay of 3 gives priority 4. An immobile plimp gets 10 whatever its delay, level with a mobile
// one whose delay is 9. The clamp comes before the addition, so the largest integer can't
// overflow.
int Plimp::GetPriority() const
{
	constexpr int kImmobilePriority = 10;

	// Rules can drive a delay to either end of the integers, and sums are made with this.
	constexpr int kFarthest = 1000000;
	return GetBool(VariableId::Immobile) ? kImmobilePriority
										 : std::clamp(GetInt(VariableId::CurrentDelay), -kFarthest, kFarthest) + 1;
}

// Shares the died flag with Die, so a plimp either expires or dies, whichever comes first, and
// just one of the two hooks fires.
void Plimp::Expire()
{
	if (!IsAlive())
		return;
	died = true;
	PlayFieldObject::Expire();
	EnterGraveyard();
	sim.onPlimpExpiredActions.Fire(*this);
}

void Plimp::Die()
{
	if (!IsAlive())
		return;
	died = true;
	PlayFieldObject::Die();
	EnterGraveyard();
	sim.onPlimpDestroyedActions.Fire(*this);
}

// A plimp with either flag set leaves no graveyard entry, but its callers still fire their hook.
void Plimp::EnterGraveyard() const
{
	if (!GetBool(VariableId::IsUndead) && !GetBool(VariableId::Revive))
		player.graveyard->AddPlimp(*this);
}

bool Plimp::HasInfo(int64_t infoId) const
{
	return HasKeyword(*data, infoId) || VariableObject::HasInfo(infoId);
}

void Trap::SetData(const TrapData& trapData, const VariableMap& overrideVariables)
{
	data = &trapData;
	Reset(trapData, overrideVariables);
	AddRecordTriggers(trapData.coreTriggers, trapData.customTriggers);
}

void Trap::Expire()
{
	// The base version isn't called, since that is what sends the event.
	if (IsAlive())
		died = true;
}

Blocker::Blocker(Player& player, ObjectKind kind, int boardIndex, const BlockerData* data)
	: SimulationObject(player.sim, kind), player(player), boardIndex(boardIndex), data(data)
{}

} // namespace Simulation
