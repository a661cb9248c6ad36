#pragma once

// The statuses that rules also make in code. The other kinds are known to the content alone.

#include "data/behaviour_records.h"
#include "data/variables.h"

// Its number is in the record itself.
struct FlatStatus : StatusData {
	const VariableNameObject* variableName = nullptr;

	FIELDS_WITH_BASE(StatusData, Required(variableName))

	VariableId Variable() const override { return IdOf(variableName); }
};

struct IncreaseFlatValueStatusData : FlatStatus {
	int increase = 0;

	FIELDS_WITH_BASE(FlatStatus, increase)

	int Modify(const Status&, int value) const override { return static_cast<int>(int64_t{value} + increase); }
};
