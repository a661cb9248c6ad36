#pragma once

#include "data/ids.h"
#include "ingame_ui/animation/animated_object.h"
#include "ingame_ui/animation/variable_modifiers.h"
#include "ingame_ui/cards/hand_transform.h"
#include "ingame_ui/screen/forward.h"

class ColliderButton;
class Image;
class QM_TextUI;
struct ConsumableData;
struct UseConsumable;

// One consumable on the belt. Its container rises under the pointer and tells what it does; its graphics follow a drag.
class ConsumableUI : public HighlightableObject {
public:
	using HighlightableObject::Init;
	void Init(ObjectId objectId, const ConsumableData& data);
	void UpdateData(const ConsumableData& data);

	void UpdateVariables(const VariableMap& changedVariables);
	void UpdateVariable(VariableId variable, int value);
	void AddVariable(VariableId variable, int value);

	// A variable that it lacks reads as 0.
	bool HasVariable(VariableId variable) const { return variables.Has(variable); }
	int GetInt(VariableId variable) const { return variables.Get(variable); }
	bool GetBool(VariableId variable) const { return GetInt(variable) != 0; }
	float GetFloat(VariableId variable) const { return static_cast<float>(GetInt(variable)) / FloatVariableModifier; }

	void SetHandPosition(Vector3 position, Quaternion rotation, Vector3 scale);
	void LockGraphicsTransform(Vector3 position, Quaternion rotation, Vector3 scale);
	void ReleaseGraphicsTransform() { graphicsTransform.reset(); }

	void Highlight() { SetBool("Hover", true); }
	void ClearHighlight() { SetBool("Hover", false); }
	void HideConsumable(bool hide);

	Event<ConsumableUI&> onGrabbedConsumable;
	Event<ConsumableUI&> onHoveredOverConsumable;
	Event<ConsumableUI&> onHoveredOffConsumable;

	ObjectId id;
	const ConsumableData* consumableData = nullptr;

	Ref<SceneObject> graphics;
	Ref<SceneObject> transformContainer;
	Ref<ColliderButton> consumableBtn;
	Ref<Image> sprite;
	Ref<QM_TextUI> titleText;
	Ref<QM_TextUI> descriptionText;

	// How far it rises under the pointer.
	float hoverRise = 1.1f;

	FieldView Fields() const override;

protected:
	void OnUpdate() override;

private:
	void OnHovered(bool hovered);
	void UpdateDisplay();

	ViewVariables variables;
	VariableModifiers variableModifiers;
	HandTransform consumableTransform;
	HandTransform iconTransform;
	std::optional<HandTransform> handTransform;
	std::optional<HandTransform> graphicsTransform;
	bool isHovered = false;
};

// The local player's consumables, in a row around the belt's own position. Its template is "match/consumable_belt", which
// stands in the world and faces the camera.
class ConsumableBeltUI : public Component {
public:
	void Init(PlayerUI& player);

	// Ends when the view stands on the belt.
	Task<> AddConsumable(ObjectId id, int consumableDataId);
	void RemoveConsumable(ObjectId id);

	// The first with that id, or null.
	ConsumableUI* GetConsumable(ObjectId id) const;
	std::vector<ConsumableUI*> GetConsumables() const;
	int GetConsumableCount() const { return static_cast<int>(GetConsumables().size()); }

	// Runs every frame by itself.
	void UpdateConsumablePositions();

	// Marks the views from the half's legal actions.
	void UpdateConsumables();

	// The entry among the usable ones, or among the others; null when it has none there.
	const UseConsumable* CanUseConsumable(ObjectId id) const;
	const UseConsumable* InvalidUseConsumable(ObjectId id) const;

	Event<ConsumableUI&> onGrabbedConsumable;
	Event<ConsumableUI&> onHoveredConsumable;
	Event<ConsumableUI&> offHoveredConsumable;

	// The data ids of the battleground run's potions that this match has used up.
	std::vector<int> usedConsumablesId;

	// Between neighbours, and from the first to the last at most.
	float spacing = 1.4f;
	float longestRow = 100;

	FIELDS(spacing, longestRow)

protected:
	void OnUpdate() override { UpdateConsumablePositions(); }

private:
	void NoteUse(const ConsumableData& data);

	Ref<PlayerUI> playerUI;
	std::vector<Ref<ConsumableUI>> consumables;
};
