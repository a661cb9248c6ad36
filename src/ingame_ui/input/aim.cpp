/*
 * Casts a ray from the pointer, keeps what it hits, and tells from that which unit or hero is
 * aimed at and where the targeting line ends. An Aim is a snapshot: later pointer movement does
 * not change its ray or its hits. Where the ray meets the ground feeds both DrawLine and Turn.
 * PointerTravel measures the pointer in units scaled to the screen's size.
 */
#include "ingame_ui/input/aim.h"

#include "engine/graphics/screen.h"
#include "ingame_ui/board/play_field_ui.h"
#include "ingame_ui/board/track_path.h"
#include "ingame_ui/input/input_controller.h"
#include "ingame_ui/units/board_unit.h"
#include "ingame_ui/units/hero_ui.h"

namespace {

// Keeps the line's end from sinking into the ground.
constexpr float kLineEndOffset = 0.1f;
constexpr float kWidestAim = 90;

float PixelsPerUnit()
{
	// The smaller ratio counts: a screen twice as wide as usual but no taller still gives 1.
	return std::min(Screen::Size().x / Screen::kUsualSize.width, Screen::Size().y / Screen::kUsualSize.height);
}

Target* UnitOf(const SceneObject& hit)
{
	return hit.FindAbove<BoardUnit>();
}

Target* HeroOf(const SceneObject& hit)
{
	const auto* marker = hit.GetComponent<HeroMarker>();
	return marker ? marker->parent.Get() : nullptr;
}

} // namespace

// The hits are computed from the ray, so the class must declare ray before hits.
Aim::Aim(bool shiftUpOnDevice) : ray(InGameUI::GetMouseLocationAsRay(shiftUpOnDevice)), hits(Colliders::CastRay(ray)) {}

Target* Aim::FirstTarget(const std::function<bool(const Target&)>& accepts) const
{
	// All hits are searched for a unit before any is tried as a hero, so an accepted unit wins
	// even when a hero was hit earlier in the list.
	for (const auto viewOf : {UnitOf, HeroOf}) {
		for (const RayHit& hit : hits) {
			Target* view = hit.collider ? viewOf(hit.collider->Object()) : nullptr;
			if (view && accepts(*view))
				return view;
		}
	}
	return nullptr;
}

Target* Aim::AnyTarget() const
{
	return FirstTarget([](const Target&) { return true; });
}

Target* Aim::TargetAmong(std::span<const ObjectId> allowed) const
{
	return FirstTarget([&](const Target& view) { return std::ranges::find(allowed, view.GetId()) != allowed.end(); });
}

bool Aim::IsOver(const BoxCollider* collider) const
{
	return std::ranges::any_of(hits, [&](const RayHit& hit) { return hit.collider.Get() == collider; });
}

std::optional<Vector3> Aim::ShortOfGround(float distance) const
{
	const std::optional<float> ground = ray.DistanceToPlane({}, Vector3::kUp);
	// Nothing when the ray misses the ground or meets it behind its start. The distance is taken
	// along the ray: ground at 20 and a distance of 0.1 give the point at 19.9.
	return ground && *ground > 0 ? std::optional(ray.PointAt(*ground - distance)) : std::nullopt;
}

std::optional<Vector3> Aim::LineEnd() const
{
	return ShortOfGround(kLineEndOffset);
}

void Aim::DrawLine(PlayFieldUI& field, Vector3 start, const Target* target) const
{
	if (const std::optional<Vector3> end = LineEnd())
		field.SetTargetingMarkerPositions(target != nullptr, start, *end, target ? target->GetPosition() : Vector3());
}

void Aim::Turn(Target& view, Vector3 facing, const Target* target) const
{
	// Without a ground point the view keeps its last angle, even if there is a target.
	if (const std::optional<Vector3> end = LineEnd())
		view.SetFloat("AimAngle", AimAngle(view.GetPosition(), facing, target ? target->GetPosition() : *end));
}

float AimAngle(Vector3 position, Vector3 facing, Vector3 aimPoint)
{
	const Vector3 way = MathUtils::Flattened(aimPoint - position);
	// Heights are flattened away first, so only the direction along the ground counts. An angle of
	// 120 becomes 90, and -120 becomes -90.
	return std::clamp(SignedAngle(MathUtils::Flattened(facing), way, Vector3::kUp), -kWidestAim, kWidestAim);
}

Vector2 PointerTravel::Since(Vector2 start)
{
	// At twice the usual size both ways, 100 pixels of travel count as 50.
	return (InputController::GetInputPosition(false) - start) / PixelsPerUnit();
}

float PointerTravel::HeightAboveBottom()
{
	return InputController::GetInputPosition(false).y / PixelsPerUnit();
}
