#pragma once

#include "engine/core/task.h"

#include <string>

// The time that days, countdowns and events are measured against: the server's, as far as it is known.
// Whoever has a clock of its own passes that as "now".
namespace ZuvTimeUtil {

enum class TimerDisplayType { Starts, Ends, Refreshes };

// On a dedicated server, the machine's own time counts as the server's.
DateTime OnlineTime();
bool IsUsingServerTime();

struct ServerTimeRequest {
	std::optional<TimeSpan> timeoutOverride;

	// Asks also when the server answered less than two minutes ago.
	bool forceRefresh = false;
};

// Whoever calls while a request is open shares its outcome.
Task<DateTime> GetServerTime(ServerTimeRequest request = {});

// The number of the day since 1970, for days that begin this long after midnight UTC.
int GetTodaysDayCount(TimeSpan offset = {}, DateTime now = OnlineTime());
TimeSpan GetTimeTillNextDay(int currentDays, TimeSpan offset = {}, DateTime now = OnlineTime());

// "02:03:04", without the whole days. A negative span counts as none.
std::string FormatTimeHHMMSS(TimeSpan span);

// "Ends in 8 days", and from daysUntilCountdown on "Ends in 3 days 04:00:00", in the player's language.
std::string GetDisplayTimeRemaining(TimeSpan timeRemaining, int daysUntilCountdown, TimerDisplayType displayType);

} // namespace ZuvTimeUtil
