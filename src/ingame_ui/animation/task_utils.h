#pragma once

#include "engine/core/task.h"

namespace TaskUtils {

// Waits until the frames, the present one included, add up to that time. No time at all costs no frame. The caller goes
// on even when it was destroyed meanwhile.
Task<> DelayBasedOnGameTime(int milliseconds, bool ignoreTimeScale = false);

} // namespace TaskUtils
