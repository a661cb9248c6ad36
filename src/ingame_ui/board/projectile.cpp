/*
 * Moves a projectile frame by frame to its target's marker and then destroys it; Init must come
 * first, since marker and times are read from the art it stores.
 */
#include "ingame_ui/board/projectile.h"

#include "data/art.h"
#include "ingame_ui/units/target.h"

REGISTER_KINDS(Projectile);

void Projectile::Init(const ProjectileArtData& art)
{
	artData = &art;
	translations = TravelTranslations(Object(), Search::ActiveOnly);
}

std::string Projectile::GetEjectMarker() const
{
	return artData->projectileEjectMarker;
}

float Projectile::GetProjectileTravelTime() const
{
	return artData->projectileTravelTime / speed;
}

float Projectile::GetProjectileDelayTime() const
{
	return artData->projectileDelayTime / speed;
}

Task<> Projectile::TravelToTarget(Ref<Target> target, std::string targetMarker, float timeToTake)
{
	const Vector3 start = Object().WorldPosition();
	Vector3 end;
	for (float timer = 0; timer < timeToTake && Exists();) {
		timer += Clock::DeltaTime();
		if (target)
			end = target->GetPosition(targetMarker);
		// The last frame can overshoot, say 0.52 of 0.5 seconds, so progress is held at 1.
		translations.MoveAndTurn(Object(), start, end, Clamp01(timer / timeToTake));
		co_await NextFrame();
	}
	if (Exists())
		Object().Destroy();
}
