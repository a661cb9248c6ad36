#pragma once

#include "simulation/objects/variable_object.h"

// For each side its hero, its Plimps and its monkeys, alive or not.
Candidates AllUnits(const MatchSimulator& sim);

// For each side its hero, its living Plimps from the front of the track, and its living monkeys.
Candidates LivingUnits(const MatchSimulator& sim);

// Monkeys cannot be attacked.
Candidates WithoutMonkeys(const Candidates& candidates);

// The ids of the candidates that the hook allows as the subject's target.
TargetIds IdsOfValid(const Candidates& candidates, const auto& hook, auto& subject)
{
	const auto isValid = hook.AskerAbout(subject);
	if (!isValid.HasMembers())
		return candidates.ids;

	TargetIds ids;
	for (VariableObject* candidate : candidates.units) {
		if (isValid(subject, *candidate))
			ids.push_back(candidate->id);
	}
	return ids;
}
