#pragma once

#include "common/random/random.h"
#include "engine/content/data_store.h"
#include "engine/core/json_fwd.h"

#include <map>
#include <set>

// Writes rules that nobody would: every field of a kind is filled at random, going by its type alone, so a new kind
// takes part as soon as it is registered. The kinds of a family are dealt like cards, each once before any comes again.
class RuleComposer {
public:
	// A field that refers to a record gets one of the store's records of these names.
	RuleComposer(const DataStore& store, std::vector<std::string> recordNames, int seed);

	// A record of the family, such as &IsA<TriggerData>, with all that it holds.
	Json Compose(RecordTest family, int depth = 0);

	// Every kind that was written so far, by its registered name.
	std::set<std::string_view> composed;

private:
	Json ComposeFields(FieldView fields, int depth);
	Json ComposeValue(const ValueType& type, void* sample, int depth);
	Json ComposeList(const ValueTypes::List& list, void* sample, int depth);
	void KeepExpressionReadable(Json& record) const;
	void KeepAmountDeclared(Json& record) const;
	std::string_view Deal(RecordTest family);
	std::string NameOfAny(RecordTest family);
	bool OneIn(int count) { return random.Next(count) == 0; }

	const DataStore& store;
	const std::vector<std::string> recordNames;
	Random random;
	std::map<RecordTest, std::vector<std::string_view>> undealt;
	std::map<RecordTest, std::vector<std::string>> recordsByFamily;
};
