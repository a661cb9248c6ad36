/*
 * Keeps the two maps behind a Catalogue in step, so that a record can be found both by id and by
 * name or not at all.
 */
#include "data/catalogue.h"

#include "common/basics/debug.h"

const DataAsset* RecordIndex::Add(int64_t id, const DataAsset& record)
{
	// Both keys are checked before either map is written, so a refused record leaves no trace.
	if (const DataAsset* rival = Find(id))
		return rival;
	if (const DataAsset* rival = Find(record.name))
		return rival;
	byId[id] = &record;
	// The key is a view of the record's own name, so the record must outlive the index.
	byName[record.name] = &record;
	return nullptr;
}

const DataAsset* RecordIndex::Find(int64_t id) const
{
	const auto found = byId.find(id);
	return found == byId.end() ? nullptr : found->second;
}

const DataAsset* RecordIndex::Find(std::string_view name) const
{
	const auto found = byName.find(name);
	return found == byName.end() ? nullptr : found->second;
}

void ThrowMissingRecord(std::string_view what, const std::string& id)
{
	throw MissingRecord(fmt::format("There is no {} with the id {}", what, id));
}

void LogMissingRecord(std::string_view message, std::string_view name)
{
	QMDebug::LogErrorFormat("{}{}", message, name);
}
