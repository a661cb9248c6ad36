/*
 * Turns movements, presses and the wheel into calls of the handlers on scene objects. RefreshHover
 * stores the object under the pointer in the shared event, and the search for receivers climbs
 * from there, or from where the press began for a drag. A press keeps its receivers for its
 * button, and a drag keeps its own, until Release or LetGo takes them out and tells them of the
 * end.
 */
#include "engine/input/pointer_router.h"

#include "engine/core/frame_loop.h"
#include "engine/graphics/canvas.h"
#include "engine/graphics/screen.h"
#include "engine/input/focus.h"

#include <utility>

namespace {

using Receivers = std::vector<Ref<Component>>;

constexpr TimeSpan kDoubleClickTime = 400ms;

// In pixels. A press that stays nearer than this to where it began has not moved. On a dense screen a finger trembles over more
// of them.
float DragThreshold()
{
	const Vector2 size = Screen::Size();
	// The smaller ratio decides: twice the usual size both ways gives 16 pixels, twice the width
	// alone still 8.
	return 8 * std::max(std::min(size.x / Screen::kUsualSize.width, size.y / Screen::kUsualSize.height), 1.f);
}

template <class Handler>
Receivers HandlersOn(const SceneObject& object)
{
	Receivers found;
	for (const auto& component : object.Components()) {
		if (component->IsRunning() && dynamic_cast<Handler*>(component.get()))
			found.emplace_back(*component);
	}
	return found;
}

// Those of the nearest object, from this one upwards, that has any which are willing.
template <class Handler>
Receivers NearestHandlers(const SceneObject* object, const std::function<bool(const Handler&)>& willing = {})
{
	// An object whose handlers all refuse is passed over like one that has none.
	for (; object; object = object->Parent()) {
		Receivers found = HandlersOn<Handler>(*object);
		if (willing)
			std::erase_if(found, [&](const Ref<Component>& handler) { return !willing(dynamic_cast<Handler&>(*handler)); });
		if (!found.empty())
			return found;
	}
	return {};
}

template <class Handler>
void Send(const Receivers& receivers, void (Handler::*hook)(const PointerEvent&), const PointerEvent& event)
{
	for (const Ref<Component>& receiver : receivers) {
		// A hook called earlier in this loop may have ended a later receiver. Its Get is then
		// null, the cast keeps it null, and it is skipped.
		if (auto* handler = dynamic_cast<Handler*>(receiver.Get()))
			FrameLoop::Guarded([&] { (handler->*hook)(event); });
	}
}

// The lists given to this hold handlers of one object, so the first that still lives stands for
// all. Null when none is left.
const SceneObject* ObjectOf(const Receivers& receivers)
{
	const auto living = std::ranges::find_if(receivers, &Ref<Component>::Get);
	return living == receivers.end() ? nullptr : &(*living)->Object();
}

Receivers Without(Receivers receivers, const Receivers& others)
{
	std::erase_if(receivers, [&](Component* receiver) { return std::ranges::count(others, receiver, &Ref<Component>::Get) > 0; });
	return receivers;
}

} // namespace

void PointerRouter::Move(Vector2 position)
{
	state.delta = position - std::exchange(state.position, position);
	inWindow = true;
	RefreshHover();
	// BeginDrag sets dragging even when nobody takes the drag, so it is tried once for each press.
	// A drag that begins here gets its first OnDrag in the same call.
	if (state.held && !state.dragging && Distance(position, state.pressPosition) >= DragThreshold())
		BeginDrag();
	Send(dragged, &DragHandler::OnDrag, state);
	// Events that come without a movement carry no delta.
	state.delta = {};
}

void PointerRouter::Leave()
{
	inWindow = false;
	RefreshHover();
}

void PointerRouter::RefreshHover()
{
	state.hit = inWindow ? Pointer::ObjectAt(state.position) : nullptr;
	Receivers now;
	for (const SceneObject* object = state.hit; object; object = object->Parent())
		std::ranges::move(HandlersOn<HoverHandler>(*object), std::back_inserter(now));

	// Inner objects are left first and entered last.
	const Receivers before = std::exchange(hovered, now);
	// Only the difference is told. Between two children of one parent, the parent's handlers hear
	// nothing.
	Send(Without(before, now), &HoverHandler::OnPointerExit, state);
	std::ranges::reverse(now);
	Send(Without(now, before), &HoverHandler::OnPointerEnter, state);
}

void PointerRouter::Press(PointerButton button)
{
	RefreshHover();
	if (button == PointerButton::Left) {
		// Has to come before pressPosition is overwritten, since it measures from the previous
		// press.
		CountClick();
		state.held = true;
		state.pressPosition = state.position;
		pressHit = state.hit;
		if (Focus::Holder() && !(state.hit && state.hit->IsWithin(Focus::Holder()->Object())))
			FrameLoop::Guarded([] { Focus::Give(nullptr); });
		// A caught press leaves no receivers for the button, so neither a release nor a click
		// follows from it.
		if (CatchWhatGlides())
			return;
	}
	Hold& hold = pressed[static_cast<size_t>(button)];
	hold = {.receivers = NearestHandlers<PressHandler>(state.hit), .position = state.position};
	// Kept in the object's own space, so that HasSlidAway can find where the spot has moved to.
	if (const SceneObject* object = ObjectOf(hold.receivers))
		hold.spot = object->ToLocal(WithZ(state.position));
	Send(hold.receivers, &PressHandler::OnPointerDown, EventFor(button));
}

// From under a pointer that rests, such as a card of a page that is still turning. A press has to reach its spot where that is
// now: nobody means to press what a popup covers meanwhile.
bool PointerRouter::HasSlidAway(const Hold& hold) const
{
	const SceneObject* object = ObjectOf(hold.receivers);
	// Holds only for objects on a canvas, and only while the pointer itself has stayed put.
	if (!object || !object->FindAbove<Canvas>() || Distance(state.position, hold.position) >= DragThreshold())
		return false;
	const SceneObject* there = Pointer::ObjectAt(object->ToWorld(hold.spot).XY());
	return ObjectOf(NearestHandlers<PressHandler>(there)) == object;
}

void PointerRouter::CountClick()
{
	const TimeSpan sinceLast = Clock::RealTimeSpan() - std::exchange(lastPressTime, Clock::RealTimeSpan());
	// Each press is measured from the one before: at 0, 300 and 600 ms on one spot they count 1,
	// 2, 3.
	const bool repeated = sinceLast <= kDoubleClickTime && Distance(state.position, state.pressPosition) < DragThreshold();
	state.clickCount = repeated ? state.clickCount + 1 : 1;
	const Receivers before = std::exchange(lastPressed, NearestHandlers<PressHandler>(state.hit));
	state.clicksHere = repeated && ObjectOf(before) == ObjectOf(lastPressed) ? state.clicksHere + 1 : 1;
}

bool PointerRouter::CatchWhatGlides()
{
	dragged = NearestHandlers<DragHandler>(pressHit, [&](const DragHandler& handler) { return handler.CatchesPress(state); });
	if (dragged.empty())
		return false;
	// Set at once, so that Move does not begin a second drag.
	state.dragging = true;
	// A quick press after this one then counts as 1, not as a double click.
	state.clickCount = state.clicksHere = 0;
	Send(dragged, &DragHandler::OnDragBegin, state);
	return true;
}

void PointerRouter::BeginDrag()
{
	state.dragging = true;
	// Searches from where the press began, as the pointer may be over something else by now.
	dragged = NearestHandlers<DragHandler>(pressHit, [&](const DragHandler& handler) { return handler.WantsDrag(state); });

	// A list that starts to scroll takes the press away from the button in it.
	Receivers& receivers = pressed[static_cast<size_t>(PointerButton::Left)].receivers;
	// When the same object has both, it keeps the press and can still be clicked after the drag.
	// Otherwise the emptied list means that Release sends no click.
	if (!dragged.empty() && ObjectOf(dragged) != ObjectOf(receivers))
		Send(std::exchange(receivers, {}), &PressHandler::OnPointerUp, state);
	Send(dragged, &DragHandler::OnDragBegin, state);
}

void PointerRouter::Release(PointerButton button)
{
	RefreshHover();
	const bool left = button == PointerButton::Left;
	if (left)
		state.held = false;

	const Hold hold = std::exchange(pressed[static_cast<size_t>(button)], {});
	// Asked before OnPointerUp, whose handlers may move or close things.
	const bool slidAway = HasSlidAway(hold);
	Send(hold.receivers, &PressHandler::OnPointerUp, EventFor(button));
	const Receivers under = slidAway ? hold.receivers : NearestHandlers<PressHandler>(state.hit);
	// When neither side has an object, both are null and equal, but Send then finds nobody to
	// call.
	if (button != PointerButton::Middle && ObjectOf(under) == ObjectOf(hold.receivers))
		Send(under, left ? &PressHandler::OnClick : &PressHandler::OnRightClick, EventFor(button));

	if (left) {
		// The end of the drag comes after the click, and dragging is still true in both, so a
		// handler of either can tell that there was a drag.
		Send(std::exchange(dragged, {}), &DragHandler::OnDragEnd, state);
		state.dragging = false;
	}
}

void PointerRouter::LetGo()
{
	// Goes first, so that the events below carry no hit. No click is sent for any button.
	Leave();
	state.held = false;
	for (size_t button = 0; button < pressed.size(); ++button)
		Send(std::exchange(pressed[button], {}).receivers, &PressHandler::OnPointerUp, EventFor(PointerButton(button)));
	Send(std::exchange(dragged, {}), &DragHandler::OnDragEnd, state);
	state.dragging = false;
}

void PointerRouter::TurnWheel(Vector2 notches)
{
	// A touchpad's comes without a movement, also after a finger has left the screen.
	inWindow = true;
	RefreshHover();
	// The wheel is set on a copy, so that later events do not carry it.
	PointerEvent event = state;
	event.wheel = notches;
	Send(NearestHandlers<WheelHandler>(state.hit), &WheelHandler::OnWheel, event);
}

PointerEvent PointerRouter::EventFor(PointerButton button) const
{
	PointerEvent event = state;
	event.button = button;
	return event;
}
