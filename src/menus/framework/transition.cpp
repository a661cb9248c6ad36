/*
 * Times a change of screens: both tasks end after a set delay, whether or not the animation has
 * finished.
 */
#include "menus/framework/transition.h"

#include "engine/animation/animator.h"

namespace {

Task<> WaitSeconds(float seconds)
{
	// Rounded up, so 0.2504 seconds wait 251 ms, not 250.
	return Delay(std::chrono::ceil<std::chrono::milliseconds>(FromSeconds(seconds)));
}

} // namespace

Task<> Transition::TransitionIn()
{
	return WaitSeconds(transitionInDelay);
}

Task<> Transition::TransitionOut()
{
	if (auto* animator = Object().GetComponent<Animator>())
		animator->SetTrigger("Exit");
	return WaitSeconds(transitionOutDelay);
}

REGISTER_KINDS(Transition);
