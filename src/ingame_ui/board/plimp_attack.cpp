// A Plimp's way to the opposing hero: slowly while the monkeys defend, and then at full speed.

#include "data/art.h"
#include "ingame_ui/animation/variable_switches.h"
#include "ingame_ui/board/travel.h"
#include "ingame_ui/units/hero_ui.h"
#include "ingame_ui/units/plimp.h"

namespace {

constexpr float kStagingSpeed = 0.25f;
constexpr float kStagingProgress = 0.8f;

// Enough to fly over the numbers of those who stay behind.
constexpr int kRaisedQueues = 101;

} // namespace

Task<> InGameUI::Plimp::TransitionToStaging(HeroUI* hero)
{
	attacking = true;
	currentTravelOffset = 0;
	startingPosition = Object().WorldPosition();
	Trigger("StartAttack");
	for (DrawGroup* group : Object().FindAllBelow<DrawGroup>())
		group->queue += kRaisedQueues;

	// Beside the hero its losses would be read as his.
	for (VariableChangeAmount* amounts : Object().FindAllBelow<VariableChangeAmount>(Search::IncludeInactive))
		amounts->StayBehind();
	return TravelTowards(hero, kStagingSpeed, kStagingProgress);
}

Task<> InGameUI::Plimp::TransitionToTarget(HeroUI* hero, float haste)
{
	return TravelTowards(hero, haste, 1);
}

Task<> InGameUI::Plimp::TravelTowards(HeroUI* hero, float speed, float endPoint)
{
	if (!hero)
		co_return;
	const Vector3 destination = hero->GetPosition("CenterMarker");
	const TravelTranslations translations(Object(), Search::IncludeInactive);
	const Curve& curve = artData->travelSpeedCurve;

	// A curve that never gets as far ends with its last key.
	while (Exists() && curve.Evaluate(currentTravelOffset) < endPoint && currentTravelOffset < curve.Duration()) {
		currentTravelOffset += Clock::DeltaTime() * speed;
		translations.Move(Object(), startingPosition, destination, Clamp01(curve.Evaluate(currentTravelOffset)));
		co_await NextFrame();
	}
}
