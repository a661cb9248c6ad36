#pragma once

#include "simbridge/model/wire_forms.h"

// Entries in the manner of AvailableActions that no list of it holds.

// A monkey whose ability could be used.
struct ActivateMonkey {
	int32_t uniqueId = 0;
	bool requiresATarget = false;
	std::vector<int32_t> validTargets;

	FIELDS(uniqueId, requiresATarget, ByteCount(validTargets))
};

// A Plimp that could attack.
struct AttackWithPlimp {
	int32_t uniqueId = 0;
	std::vector<int32_t> validTargets;

	FIELDS(uniqueId, ByteCount(validTargets))
};
