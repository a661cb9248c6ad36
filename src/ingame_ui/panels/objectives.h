#pragma once

#include "engine/animation/animator.h"
#include "engine/text/text.h"
#include "ingame_ui/screen/in_game_ui.h"

struct VictoryConditionData;

// The screen's copy of one of the player's objectives. The player's half owns these.
class InGameUI::VictoryCondition {
public:
	void Init(int owner, ObjectId objectId, const VictoryConditionData& newData, const VariableMap& overrideVariables);

	// Starts afresh from the new record's variables.
	void UpdateData(const VictoryConditionData& newData);
	void UpdateVariables(const VariableMap& values) { variables = values; }
	void AddOrUpdateVariable(VariableId variable, int value) { variables[variable] = value; }

	// Also reports the progress.
	void UpdateVariable(VariableId variable, int value);

	// -1 for a variable that it does not have.
	int GetVariable(VariableId variable) const;
	const VariableMap& Variables() const { return variables; }

	ObjectId GetId() const { return id; }
	int GetPlayerId() const { return playerId; }
	const VictoryConditionData& GetData() const { return *data; }

private:
	ObjectId id;
	int playerId = 0;
	const VictoryConditionData* data = nullptr;
	VariableMap variables;
};

// One line of the objectives: a counter that pulses as it grows, or a box that is ticked.
class VictoryConditionUI : public Component {
public:
	void Init(const InGameUI::VictoryCondition& objective);
	void UpdateValues(const VariableMap& variables);
	ObjectId GetId() const { return id; }

	Ref<Text> description;
	Ref<Text> count;
	Ref<SceneObject> checkBoxObj;
	Ref<SceneObject> tickObj;

	// Hears "Pulse".
	Ref<Animator> countObj;

	FIELDS(description, count, checkBoxObj, tickObj, countObj)

private:
	ObjectId id;
	const VictoryConditionData* data = nullptr;
	int currVal = 0;
};

// The list of objectives. The template "match/panels/objectives" is one, ready to be put on a canvas.
class VictoryConditionPanel : public Component {
public:
	// Empty and hidden.
	void Init() { RemoveAllVictoyConditions(); }

	void AddVictoryCondition(const InGameUI::VictoryCondition& victoryCondition);
	void RemoveVictoryCondition(ObjectId id);
	void RemoveAllVictoyConditions();
	void UpdateVictoryCondition(ObjectId id, const VariableMap& variables);

	Ref<VictoryConditionUI> victoryConditionTemplate;
	Ref<SceneObject> victoryConditionContainer;

	FIELDS(victoryConditionTemplate, victoryConditionContainer)

private:
	VictoryConditionUI* Find(ObjectId id) const;
};
