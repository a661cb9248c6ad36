/*
 * Converts points between world, viewport and screen, and lists the running cameras. Enabling
 * appends a camera and disabling removes it, so the order of enabling decides which one Main
 * finds. Both directions of conversion rest on the object's pose without its scale and on
 * PixelsPerUnit, so a change to either moves drawing and picking together.
 */
#include "engine/graphics/camera.h"

#include "engine/core/global_state.h"
#include "engine/graphics/projection.h"
#include "engine/graphics/screen.h"

REGISTER_KINDS(Camera);

namespace {

std::vector<Camera*> runningCameras;
const GlobalState reset([] { runningCameras.clear(); });

Affine ViewToWorld(const SceneObject& object)
{
	return Affine::FromPose(object.WorldPosition(), object.WorldRotation(), Vector3::kOne);
}

} // namespace

const std::vector<Camera*>& Camera::All()
{
	return runningCameras;
}

Camera* Camera::Main()
{
	const auto found = std::ranges::find_if(runningCameras, &Camera::main);
	return found == runningCameras.end() ? nullptr : *found;
}

void Camera::OnEnable()
{
	runningCameras.push_back(this);
}

void Camera::OnDisable()
{
	std::erase(runningCameras, this);
}

Ray Camera::ScreenPointToRay(Vector2 point) const
{
	// At depth 0 a perspective camera gives its own position, an orthographic one the point on its
	// plane.
	const Vector3 origin = ScreenToWorldPoint(WithZ(point, 0));
	return {origin, (ScreenToWorldPoint(WithZ(point, 1)) - origin).Normalized()};
}

Vector3 Camera::WorldToScreenPoint(Vector3 point) const
{
	const Vector3 seen = WorldToView().Point(point);
	return WithZ(Projection{ViewToScreen()}(seen), seen.z);
}

Vector3 Camera::WorldToViewportPoint(Vector3 point) const
{
	const Vector3 onScreen = WorldToScreenPoint(point);
	const Rect rect = PixelRect();
	return {(onScreen.x - rect.x) / rect.width, (onScreen.y - rect.y) / rect.height, onScreen.z};
}

Vector3 Camera::ScreenToWorldPoint(Vector3 point) const
{
	const Vector2 offset = (point.XY() - PixelRect().Center()) / PixelsPerUnit();
	return ViewToWorld(Object()).Point(WithZ(orthographic ? offset : offset * point.z, point.z));
}

Vector3 Camera::ViewportToWorldPoint(Vector3 point) const
{
	return ScreenToWorldPoint(WithZ(PixelRect().PointAt(point.XY()), point.z));
}

Rect Camera::PixelRect() const
{
	return Rect::Between(viewport.Min() * Screen::Size(), viewport.Max() * Screen::Size());
}

bool Camera::Sees(int layer) const
{
	return layers.empty() ||
		std::ranges::any_of(layers, [layer](const std::string& name) { return Layers::Named(name) == layer; });
}

Affine Camera::WorldToView() const
{
	return ViewToWorld(Object()).Inverse().value_or(Affine{});
}

Affine Camera::ViewToScreen() const
{
	const float scale = PixelsPerUnit();
	const Vector3 center = WithZ(PixelRect().Center(), 1);
	// In perspective the center is multiplied by z, which also becomes w; orthographic adds it
	// once and keeps w at 1.
	return {{scale, 0, 0}, {0, scale, 0}, orthographic ? Vector3{} : center, orthographic ? center : Vector3{}};
}

float Camera::PixelsPerUnit() const
{
	const Rect rect = PixelRect();
	// With 600 by 1200 pixels and a ratio of 1 the height counts as 600, so the field of view
	// spans half the rectangle and the rest shows more.
	const float height = narrowestAspect > 0 ? std::min(rect.height, rect.width / narrowestAspect) : rect.height;
	// An orthographic size of 5 in 720 pixels gives 360 / 5 = 72.
	return height / 2 / (orthographic ? orthographicSize : std::tan(fieldOfView / 2 * kRadiansPerDegree));
}
