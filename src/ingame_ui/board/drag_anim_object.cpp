/*
 * Moves an object to a target over travelTime, using the translations that Init collected
 * beforehand, and then destroys it.
 */
#include "ingame_ui/board/drag_anim_object.h"

#include "ingame_ui/units/target.h"

REGISTER_KINDS(DragAnimObject);

void DragAnimObject::Init()
{
	translations = TravelTranslations(Object(), Search::ActiveOnly);
}

Task<> DragAnimObject::TravelToTarget(Target& target)
{
	const Vector3 start = Object().WorldPosition();
	// Read once, so a target that moves later is not followed.
	const Vector3 destination = target.GetPosition();
	for (float timer = 0; timer < travelTime && Exists();) {
		timer += Clock::DeltaTime();
		translations.MoveAndTurn(Object(), start, destination, Clamp01(timer / travelTime));
		co_await NextFrame();
	}
	if (Exists())
		Object().Destroy();
}
