#include "vessa/net/online_utility.h"

namespace Vessa {

void OnlineUtility::UpdateRequestStatus(const NetworkException* failure)
{
	const bool wasFailing = lastRequestStatus && !lastRequestStatus->success;
	lastRequestStatus = {.success = !failure, .time = Clock::UtcNow()};
	if (failure)
		return;
	lastSuccess = lastRequestStatus->time;
	if (wasFailing)
		BackOnlineEvent();
}

Task<bool> OnlineUtility::IsOnline(TimeSpan checkIfNotCheckedWithin, std::function<Task<>()> testRequest)
{
	if (!lastRequestStatus || Clock::UtcNow() - lastRequestStatus->time > checkIfNotCheckedWithin) {
		try {
			co_await testRequest();
		} catch (const NetworkException&) {
			// The transport has reported it already.
		}
	}
	co_return lastRequestStatus && lastRequestStatus->success;
}

std::optional<TimeSpan> OnlineUtility::TimeSinceOnline() const
{
	return lastSuccess ? std::optional(Clock::UtcNow() - *lastSuccess) : std::nullopt;
}

} // namespace Vessa
