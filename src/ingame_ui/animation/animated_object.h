#pragma once

// The bases of everything on the match screen that moves or lights up.

#include "engine/math/color.h"
#include "ingame_ui/animation/animator_wrapper.h"

class ViewVariables;
struct AnimationObject;

// Lets one parameter reach every animator of a view that is made of several parts. Without an animator of its own it
// does nothing, and neither do its children.
class AnimatedObject : public Component {
public:
	// A trigger also fires under its name with "_1" up to this number, so that several layers can each answer it.
	static constexpr int LayerCount = 5;

	// Takes the animator of its own object when the template names none.
	virtual void Init();

	void SetBool(std::string_view paramName, bool value);
	void SetInt(std::string_view paramName, int value);
	void SetFloat(std::string_view paramName, float value);
	void Trigger(std::string_view paramName);

	// Sets the cue's parameter, then waits for as long as the cue lasts. A cue that passes on a variable needs the
	// variables. No cue takes no time.
	Task<> PlayCue(const AnimationObject* cue, const ViewVariables* variables = nullptr);

	void AddAnimatedChild(AnimatedObject& child) { childAnimators.push_back(child); }

	Ref<Animator> animator;
	std::vector<Ref<Animator>> extraAnimators;

	FIELDS(Optional(animator), Optional(extraAnimators))

private:
	void ForEachAnimator(const std::function<void(Animator&)>& action) const;

	std::vector<Ref<AnimatedObject>> childAnimators;
};

// A part of a view that follows the view's highlight.
class TargetableModifier : public Component {
public:
	virtual void SetTargetable() = 0;
	virtual void ClearTargetable() = 0;
};

// A view that lights up while it is a legal target. How it does so is up to its template.
class HighlightableObject : public AnimatedObject {
public:
	// Also gathers the targetable modifiers below it.
	void Init() override;

	virtual void SetHighlight();
	virtual void ResetHighlight();
	bool IsHighlighted() const { return highlighted; }

	// Whether the player is aiming at it, or has picked it. The animator hears of it as the bool "Aimed".
	void SetSelected() { SetBool("Aimed", true); }
	void ResetSelected() { SetBool("Aimed", false); }

protected:
	// For parts that do not lie below the view.
	void AddTargetableModifiers(const SceneObject& root);

private:
	std::vector<Ref<TargetableModifier>> targetableModifiers;
	bool highlighted = false;
};
