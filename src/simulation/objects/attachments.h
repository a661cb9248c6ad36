#pragma once

// The objects that hang on another one instead of lying in a zone.

#include "simulation/objects/variable_object.h"

struct ConsumableData;
struct VictoryConditionData;

// Carries rules on behalf of its parent: a map effect, a match effect, a storm, a lasting effect of a card.
class ChildObject final : public TriggeredObject {
public:
	static constexpr KindRange kKinds = ObjectKind::Child;

	explicit ChildObject(Simulation::Player& player) : TriggeredObject(player, ObjectKind::Child) {}

	void SetData(const ChildObjectData& childData, const VariableMap& overrideVariables = {});

	// Also leaves its parent's children.
	void Destroy() override;

	VariableObject* parent = nullptr;
	const ChildObjectData* data = nullptr;
};

// An item on a hero's belt, good for one use.
class Consumable final : public TriggeredObject {
public:
	static constexpr KindRange kKinds = ObjectKind::Consumable;

	explicit Consumable(Simulation::Player& player) : TriggeredObject(player, ObjectKind::Consumable) {}

	void SetData(const ConsumableData& consumableData, const VariableMap& overrideVariables = {});

	bool CanUse();
	bool DoesConsumableRequiresTarget();
	TargetIds GetUseTargets();
	void Use(VariableObject* target);

	const ConsumableData* data = nullptr;
};

namespace Simulation {

// A goal of a hero. While one of its progress limiters is not met, no turn can be progressed.
class VictoryCondition final : public TriggeredObject {
public:
	static constexpr KindRange kKinds = ObjectKind::VictoryCondition;

	explicit VictoryCondition(Player& player) : TriggeredObject(player, ObjectKind::VictoryCondition) {}

	void SetData(const VictoryConditionData& conditionData, const VariableMap& overrideVariables = {});
	void Destroy() override;

	const VictoryConditionData* data = nullptr;

private:
	bool CheckProgressionLimiter() const;
	bool CheckCanProgress();
	void LeaveHooks();

	std::vector<Subscription*> hookMemberships;
};

} // namespace Simulation
