// Triggers on the life of a Plimp and on the attack of a side's Plimps.

#include "data/variables.h"
#include "simulation/behaviours/triggers/trigger_kinds.h"

namespace {

using namespace Packages;
using Simulation::Monkey;
using Simulation::Player;
using Simulation::Plimp;

using PlimpPrePlacedTriggerData = ObjectEventTrigger<&TriggerHandler::onPlimpPrePlacedActions, Target>;
using PlimpPlacedTriggerData = ObjectEventTrigger<&TriggerHandler::onPlimpPlacedActions, Target>;
using PlimpShieldDestroyedTriggerData = ObjectEventTrigger<&TriggerHandler::onPlimpShieldDestroyedActions, TargetAndSource>;
using PlimpDamagedTriggerData = ObjectEventTrigger<&TriggerHandler::onPlimpDamagedActions, Hit>;
using PlimpDestroyedTriggerData = ObjectEventTrigger<&TriggerHandler::onPlimpDestroyedActions, Target>;
using PlimpExpiredTriggerData = ObjectEventTrigger<&TriggerHandler::onPlimpExpiredActions, Target>;
using PlimpRemovedTriggerData = ObjectEventTrigger<&TriggerHandler::onPlimpRemovedActions, Target>;

using StartPlimpAttackSequenceTriggerData = SideEventTrigger<&TriggerHandler::onStartPlimpAttackSequenceActions, Nothing>;
using PrePlimpAttackTriggerData = SideEventTrigger<&TriggerHandler::onPrePlimpAttackActions, Nothing>;
using PlimpPostDefendTriggerData = ObjectEventTrigger<&TriggerHandler::onPlimpPostDefendActions, SourceAndTarget>;
using PlimpPreLeakTriggerData = ObjectEventTrigger<&TriggerHandler::onPlimpPreLeakActions, SourceAndTarget>;
using PlimpLeakedTriggerData = ObjectEventTrigger<&TriggerHandler::onPlimpLeakedActions, SourceAndTarget>;

// Also when one turns into another, as if that had taken its place.
struct PlimpPlacedOrRemovedTriggerData : PlimpPlacedTriggerData {
	void Subscribe(Trigger& trigger) const override
	{
		// This override replaces the base's Subscribe, so without this call a placement would go
		// unheard.
		PlimpPlacedTriggerData::Subscribe(trigger);
		// The package holds just the Plimp as target, as for a placement, so it does not tell the
		// actions which of the events happened.
		trigger.FireOn(trigger.sim.onPlimpRemovedActions, OwnerFilter(trigger), Target);
		trigger.FireOn(trigger.sim.onPlimpTransformedActions, OwnerFilter(trigger), Target);
	}
};

// Updated means that the one variable changed.
struct PlimpPlacedOrUpdatedTriggerData : PlimpPlacedTriggerData {
	// Null leaves the placement as the only event to fire on.
	const VariableNameObject* variableToCheck = nullptr;

	// Names FilteredTriggerData as the base because the placed trigger in between adds no fields
	// of its own.
	FIELDS_WITH_BASE(FilteredTriggerData, variableToCheck)

	void Subscribe(Trigger& trigger) const override
	{
		PlimpPlacedTriggerData::Subscribe(trigger);
		if (!variableToCheck)
			return;
		trigger.Listen(trigger.sim.onPlimpVariableChangedActions, OwnerFilter(trigger),
			[this, &trigger](VariableObject& plimp, VariableId variable, int, int, int) {
				// The subject filter looks at the Plimp alone, so the variable has to be compared
				// here. The event's numbers are dropped: the actions get the same package as for a
				// placement.
				if (variable == variableToCheck->variableId)
					trigger.TriggerAction({&plimp});
			});
	}
};

// A Plimp sets out against a hero. It may do so only when the trigger and all its actions accept that hero.
struct PlimpAttackTriggerData : TriggerData {
	bool ownerPlimpOnly = false;
	bool ownerHeroOnly = false;

	FIELDS_WITH_BASE(TriggerData, ownerPlimpOnly, ownerHeroOnly)

	void Subscribe(Trigger& trigger) const override
	{
		// The Plimp is the event's first argument, so the subscription can single it out. The hero
		// comes second and has to be compared in the callbacks.
		const Subject* filter = ownerPlimpOnly ? &trigger.owner : nullptr;
		trigger.Listen(trigger.sim.onPlimpAttackActions, filter, [this, &trigger](Plimp& plimp, Hero& hero) {
			if (Concerns(trigger, hero))
				trigger.TriggerAction({&hero, &plimp});
		});
		// Without conditions the answer would be yes for every hero, which the hook gives by
		// default, so nothing joins it.
		if (trigger.HasConditions()) {
			trigger.Answer(trigger.sim.canAttackWithPlimp, filter, [this, &trigger](Plimp& plimp, Hero& hero) {
				// With ownerHeroOnly, an attack on another hero makes Concerns false and the
				// answer true, without a look at the conditions. Answering false there would
				// forbid attacks that this trigger has no say in, since a single no settles the
				// question.
				return !Concerns(trigger, hero) || trigger.Accepts({&hero, &plimp});
			});
		}
	}

	bool Concerns(const Trigger& trigger, const Hero& hero) const { return !ownerHeroOnly || &hero == &trigger.owner; }
};

// A monkey attacks a Plimp.
struct PlimpAttackedTriggerData : TriggerData {
	bool ownerPlimpOnly = false;
	bool ownerMonkeyOnly = false;

	FIELDS_WITH_BASE(TriggerData, ownerPlimpOnly, ownerMonkeyOnly)

	void Subscribe(Trigger& trigger) const override
	{
		const Subject* filter = ownerPlimpOnly ? &trigger.owner : nullptr;
		trigger.Listen(trigger.sim.onPlimpAttackedActions, filter, [this, &trigger](Plimp& plimp, Monkey& monkey) {
			// The monkey is the second argument, out of the filter's reach. In the package the
			// Plimp is now the target, where PlimpAttackTriggerData has it as the source.
			if (!ownerMonkeyOnly || &monkey == &trigger.owner)
				trigger.TriggerAction({&plimp, &monkey});
		});
	}
};

// Every Plimp of the side has had its turn.
struct PostPlimpAttackTriggerData : FilteredTriggerData {
	bool onlyAfterAttack = false;

	FIELDS_WITH_BASE(FilteredTriggerData, onlyAfterAttack)

	void Subscribe(Trigger& trigger) const override
	{
		// The first argument is a player, so ownerOnly has to mean the owner's side here.
		trigger.Listen(trigger.sim.onPostPlimpAttackActions, SideFilter(trigger), [this, &trigger](Player&, bool hasAttacked) {
			// One case is skipped: no Plimp attacked and onlyAfterAttack is set. With the flag
			// off, a turn without an attack fires too.
			if (hasAttacked || !onlyAfterAttack)
				trigger.TriggerAction({});
		});
	}
};

REGISTER_KINDS(PlimpPrePlacedTriggerData, PlimpPlacedTriggerData, PlimpShieldDestroyedTriggerData, PlimpDamagedTriggerData,
	PlimpDestroyedTriggerData, PlimpExpiredTriggerData, PlimpRemovedTriggerData, StartPlimpAttackSequenceTriggerData,
	PrePlimpAttackTriggerData, PlimpPostDefendTriggerData, PlimpPreLeakTriggerData, PlimpLeakedTriggerData,
	PlimpPlacedOrRemovedTriggerData, PlimpPlacedOrUpdatedTriggerData, PlimpAttackTriggerData, PlimpAttackedTriggerData,
	PostPlimpAttackTriggerData);

} // namespace
