/*
 * Supplies the current time, day numbers that may start at an offset from midnight, and countdown
 * texts. A dedicated server uses its own clock throughout and never sends a request; elsewhere the
 * time comes from TimeUtil, and GetServerTime asks the service, at most one request at a time. The
 * day and countdown functions only calculate from what they are given, so a caller can pass any
 * clock.
 */
#include "settings/game_time.h"

#include "common/records/text_source.h"
#include "common/text/format.h"
#include "common/time/timer.h"
#include "engine/core/global_state.h"
#include "settings/application.h"
#include "vessa/api.h"

#include <fmt/core.h>

#include <algorithm>

namespace ZuvTimeUtil {
namespace {

using std::chrono::days;

constexpr TimeSpan kRefreshMinInterval = 2min;

// The service's last answer. Clearing it is how forceRefresh gets past the interval check.
DateTime lastUpdateTime;
Task<DateTime> serverTimeRefreshTask;

const GlobalState reset([] {
	lastUpdateTime = {};
	serverTimeRefreshTask = {};
});

bool IsDedicatedServer()
{
	return QMApplication::Current().IsDedicatedServer;
}

Task<DateTime> FetchServerTime(ServerTimeRequest request)
{
	if (request.forceRefresh)
		lastUpdateTime = {};
	// After an answer at 12:00:00, a call at 12:01:30 returns the running time without a request,
	// and one at 12:02:00 asks again.
	if (IsUsingServerTime() && OnlineTime() - lastUpdateTime < kRefreshMinInterval)
		co_return OnlineTime();

	const auto api = QMApplication::NoVessaApi();
	if (request.timeoutOverride)
		api->SetTimeoutForNextRequest(*request.timeoutOverride);
	// If the call throws, lastUpdateTime stays as it was, so a failure does not count as a recent
	// answer.
	lastUpdateTime = co_await api->utils_GetTime.Call();
	co_return lastUpdateTime;
}

std::string KeyPrefixOf(TimerDisplayType displayType)
{
	switch (displayType) {
	case TimerDisplayType::Starts:
		return "Starts";
	case TimerDisplayType::Ends:
		return "Ends";
	default:
		return "Refresh";
	}
}

// A translation that is no valid format shows as it stands.
std::string FormatText(const std::string& key, const auto&... arguments)
{
	const std::string text = ILocProvider::Active().GetText(key);
	try {
		return StringFormat(text, arguments...);
	} catch (const FormatException&) {
		return text;
	}
}

} // namespace

DateTime OnlineTime()
{
	return IsDedicatedServer() ? Clock::UtcNow() : TimeUtil::OnlineTime();
}

bool IsUsingServerTime()
{
	return IsDedicatedServer() || TimeUtil::IsUsingServerTime();
}

Task<DateTime> GetServerTime(ServerTimeRequest request)
{
	if (IsDedicatedServer())
		return TaskFromResult(Clock::UtcNow());
	// While a request is open, the new caller's timeout and forceRefresh are ignored.
	if (serverTimeRefreshTask.IsDone())
		serverTimeRefreshTask = FetchServerTime(request);
	return serverTimeRefreshTask;
}

int GetTodaysDayCount(TimeSpan offset, DateTime now)
{
	// With an offset of 5 hours, 04:00 on 3 January 1970 is 47 hours in, which is still day 1.
	return duration_cast<days>((now - offset).UnixTime()).count();
}

TimeSpan GetTimeTillNextDay(int currentDays, TimeSpan offset, DateTime now)
{
	// currentDays must have been counted with the same offset. For day 1 and 5 hours, the next day
	// begins after 53 hours, at 05:00 on 3 January.
	return DateTime::FromUnixTime(offset + days(currentDays) + days(1)) - now;
}

std::string FormatTimeHHMMSS(TimeSpan span)
{
	// The clamp comes first because the remainder of a negative span is negative. 50 hours give
	// "02:00:00".
	const std::chrono::hh_mm_ss time(std::max(span, TimeSpan()) % days(1));
	return fmt::format("{:02}:{:02}:{:02}", time.hours().count(), time.minutes().count(), time.seconds().count());
}

std::string GetDisplayTimeRemaining(TimeSpan timeRemaining, int daysUntilCountdown, TimerDisplayType displayType)
{
	const std::string prefix = KeyPrefixOf(displayType);
	const auto wholeDays = duration_cast<days>(timeRemaining).count();
	// With a limit of 3, 8 days 4 hours show only the 8, while exactly 3 days already show the
	// clock.
	if (timeRemaining > days(daysUntilCountdown))
		return FormatText(prefix + "InDays", wholeDays);
	if (wholeDays > 1)
		return FormatText(prefix + "InDaysAndTime", wholeDays, FormatTimeHHMMSS(timeRemaining));
	// A single day has its own key, which gets just the time as argument.
	return FormatText(prefix + (wholeDays == 1 ? "InDayAndTime" : "InTimer"), FormatTimeHHMMSS(timeRemaining));
}

} // namespace ZuvTimeUtil
