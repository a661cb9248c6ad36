#pragma once

#include "engine/core/enum.h"
#include "engine/math/vector.h"

NAMED_ENUM(PointerButton, uint8_t, Left, Right, Middle);

// Shift, Control and Alt stand for both keys of their name.
NAMED_ENUM(Key, uint8_t, None, Escape, Enter, KeypadEnter, Tab, Space, Backspace, Delete, Left, Right, Up, Down, Home, End,
	PageUp, PageDown, Shift, Control, Alt, A, B, C, D, E, F, G, H, I, J, K, L, M, N, O, P, Q, R, S, T, U, V, W, X, Y, Z, F1, F2,
	F3, F4, F5, F6, F7, F8, F9, F10, F11, F12);

// The pointer and the keys, as they stand for the whole of this frame. Positions are in pixels from the
// window's bottom left corner.
namespace Input {

Vector2 PointerPosition();
Vector2 PointerDelta();

// Not while the mouse is outside of the window, nor after a finger has left the screen.
bool IsPointerThere();

// "Was" means in this frame. A quick tap is pressed and released in the same one.
bool IsDown(PointerButton button = PointerButton::Left);
bool WasPressed(PointerButton button = PointerButton::Left);
bool WasReleased(PointerButton button = PointerButton::Left);
bool IsDown(Key key);
bool WasPressed(Key key);

// Takes in what was fed since the last frame and sends it to the objects. The first step of every frame.
void Update();

} // namespace Input

// What the window or a script reports. It takes effect, in order, at the next Input::Update; what follows after a button was let
// go, at the one after.
namespace InputFeed {

void MovePointer(Vector2 position);
void Press(PointerButton button = PointerButton::Left);
void Release(PointerButton button = PointerButton::Left);
void TurnWheel(Vector2 notches);

// The pointer left the window, or the finger the screen: nothing is hovered until it moves again.
void LeavePointer();

// The window is gone, and what becomes of the buttons now stays unknown: nothing is held any more, and nothing counts as clicked.
void LetGo();

// Pressing a key that is down already is a repeat, which only the keyboard focus hears.
void Press(Key key);
void Release(Key key);
void Type(std::string text);

// An empty text ends it.
void Compose(std::string text, int caret);

} // namespace InputFeed
