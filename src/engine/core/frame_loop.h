#pragma once

#include "engine/core/clock.h"

#include <functional>

// Runs what waits for a frame. A program with scenes updates and draws between Begin and End;
// one without them only calls Step. An exception that escapes a callback is logged, and the next runs.
namespace FrameLoop {

constexpr TimeSpan kUsualFrame = FromSeconds(1.0 / 60);

// Moves the clock and takes the input, then continues what waited for this frame, for its time or for a worker.
// What the input starts belongs to this frame: its first wait for the next frame does not end here.
void Begin(TimeSpan frameTime, const std::function<void()>& input = {});

// Continues the waiters of tasks that have ended, until there are none.
void RunReady();

void End();
void Step(TimeSpan frameTime = kUsualFrame);

void Post(std::function<void()> callback);
void PostNextFrame(std::function<void()> callback);
void PostAtEndOfFrame(std::function<void()> callback);
void PostAfter(TimeSpan realTime, std::function<void()> callback);

// The only function here that another thread may call. The callback runs when the next frame begins.
void PostFromWorker(std::function<void()> callback);

// Runs the callback, and logs what it throws instead of passing it on.
void Guarded(const std::function<void()>& callback);

} // namespace FrameLoop
