/*
 * Refits cameras when the window changes its shape. The detector compares the size at each update
 * and raises its event, and running setters then recompute a field of view or an orthographic
 * size. Enabling a setter does the same.
 */
#include "spare/components/camera_fit.h"

#include "engine/graphics/camera.h"
#include "ingame_ui/screen/match_screen_services.h"

REGISTER_KINDS(ScreenResizeDetector, RatioFovSetter, RatioSizeSetter);

ScreenRatioType ScreenRatio::ToRatioType() const
{
	if (ratio <= 0)
		return ScreenRatioType::Invalid;
	// The widest test comes first, because 18:9 would pass the 14:9 test too.
	if (IsOrOver18x9())
		return ScreenRatioType::SuperWide;
	return IsOrOver14x9() ? ScreenRatioType::Ratio16_9 : ScreenRatioType::Ratio4_3;
}

void ScreenResizeDetector::OnUpdate()
{
	const PixelSize size = {Screen::Width(), Screen::Height()};
	if (std::exchange(current, size) != size)
		onScreenSizeChanged(size.width, size.height);
}

void RatioSetter::OnCreate()
{
	ScreenResizeDetector* detector = ScreenResizeDetector::Instance();
	if (!detector)
		return;
	Listen(detector->onScreenSizeChanged, [this] {
		if (IsRunning())
			UpdateCamFOV();
	});
}

void RatioFovSetter::UpdateCamFOV()
{
	const ScreenRatio screen(Screen::Width(), Screen::Height());
	// A zero width gives ratio 0 and leaves the camera as it is.
	if (Camera* camera = Object().GetComponent<Camera>(); camera && screen.ratio > 0)
		camera->fieldOfView = screen.IsOrOver14x9() ? ratio16_9 : ratio4_3;
}

void RatioSizeSetter::UpdateCamFOV()
{
	const Curve& curve = MatchScreenServices::Get().UseMobileSettings() ? mobileCurve : pcCurve;
	if (Camera* camera = Object().GetComponent<Camera>())
		camera->orthographicSize = curve.Evaluate(ScreenRatio::GetCurrent());
}
