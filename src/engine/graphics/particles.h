#pragma once

#include "engine/graphics/graphic.h"
#include "engine/graphics/sprite.h"
#include "engine/math/curve.h"

// Sparks, smoke or confetti, born anywhere in the object's rectangle and moving in its plane. It starts anew whenever
// it is enabled. A particle's state follows from its number and its age, so nothing is computed until it is drawn.
class Particles : public Graphic {
public:
	void Draw(Painter& painter, const Rect& rect) override;
	void AfterRead(JsonReader& reader) override;

	// Without one, a soft dot.
	Sprite sprite;
	bool additive = false;

	// So many at the start, and so many in each second of the duration; a duration of zero has no end.
	int burst = 0;
	float rate = 0;
	float duration = 0;

	// Each particle takes a value between the two; in JSON one number serves as both. The size is its width, and the
	// spin is in degrees a second.
	Vector2 life = {1, 1};
	Vector2 size = {10, 10};
	Vector2 speed;
	Vector2 spin;

	// In degrees: the middle of the fan, anticlockwise from the right, and its whole width.
	float direction = 90;
	float spread = 360;

	Vector2 gravity;

	// How quickly the speed at birth dies away: by the factor e in 1 / drag seconds.
	float drag = 0;

	// Over a life, from time 0 to 1. The curves are factors.
	std::optional<Color> endColor;
	Curve sizeOverLife = {{{0, 1}}};
	Curve alphaOverLife = {{{0.5f, 1}, {1, 0}}};

	FIELDS_WITH_BASE(Graphic, sprite, additive, burst, rate, duration, life, size, speed, spin, direction, spread, gravity, drag,
		endColor, sizeOverLife, alphaOverLife)

protected:
	void OnEnable() override;
	void OnUpdate() override;

private:
	struct Particle;

	std::vector<Particle> Living(const Rect& rect) const;
	std::optional<Particle> ParticleAt(int64_t number, float age, const Rect& rect) const;

	double time = 0;
	uint64_t seed = 0;
};
