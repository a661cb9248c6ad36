#pragma once

#include "engine/core/clock.h"

#include <algorithm>

// When a request was sent for the first time. A server that knows repetitions remembers it for some minutes, and would do it
// again after that.
class FirstAttempt {
public:
	// By the clock that says more, since the device's can be set.
	TimeSpan Age() const { return std::max(Clock::RealTimeSpan() - realTime, std::chrono::abs(Clock::UtcNow() - utc)); }

	bool IsStillKnown() const { return Age() <= 4min; }

private:
	TimeSpan realTime = Clock::RealTimeSpan();
	DateTime utc = Clock::UtcNow();
};
