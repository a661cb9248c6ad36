/*
 * Answers an entered state by drawing a weighted variation and setting it on its animator, or on
 * those below as well.
 */
#include "ingame_ui/animation/state_behaviours.h"

#include "common/random/weighted_chance.h"

using Garvelle::RandomStateBehaviour;
REGISTER_KINDS(RandomStateBehaviour);

namespace {

constexpr std::string_view kStateEntered = "StateEntered";

} // namespace

void RandomStateBehaviour::OnAnimationEvent(const AnimationEvent& event)
{
	const WeightedState* chosen =
		event.name == kStateEntered ? WeightedChance::ChooseParam(GlobalRandom(), probabilities) : nullptr;
	if (!chosen)
		return;

	const int state = defaultCounter > 0 ? 0 : chosen->state;
	// With minDefaultPlays at 2, a drawn 3 is followed by two plays of 0, whatever is drawn,
	// before a draw counts again.
	defaultCounter = state != 0 ? minDefaultPlays : std::max(0, defaultCounter - 1);
	for (Animator* each : affectChildren ? animator->Object().FindAllBelow<Animator>() : std::vector{animator.Get()})
		each->SetInt(paramName, state);
}
