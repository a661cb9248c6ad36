#pragma once

#include "data/behaviour_records.h"

// A status as it lies on one object: a small value, made of its record and the numbers that the record
// captured when it was applied.
struct Status {
	// Captures from the object that applies it, and counts the carrier's board.
	Status(const StatusData& data, int uniqueId, const VariableObject& from, const VariableObject& carrier)
		: data(&data), uniqueId(uniqueId), variable(data.Variable())
	{
		data.SetFromValues(*this, from);
		UpdateStatus(carrier);
	}

	void UpdateStatus(const VariableObject& carrier) { data->UpdateStatus(*this, carrier); }

	int ModifyVariable(VariableId read, int value) const { return read == variable ? data->Modify(*this, value) : value; }

	const StatusData* data;
	int uniqueId;
	VariableId variable;

	// How much it gives, for every how many of something, and how many times that was reached.
	int amount = 0;
	int threshold = 0;
	int thresholdCount = 0;
	float factor = 1;
};
