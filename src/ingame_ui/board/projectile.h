#pragma once

#include "ingame_ui/board/travel.h"

class Target;
struct ProjectileArtData;

// Flies from one object of the board to another, and destroys itself on arrival.
class Projectile : public Component {
public:
	void Init(const ProjectileArtData& art);
	virtual void SetFrom(Target& /*from*/) {}
	void FlyAtLeast(float timesAsFast) { speed = std::max(speed, timesAsFast); }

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
