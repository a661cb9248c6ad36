// The two ways of deciding when the collector's queue is sent.

#include "analytics/collector/collector.h"
#include "common/basics/task_extensions.h"

REGISTER_KINDS(QMAnalytics_Redshift, QMAnalytics_RedshiftArcade);

namespace {

constexpr TimeSpan kSessionCheckInterval = 10s;

} // namespace

void QMAnalytics_Redshift::Init(std::shared_ptr<IFileIO> fileIO, const std::string& buildId)
{
	QMAnalytics_RedshiftBase::Init(std::move(fileIO), buildId);
	// The first timed flush waits for the offline interval, as nothing is known yet about the
	// connection.
	tUntilFlush = offlineRetryTimer;
}

void QMAnalytics_Redshift::Process(float dt)
{
	QMAnalytics_RedshiftBase::Process(dt);
	// Keeps falling below zero while the queue is empty or a request is out, which is why a late
	// event leaves without a further wait.
	tUntilFlush -= dt;
	if (tUntilFlush <= 0 && !AreEventsInFlight() && !EventQueue().empty())
		TaskExtensions::RunAsync(FlushAndRestartTimer());
}

Task<> QMAnalytics_Redshift::TryFlushQueue()
{
	while (AreEventsInFlight())
		co_await NextFrame();
	if (!EventQueue().empty())
		co_await FlushAndRestartTimer();
}

Task<> QMAnalytics_Redshift::FlushAndRestartTimer()
{
	// Set before the flush begins, so the interval runs from its start and not from its end.
	tUntilFlush = IsOnline() ? bufferEventsForSeconds : offlineRetryTimer;
	return FlushQueue();
}

void QMAnalytics_RedshiftArcade::Reset()
{
	QMAnalytics_RedshiftBase::Reset();
	timeAtSleep = Clock::UtcNow();
}

void QMAnalytics_RedshiftArcade::Process(float dt)
{
	QMAnalytics_RedshiftBase::Process(dt);
	// Real time spaces the checks, while the session's age is measured in UTC.
	if (Clock::RealTimeSpan() - lastCheckTime < kSessionCheckInterval)
		return;

	lastCheckTime = Clock::RealTimeSpan();
	if (Clock::UtcNow() - SessionStartedAt() > std::chrono::hours(sessionTimeoutHours))
		RestartSession();
}

void QMAnalytics_RedshiftArcade::SetEnabled(bool value)
{
	// Sending is switched off before the queue and its backups are erased.
	QMAnalytics_RedshiftBase::SetEnabled(value);
	if (Initialised() && !value)
		Purge();
}

void QMAnalytics_RedshiftArcade::AppFocusChanged(bool hasFocus)
{
	// Being away for exactly the timeout does not yet end the session.
	if (!hasFocus)
		timeAtSleep = Clock::UtcNow();
	else if (Clock::UtcNow() - timeAtSleep > std::chrono::minutes(sessionSleepTimeoutMinutes))
		RestartSession();
}
