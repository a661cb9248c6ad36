#pragma once

#include "common/basics/messaging.h"
#include "engine/core/task.h"

// Sent whenever the game clock was set anew: whether it follows the server, and its online time.
struct OnTimeUpdated : Message<bool, DateTime> {};

// The game clock. Its two times advance only by Tick and go on from run to run, so that moving the device's clock does
// not move the online time, and cannot move the offline time backwards. It sets itself up on first use.
namespace QMTimer {

DateTime LocalUtcNow();
DateTime EstimatedServerUTC();
DateTime EstimatedLocalUTC();

// True from a successful refresh to the next failure or invalidation.
bool IsUsingServerTime();
void SetUsingServerTime(bool value);

// Once a frame, with the unscaled frame time. The times move in whole milliseconds.
void Tick(float deltaSeconds);

// Follows the task's answer, or else network time; falls back to the device when that fails. Gives the online time.
Task<DateTime> RefreshServerDateTime(std::optional<Task<DateTime>> serverTimeTask = {});

void InvalidateServerTime();

// Whether more than the limit was played without the server's time.
bool InternetConnectionRequired(TimeSpan timeLimit);

void ServerTimeSuccess(DateTime remoteUtcNow, bool log = false);
void ServerTimeFailure(DateTime localUtcNow, bool log = false);
void TimeUpdated(bool log = false);

// Forgets all that is not in the preferences, as a new run would.
void Reload();

} // namespace QMTimer

// The read-only face of the game clock.
namespace TimeUtil {

bool IsUsingServerTime();
DateTime OnlineTime();
DateTime OfflineTime();

// Negative once the moment has passed.
TimeSpan TimeRemainingOnline(DateTime endTime);
TimeSpan TimeRemainingOffline(DateTime endTime);

TimeSpan ToUnixTimespan(DateTime time);

// From seconds since 1970, to the nearest millisecond. Throws std::out_of_range beyond the years 1 to 9999.
DateTime ConvertFromUnixTimestamp(double timestamp);

} // namespace TimeUtil
