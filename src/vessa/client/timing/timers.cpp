/*
 * Counts down by looking at the clock once a frame, and lets the backup timer mark every so many
 * firings as a backup.
 */
#include "vessa/client/timing/timers.h"

namespace Vessa::Client {

void AsyncTimer::Start(TimeSpan delay)
{
	Cancel();
	countdown = {};
	CountDown(Clock::UtcNow() + delay, countdown.Token());
}

Task<> AsyncTimer::CountDown(DateTime deadline, CancellationToken superseded)
{
	do {
		co_await NextFrame();
		// The coroutine holds its own token, so it can see that the timer is gone before it
		// touches any member.
		if (superseded.IsCancellationRequested())
			co_return;
	} while (Clock::UtcNow() < deadline);

	if (timeUpAction)
		timeUpAction(++counter);
}

// The count starts at 1: with 3 checks per backup, firings 3, 6 and 9 are backups.
BackupTimer::BackupTimer(std::shared_ptr<const PlayerOptions> options, OnTimeUp onCompleteAction)
	: options(std::move(options)),
	  timer([this, onCompleteAction](int32_t count) { onCompleteAction(count % ChecksPerBackup() == 0, count); })
{}

void BackupTimer::Start()
{
	if (!deactivated)
		timer.Start(Period());
}

void BackupTimer::Deactivate()
{
	deactivated = true;
	Cancel();
}

} // namespace Vessa::Client
