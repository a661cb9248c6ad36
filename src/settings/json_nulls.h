#pragma once

#include "engine/core/json.h"

// Removes every null from the lists and objects in this, for tables in which a null entry counts as none.
inline void DropNulls(Json& json)
{
	if (!json.is_structured())
		return;
	for (auto entry = json.begin(); entry != json.end();) {
		DropNulls(*entry);
		entry = entry->is_null() ? json.erase(entry) : std::next(entry);
	}
}
