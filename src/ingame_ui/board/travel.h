#pragma once

// Travel in a straight line that components on the traveller bend, turn and scale: a projectile's flight, a Plimp's
// attack, a drag hint.

#include "engine/math/curve.h"
#include "engine/scene/scene_object.h"

// One frame's step of a monkey or a placeholder that is not yet on its place in the world.
void HurryTowards(SceneObject& object, Vector3 place);

// What a translation adds to a traveller's pose. The position's x lies to the side of the travel and its z along it.
struct TravelOffsets {
	Vector3 position;
	Vector3 rotation;
	Vector3 scale = Vector3::kOne;
};

// Changes a travel as it progresses from 0 to 1.
class TravelTranslation : public Component {
public:
	// The offsets for the traveller; none when it applies them to its own object instead.
	TravelOffsets Advance(float delta);

	bool applyToSelf = false;

	// The axes that it acts on, as letters: "Y", "XYZ".
	std::string axis = "Y";

	FIELDS(applyToSelf, axis)

protected:
	virtual TravelOffsets OffsetsAt(float delta) const = 0;
	virtual void Apply(const TravelOffsets& offsets) = 0;

	// The value on its axes, and the other one on the rest.
	Vector3 OnAxes(float value, float otherwise) const;
};

class CurvePositionOffset : public TravelTranslation {
public:
	Curve curve;

	FIELDS_WITH_BASE(TravelTranslation, curve)

protected:
	TravelOffsets OffsetsAt(float delta) const override { return {.position = OnAxes(curve.Evaluate(delta), 0)}; }
	void Apply(const TravelOffsets& offsets) override { Object().localPosition = offsets.position; }
};

// In degrees.
class CurveRotationOffset : public TravelTranslation {
public:
	Curve curve;

	FIELDS_WITH_BASE(TravelTranslation, curve)

protected:
	TravelOffsets OffsetsAt(float delta) const override { return {.rotation = OnAxes(curve.Evaluate(delta), 0)}; }
	void Apply(const TravelOffsets& offsets) override { Object().localRotation = Quaternion::FromEuler(offsets.rotation); }
};

class CurveScaleOffset : public TravelTranslation {
public:
	Curve curve;

	FIELDS_WITH_BASE(TravelTranslation, curve)

protected:
	TravelOffsets OffsetsAt(float delta) const override { return {.scale = OnAxes(curve.Evaluate(delta), 1)}; }
	void Apply(const TravelOffsets& offsets) override { Object().localScale = offsets.scale; }
};

// The translations of one traveller, in the order of its tree.
class TravelTranslations {
public:
	TravelTranslations() = default;
	TravelTranslations(const SceneObject& traveller, Search search);

	// Puts the traveller that far along its way, and scales it.
	void Move(SceneObject& traveller, Vector3 start, Vector3 end, float progress) const;

	// Also turns it the way that it has just moved.
	void MoveAndTurn(SceneObject& traveller, Vector3 start, Vector3 end, float progress) const;

private:
	TravelOffsets Place(SceneObject& traveller, Vector3 start, Vector3 end, float progress) const;

	std::vector<Ref<TravelTranslation>> translations;
};
