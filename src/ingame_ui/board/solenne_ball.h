#pragma once

// Shots that fly as a swarm of balls.

#include "ingame_ui/board/projectile.h"

// Swings a ball out to one side, on one of three curves.
class SolenneBallPositionOffset : public TravelTranslation {
public:
	enum class CurveSize { SMALL, MEDIUM, WIDE };

	Curve smallCurve;
	Curve mediumCurve;
	Curve wideCurve;
	bool flip = false;
	CurveSize curveSize = CurveSize::SMALL;

	FIELDS_WITH_BASE(TravelTranslation, smallCurve, mediumCurve, wideCurve)

protected:
	TravelOffsets OffsetsAt(float delta) const override;
	void Apply(const TravelOffsets& offsets) override { Object().localPosition = offsets.position; }
};

// One of several balls. Each leaves from a marker of its own and curves to that side; the more there are, the faster.
class SolenneBallProjectile : public Projectile {
public:
	void SetFrom(Target& from) override;
	std::string GetEjectMarker() const override;
	Task<> TravelToTarget(Ref<Target> target, std::string targetMarker, float timeToTake) override;

	float speedIncreasePerBall = 0;

	FIELDS(speedIncreasePerBall)

private:
	void ChooseCurve();

	Ref<Target> source;
	int projectileIndex = 0;
};
