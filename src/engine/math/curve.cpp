#include "engine/math/curve.h"

namespace {

float Cube(float value)
{
	return value * value * value;
}

float InBack(float t)
{
	constexpr float kOvershoot = 1.7f;
	return t * t * ((kOvershoot + 1) * t - kOvershoot);
}

// A fall and three bounces, each half as long as the one before and a quarter as high.
float OutBounce(float t)
{
	float time = t * 2.75f - 1;
	if (time < 0)
		return (time + 1) * (time + 1);
	float length = 1;
	for (; time > length && length > 0.25f; length /= 2)
		time -= length;
	return 1 - time * (length - time);
}

} // namespace

float Eased(Ease ease, float fraction)
{
	const float t = Clamp01(fraction);
	if (t == 0 || t == 1)
		return t;

	switch (ease) {
	case Ease::Linear:
		break;
	case Ease::In:
		return Cube(t);
	case Ease::Out:
		return 1 - Cube(1 - t);
	case Ease::InOut:
		return t < 0.5f ? 4 * Cube(t) : 1 - 4 * Cube(1 - t);
	case Ease::InBack:
		return InBack(t);
	case Ease::OutBack:
		return 1 - InBack(1 - t);
	case Ease::OutElastic:
		return 1 - std::exp2(-10 * t) * std::cos(t * 1200 * kRadiansPerDegree);
	case Ease::OutBounce:
		return OutBounce(t);
	}
	return t;
}

float Curve::Evaluate(float time) const
{
	if (keys.empty())
		return 0;
	const auto next = std::ranges::upper_bound(keys, time, {}, &Key::time);
	if (next == keys.begin())
		return next->value;
	const Key& last = next[-1];
	if (next == keys.end())
		return last.value;

	// The cubic that meets both keys with their slopes.
	const float span = next->time - last.time;
	const float t = (time - last.time) / span;
	const float bend = t * (1 - t) * span * (last.slopeOut * (1 - t) - next->slopeIn * t);
	return Lerp(last.value, next->value, t * t * (3 - 2 * t)) + bend;
}
