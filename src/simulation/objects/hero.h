#pragma once

#include "simulation/objects/board_units.h"

struct ConsumableId;
struct HeroData;
struct HeroState;

// The unit that a player must keep alive. Nearly all of a side's numbers are its variables: gold, limits,
// the counts of the zones, the length of a turn.
class Hero final : public PlayFieldObject {
public:
	static constexpr KindRange kKinds = ObjectKind::Hero;

	Hero(Simulation::Player& player, Cosmetics cosmetics) : PlayFieldObject(player, ObjectKind::Hero, std::move(cosmetics)) {}

	// Forgets the belt and the victory conditions, without destroying them.
	void SetData(const HeroData& heroData, const VariableMap& overrideVariables = {});

	// The two halves of SetData. At set-up the triggers wait until the other side stands too.
	void SetDataWithoutTriggers(const HeroData& heroData, const VariableMap& overrideVariables);
	void AttachTriggers();
	void LoadSaveState(const HeroState& saveState);

	// Attaches a match effect that the set-up names. One that the catalogue lacks is logged and skipped.
	void LoadChild(int childId, const VariableMap& overrideVariables);

	bool CanUseAbility(int abilityIndex);
	bool DoesHeroAbilityRequiresTarget(int abilityIndex);
	TargetIds GetAbilityTargets(int abilityIndex);
	TargetIds GetAbilityTargets(int abilityIndex, const Candidates& livingUnits);
	float GetAbilityWeight(Simulation::Player& player, Simulation::Player& opponent, int abilityIndex, VariableObject* target);

	// Both only announce; paying is up to the ability's triggers.
	void UseAbility(VariableObject* target, int abilityIndex);
	void TriggerAbility(int abilityIndex);

	// The Plimptonium that an ability takes, and that the hero must hold to use it. 0 for no ability.
	int GetAbilityCost(int abilityIndex) const;
	int GetAbilityCap(int abilityIndex) const;
	int GetCurrentPlimptonium() const { return GetInt(VariableId::CurrentPlimptonium); }

	void AddConsumables(const std::vector<ConsumableId>& consumableIds);
	void AddConsumable(Consumable& consumable);
	void RemoveConsumable(Consumable& consumable);
	Consumable* GetConsumable(ObjectId consumableId) const;

	void AddVictoryCondition(Simulation::VictoryCondition& victoryCondition, const VariableMap& overrideVariables = {});
	void RemoveVictoryCondition(ObjectId victoryConditionId);
	void ClearVictoryConditions();
	Simulation::VictoryCondition* GetVictoryCondition(ObjectId victoryConditionId) const;

	void Die() override;

	const HeroData* data = nullptr;
	std::vector<Consumable*> consumables;
	std::vector<Simulation::VictoryCondition*> victoryConditions;
};
