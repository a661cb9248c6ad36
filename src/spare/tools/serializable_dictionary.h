#pragma once

#include "engine/core/ordered_map.h"

#include <stdexcept>

// The small table of a data asset or component; as a field it is a JSON object. Only Add can repeat a key, and then
// the first entry with that key is the one that is found, written and removed.
template <class TKey, class TValue>
class SerializableDictionary : public OrderedMap<TKey, TValue> {
public:
	using OrderedMap<TKey, TValue>::OrderedMap;
	SerializableDictionary(OrderedMap<TKey, TValue> other) : OrderedMap<TKey, TValue>(std::move(other)) {}

	void Add(TKey key, TValue value) { this->entries.emplace_back(std::move(key), std::move(value)); }

	bool Remove(const TKey& key)
	{
		for (auto entry = this->begin(); entry != this->end(); ++entry) {
			if (entry->first == key) {
				this->entries.erase(entry);
				return true;
			}
		}
		return false;
	}

	const TValue& at(const TKey& key) const
	{
		if (const TValue* value = this->Find(key))
			return *value;
		throw std::out_of_range("The given key was not present in the dictionary.");
	}

	std::vector<TKey> Keys() const { return Column(&std::pair<TKey, TValue>::first); }
	std::vector<TValue> Values() const { return Column(&std::pair<TKey, TValue>::second); }

private:
	template <class T>
	std::vector<T> Column(T std::pair<TKey, TValue>::* member) const
	{
		std::vector<T> column;
		for (const auto& entry : *this)
			column.push_back(entry.*member);
		return column;
	}
};
