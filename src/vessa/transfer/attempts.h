#pragma once

#include "engine/core/task.h"
#include "engine/net/first_attempt.h"
#include "vessa/errors/errors.h"

namespace Vessa {

// What becomes of a request whose reply is lost. The services do a request only once, however often it comes. So one that pays is
// sent again as it was: what arrived is to be shown. One that is remembered also goes out again when the player next asks for the
// same.
enum class WithoutReply { Fail, SendAgain, Remember };

// Calls "send" up to three times, as long as that throws a NetworkException, and gives the reply.
template <class Reply>
Task<Reply> UntilAnswered(std::function<Task<Reply>()> send, WithoutReply withoutReply)
{
	constexpr int kMostAttempts = 3;
	constexpr TimeSpan kPause = 500ms;
	constexpr TimeSpan kLongestWait = 10s;

	const FirstAttempt first;
	for (int attempt = 1;; ++attempt) {
		std::exception_ptr failure;
		try {
			co_return co_await send();
		} catch (const NetworkException&) {
			failure = std::current_exception();
		}

		// The device may sleep during the pause, and wake when the services have forgotten the first attempt.
		const bool isTheLast = withoutReply == WithoutReply::Fail || attempt == kMostAttempts;
		if (!isTheLast)
			co_await Delay(kPause);
		if (isTheLast || first.Age() > kLongestWait)
			std::rethrow_exception(failure);
	}
}

} // namespace Vessa
