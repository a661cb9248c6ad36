/*
 * Runs an attempt again and again, with a delay after each failure, until one succeeds or the
 * token is cancelled.
 */
#include "settings/retry.h"

#include "common/basics/debug.h"
#include "common/basics/exceptions.h"
#include "common/records/text_source.h"

namespace {

constexpr TimeSpan kRetryDelay = 3s;

} // namespace

Task<> RetryUntilLoaded(
	std::function<Task<>()> attempt, std::string logPrefix, LoadErrorCallback onLoadError, CancellationToken cancelled)
{
	while (true) {
		std::exception_ptr failure;
		try {
			co_await attempt();
		} catch (...) {
			failure = std::current_exception();
		}
		// Checked before the outcome, so a cancelled call ends with TaskCancelled even when its
		// attempt succeeded.
		cancelled.ThrowIfCancellationRequested();
		if (!failure)
			co_return;

		QMDebug::LogError(logPrefix + GetTypeAndMessage(failure));
		if (onLoadError)
			onLoadError(ILocProvider::Active().GetText("SkuDownloadFailed"));
		co_await Delay(kRetryDelay, cancelled);
	}
}
