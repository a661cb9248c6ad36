#pragma once

#include "engine/core/clock.h"

namespace Clock {

// Real time in which no frame counts for more than a second. A peer's silence is measured in it: a process that was stopped, or
// whose machine slept, has not listened meanwhile.
TimeSpan ListeningTimeSpan();

} // namespace Clock
