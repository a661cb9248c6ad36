#pragma once

#include "engine/animation/animator.h"
#include "ingame_ui/board/track_path.h"
#include "ingame_ui/screen/in_game_ui.h"

class Strip;

// Lights up the stretch of the track on which the Plimps of one delay stand. Every group has its own copy of the track,
// on which three segments lie between two anchors, and anchor 0 is the last point but one.
class PlimpGroupingController : public Component {
public:
	using Plimp = InGameUI::Plimp;

	// Both in the world.
	std::vector<Vector3> GetPlimpAnchorLocations() const;
	SplineClone BuildPlimpPath(int startingBoardIndex, int endingBoardIndex) const;

	// Turns the track into its mirror image, for the far side.
	void Mirror();

	// A group takes the delay of its first member, and keeps it for good.
	bool CanAddToGroup(int plimpDelayValue) const { return !delayValue || delayValue == std::max(plimpDelayValue, 0); }
	bool IsEmpty() const { return plimps.empty(); }

	// Ignored while members wait to leave.
	void AddPlimp(Plimp& plimp);

	// Lets it go after a moment, together with those that follow it, and has the play field group it anew.
	void PrepareToRemovePlimp(Plimp& plimp);

	// At once and for good. False when it is no member.
	bool TryRemovePlimp(Plimp& plimp);

	Ref<Strip> controller;

	// The width of the stretch over a bounce.
	Curve boingCurve;

	// The look of each delay.
	Ref<Animator> animator;
	std::vector<AnimatorController> animations;

	FieldView Fields() const override;

protected:
	void OnCreate() override { Build(); }
	void OnUpdate() override;

private:
	// The lowest and the highest anchor of the members.
	using Stretch = std::optional<std::pair<int, int>>;

	int PointOf(int anchor) const;
	Stretch MembersStretch() const;
	void Regroup();
	void Build();
	void Bounce();

	std::optional<int> delayValue;
	std::vector<Ref<Plimp>> plimps;
	std::vector<Ref<Plimp>> plimpsToRemove;
	Stretch drawn;
	float moveGroupTimer = 0;
	float boingTime = 0;
};
