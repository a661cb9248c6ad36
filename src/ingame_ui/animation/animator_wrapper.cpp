/*
 * Passes each parameter on to the animator if it still exists. The check is made on every call,
 * and a value set without an animator is dropped, not kept for later.
 */
#include "ingame_ui/animation/animator_wrapper.h"

void AnimatorWrapper::SetBool(std::string_view paramName, bool value) const
{
	if (animator)
		animator->SetBool(paramName, value);
}

void AnimatorWrapper::SetInt(std::string_view paramName, int value) const
{
	if (animator)
		animator->SetInt(paramName, value);
}

void AnimatorWrapper::SetFloat(std::string_view paramName, float value) const
{
	if (animator)
		animator->SetFloat(paramName, value);
}

void AnimatorWrapper::SetTrigger(std::string_view paramName) const
{
	if (animator)
		animator->SetTrigger(paramName);
}
