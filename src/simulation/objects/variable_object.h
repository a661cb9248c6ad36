#pragma once

#include "simulation/behaviours/status.h"
#include "simulation/objects/simulation_object.h"
#include "simulation/objects/variable_table.h"

struct ChildObjectData;
struct ChildrenState;
class VariableObjectData;

using Cosmetics = std::vector<CosmeticId>;

// Units that may be offered as targets, in the order in which the hooks are asked about them. Whoever
// asks for many lists of targets in a row gathers these once (target_queries.h).
struct Candidates {
	SmallList<VariableObject*, 32> units;

	// Theirs, which is the answer wherever no rule objects.
	TargetIds ids;
};

// An object with game variables, and with statuses that rewrite how they read. A variable that it does
// not hold reads as 0, and writing one does nothing.
class VariableObject : public PlayerObject {
public:
	static constexpr KindRange kKinds{ObjectKind::Card, ObjectKind::Trap};

	bool HasVariable(VariableId variable) const { return variableLookup.Find(variable) != nullptr; }

	int GetInt(VariableId variable, bool getModified = true) const
	{
		const VariableTable::Entry* entry = variableLookup.Find(variable);
		if (!entry)
			return 0;
		return getModified && !activeStatuses.empty() ? ModifyVariable(variable, entry->value) : entry->value;
	}

	bool GetBool(VariableId variable, bool getModified = true) const { return GetInt(variable, getModified) > 0; }
	float GetFloat(VariableId variable, bool getModified = true) const;
	int GetBaseValue(VariableId variable) const;

	// These change the stored value, then tell the screens and the bus what the variable reads now.
	void SetValue(VariableId variable, int value, bool silent = false);
	void AddValue(VariableId variable, int value);
	void SubtractValue(VariableId variable, int value);
	void SendUpdatedVariable(VariableId variable, int value, int change);

	// Nobody is told.
	void SetBaseValue(VariableId variable, int value);

	// Adding a variable that the object holds already is a content mistake, and changes nothing.
	void AddVariable(VariableId variable, int value);

	// Takes over both values of each variable, as another object's two maps give them. Nobody is told.
	void SetVariables(const VariableMap& baseVariables, const VariableMap& newVariables);

	VariableMap GetCoreBaseVariables() const;
	VariableMap GetCoreVariables() const;

	// What a screen needs on top of the record: every value, with statuses, that differs from the record's
	// or from its base.
	VariableMap GetModifiedVariables() const;

	// The stored values that differ from their base.
	VariableMap GetModifiedCoreVariables() const;

	// Each reports the variables whose reading it changed, unless it is silent. AddStatus returns the status's id.
	int AddStatus(const StatusData& data, const VariableObject& from, bool silent = false);
	void UpdateStatus(int uniqueId);
	void RemoveStatus(int uniqueId, bool silent = false);
	// The values that the statuses give become its own, and no status is left to change them.
	void SettleStatuses();

	void RemoveStatuses(const std::function<bool(const Status&)>& predicate);

	// Gives the object a new child, whose triggers attach at once. The bus is not told.
	ChildObject& AttachChild(const ChildObjectData& data, const VariableMap& overrideVariables = {});
	void CloneAndAddChild(const ChildObject& childToClone);

	// Brings back the variables and the children of a stored board. Nobody is told.
	void LoadVariables(const VariableMap& modifiedVariables);
	void LoadChildren(const std::vector<ChildrenState>& childrenSaveStateDatas);

	virtual bool HasInfo(int64_t infoId) const;
	Cosmetics GetCardBackCosmeticIds() const;

	// The name of the record that the object was last set from.
	std::string_view dataName;

	Cosmetics activeCosmetics;
	VariableTable variableLookup;

	// In the order in which they apply: highest priority first, and by age among equals.
	std::vector<Status> activeStatuses;

protected:
	VariableObject(Simulation::Player& player, ObjectKind kind, Cosmetics cosmetics);

	// Drops every status and starts again from the record's variables, with the overrides as base values.
	void ResetVariables(const VariableObjectData& data, const VariableMap& overrideVariables);

private:
	struct Reading {
		VariableId variable;
		int value;
	};
	using Readings = SmallList<Reading, 64>;

	int ModifyVariable(VariableId variable, int value) const;

	// The readings stay with the caller, because a report may set off a further change of statuses.
	Readings PrepareUpdatedVariables() const;
	void CompareAndSendUpdatedVariables(const Readings& prepVariables);

	// For one status, which rewrites one variable only.
	template <class Change>
	void ChangeStatus(VariableId variable, bool silent, Change change);
};

// An object that carries triggers. Every object with variables is one.
class TriggeredObject : public VariableObject {
public:
	using Triggers = SmallList<Trigger*, 4>;

	// Detaches every trigger first, and takes its children along.
	void Destroy() override;

	void AddCustomTrigger(const TriggerData& triggerData) { AddTrigger(triggerData, customTriggers); }
	void AddCustomTriggers(const TriggerList& triggerData) { AddTriggers(triggerData, customTriggers); }
	void AddMapTriggers(const TriggerList& triggerData) { AddTriggers(triggerData, coreTriggers); }
	void RemoveCustomTrigger(Trigger& trigger);

	Triggers coreTriggers;
	Triggers customTriggers;

protected:
	TriggeredObject(Simulation::Player& player, ObjectKind kind, Cosmetics cosmetics = {});

	// Starts again from the record's variables, without statuses or triggers.
	void Reset(const VariableObjectData& data, const VariableMap& overrideVariables);
	void AddRecordTriggers(const TriggerList& core, const TriggerList& custom);

private:
	void AddTrigger(const TriggerData& triggerData, Triggers& triggerList);
	void AddTriggers(const TriggerList& triggerData, Triggers& triggerList);
	void RemoveAllTriggers();
};
