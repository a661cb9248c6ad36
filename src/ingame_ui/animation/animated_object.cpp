/*
 * Sends one parameter to a view's animator, its extra ones and, level by level, those of its
 * children. Cues and highlights both go through ForEachAnimator. Init comes first: until it has
 * run, a view whose template names no animator drops whatever it is sent.
 */
#include "ingame_ui/animation/animated_object.h"

#include "data/effects.h"
#include "ingame_ui/animation/task_utils.h"
#include "ingame_ui/animation/view_variables.h"

#include <fmt/format.h>

REGISTER_KINDS(AnimatedObject, HighlightableObject);

void AnimatedObject::Init()
{
	if (!animator)
		animator = Object().GetComponent<Animator>();
}

void AnimatedObject::SetBool(std::string_view paramName, bool value)
{
	ForEachAnimator([&](Animator& each) { each.SetBool(paramName, value); });
}

void AnimatedObject::SetInt(std::string_view paramName, int value)
{
	ForEachAnimator([&](Animator& each) { each.SetInt(paramName, value); });
}

void AnimatedObject::SetFloat(std::string_view paramName, float value)
{
	ForEachAnimator([&](Animator& each) { each.SetFloat(paramName, value); });
}

void AnimatedObject::Trigger(std::string_view paramName)
{
	// "Hit", for example, fires "Hit" and then "Hit_1" to "Hit_5" on each animator.
	ForEachAnimator([&](Animator& each) {
		each.SetTrigger(paramName);
		for (int layer = 1; layer <= LayerCount; ++layer)
			each.SetTrigger(fmt::format("{}_{}", paramName, layer));
	});
}

Task<> AnimatedObject::PlayCue(const AnimationObject* cue, const ViewVariables* variables)
{
	if (!cue)
		return {};

	using enum AnimationObject::ParamType;
	switch (cue->paramType) {
	case Trigger:
		// The class name is needed, as the using enum above makes a bare Trigger mean the
		// enumerator.
		AnimatedObject::Trigger(cue->animationParam);
		break;
	case Boolean:
		SetBool(cue->animationParam, cue->booleanValue);
		break;
	case Float:
		SetFloat(cue->animationParam, cue->floatValue);
		break;
	case Int:
		SetInt(cue->animationParam, cue->intValue);
		break;
	case VariableInt:
		// Without variables nothing is set, but the cue's duration is still waited for.
		if (variables)
			SetInt(cue->animationParam, variables->Get(IdOf(cue->variableValue)));
		break;
	}
	return TaskUtils::DelayBasedOnGameTime(cue->AnimDuration());
}

void AnimatedObject::ForEachAnimator(const std::function<void(Animator&)>& action) const
{
	if (!animator)
		return;

	action(*animator);
	for (Animator* extra : extraAnimators) {
		if (extra)
			action(*extra);
	}
	// Each child checks for its own animator, so one without cuts off only its own branch.
	// Children must not form a ring, or this would never end.
	for (const AnimatedObject* child : childAnimators) {
		if (child)
			child->ForEachAnimator(action);
	}
}

void HighlightableObject::Init()
{
	AnimatedObject::Init();
	highlighted = false;
	// Keeps a second Init from gathering the same modifiers twice. It also drops those added from
	// elsewhere, so parts outside the view have to be added after Init.
	targetableModifiers.clear();
	AddTargetableModifiers(Object());
}

void HighlightableObject::SetHighlight()
{
	if (!Exists())
		return;

	highlighted = true;
	for (TargetableModifier* modifier : targetableModifiers) {
		if (modifier)
			modifier->SetTargetable();
	}
}

void HighlightableObject::ResetHighlight()
{
	if (!Exists())
		return;

	highlighted = false;
	// Losing the highlight ends the aim as well, so "Aimed" can't outlast it.
	ResetSelected();
	for (TargetableModifier* modifier : targetableModifiers) {
		if (modifier)
			modifier->ClearTargetable();
	}
}

void HighlightableObject::AddTargetableModifiers(const SceneObject& root)
{
	for (TargetableModifier* modifier : root.FindAllBelow<TargetableModifier>(Search::IncludeInactive))
		targetableModifiers.push_back(modifier);
}
