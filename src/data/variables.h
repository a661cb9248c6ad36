#pragma once

#include "data/variable_id.h"
#include "engine/core/fields.h"

// Whose variable a behaviour reads or writes.
// clang-format off
NAMED_ENUM(VariableOwner, int32_t,
	OwnerHero, TargetHero, Owner, Target, TriggerFrom, TriggerTarget, OwnerParent, OwnerOpponentHero);

NAMED_ENUM(ValueCondition, int32_t,
	LessThan, GreaterThan, LessThanOrEqual, GreaterThanOrEqual, EqualTo, NotEqualTo, IsEven, IsOdd);
// clang-format on

// What a record holds to name a variable. One exists for each VariableId, under the same name.
struct VariableNameObject : DataAsset {
	VariableId variableId = VariableId::UNDEFINED;
};

// UNDEFINED when the record names no variable.
inline VariableId IdOf(const VariableNameObject* variable)
{
	return variable ? variable->variableId : VariableId::UNDEFINED;
}

// Values as the content writes them: {"MaxHealth": 3, "IsDefender": true, "RandomChance": 0.25}.
// A number with a decimal point is a fraction, and is stored scaled by FloatVariableModifier.
struct VariableValues : VariableMap {
	using VariableMap::VariableMap;

	void ReadJson(const Json& json, JsonReader& reader);
	void WriteJson(Json& json, JsonWriter& writer) const;
};

// Carries a variable of the source over into a variable of a created object.
struct CopyVariable {
	const VariableNameObject* toCopy = nullptr;
	const VariableNameObject* toOverride = nullptr;

	FIELDS(toCopy, toOverride)
};

// Two variables, and how the first must relate to the second.
struct CompareableVariables {
	const VariableNameObject* variable = nullptr;
	const VariableNameObject* compareVariable = nullptr;
	ValueCondition condition = ValueCondition::LessThan;

	FIELDS(variable, compareVariable, condition)
};

// A variable of a party that is named relative to the acting object. The content may write it as
// "Target.CurrentHealth".
struct VariablePair {
	VariableOwner variableOwner = VariableOwner::OwnerHero;
	const VariableNameObject* variableKey = nullptr;

	FIELDS(variableOwner, variableKey)
	void ReadJson(const Json& json, JsonReader& reader);
};

// The base of every record whose objects own variables.
class VariableObjectData : public DataAsset {
public:
	// The starting values: the four constants, then the core and the custom variables.
	const VariableMap& AllVariables() const { return allVariables; }

	// 0 when the record does not have the variable.
	int StartingValue(VariableId id) const;

	VariableValues coreVariableLookup;
	VariableValues customVariableLookup;

	FIELDS(Named("variables", coreVariableLookup), Named("customVariables", customVariableLookup))
	void AfterRead(JsonReader& reader) override;

private:
	VariableMap allVariables = {{VariableId::ConstantValueZero, 0}, {VariableId::ConstantValueOne, 1},
		{VariableId::ConstantValueTwo, 2}, {VariableId::ConstantValueThree, 3}};
};

class DataStore;

namespace AllVariableData {

// The store of all VariableNameObjects, which every store of the game's records stands on.
const DataStore& Store();

// Logs and gives null for a value that is no variable.
const VariableNameObject* GetVariableWithId(VariableId id);

} // namespace AllVariableData
