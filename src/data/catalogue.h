#pragma once

#include "engine/core/fields.h"

#include <unordered_map>

// A look-up that must succeed found no record.
struct MissingRecord : std::out_of_range {
	using std::out_of_range::out_of_range;
};

// Finds records by id and by name. It is the part of Catalogue that needs no type.
class RecordIndex {
public:
	// The record that already has the id or the name, if any; the new one is then left out.
	const DataAsset* Add(int64_t id, const DataAsset& record);

	const DataAsset* Find(int64_t id) const;
	const DataAsset* Find(std::string_view name) const;

private:
	std::unordered_map<int64_t, const DataAsset*> byId;
	std::unordered_map<std::string_view, const DataAsset*> byName;
};

[[noreturn]] void ThrowMissingRecord(std::string_view what, const std::string& id);
void LogMissingRecord(std::string_view message, std::string_view name);

// The records of one kind in authoring order. No two have the same id or the same name.
template <class T, class Id = int64_t>
class Catalogue {
public:
	// The record that stands in the way, or null when this one was added.
	const DataAsset* Add(Id id, const T& record)
	{
		const DataAsset* rival = index.Add(static_cast<int64_t>(id), record);
		if (!rival)
			records.push_back(&record);
		return rival;
	}

	// Null when there is none.
	const T* Find(Id id) const { return static_cast<const T*>(index.Find(static_cast<int64_t>(id))); }
	const T* Find(std::string_view name) const { return static_cast<const T*>(index.Find(name)); }

	// Throws MissingRecord when there is none.
	const T* Require(Id id, std::string_view what) const
	{
		const T* record = Find(id);
		if (!record)
			ThrowMissingRecord(what, std::to_string(static_cast<int64_t>(id)));
		return record;
	}

	// Logs the message and the name when there is none.
	const T* FindOrLog(std::string_view name, std::string_view message) const
	{
		const T* record = Find(name);
		if (!record)
			LogMissingRecord(message, name);
		return record;
	}

	auto begin() const { return records.begin(); }
	auto end() const { return records.end(); }
	size_t size() const { return records.size(); }
	bool empty() const { return records.empty(); }
	const T* operator[](size_t position) const { return records[position]; }

private:
	std::vector<const T*> records;
	RecordIndex index;
};

// For records that are named after their id: an id that the content left unset is taken from the name.
template <NamedEnum Id>
void TakeIdFromName(Id& id, Id unset, const DataAsset& record, JsonReader& reader)
{
	if (id != unset)
		return;
	if (const auto named = ParseEnum<Id>(record.name))
		id = *named;
	else
		reader.Fail("the name is no " + std::string(EnumTableOf(id).typeName) + ", and no id is given");
}
