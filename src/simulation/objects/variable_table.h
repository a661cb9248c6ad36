#pragma once

#include "common/collections/small_list.h"
#include "data/ids.h"

#include <array>
#include <optional>

// The stored variables of one object, in the order in which they were added, and found in one step.
class VariableTable {
public:
	struct Entry {
		VariableId variable;

		// What the object's record says, if it names the variable. A screen starts from that.
		std::optional<int> recorded;

		// What the object was set up with, and what it holds now, before any status.
		int baseValue;
		int value;
	};

	// Null when the variable is absent. Valid until the next Set.
	const Entry* Find(VariableId variable) const
	{
		const uint8_t place = places[SlotOf(variable)];
		return place ? &entries[place - 1] : nullptr;
	}

	Entry* Find(VariableId variable) { return const_cast<Entry*>(std::as_const(*this).Find(variable)); }

	// Adds the variable, or replaces its two values. An id that no variable can have is ignored.
	void Set(VariableId variable, int baseValue, int value);

	// Starts again from a record's variables.
	void Reset(const VariableMap& recorded);

	auto begin() const { return entries.begin(); }
	auto end() const { return entries.end(); }
	size_t size() const { return entries.size(); }

private:
	// No variable has the id 0, so that slot stays empty and serves every id out of range.
	static size_t SlotOf(VariableId variable)
	{
		const auto slot = static_cast<size_t>(variable);
		return slot < kVariableIdLimit ? slot : 0;
	}

	// One more than the index of each variable's entry.
	std::array<uint8_t, kVariableIdLimit> places = {};

	// In place, where reading one is quickest. A hero has more.
	SmallList<Entry, 28> entries;
};
