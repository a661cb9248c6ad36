#pragma once

#include "data/variable_id.h"

int ReadVariable(const VariableMap& values, VariableId variable, int otherwise = 0);

// A view's copy of its object's variables: what they are, what they were at first, and what they were when last shown.
// Nothing here fails. A variable that is missing reads as 0, and a missing base or previous value as the current one.
class ViewVariables {
public:
	// Starts afresh from a record's values.
	void Reset(const VariableMap& values);

	// Replaces the current values without that showing as a change. The base values stay.
	void Replace(const VariableMap& values);

	// The value that the object arrives with: no change either, but it may differ from its base.
	void SetStarting(VariableId variable, int value);

	// A variable with that value as its base. One that is held already is overwritten.
	void Add(VariableId variable, int value);

	// A change, until Settle is called.
	void Set(VariableId variable, int value);

	// The changes have been shown.
	void Settle() { previous = current; }

	bool Has(VariableId variable) const { return current.contains(variable); }
	int Get(VariableId variable) const;
	int Base(VariableId variable) const;
	int Previous(VariableId variable) const;
	const VariableMap& Current() const { return current; }

private:
	VariableMap current;
	VariableMap base;
	VariableMap previous;
};
