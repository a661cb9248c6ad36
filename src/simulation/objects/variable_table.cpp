/*
 * Fills the table so that entries keep their order of arrival while places leads from a variable's
 * slot to its entry.
 */
#include "simulation/objects/variable_table.h"

void VariableTable::Set(VariableId variable, int baseValue, int value)
{
	if (Entry* entry = Find(variable)) {
		entry->baseValue = baseValue;
		entry->value = value;
	} else if (const size_t slot = SlotOf(variable)) {
		entries.push_back({variable, std::nullopt, baseValue, value});
		// Set after the push, so the first entry gets 1 and 0 still means absent.
		places[slot] = static_cast<uint8_t>(entries.size());
	}
}

void VariableTable::Reset(const VariableMap& recorded)
{
	places = {};
	entries.clear();
	for (const auto& [variable, value] : recorded) {
		if (const size_t slot = SlotOf(variable)) {
			entries.push_back({variable, value, value, value});
			places[slot] = static_cast<uint8_t>(entries.size());
		}
	}
}
