/*
 * Moves objects through the world in two ways: an eased chase of a place, and a straight line
 * shaped by the translations found below the traveller. Each placement asks the living
 * translations for their offsets at the current progress, adds positions and rotations, multiplies
 * scales, and lays the total over the line. A translation that applies to itself poses its own
 * object and adds nothing to that total.
 */
#include "ingame_ui/board/travel.h"

#include "ingame_ui/board/track_path.h"

REGISTER_KINDS(CurvePositionOffset, CurveRotationOffset, CurveScaleOffset);

namespace {

// A shorter step has no direction.
constexpr float kShortestStep = 0.00001f;

// The share of the way to a place that is left after one frame of sixty in a second.
constexpr float kWayLeftAfterFrame = 0.05f;
constexpr float kFramesPerSecond = 60;

} // namespace

void HurryTowards(SceneObject& object, Vector3 place)
{
	// The interpolation starts from the place, so the power is the share of the distance that
	// remains. A frame of 1/60 s leaves 0.05 of it; one of 1/30 s leaves 0.05 squared, 0.0025,
	// just as two short frames would.
	object.SetWorldPosition(
		Lerp(place, object.WorldPosition(), std::pow(kWayLeftAfterFrame, Clock::DeltaTime() * kFramesPerSecond)));
}

TravelOffsets TravelTranslation::Advance(float delta)
{
	const TravelOffsets offsets = OffsetsAt(delta);
	if (!applyToSelf)
		return offsets;
	Apply(offsets);
	return {};
}

Vector3 TravelTranslation::OnAxes(float value, float otherwise) const
{
	const auto on = [&](char letter) { return axis.find(letter) != std::string::npos ? value : otherwise; };
	return {on('X'), on('Y'), on('Z')};
}

TravelTranslations::TravelTranslations(const SceneObject& traveller, Search search)
{
	for (TravelTranslation* translation : traveller.FindAllBelow<TravelTranslation>(search))
		translations.emplace_back(translation);
}

void TravelTranslations::Move(SceneObject& traveller, Vector3 start, Vector3 end, float progress) const
{
	Place(traveller, start, end, progress);
}

void TravelTranslations::MoveAndTurn(SceneObject& traveller, Vector3 start, Vector3 end, float progress) const
{
	// Read before Place, which overwrites the position that the step is measured from.
	const Vector3 before = traveller.WorldPosition();
	const TravelOffsets offsets = Place(traveller, start, end, progress);
	const Vector3 step = traveller.WorldPosition() - before;
	const Vector3 facing = step.Length() > kShortestStep ? Quaternion::LookRotation(step).Euler() : Vector3{};
	traveller.SetWorldRotation(Quaternion::FromEuler(facing + offsets.rotation));
}

TravelOffsets TravelTranslations::Place(SceneObject& traveller, Vector3 start, Vector3 end, float progress) const
{
	TravelOffsets total;
	for (TravelTranslation* translation : translations) {
		if (!translation)
			continue;
		const TravelOffsets offsets = translation->Advance(progress);
		total = {total.position + offsets.position, total.rotation + offsets.rotation, total.scale * offsets.scale};
	}
	// The heading comes from the whole way, not from the last step, so the offsets keep their
	// sides even while the path bends.
	const Quaternion heading = Quaternion::LookRotation(MathUtils::Flattened(end - start));
	traveller.SetWorldPosition(Lerp(start, end, progress) + heading * total.position);
	traveller.localScale = total.scale;
	return total;
}
