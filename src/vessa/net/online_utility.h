#pragma once

#include "engine/core/event.h"
#include "engine/core/task.h"
#include "vessa/errors/errors.h"

namespace Vessa {

// Knows from the latest request whether the service can be reached.
class OnlineUtility : public KeptByTasks {
public:
	// Null stands for a request that was answered.
	void UpdateRequestStatus(const NetworkException* failure);

	// Makes the test request only when no request has ended within that time.
	Task<bool> IsOnline(TimeSpan checkIfNotCheckedWithin, std::function<Task<>()> testRequest);

	std::optional<TimeSpan> TimeSinceOnline() const;

	// A request was answered after one that was not.
	Event<> BackOnlineEvent;

private:
	struct RequestStatus {
		bool success = false;
		DateTime time;
	};

	std::optional<RequestStatus> lastRequestStatus;
	std::optional<DateTime> lastSuccess;
};

} // namespace Vessa
