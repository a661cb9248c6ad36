#pragma once

// The part that needs vectors is in "spare/tools/geometry.h".
namespace MathHelpers {

constexpr float TauF32 = 6.2831855f;

// Unlike std::clamp, it takes bounds in the wrong order: values below min give min, all others max.
template <class T>
constexpr T Clamp(T val, T min, T max)
{
	if (val < min)
		return min;
	return val > max ? max : val;
}

// Steps through 0 to max - 1. A step past one end lands on the other, however long it is.
constexpr int Wrap(int val, int move, int max)
{
	const int target = val + move;
	if (target < 0)
		return max - 1;
	return target < max ? target : 0;
}

constexpr float RemapRangeUnclamped(float value, float inMin, float inMax, float outMin, float outMax)
{
	const float t = (value - inMin) / (inMax - inMin);
	return t * outMax + (1 - t) * outMin;
}

constexpr float RemapRange01(float value, float inMin, float inMax)
{
	return Clamp((value - inMin) / (inMax - inMin), 0.0f, 1.0f);
}

constexpr float RemapRange(float value, float inMin, float inMax, float outMin, float outMax)
{
	return RemapRangeUnclamped(RemapRange01(value, inMin, inMax), 0, 1, outMin, outMax);
}

constexpr float Reciprocal(float value)
{
	return 1 / value;
}

constexpr float SafeReciprocalOrZero(float numer, float denom)
{
	return denom == 0 ? 0 : numer / denom;
}

constexpr bool Approximately(double a, double b, double tolerance = 1e-9)
{
	return a - b < tolerance && b - a < tolerance;
}

} // namespace MathHelpers
