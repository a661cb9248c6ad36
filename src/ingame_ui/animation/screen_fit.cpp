#include "ingame_ui/animation/screen_fit.h"

#include "engine/graphics/camera.h"
#include "ingame_ui/screen/match_screen_services.h"

REGISTER_KINDS(ScreenResizeDetector, RatioFovSetter, RatioSizeSetter, QMTransform);

ScreenRatioType ScreenRatio::ToRatioType() const
{
	if (ratio <= 0)
		return ScreenRatioType::Invalid;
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
	if (Camera* camera = Object().GetComponent<Camera>(); camera && screen.ratio > 0)
		camera->fieldOfView = screen.IsOrOver14x9() ? ratio16_9 : ratio4_3;
}

void RatioSizeSetter::UpdateCamFOV()
{
	const Curve& curve = MatchScreenServices::Get().UseMobileSettings() ? mobileCurve : pcCurve;
	if (Camera* camera = Object().GetComponent<Camera>())
		camera->orthographicSize = curve.Evaluate(ScreenRatio::GetCurrent());
}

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
	const Vector3 anchor = camera->ViewportToWorldPoint({std::max(LeftRatio(), std::min(RightRatio(), cameraAnchor.x)),
		std::max(BottomRatio(), std::min(TopRatio(), cameraAnchor.y)), cameraPosition.z});
	Object().SetWorldPosition(anchor + camera->Object().WorldRotation() * WithZ(cameraPosition.XY()));
}
