#pragma once

// Fits what the camera sees to windows of any shape.

#include "common/runtime/component_singleton.h"
#include "engine/graphics/screen.h"
#include "engine/math/curve.h"

enum class ScreenRatioType { Ratio16_10, Ratio16_9, Ratio4_3, SuperWide, Invalid };

// A width divided by a height.
struct ScreenRatio {
	static constexpr float kDefaultVariance = 0.01f;
	static constexpr float kDefaultRatio = 16.f / 9;

	ScreenRatio(int width, int height) : ratio(height == 0 ? kDefaultRatio : float(width) / float(height)) {}

	static float GetCurrent() { return ScreenRatio(Screen::Width(), Screen::Height()).ratio; }

	bool IsEqualOrGreater(float other) const { return ratio - other > -kDefaultVariance; }
	bool IsOrOver14x9() const { return IsEqualOrGreater(14.f / 9); }
	bool IsOrOver18x9() const { return IsEqualOrGreater(2); }

	// 16:10 counts as 16:9.
	ScreenRatioType ToRatioType() const;

	float ratio;
};

// Tells of a new size of the screen, in the frame in which it changed.
class ScreenResizeDetector : public ComponentSingleton<ScreenResizeDetector> {
public:
	Event<int, int> onScreenSizeChanged;

protected:
	void OnUpdate() override;

private:
	PixelSize current = {Screen::Width(), Screen::Height()};
};

// Sets its object's camera when it is enabled, and whenever the screen changes its size.
class RatioSetter : public Component {
public:
	virtual void UpdateCamFOV() = 0;

protected:
	void OnCreate() override;
	void OnEnable() override { UpdateCamFOV(); }
};

// One field of view for narrow screens, and one from 14:9 on.
class RatioFovSetter : public RatioSetter {
public:
	void UpdateCamFOV() override;

	float ratio4_3 = 60;
	float ratio16_9 = 60;

	FIELDS(ratio4_3, ratio16_9)
};

// The orthographic size, from curves over the ratio.
class RatioSizeSetter : public RatioSetter {
public:
	void UpdateCamFOV() override;

	Curve pcCurve;
	Curve mobileCurve;

	FIELDS(pcCurve, mobileCurve)
};
