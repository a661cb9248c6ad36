#pragma once

// What the kinds of trigger are made of. Most are one line: an event list, and the way in which its
// arguments become a package.

#include "simulation/behaviours/trigger.h"
#include "simulation/match.h"

// A trigger that can be narrowed to what concerns its owner.
struct FilteredTriggerData : TriggerData {
	bool ownerOnly = false;

	FIELDS_WITH_BASE(TriggerData, ownerOnly)

	// The subject to subscribe with: the owner itself or its side, and nobody in particular without the flag.
	const Subject* OwnerFilter(const Trigger& trigger) const { return ownerOnly ? &trigger.owner : nullptr; }
	const Subject* SideFilter(const Trigger& trigger) const { return ownerOnly ? &trigger.owner.player : nullptr; }

	// The same filter for an object that is not the event's first argument.
	bool Concerns(const Trigger& trigger, const VariableObject& object) const { return !ownerOnly || &object == &trigger.owner; }
};

// Answer whether the owner can be used now, on what, and whether on a target at all. A rule that would never object or never need
// one stays out of the hook, because the legal actions ask about every card.
void AnswerWithConditions(Trigger& trigger, auto& hook, const Subject* subject)
{
	if (!trigger.data.conditions.empty())
		trigger.Answer(hook, subject, [&trigger](auto&&...) { return trigger.ConditionsMet({}); });
}

// Allows a target when the trigger and all its actions accept it.
void AnswerAboutTargets(Trigger& trigger, auto& hook, const Subject* subject)
{
	if (trigger.HasConditions())
		trigger.Answer(hook, subject, [&trigger](auto& user, auto& target) { return trigger.Accepts({&target, &user}); });
}

// The same without the trigger's own conditions.
void AnswerAboutTargetsOfActions(Trigger& trigger, auto& hook, const Subject* subject)
{
	if (trigger.HasActionConditions())
		trigger.Answer(hook, subject, [&trigger](auto& user, auto& target) { return trigger.CanTrigger({&target, &user}); });
}

void AnswerRequiresTarget(Trigger& trigger, auto& hook, const Subject* subject)
{
	if (trigger.RequiresTarget())
		trigger.Answer(hook, subject, [](auto&&...) { return true; });
}

// Fires on a list whose first argument is an object.
template <auto list, auto toPackage>
struct ObjectEventTrigger : FilteredTriggerData {
	void Subscribe(Trigger& trigger) const override { trigger.FireOn(trigger.sim.*list, OwnerFilter(trigger), toPackage); }
};

// Fires on a list whose first argument is a player.
template <auto list, auto toPackage>
struct SideEventTrigger : FilteredTriggerData {
	void Subscribe(Trigger& trigger) const override { trigger.FireOn(trigger.sim.*list, SideFilter(trigger), toPackage); }
};

// The usual ways from an event's arguments to a package, each named after what the arguments become.
namespace Packages {

// An argument that some events always have and others may lack.
struct Party {
	Party(VariableObject& object) : object(&object) {}
	Party(VariableObject* object) : object(object) {}

	VariableObject* object;
};

inline ActionParameterPackage Target(VariableObject& target)
{
	return {&target};
}

inline ActionParameterPackage TargetAndSource(VariableObject& target, Party from)
{
	return {&target, from.object};
}

inline ActionParameterPackage SourceAndTarget(VariableObject& from, Party target)
{
	return {target.object, &from};
}

inline ActionParameterPackage Nothing(Simulation::Player&)
{
	return {};
}

inline ActionParameterPackage CardPlay(VariableObject& card, VariableObject* target, int playfieldIndex, int placeholderId)
{
	return {target, &card, PlayfieldIndexParameterMetaData{playfieldIndex, placeholderId}};
}

inline ActionParameterPackage Hit(
	VariableObject& target, VariableObject& dealer, int damage, bool destroyed, DamageSource, int clampedDamageDealt)
{
	return {&target, &dealer, DestroyedParameterMetaData{destroyed, damage, clampedDamageDealt}};
}

} // namespace Packages
