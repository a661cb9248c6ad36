/*
 * Scrolls by writing the content's local position, and lets a bar show and set the same place.
 * Pointer and wheel leave a velocity or a destination behind, and the late update takes one path a
 * frame: it measures the speed of a drag, glides to the destination, or coasts and springs back. A
 * drag or a direct move clears both first, since a destination left over would pull the content
 * away again. The bar reads the view's normalized position in each frame and writes it back when
 * it is dragged.
 */
#include "engine/ui/scroll_view.h"

#include "engine/ui/canvas_group.h"
#include "engine/ui/layout.h"

#include <utility>

REGISTER_KINDS(ScrollView, ScrollBar);

namespace {

// Rates of exponential decay, per second.
constexpr float kFriction = 3.5f;
constexpr float kSpring = 16;
constexpr float kVelocityMemory = 25;

// How far the content can be pulled beyond an end.
constexpr float kMostOverscroll = 120;

// Below these, in units and units a second, it has come to rest.
constexpr float kRestDistance = 0.1f;
constexpr float kRestSpeed = 5;

// In units a second. Who presses in a slower list means what lies there, as after a tap that slipped and moved the list a little.
constexpr float kCatchSpeed = 100;

// The exponential makes the result independent of the frame rate: two short steps leave as much as
// one of their total length.
float ShareGone(float rate, float seconds)
{
	return 1 - std::exp(-rate * seconds);
}

Vector2 Resisted(Vector2 overscroll)
{
	// Grows ever more slowly towards the limit: a pull of 120 moves the content by 40, one of 240
	// by 60.
	return overscroll * (kMostOverscroll / (overscroll.Length() + 2 * kMostOverscroll));
}

// Lands exactly on the target once it is near, which a mere Lerp would not; Glide relies on it to
// end.
Vector2 Approach(Vector2 from, Vector2 to, float seconds)
{
	return Distance(from, to) < kRestDistance ? to : Lerp(from, to, ShareGone(kSpring, seconds));
}

} // namespace

Rect ScrollView::Travel() const
{
	const Rect view = viewport->LocalRect();
	const Rect own = content->LocalRect();
	const Vector2 anchor = content->rect.AnchorPoint(view);
	// At the low end the upper edges of content and view meet, at the high end the lower ones. A
	// view from 0 to 100 and a content from 0 to 300, anchored at 0, give -200 and 0.
	Vector2 low = view.Max() - own.Max() - anchor;
	Vector2 high = view.Min() - own.Min() - anchor;
	for (const int axis : {0, 1}) {
		// A content that is too small to move stays on the side of its pivot.
		if (low[axis] > high[axis])
			low[axis] = high[axis] = Lerp(high[axis], low[axis], content->rect.pivot[axis]);
	}
	return Rect::Between(low, high);
}

Vector2 ScrollView::Clamped(Vector2 position) const
{
	const Rect travel = Travel();
	const Vector2 inside = {std::clamp(position.x, travel.x, travel.Max().x), std::clamp(position.y, travel.y, travel.Max().y)};
	// An axis that does not scroll keeps its position as it is, even outside the travel.
	return {horizontal ? inside.x : Position().x, vertical ? inside.y : Position().y};
}

Vector2 ScrollView::OnFreeAxes(Vector2 vector) const
{
	return {horizontal ? vector.x : 0, vertical ? vector.y : 0};
}

Vector2 ScrollView::InViewport(Vector2 screenPoint) const
{
	return viewport->ToLocal(WithZ(screenPoint)).XY();
}

void ScrollView::MoveTo(Vector2 position)
{
	content->localPosition = WithZ(position, content->localPosition.z);
}

Vector2 ScrollView::NormalizedPosition() const
{
	const Rect travel = Travel();
	// The content moves against the view: at its lowest position its top right corner shows, which
	// counts as (1, 1).
	return {InverseLerp(travel.Max().x, travel.x, Position().x), 1 - InverseLerp(travel.y, travel.Max().y, Position().y)};
}

Vector2 ScrollView::VisibleShare() const
{
	const Vector2 view = viewport->Size();
	const Vector2 whole = content->Size();
	return {whole.x > view.x ? view.x / whole.x : 1, whole.y > view.y ? view.y / whole.y : 1};
}

void ScrollView::SetNormalizedPosition(Vector2 position)
{
	Layout::Arrange(Object().Root());
	Halt();
	MoveTo(Clamped(Travel().PointAt(Vector2{1, 1} - position)));
}

void ScrollView::ScrollTo(const SceneObject& item)
{
	Layout::Arrange(Object().Root());
	Halt();
	MoveTo(PositionCentring(item));
}

void ScrollView::Reveal(const SceneObject& item)
{
	Layout::Arrange(Object().Root());
	Halt();
	const Rect view = viewport->LocalRect();
	const Vector2 low = viewport->ToLocal(item.ToWorld(WithZ(item.LocalRect().Min()))).XY();
	const Vector2 high = viewport->ToLocal(item.ToWorld(WithZ(item.LocalRect().Max()))).XY();
	Vector2 position = Position();
	// An item from 120 to 150 in a view from 0 to 100 moves the content by -50; one that is in
	// view adds nothing. If it sticks out at both ends, the two parts offset each other.
	for (const int axis : {0, 1})
		position[axis] += std::max(view.Min()[axis] - low[axis], 0.0f) + std::min(view.Max()[axis] - high[axis], 0.0f);
	destination = Clamped(position);
}

Vector2 ScrollView::PositionCentring(const SceneObject& item) const
{
	const Vector2 middle = viewport->ToLocal(item.ToWorld(WithZ(item.LocalRect().Center()))).XY();
	return Clamped(Position() + viewport->LocalRect().Center() - middle);
}

Vector2 ScrollView::SnapPosition(Vector2 near, Vector2 direction) const
{
	std::optional<Vector2> best;
	for (const SceneObject* child : content->Children()) {
		const Vector2 position = PositionCentring(*child);
		// More than one unit ahead, so that a step from a child already in the middle does not
		// find the same child again.
		const bool liesThatWay = direction == Vector2{} || Dot(WithZ(position - near), WithZ(direction.Normalized())) > 1;
		if (child->IsActive() && liesThatWay && (!best || Distance(position, near) < Distance(*best, near)))
			best = position;
	}
	return best.value_or(Clamped(near));
}

void ScrollView::Halt()
{
	velocity = {};
	destination.reset();
}

bool ScrollView::WantsDrag(const PointerEvent& event) const
{
	const Vector2 moved = event.position - event.pressPosition;
	const bool sideways = std::abs(moved.x) > std::abs(moved.y);

	// Where everything fits, it is a click whose hand slipped.
	return CanvasGroup::AllowsInteraction(Object()) && (sideways ? horizontal : vertical) && VisibleShare()[sideways ? 0 : 1] < 1;
}

bool ScrollView::CatchesPress(const PointerEvent& event) const
{
	// The spring's pull is not part of the velocity, so its speed is worked out here: beyond an
	// end by more than 6.25 units, it passes the 100 of kCatchSpeed.
	const float springing = kSpring * Distance(Position(), Clamped(Position()));
	return std::max(velocity.Length(), springing) > kCatchSpeed && !event.hit->FindAbove<ScrollBar>();
}

void ScrollView::OnDragBegin(const PointerEvent& event)
{
	Halt();
	dragging = true;
	// Taken from where the press began, so the way the pointer went before the drag was recognized
	// is made up for.
	grip = Position() - InViewport(event.pressPosition);
	onDragBegin();
}

void ScrollView::OnDrag(const PointerEvent& event)
{
	const Vector2 wanted = InViewport(event.position) + grip;
	const Vector2 allowed = Clamped(wanted);
	MoveTo(allowed + Resisted(OnFreeAxes(wanted - allowed)));
}

void ScrollView::OnDragEnd(const PointerEvent&)
{
	dragging = false;
	if (!inertia)
		velocity = {};
	// A speed that decays at this rate covers speed / kFriction in all, so 700 units a second
	// would end 200 further on. The child nearest to that point is chosen, and the velocity is
	// cleared because the glide replaces it.
	if (snap)
		destination = SnapPosition(Position() + std::exchange(velocity, {}) / kFriction);
	onDragEnd();
}

void ScrollView::OnWheel(const PointerEvent& event)
{
	if (dragging || !CanvasGroup::AllowsInteraction(Object()))
		return;

	// Most wheels turn only one way, which then moves a view that scrolls only sideways.
	const Vector2 notches = vertical ? -event.wheel : Vector2{event.wheel.y - event.wheel.x, 0};
	// Continues from a glide's end rather than from where it has got to, so that quick notches add
	// up.
	const Vector2 from = destination.value_or(Position());
	velocity = {};
	destination = snap ? SnapPosition(from, notches) : Clamped(from + notches * wheelStep);
}

void ScrollView::OnLateUpdate()
{
	const float seconds = Clock::UnscaledDeltaTime();
	if (seconds <= 0)
		return;

	// Averaged over several frames, so that one uneven frame before the release does not decide
	// the throw.
	if (dragging)
		velocity = Lerp(velocity, (Position() - lastPosition) / seconds, ShareGone(kVelocityMemory, seconds));
	else if (destination)
		Glide(seconds);
	else
		Coast(seconds);

	// Compares with the last late update, so moves made by other code in between are reported too.
	// The stored position also serves the next frame's speed.
	if (std::exchange(lastPosition, Position()) != Position())
		onScrolled(NormalizedPosition());
}

void ScrollView::Glide(float seconds)
{
	// The content may have shrunk since the glide began.
	const Vector2 end = Clamped(*destination);
	MoveTo(Approach(Position(), end, seconds));
	if (Position() == end)
		destination.reset();
}

void ScrollView::Coast(float seconds)
{
	// The exact way covered in this time by a speed that decays, not speed times seconds; over all
	// frames it adds up to what OnDragEnd predicts.
	const Vector2 moved = Position() + OnFreeAxes(velocity) * (ShareGone(kFriction, seconds) / kFriction);
	const Vector2 allowed = Clamped(moved);
	// Beyond an end the speed dies at 32 a second instead of 3.5, so that the spring soon wins.
	for (const int axis : {0, 1})
		velocity[axis] *= 1 - ShareGone(moved[axis] == allowed[axis] ? kFriction : 2 * kSpring, seconds);
	if (velocity.Length() < kRestSpeed)
		velocity = {};
	MoveTo(Approach(moved, allowed, seconds));
}

ScrollView& ScrollBar::View() const
{
	return *Ref<ScrollView>(Object().FindAbove<ScrollView>());
}

float ScrollBar::ThumbLength() const
{
	constexpr float kShortest = 0.08f;
	return std::max(View().VisibleShare()[Axis()], kShortest);
}

float ScrollBar::FractionAt(Vector2 screenPoint) const
{
	const Rect bar = Object().LocalRect();
	return InverseLerp(bar.Min()[Axis()], bar.Max()[Axis()], Object().ToLocal(WithZ(screenPoint))[Axis()]);
}

void ScrollBar::OnPointerDown(const PointerEvent& event)
{
	if (event.button != PointerButton::Left)
		return;
	// A press on the thumb keeps its grip. Elsewhere on the bar, the grip becomes half the thumb,
	// whose middle then jumps towards the pointer.
	grip = FractionAt(event.position) - thumb->rect.anchorMin[Axis()];
	if (grip >= 0 && grip <= ThumbLength())
		return;
	grip = ThumbLength() / 2;
	OnDrag(event);
}

void ScrollBar::OnDrag(const PointerEvent& event)
{
	if (!CanvasGroup::AllowsInteraction(Object()))
		return;
	Vector2 position = View().NormalizedPosition();
	// The thumb's lower end has just 1 - length to travel. With a length of 0.25, a pointer at 0.5
	// and a grip of 0.125, this is 0.375 / 0.75, or 0.5; OnLateUpdate does the reverse.
	position[Axis()] = InverseLerp(0, 1 - ThumbLength(), FractionAt(event.position) - grip);
	View().SetNormalizedPosition(position);
}

void ScrollBar::OnLateUpdate()
{
	const float length = ThumbLength();
	thumb->SetActive(length < 1);
	thumb->rect.anchorMin[Axis()] = View().NormalizedPosition()[Axis()] * (1 - length);
	thumb->rect.anchorMax[Axis()] = thumb->rect.anchorMin[Axis()] + length;
}
