#pragma once

// A clock that is set back opens no day again. But a day that lies further ahead than this was reached by a clock that was wrong.
// What was done on it counts as done on the day on which the clock is right again, and holds nothing up until then.
constexpr int kMostDaysAhead = 2;
