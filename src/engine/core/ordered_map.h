/*
 * Stores pairs in one vector and finds a key by comparing it with the entries from the front.
 * Look-up, insertion and removal rest on such scans, which need equality but no hash or ordering.
 * Insertion and removal may move entries, so pointers and iterators taken earlier must not be used
 * afterwards.
 */
#pragma once

#include <cstddef>
#include <initializer_list>
#include <utility>
#include <vector>

// A small map that keeps its entries in order of insertion. Look-ups are linear.
template <class Key, class Value>
class OrderedMap {
public:
	using key_type = Key;
	using mapped_type = Value;
	using value_type = std::pair<Key, Value>;
	using iterator = typename std::vector<value_type>::iterator;
	using const_iterator = typename std::vector<value_type>::const_iterator;

	OrderedMap() = default;
	// A repeated key keeps its first place but takes its last value.
	OrderedMap(std::initializer_list<value_type> initial)
	{
		for (const auto& [key, value] : initial)
			(*this)[key] = value;
	}

	// Null when the key is absent.
	template <class Like>
	const Value* Find(const Like& key) const
	{
		for (const auto& entry : entries) {
			if (entry.first == key)
				return &entry.second;
		}
		return nullptr;
	}

	template <class Like>
	Value* Find(const Like& key)
	{
		// as_const selects the other overload; without it this one would call itself.
		return const_cast<Value*>(std::as_const(*this).Find(key));
	}

	// An absent key is appended with a default value, even if the caller only reads.
	Value& operator[](const Key& key)
	{
		if (Value* value = Find(key))
			return *value;
		return entries.emplace_back(key, Value{}).second;
	}

	template <class Like>
	bool contains(const Like& key) const
	{
		return Find(key) != nullptr;
	}

	template <class Like>
	bool erase(const Like& key)
	{
		return std::erase_if(entries, [&](const value_type& entry) { return entry.first == key; }) > 0;
	}

	void clear() { entries.clear(); }
	void reserve(size_t count) { entries.reserve(count); }
	size_t size() const { return entries.size(); }
	bool empty() const { return entries.empty(); }
	iterator begin() { return entries.begin(); }
	iterator end() { return entries.end(); }
	const_iterator begin() const { return entries.begin(); }
	const_iterator end() const { return entries.end(); }
	// Order counts: the same entries inserted in another order compare unequal.
	bool operator==(const OrderedMap&) const = default;

protected:
	std::vector<value_type> entries;
};
