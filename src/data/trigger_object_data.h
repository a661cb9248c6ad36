#pragma once

#include "data/behaviour_records.h"
#include "data/variables.h"

// The base of every record whose object has behaviours in a match. The core triggers are the base
// rules of its kind; the custom ones are what sets it apart.
struct TriggerObjectData : VariableObjectData {
	TriggerList coreTriggers;
	TriggerList customTriggers;

	FIELDS_WITH_BASE(VariableObjectData, coreTriggers, customTriggers)

protected:
	// An amount that is not declared reads as 0, so its step would do nothing, in silence. For records that have all
	// their variables from the start: a child or a trap is handed more when it is made.
	void ReportUndeclaredAmounts(const TriggerList& triggers, JsonReader& reader) const;
};
