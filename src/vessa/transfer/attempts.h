#pragma once

#include "engine/core/clock.h"
#include "engine/core/task.h"
#include "vessa/errors/errors.h"

namespace Vessa {

// What becomes of a request whose reply is lost. The services do a request only once, however often it comes. So one that pays is
// sent again as it was: what arrived is to be shown.
enum class WithoutReply { Fail, SendAgain };

// Calls "send" up to three times, as long as that throws a NetworkException, and gives the reply.
template <class Reply>
Task<Reply> UntilAnswered(std::function<Task<Reply>()> send, WithoutReply withoutReply)
{
	constexpr int kMostAttempts = 3;
	constexpr TimeSpan kPause = 500ms;
	constexpr TimeSpan kLongestWait = 10s;

	const TimeSpan start = Clock::RealTimeSpan();
	for (int attempt = 1;; ++attempt) {
		try {
			co_return co_await send();
		} catch (const NetworkException&) {
			const bool isTheLast = withoutReply == WithoutReply::Fail || attempt == kMostAttempts;
			if (isTheLast || Clock::RealTimeSpan() - start > kLongestWait)
				throw;
		}
		co_await Delay(kPause);
	}
}

} // namespace Vessa
