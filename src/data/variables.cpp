/*
 * Reads variables from content and merges them into each record's starting values. It also builds
 * the store of VariableNameObjects, one per usable VariableId, through which records refer to
 * variables by name. Data flows from ReadJson into the core and custom maps, then through
 * AfterRead into the single map that StartingValue searches.
 */
#include "data/variables.h"

#include "common/basics/debug.h"
#include "engine/content/data_store.h"
#include "engine/core/json.h"

#include <cmath>

namespace {

int ReadVariableValue(const Json& json, JsonReader& reader)
{
	if (json.is_boolean())
		return json.get<bool>();

	int value = 0;
	// Only a number written as a fraction is scaled: 0.25 becomes 2500 and 3.0 becomes 30000,
	// while 3 stays 3. The bound comes before the cast because converting a float outside int's
	// range is undefined.
	if (!json.is_number_float())
		reader.Read(json, value);
	else if (const float scaled = std::floor(json.get<float>() * FloatVariableModifier); std::abs(scaled) < 0x1p31f)
		value = static_cast<int>(scaled);
	else
		reader.Fail("the fraction is too large");
	return value;
}

std::unique_ptr<DataStore> MakeVariableStore()
{
	auto store = std::make_unique<DataStore>();
	for (const VariableId id : EnumValues<VariableId>()) {
		// UNDEFINED stands for no variable, so it gets no record and looking it up logs a miss.
		if (id == VariableId::UNDEFINED)
			continue;
		auto variable = std::make_unique<VariableNameObject>();
		variable->name = ToString(id);
		variable->variableId = id;
		store->Add(std::move(variable));
	}
	return store;
}

} // namespace

void VariableValues::ReadJson(const Json& json, JsonReader& reader)
{
	if (!json.is_object())
		return reader.Fail("expected an object of variables and their values");

	// Reading replaces earlier values rather than adding to them.
	clear();
	for (const auto& [name, value] : json.get_ref<const Json::object_t&>()) {
		const JsonReader::Step step(reader, name);
		if (const auto id = ParseEnum<VariableId>(name))
			(*this)[*id] = ReadVariableValue(value, reader);
		else
			reader.Fail("no such variable");
	}
}

void VariableValues::WriteJson(Json& json, JsonWriter& writer) const
{
	writer.Write<VariableMap>(*this, json);
}

void VariablePair::ReadJson(const Json& json, JsonReader& reader)
{
	// Anything but a string is read as an ordinary object of fields.
	if (!json.is_string())
		return reader.ReadFields(json, Fields());

	const std::string& text = json.get_ref<const std::string&>();
	const size_t dot = text.find('.');
	if (dot == text.npos)
		return reader.Fail("expected an owner and a variable, such as \"Target.CurrentHealth\"");
	// "Target.CurrentHealth" splits at the first dot into "Target" and "CurrentHealth". Each half
	// is wrapped as a JSON string so that the reader resolves it like any other field.
	reader.Read(Json(text.substr(0, dot)), variableOwner);
	reader.Read(Json(text.substr(dot + 1)), variableKey);
}

int VariableObjectData::StartingValue(VariableId id) const
{
	const int* value = allVariables.Find(id);
	return value ? *value : 0;
}

void VariableObjectData::AfterRead(JsonReader& reader)
{
	// The map already holds the constants, so content that sets ConstantValueOne fails, as does a
	// variable listed as both core and custom. The first value stays. Running this twice on one
	// record would report every variable as a duplicate.
	for (const VariableValues* values : {&coreVariableLookup, &customVariableLookup}) {
		for (const auto& [id, value] : *values) {
			if (allVariables.contains(id))
				reader.Fail(ToString(id) + " already has a value");
			else
				allVariables[id] = value;
		}
	}
}

namespace AllVariableData {

const DataStore& Store()
{
	// Built on the first call and kept, so pointers to its records stay usable while the program
	// runs.
	static const auto store = MakeVariableStore();
	return *store;
}

const VariableNameObject* GetVariableWithId(VariableId id)
{
	const auto* variable = Store().Find<VariableNameObject>(ToString(id));
	if (!variable)
		QMDebug::LogErrorFormat("Variable not found!: {0}", ToString(id));
	return variable;
}

} // namespace AllVariableData
