/*
 * Draws the light under one group of Plimps by setting sprites on the points of a spline, and
 * reads anchor positions and paths from the same spline. Members come in through AddPlimp, and
 * leave at once through TryRemovePlimp or after a wait through PrepareToRemovePlimp. The update
 * ends that wait and hands the leavers back to the play field. It also redraws when the members'
 * anchors no longer match the stretch drawn last.
 */
#include "ingame_ui/board/delay_group.h"

#include "engine/graphics/strip.h"
#include "ingame_ui/board/board_layout.h"
#include "ingame_ui/board/play_field_ui.h"
#include "ingame_ui/units/plimp.h"

REGISTER_KINDS(PlimpGroupingController);

namespace {

constexpr int kSegmentsBetweenAnchors = 3;
constexpr float kRegroupSeconds = 0.2f;
constexpr float kBounceSeconds = 0.5f;

// The sprites of the strip. A point says which the segment that starts at it shows.
enum Piece { kBody, kFrontEnd, kBackEnd, kNothing };

} // namespace

FIELDS_OF(PlimpGroupingController, Component, controller, boingCurve, animator, animations)

int PlimpGroupingController::PointOf(int anchor) const
{
	// Higher anchors lie at lower indices: with 26 points, anchor 0 is point 24 and anchor 7 is
	// point 3.
	return int(controller->spline.points.size()) - kSegmentsBetweenAnchors * anchor - 2;
}

std::vector<Vector3> PlimpGroupingController::GetPlimpAnchorLocations() const
{
	std::vector<Vector3> anchors;
	for (int anchor = 0; anchor < kPlimpAnchorCount; ++anchor)
		anchors.push_back(controller->Object().ToWorld(controller->spline.points.at(PointOf(anchor)).position));
	return anchors;
}

SplineClone PlimpGroupingController::BuildPlimpPath(int startingBoardIndex, int endingBoardIndex) const
{
	const Affine toWorld = controller->Object().LocalToWorld();
	const int first = PointOf(startingBoardIndex), last = PointOf(endingBoardIndex);
	const int step = first < last ? 1 : -1;
	SplineClone path;
	for (int index = first; index != last + step; index += step) {
		Spline::Point point = controller->spline.points.at(index);
		// Walked backwards, a point is entered from its right side, so its tangents change places.
		if (step < 0)
			std::swap(point.leftTangent, point.rightTangent);
		path.points.push_back({.position = toWorld.Point(point.position),
			.leftTangent = toWorld.Direction(point.leftTangent),
			.rightTangent = toWorld.Direction(point.rightTangent)});
	}
	return path;
}

void PlimpGroupingController::Mirror()
{
	controller->Object().localScale.x *= -1;
}

void PlimpGroupingController::AddPlimp(Plimp& plimp)
{
	// The unit is left without a group, so a mobile one is offered again by the play field's next
	// update.
	if (!plimpsToRemove.empty())
		return;
	plimps.emplace_back(plimp);
	plimp.groupingController = this;
	if (!delayValue) {
		delayValue = std::max(plimp.GetInt(VariableId::CurrentDelay), 0);
		if (*delayValue < std::ssize(animations))
			animator->SetController(animations[*delayValue]);
	}
	Build();
}

void PlimpGroupingController::PrepareToRemovePlimp(Plimp& plimp)
{
	// The play field asks again each frame while the delay does not fit. Without this check the
	// timer would sink every time and never run out.
	if (std::ranges::count(plimpsToRemove, &plimp, &Ref<Plimp>::Get) > 0)
		return;
	plimpsToRemove.emplace_back(plimp);
	// Each further leaver puts off the regrouping by another 0.2 seconds, for all that wait.
	moveGroupTimer -= kRegroupSeconds;
}

bool PlimpGroupingController::TryRemovePlimp(Plimp& plimp)
{
	if (std::erase(plimps, &plimp) == 0)
		return false;
	std::erase(plimpsToRemove, &plimp);
	plimp.groupingController = nullptr;
	// Sets the timer to its end, so that members still waiting leave at the next update.
	moveGroupTimer = kRegroupSeconds;
	Build();
	return true;
}

void PlimpGroupingController::OnUpdate()
{
	if (!plimpsToRemove.empty() && (moveGroupTimer += Clock::DeltaTime()) >= kRegroupSeconds)
		Regroup();
	if (MembersStretch() != drawn)
		Build();
	if (boingTime > 0)
		Bounce();
}

void PlimpGroupingController::Regroup()
{
	PlayFieldUI* playField = Object().FindAbove<PlayFieldUI>();
	// The list is emptied first, because AddPlimp refuses newcomers while it holds anyone.
	for (Plimp* plimp : std::exchange(plimpsToRemove, {})) {
		std::erase(plimps, plimp);
		if (plimp && playField)
			playField->ChangePlimpGroup(*plimp);
	}
}

PlimpGroupingController::Stretch PlimpGroupingController::MembersStretch() const
{
	Stretch stretch;
	for (const Plimp* plimp : plimps) {
		// One that has left the track leaves no light behind.
		if (!plimp || plimp->attacking || plimp->killed)
			continue;
		const int anchor = plimp->boardIndex;
		stretch =
			stretch ? std::pair(std::min(stretch->first, anchor), std::max(stretch->second, anchor)) : std::pair(anchor, anchor);
	}
	return stretch;
}

void PlimpGroupingController::Build()
{
	std::vector<Spline::Point>& points = controller->spline.points;
	for (Spline::Point& point : points)
		point.spriteIndex = kNothing;
	drawn = MembersStretch();
	if (!drawn)
		return;

	// With 26 points and members on anchors 1 to 2, front is 21 and back is 18: the front end goes
	// on 21, the body on 18 to 20 and the back end on 17. A single member gets the two ends and no
	// body.
	const int front = PointOf(drawn->first), back = PointOf(drawn->second);
	points.at(front).spriteIndex = kFrontEnd;
	points.at(back - 1).spriteIndex = kBackEnd;
	for (int index = back; index < front; ++index)
		points[index].spriteIndex = kBody;
	// A bounce that is under way runs on instead of starting over.
	if (boingTime <= 0)
		boingTime = kBounceSeconds;
}

void PlimpGroupingController::Bounce()
{
	boingTime -= Clock::DeltaTime();
	const float height = boingCurve.Evaluate(1 - boingTime / kBounceSeconds);
	for (Spline::Point& point : controller->spline.points)
		point.height = height;
}
