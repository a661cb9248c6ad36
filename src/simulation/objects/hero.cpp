/*
 * Sets up a hero from its record or a saved state, and manages its abilities, its belt of
 * consumables and its victory conditions. Abilities are numbered from 1, and FindAbility turns a
 * number into the variables and calculators that belong to it. Using an ability only fires a hook
 * with its cost; nothing is paid here. Changes to the belt and to the conditions are sent to the
 * hero's own side, and a change of conditions also renews the player's available actions.
 */
#include "simulation/objects/hero.h"

#include "data/all_data.h"
#include "engine/core/log.h"
#include "simbridge/events/attachment_events.h"
#include "simbridge/events/stored_board_events.h"
#include "simulation/behaviours/evaluation.h"
#include "simulation/match.h"
#include "simulation/match/target_queries.h"

#include <fmt/core.h>

namespace {

// Where a hero keeps what is known about one ability.
struct Ability {
	// A passive ability is turned down by CanUseAbility, whatever the hero holds.
	VariableId isPassive;
	// The plimptonium the hero must hold before the ability can be used. It is separate from the
	// cost, which CanUseAbility doesn't look at.
	VariableId cap;
	VariableId cost;
	CalculatorList HeroData::* calculators;
};

// In order of ability number, so ability 1 is entry 0 and ability 3 is entry 2.
constexpr std::array<Ability, kHeroAbilities> kAbilityTable = {{
	{VariableId::IsFirstAbilityPassive, VariableId::FirstAbilityPlimptoniumCap, VariableId::FirstAbilityPlimptoniumCost,
		&HeroData::firstAbilityCalulators},
	{VariableId::IsSecondAbilityPassive, VariableId::SecondAbilityPlimptoniumCap, VariableId::SecondAbilityPlimptoniumCost,
		&HeroData::secondAbilityCalulators},
	{VariableId::IsThirdAbilityPassive, VariableId::ThirdAbilityPlimptoniumCap, VariableId::ThirdAbilityPlimptoniumCost,
		&HeroData::thirdAbilityCalulators},
}};

// Null for 0, for negative numbers and for those above kHeroAbilities. Callers test this before
// they use the number as an index into the hooks.
const Ability* FindAbility(int abilityIndex)
{
	return abilityIndex >= 1 && abilityIndex <= kHeroAbilities ? &kAbilityTable[abilityIndex - 1] : nullptr;
}

} // namespace

void Hero::SetData(const HeroData& heroData, const VariableMap& overrideVariables)
{
	SetDataWithoutTriggers(heroData, overrideVariables);
	AttachTriggers();
}

// The hero lacks its record's triggers until AttachTriggers is called, which in turn needs the
// record stored here.
void Hero::SetDataWithoutTriggers(const HeroData& heroData, const VariableMap& overrideVariables)
{
	data = &heroData;
	consumables.clear();
	victoryConditions.clear();
	Reset(heroData, overrideVariables);
}

void Hero::AttachTriggers()
{
	AddRecordTriggers(data->coreTriggers, data->customTriggers);
}

void Hero::LoadSaveState(const HeroState& saveState)
{
	const HeroData* heroData = AllData::Get().allHeroesData.GetHero(saveState.heroDataId);
	if (!heroData)
		throw MatchError("Can't find hero data with ID " + ToString(saveState.heroDataId));

	// Comes before the saved values because it resets the hero. An unknown record has thrown by
	// now, with the hero still unchanged.
	SetData(*heroData);
	activeCosmetics = saveState.cosmetics;
	LoadVariables(saveState.modifiedVariables);
	LoadChildren(saveState.childrenSaveStateDatas);
	sim.AddSimEvent(LoadHeroEvent{player.playerIndex, id, data->heroId, saveState.modifiedVariables});
}

// An unknown effect is logged and left out, so the set-up goes on, whereas an unknown hero in
// LoadSaveState throws.
void Hero::LoadChild(int childId, const VariableMap& overrideVariables)
{
	if (const ChildObjectData* effect = AllData::Get().allChildrenData.GetChildWithId(childId))
		AttachChild(*effect, overrideVariables);
	else
		EngineLog::ErrorOnce(fmt::format("A set-up names the match effect {}, which does not exist", childId));
}

bool Hero::CanUseAbility(int abilityIndex)
{
	const Ability* ability = FindAbility(abilityIndex);
	// The number is checked first because it also picks the hook. The hooks are indexed by the
	// ability number itself, not by the table's position.
	if (!ability || !sim.canUseHeroAbility[abilityIndex].Ask(*this))
		return false;
	// Reaching the cap is enough: with a cap of 5, holding 5 passes and holding 4 doesn't.
	return !GetBool(VariableId::IsStunned) && !GetBool(VariableId::IsFrozen) && GetCurrentPlimptonium() >= GetInt(ability->cap) &&
		!GetBool(ability->isPassive);
}

bool Hero::DoesHeroAbilityRequiresTarget(int abilityIndex)
{
	return FindAbility(abilityIndex) && sim.heroAbilityRequiresTarget[abilityIndex].Ask(*this);
}

TargetIds Hero::GetAbilityTargets(int abilityIndex)
{
	return GetAbilityTargets(abilityIndex, LivingUnits(sim));
}

TargetIds Hero::GetAbilityTargets(int abilityIndex, const Candidates& livingUnits)
{
	// Two hooks take part: this one says whether the ability has targets at all, and the next one
	// judges each unit.
	if (!FindAbility(abilityIndex) || !sim.hasHeroAbilityTargets[abilityIndex].Ask(*this))
		return {};
	return IdsOfValid(livingUnits, sim.isHeroAbilityTargetValid[abilityIndex], *this);
}

float Hero::GetAbilityWeight(Simulation::Player& player, Simulation::Player& opponent, int abilityIndex, VariableObject* target)
{
	const Ability* ability = FindAbility(abilityIndex);
	// An unknown number falls back on the calculators of the first ability.
	const auto calculators = (ability ? *ability : kAbilityTable.front()).calculators;
	return Weigh(player.hero->data->*calculators, player, opponent, *this, target);
}

void Hero::UseAbility(VariableObject* target, int abilityIndex)
{
	// The cost is read before the hook fires, so subscribers get the price as it stood at the
	// moment of use. For an unknown ability it is 0.
	sim.onHeroAbilityUsedActions.Fire(*this, target, abilityIndex, GetAbilityCost(abilityIndex));
}

void Hero::TriggerAbility(int abilityIndex)
{
	sim.onHeroAbilityTriggeredActions.Fire(*this, abilityIndex, GetAbilityCost(abilityIndex));
}

int Hero::GetAbilityCost(int abilityIndex) const
{
	const Ability* ability = FindAbility(abilityIndex);
	return ability ? GetInt(ability->cost) : 0;
}

int Hero::GetAbilityCap(int abilityIndex) const
{
	const Ability* ability = FindAbility(abilityIndex);
	return ability ? GetInt(ability->cap) : 0;
}

void Hero::AddConsumables(const std::vector<ConsumableId>& consumableIds)
{
	for (const auto& [consumableId, modifiedVariables] : consumableIds) {
		// A negative id is passed over silently and an unknown one with an error in the log.
		// Neither stops the rest of the list.
		if (consumableId < 0)
			continue;
		const ConsumableData* record = AllData::Get().allConsumableData.GetConsumableWithId(consumableId);
		if (!record) {
			EngineLog::ErrorOnce(fmt::format("A set-up names the consumable {}, which does not exist", consumableId));
			continue;
		}
		Consumable& consumable = sim.Create<Consumable>(player);
		// Must come before AddConsumable, whose event reads the id from the record.
		consumable.SetData(*record, modifiedVariables);
		AddConsumable(consumable);
	}
}

void Hero::AddConsumable(Consumable& consumable)
{
	consumables.push_back(&consumable);
	const int side = player.playerIndex;
	sim.AddSimEvent(AddConsumableToPlayerBeltEvent{side, consumable.id, consumable.data->uniqueId, side});
}

// Takes the item off the belt but doesn't destroy it.
void Hero::RemoveConsumable(Consumable& consumable)
{
	sim.AddSimEvent(RemoveConsumableFromPlayerBeltEvent{player.playerIndex, consumable.id, player.playerIndex});
	std::erase(consumables, &consumable);
}

Consumable* Hero::GetConsumable(ObjectId consumableId) const
{
	return FindById(consumables, consumableId);
}

// The condition needs its record by now, because the event reads the id from it.
void Hero::AddVictoryCondition(Simulation::VictoryCondition& victoryCondition, const VariableMap& overrideVariables)
{
	victoryConditions.push_back(&victoryCondition);
	const int side = player.playerIndex;
	sim.AddSimEvent(
		AddVictoryConditionToPlayerEvent{side, victoryCondition.id, victoryCondition.data->uniqueId, overrideVariables, side});
	// A new condition can hold back progress, so what the player may do is worked out again.
	player.CompileAndSendAvailableActions();
}

void Hero::RemoveVictoryCondition(ObjectId victoryConditionId)
{
	Simulation::VictoryCondition* victoryCondition = GetVictoryCondition(victoryConditionId);
	if (!victoryCondition)
		return;
	// Takes the condition out of the progress hooks, so that the actions compiled at the end no
	// longer depend on it. An id that the hero doesn't have changes nothing and sends nothing.
	victoryCondition->Destroy();
	std::erase(victoryConditions, victoryCondition);
	sim.AddSimEvent(RemoveVictoryConditionFromPlayerEvent{player.playerIndex, victoryConditionId, player.playerIndex});
	player.CompileAndSendAvailableActions();
}

void Hero::ClearVictoryConditions()
{
	// Empties the member before the first Destroy, so whatever that call sets off finds no
	// conditions on the hero and can't disturb the loop.
	for (Simulation::VictoryCondition* victoryCondition : std::exchange(victoryConditions, {}))
		victoryCondition->Destroy();
	sim.AddSimEvent(RemoveAllVictoryConditionsFromPlayerEvent{player.playerIndex, player.playerIndex});
	player.CompileAndSendAvailableActions();
}

Simulation::VictoryCondition* Hero::GetVictoryCondition(ObjectId victoryConditionId) const
{
	return FindById(victoryConditions, victoryConditionId);
}

void Hero::Die()
{
	// The exchange sets the flag and tests its old value in one step, so the event goes out once
	// however often this is called. Unlike a monkey or plimp, a hero enters no graveyard and fires
	// no hook here.
	if (!std::exchange(died, true))
		PlayFieldObject::Die();
}
