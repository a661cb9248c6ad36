#pragma once

// The six families of records in which content says what a card does. A record is shared by every
// object that uses it and never changes: whatever belongs to one match is in the live Trigger,
// GameAction or Status that it is handed. The kinds themselves are in simulation/behaviours.

#include "common/collections/small_list.h"
#include "engine/core/fields.h"

#include <span>

class GameAction;
class Trigger;
class VariableObject;
struct ActionParameterPackage;
struct Status;
struct VariableNameObject;
enum class VariableId : int16_t;

namespace Simulation {
class Player;
}

// Higher runs first. Content may give any integer.
NAMED_ENUM(TriggerPriority, int32_t, LowPriority = 100, NormalPriority = 500, HighPriority = 1000);

using Targets = SmallList<VariableObject*, 8>;

// A yes-or-no question about an owner and the event at hand.
struct Condition : Record {
	// What an answer can go by, each with those before it: the state of the match, the event at hand, and a draw.
	enum class Basis { Match, Event, Draw };

	virtual bool ConditionMet(VariableObject& owner, const ActionParameterPackage& parameters) const = 0;

	// The most that the answer goes by. What goes by the match alone is asked once for all targets of an ability.
	virtual Basis GoesBy() const { return Basis::Draw; }
};

using ConditionList = std::vector<std::shared_ptr<const Condition>>;

// Says which objects a trigger or an action works on.
struct TargetGatherer : Record {
	// In a defined order, and without null entries.
	virtual Targets GetTargets(VariableObject& owner, const ActionParameterPackage& parameters) const = 0;

	// Whether the player has to choose an object before the behaviour can run.
	virtual bool RequiresTarget() const { return false; }

	// Whether an action should take what its trigger gathered instead of asking.
	virtual bool UsesTriggerTargets() const { return false; }
};

// One step of a rule: draw a card, deal damage, show an effect.
struct GameActionData : Record {
	// Absent means the owner alone.
	std::shared_ptr<const TargetGatherer> targetGatherer;
	ConditionList conditions;

	FIELDS(targetGatherer, conditions)

	// The step itself, once the conditions hold. False is a refusal, which some composites read.
	virtual bool Perform(GameAction& action, const ActionParameterPackage& parameters) const = 0;

	// False for a kind that performs whatever its conditions say.
	virtual bool IsGatedByConditions() const { return true; }

	// For the loader's check: the variable of its owner that says how much it does, and the actions that it is made of.
	virtual const VariableNameObject* OwnAmount() const { return nullptr; }
	virtual std::span<const std::shared_ptr<const GameActionData>> Parts() const { return {}; }

	// For a composite: builds the live actions of its parts.
	virtual void BuildChildren(GameAction&) const {}

	// False leaves the action uninitialised, until its trigger offers it again.
	virtual bool CanBeAdded(const GameAction&) const { return true; }

	// Its trigger attaches or detaches, or a stored match was restored. Children of a composite hear none of these.
	virtual void OnAddAction(GameAction&) const {}
	virtual void OnRemoveAction(GameAction&) const {}
	virtual void OnMatchLoaded(GameAction&, const ActionParameterPackage&) const {}
};

using GameActionList = std::vector<std::shared_ptr<const GameActionData>>;

// A rule that reacts to events of the match: when its conditions hold, it performs its actions in order.
struct TriggerData : Record {
	// Absent means the owner alone.
	std::shared_ptr<const TargetGatherer> targetGatherer;
	ConditionList conditions;
	GameActionList actions;

	// Also performs once when the trigger is created, whatever the conditions say.
	bool triggerOnCreate = false;
	TriggerPriority priority = {};

	FIELDS(targetGatherer, conditions, actions, triggerOnCreate, priority)

	// Makes the live trigger listen to the kind's events and answer its hooks.
	virtual void Subscribe(Trigger& trigger) const = 0;
};

using TriggerList = std::vector<std::shared_ptr<const TriggerData>>;

// Rewrites every read of one variable of the object that carries it, and leaves the stored value alone.
struct StatusData : Record {
	TriggerPriority priority = TriggerPriority::NormalPriority;

	FIELDS(priority)

	virtual VariableId Variable() const = 0;
	virtual int Modify(const Status& status, int value) const = 0;

	// Captures what the status needs from the object that applies it.
	virtual void SetFromValues(Status&, const VariableObject& /*from*/) const {}

	// Counts again whatever depends on the board.
	virtual void UpdateStatus(Status&, const VariableObject& /*carrier*/) const {}
};

// Turns the state of the board into one factor of a preference weight.
struct IAICalculator : Record {
	// The owner is what would act, the target what it would act on, if anything. The index is the board
	// slot of a placement, else 0.
	virtual float Calculate(Simulation::Player& player, Simulation::Player& opponent, VariableObject& owner,
		VariableObject* target, int index) const = 0;
};

using CalculatorList = std::vector<std::shared_ptr<const IAICalculator>>;
