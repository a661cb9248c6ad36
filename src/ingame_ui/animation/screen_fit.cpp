/*
 * Pins an object to a viewport point of the main camera, clamped to the safe area, whose edges are
 * worked out anew as fractions of the screen's size. Without a main camera the object stays put.
 */
#include "ingame_ui/animation/screen_fit.h"

#include "engine/graphics/camera.h"
#include "engine/graphics/screen.h"

REGISTER_KINDS(QMTransform);

float QM3DSafeArea::LeftRatio()
{
	return Screen::SafeArea().Min().x / Screen::Size().x;
}

float QM3DSafeArea::RightRatio()
{
	return Screen::SafeArea().Max().x / Screen::Size().x;
}

float QM3DSafeArea::BottomRatio()
{
	return Screen::SafeArea().Min().y / Screen::Size().y;
}

float QM3DSafeArea::TopRatio()
{
	return Screen::SafeArea().Max().y / Screen::Size().y;
}

void QMTransform::ForceUpdate()
{
	using namespace QM3DSafeArea;
	const Camera* camera = Camera::Main();
	if (!camera)
		return;
	// With a left edge at 0.05, an anchor x of 0 becomes 0.05.
	const Vector3 anchor = camera->ViewportToWorldPoint({std::max(LeftRatio(), std::min(RightRatio(), cameraAnchor.x)),
		std::max(BottomRatio(), std::min(TopRatio(), cameraAnchor.y)), cameraPosition.z});
	Object().SetWorldPosition(anchor + camera->Object().WorldRotation() * WithZ(cameraPosition.XY()));
}
