#pragma once

#include "ingame_ui/board/travel.h"

class Target;
struct ProjectileArtData;

// Flies from one object of the board to another, and destroys itself on arrival.
class Projectile : public Component {
public:
	void Init(const ProjectileArtData& art);
	virtual void SetFrom(Target& /*from*/) {}

	virtual std::string GetEjectMarker() const;

	// In seconds: the flight, and how long the next record waits.
	float GetProjectileTravelTime() const;
	float GetProjectileDelayTime() const;

	// Follows the target's marker, and where the target is gone, its last place. No target is the middle of the board.
	virtual Task<> TravelToTarget(Ref<Target> target, std::string targetMarker, float timeToTake);

protected:
	float speed = 1;

private:
	const ProjectileArtData* artData = nullptr;
	TravelTranslations translations;
};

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
