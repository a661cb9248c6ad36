/*
 * Answers questions about the pointer by passing them to the engine, and keeps the set of locked
 * actions. That set and the pointing device are shared by all callers and return to their first
 * values on a global reset.
 */
#include "ingame_ui/input/input_controller.h"

#include "engine/core/global_state.h"
#include "engine/graphics/screen.h"
#include "engine/input/pointer.h"

namespace InputController {
namespace {

// In heights of the screen.
constexpr float kTouchShift = 0.04f;

InputLockType activeLock = {};
PointingDevice pointingDevice = PointingDevice::Mouse;

const GlobalState reset([] {
	activeLock = {};
	pointingDevice = PointingDevice::Mouse;
});

} // namespace

void SetPointingDevice(PointingDevice device)
{
	pointingDevice = device;
}

Vector2 GetInputPosition(bool shiftUpOnDevice)
{
	Vector2 position = Input::PointerPosition();
	// On a screen 1000 pixels high, a finger aims 40 pixels above its touch.
	if (shiftUpOnDevice && pointingDevice == PointingDevice::Touch)
		position.y += kTouchShift * Screen::Size().y;
	return position;
}

Vector2 GetInputPositionNormalized(bool shiftUpOnDevice)
{
	const Vector2 position = GetInputPosition(shiftUpOnDevice);
	return {position.x / Screen::Size().x, position.y / Screen::Size().y};
}

Vector2 GetInputDelta()
{
	return Input::PointerDelta();
}

bool IsInputDown()
{
	return Input::IsDown();
}

bool IsInputDownThisFrame()
{
	return Input::WasPressed();
}

bool IsInputReleasedThisFrame()
{
	return Input::WasReleased();
}

std::vector<SceneObject*> GetEventSystemRaycastResults()
{
	return Pointer::InterfaceHits(GetInputPosition(false));
}

bool IsPointerOverUIElement(int layerToCheck)
{
	return std::ranges::any_of(
		GetEventSystemRaycastResults(), [&](const SceneObject* hit) { return hit->layer == layerToCheck; });
}

bool IsInputLocked(InputLockType actions)
{
	// Adding locked bits changes nothing. With 34 locked, 32 passes, but 6 gives 38 and fails.
	return (activeLock | actions) == activeLock;
}

void AddInputLock(InputLockType actions)
{
	// Earlier locks stay, whereas SetInputLock drops those it does not name.
	activeLock = activeLock | actions;
}

void SetInputLock(InputLockType actions)
{
	activeLock = actions;
}

} // namespace InputController
