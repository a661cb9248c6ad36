/*
 * Walks the actions of a record's triggers and reports each amount whose variable the record does
 * not declare.
 */
#include "data/trigger_object_data.h"

namespace {

void ReportUndeclared(const GameActionData& action, const VariableMap& declared, JsonReader& reader)
{
	if (const VariableNameObject* amount = action.OwnAmount(); amount && !declared.contains(amount->variableId))
		reader.Fail(
			"a rule takes its amount from \"" + ToString(amount->variableId) + "\", which \"variables\" does not declare");
	// Actions nest, so the parts are searched to any depth.
	for (const auto& part : action.Parts()) {
		if (part)
			ReportUndeclared(*part, declared, reader);
	}
}

} // namespace

void TriggerObjectData::ReportUndeclaredAmounts(const TriggerList& triggers, JsonReader& reader) const
{
	for (const auto& trigger : triggers) {
		if (!trigger)
			continue;
		for (const auto& action : trigger->actions) {
			// AfterRead fills AllVariables, so an earlier call would report declared variables
			// too.
			if (action)
				ReportUndeclared(*action, AllVariables(), reader);
		}
	}
}
