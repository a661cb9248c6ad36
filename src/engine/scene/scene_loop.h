#pragma once

#include "engine/core/frame_loop.h"

// The frame of a program with scenes.
namespace SceneLoop {

// One frame: input, the tasks that waited, starts, updates, late updates, drawing, the end of the frame.
// Then the memory of what was destroyed is given back.
void Step(
	TimeSpan frameTime = FrameLoop::kUsualFrame, const std::function<void()>& input = {}, const std::function<void()>& draw = {});

// Tell the components what happens to the application.
void NotifyFocus(bool focused);
void NotifyPause(bool paused);
void NotifyLowMemory();

// What NotifyFocus said last, which a component on a hidden object has not heard. True at first.
bool HasFocus();

// OnApplicationQuit, after which every object is destroyed.
void Quit();

} // namespace SceneLoop
