/*
 * Queues what the window or a script reports as functions, and runs them in order inside
 * Input::Update. They change the shared state of buttons, keys and position, and tell the pointer
 * router or the handler that has the keyboard focus. The questions asked of Input read that state
 * alone, so their answers hold until the next update.
 */
#include "engine/input/input.h"

#include "engine/core/frame_loop.h"
#include "engine/core/global_state.h"
#include "engine/input/focus.h"
#include "engine/input/pointer_router.h"

#include <bitset>
#include <utility>

namespace {

// The keys, or the pointer's buttons.
template <class Id>
struct Switches {
	// False when it stood so already.
	bool Set(Id id, bool value)
	{
		const auto index = static_cast<size_t>(id);
		// A repeat ends here, so a held key does not count as pressed again.
		if (down[index] == value)
			return false;
		down[index] = value;
		(value ? pressed : released).set(index);
		return true;
	}

	void BeginFrame() { pressed = released = {}; }

	std::bitset<256> down;
	std::bitset<256> pressed;
	std::bitset<256> released;
};

struct State {
	std::vector<std::function<void()>> fed;
	PointerRouter router;
	Switches<PointerButton> buttons;
	Switches<Key> keys;
	Vector2 position;
	Vector2 lastFramePosition;
} state;

const GlobalState reset([] { state = {}; });

void Feed(std::function<void()> change)
{
	state.fed.push_back(std::move(change));
}

} // namespace

// Fed press, release, press, the first two run now. The release then stays marked until the next
// BeginFrame, so the second press and all after it go back into the queue.
void Input::Update()
{
	state.buttons.BeginFrame();
	state.keys.BeginFrame();
	// Taken before the queue runs, so the delta spans all moves of the frame: from 10 by way of 12
	// to 15 it is 5.
	state.lastFramePosition = state.position;
	if (Focus::Holder() && !Focus::Holder()->IsRunning())
		FrameLoop::Guarded([] { Focus::Give(nullptr); });

	// What follows after a button was let go waits, so that the pointer stands there for the whole of this frame.
	for (const auto& change : std::exchange(state.fed, {}))
		state.buttons.released.any() ? Feed(change) : FrameLoop::Guarded(change);
	// Objects may have moved under a pointer that rests.
	state.router.RefreshHover();
}

Vector2 Input::PointerPosition()
{
	return state.position;
}

Vector2 Input::PointerDelta()
{
	return state.position - state.lastFramePosition;
}

bool Input::IsPointerThere()
{
	return state.router.IsInWindow();
}

bool Input::IsDown(PointerButton button)
{
	return state.buttons.down[static_cast<size_t>(button)];
}

bool Input::WasPressed(PointerButton button)
{
	return state.buttons.pressed[static_cast<size_t>(button)];
}

bool Input::WasReleased(PointerButton button)
{
	return state.buttons.released[static_cast<size_t>(button)];
}

bool Input::IsDown(Key key)
{
	return state.keys.down[static_cast<size_t>(key)];
}

bool Input::WasPressed(Key key)
{
	return state.keys.pressed[static_cast<size_t>(key)];
}

void InputFeed::MovePointer(Vector2 position)
{
	Feed([position] {
		state.position = position;
		state.router.Move(position);
	});
}

void InputFeed::Press(PointerButton button)
{
	Feed([button] {
		if (state.buttons.Set(button, true))
			state.router.Press(button);
	});
}

void InputFeed::Release(PointerButton button)
{
	Feed([button] {
		// A release that comes after LetGo finds the button up already and goes no further.
		if (state.buttons.Set(button, false))
			state.router.Release(button);
	});
}

void InputFeed::TurnWheel(Vector2 notches)
{
	Feed([notches] { state.router.TurnWheel(notches); });
}

void InputFeed::LeavePointer()
{
	Feed([] { state.router.Leave(); });
}

void InputFeed::LetGo()
{
	Feed([] {
		// This also empties the released set, so WasReleased stays false.
		state.buttons = {};
		state.router.LetGo();
	});
}

void InputFeed::Press(Key key)
{
	Feed([key] {
		// The result is not asked for, because OnKey is meant to hear repeats too.
		state.keys.Set(key, true);
		if (KeyboardHandler* handler = Focus::Handler())
			handler->OnKey(key);
	});
}

void InputFeed::Release(Key key)
{
	Feed([key] { state.keys.Set(key, false); });
}

void InputFeed::Type(std::string text)
{
	Feed([text = std::move(text)] {
		if (KeyboardHandler* handler = Focus::Handler())
			handler->OnText(text);
	});
}

void InputFeed::Compose(std::string text, int caret)
{
	Feed([text = std::move(text), caret] {
		if (KeyboardHandler* handler = Focus::Handler())
			handler->OnComposition(text, caret);
	});
}
