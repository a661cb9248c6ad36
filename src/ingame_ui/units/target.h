#pragma once

#include "data/ids.h"
#include "ingame_ui/animation/variable_modifiers.h"
#include "ingame_ui/units/effectable_object.h"

class PlayerUI;

// What event records reach by an object's id: the view of a hero, a monkey, a Plimp or a trap. It holds no rules, only a
// copy of its object's variables. An animation, effect or marker that the catalogue lacks is logged once and skipped.
class Target : public EffectableObject {
public:
	// Where to aim at it, in the world.
	virtual Vector3 GetPosition() const = 0;

	// That of its descendant with this name, if it has one.
	Vector3 GetPosition(std::string_view rootName) const;
	Vector3 GetLocalOffset(Vector3 worldPosition) const { return GetRoot("").ToLocal(worldPosition); }
	SceneObject& GetTransform() const { return Object(); }

	ObjectId GetId() const { return id; }
	int GetPlayerId() const { return playerId; }

	// A localisation key.
	virtual std::string GetName() const = 0;

	// The variables.

	// -1 for one that it lacks.
	int GetVariable(VariableId variable) const { return HasVariable(variable) ? GetInt(variable) : -1; }

	// 0 and false for one that it lacks.
	int GetInt(VariableId variable) const { return variables.Get(variable); }
	bool GetBool(VariableId variable) const { return GetInt(variable) > 0; }
	float GetFloat(VariableId variable) const { return static_cast<float>(GetInt(variable)) / FloatVariableModifier; }
	bool HasVariable(VariableId variable) const { return variables.Has(variable); }
	const VariableMap& Variables() const { return variables.Current(); }

	// A value that it arrives with. Call UpdateDisplay after the last.
	void AddOrUpdateVariable(VariableId variable, int value) { variables.SetStarting(variable, value); }

	// These end when the new values are shown.
	virtual Task<> UpdateVariable(VariableId variable, int value, int change);
	Task<> AddVariable(VariableId variable, int value);
	Task<> UpdateVariables(const VariableMap& values);
	Task<> UpdateDisplay();

	// What else the records ask of it.

	Task<> AddInfoObject(ObjectId infoId, int64_t infoDataId);
	Task<> RemoveInfoObject(ObjectId infoId);

	virtual Task<> UseAbility(int /*abilityId*/, int64_t /*animationKey*/, int64_t /*effectKey*/, Target* /*target*/)
	{
		return {};
	}

	Task<> ShowMarker(int markerId);
	Task<> HideMarkers();

	// What a marker with that container hangs from.
	virtual SceneObject& FindMarker(std::string_view name) const { return GetRoot(name); }

	// A key of -1 is nothing.
	Task<> PlayAnimation(int64_t animationKey);
	virtual Task<> PlayEffect(int64_t effectKey);
	using EffectableObject::PlayEffect;

	ObjectId id;
	int playerId = 0;

	// The half of the screen that it belongs to.
	Ref<PlayerUI> player;

protected:
	// The start of every view's set-up.
	void SetOwner(PlayerUI& owner, bool flip);

	// Shows the variables in whatever way the variable-driven components do not. Their changes have not settled yet.
	virtual void ShowVariables() {}

	// Writes a change of health or shield into the history.
	static void AddHistoryOfChange(const std::string& shownName, VariableId variable, int change);

	ViewVariables variables;
	VariableModifiers variableModifiers;

	// The ids of the infos that records have attached, under the ids of their objects.
	OrderedMap<ObjectId, int64_t> activeInfos;

private:
	std::vector<Ref<SceneObject>> markers;
};
