#pragma once

#include "engine/core/clock.h"
#include "engine/math/vector.h"

#include <cstdint>
#include <vector>

class SceneObject;

// Where the match screen reads the pointer, and the one set of the player's actions that are locked. The left mouse
// button stands for a finger. Positions are in pixels from the window's bottom left corner.
namespace InputController {

// The rules send these numbers. Nothing tests None: it is what a writer says to lock nothing.
enum class InputLockType : int32_t {
	None = 1,
	PlayCard = 2,
	HoverCard = 4,
	AttackWithMonkey = 8,
	UseHeroPower = 16,
	EndTurn = 32,
	InGameUI = 64,
	UseConsumable = 128,
	All = 255,
};

constexpr InputLockType operator|(InputLockType a, InputLockType b)
{
	return static_cast<InputLockType>(static_cast<int32_t>(a) | static_cast<int32_t>(b));
}

// A finger hides what it touches, so aiming with one looks a little above it. A mouse, as at first, points exactly.
enum class PointingDevice { Mouse, Touch };
void SetPointingDevice(PointingDevice device);

Vector2 GetInputPosition(bool shiftUpOnDevice);

// From 0 to 1 across the screen.
Vector2 GetInputPositionNormalized(bool shiftUpOnDevice);
Vector2 GetInputDelta();

// Whoever presses again so soon after the last time has double-clicked, and wants it once.
inline bool IsDoubledClick(TimeSpan last)
{
	return Clock::RealTimeSpan() - last < 400ms;
}

bool IsInputDown();
bool IsInputDownThisFrame();
bool IsInputReleasedThisFrame();

// The interface objects under the pointer, foremost first.
std::vector<SceneObject*> GetEventSystemRaycastResults();
bool IsPointerOverUIElement(int layerToCheck);

// Whether all of these are locked.
bool IsInputLocked(InputLockType actions);
void AddInputLock(InputLockType actions);
void SetInputLock(InputLockType actions);

} // namespace InputController

using InputController::InputLockType;
