#pragma once

#include "data/effects.h"
#include "ingame_ui/animation/animated_object.h"

// A view on the board that wears its states (stunned, on fire, shielded, ...) as lasting effects, and on which other
// effects can be played.
class EffectableObject : public HighlightableObject {
public:
	// Also shows the effect "Targetable", and lifts the camouflage meanwhile.
	void SetHighlight() override;
	void ResetHighlight() override;

	// Takes off every lasting effect.
	void RemoveEffects();

	// The descendant of that name, or else the view itself.
	virtual SceneObject& GetRoot(std::string_view rootName) const;

	// Ends after the effect's delay. The variables fill the braces in the name of its parent. No effect takes no time.
	Task<> PlayEffect(const EffectData* effect, const VariableMap& variables);

	// The lasting effect with that key, while it is worn.
	SceneObject* GetStatusObject(std::string_view effectKey) const;

	// It stands on the far side of the board, and is mirrored.
	bool flipEntities = false;

protected:
	// The effects that it may wear, by their keys.
	void InitEffects(std::vector<const EffectData*> effects);

	// Null when it has none with that key.
	const EffectData* GetEffect(std::string_view effectKey) const;

	// Brings the lasting effects and the animator in line with the variables.
	virtual Task<> UpdateEffects(const ViewVariables& values);

	// Puts the lasting effect with that key on or takes it off. One that the view lacks is skipped.
	Task<> Wear(std::string effectKey, bool wanted);

	// Takes them off for good: the dead wear nothing, whatever records about them still come.
	void RetireEffects();

	void OnDestroy() override { RemoveEffects(); }

private:
	struct Status {
		Ref<SceneObject> object;
		bool wanted = false;
	};

	void ShowCamo() const;

	std::vector<const EffectData*> effectsData;
	OrderedMap<std::string, Status> statuses;
	bool retired = false;
};
