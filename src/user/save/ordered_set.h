/*
 * Wraps a vector whose members stay unique because the constructor, InsertAll and ReadJson all add
 * through insert. Looking up, adding and removing each search the whole list, so the cost grows
 * with its size.
 */
#pragma once

#include "engine/core/fields.h"

#include <algorithm>

// A small set that keeps its members in order of insertion. As a field it is a list.
template <class T>
class OrderedSet {
public:
	using value_type = T;
	using const_iterator = typename std::vector<T>::const_iterator;

	OrderedSet() = default;
	OrderedSet(std::initializer_list<T> initial) { InsertAll(initial); }

	// False when it was there already.
	bool insert(const T& member)
	{
		if (contains(member))
			return false;
		members.push_back(member);
		return true;
	}

	template <class Range>
	void InsertAll(const Range& range)
	{
		for (const T& member : range)
			insert(member);
	}

	bool erase(const T& member) { return std::erase(members, member) > 0; }
	bool contains(const T& member) const { return std::ranges::find(members, member) != members.end(); }
	void clear() { members.clear(); }
	size_t size() const { return members.size(); }
	bool empty() const { return members.empty(); }
	const_iterator begin() const { return members.begin(); }
	const_iterator end() const { return members.end(); }
	// Order counts: a set filled with 1, 2 differs from one filled with 2, 1.
	bool operator==(const OrderedSet&) const = default;

	void WriteJson(Json& json, JsonWriter& writer) const { writer.Write(members, json); }
	void ReadJson(const Json& json, JsonReader& reader)
	{
		// Entries may be empty and are then dropped, and duplicates merge: 3, empty, 3, 5 becomes
		// 3, 5. The old members are cleared only after the read, so they survive if it throws.
		std::vector<std::optional<T>> listed;
		reader.Read(json, listed);
		clear();
		for (const auto& member : listed) {
			if (member)
				insert(*member);
		}
	}

private:
	std::vector<T> members;
};
