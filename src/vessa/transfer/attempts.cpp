#include "vessa/transfer/attempts.h"

#include "engine/core/global_state.h"
#include "engine/net/first_attempt.h"
#include "engine/net/web.h"
#include "vessa/errors/errors.h"

#include <map>

namespace Vessa {
namespace {

constexpr int kMostAttempts = 3;
constexpr TimeSpan kPause = 500ms;
constexpr TimeSpan kLongestWait = 10s;

struct SentRequest {
	WebRequest request;
	FirstAttempt first = {};
};

// By their wishes.
std::map<std::string, SentRequest> remembered;
const GlobalState reset([] { remembered.clear(); });

} // namespace

Task<> UntilAnswered(std::string wish, WebRequest request, std::function<Task<>(const WebRequest&)> send,
	WithoutReply withoutReply, std::function<Task<>()> waitForTurn)
{
	std::erase_if(remembered, [](const auto& entry) { return !entry.second.first.IsStillKnown(); });
	const auto earlier = remembered.find(wish);
	const SentRequest sent = earlier != remembered.end() ? earlier->second : SentRequest{std::move(request)};

	const FirstAttempt start;
	for (int attempt = 1;; ++attempt) {
		std::exception_ptr failure;
		try {
			co_await send(sent.request);
			remembered.erase(wish);
			co_return;
		} catch (const NetworkException&) {
			failure = std::current_exception();
		}

		// At once, as the player may ask again while this one goes on.
		if (withoutReply == WithoutReply::Remember)
			remembered.try_emplace(wish, sent);
		if (withoutReply == WithoutReply::Fail || attempt == kMostAttempts)
			std::rethrow_exception(failure);

		co_await Delay(kPause);
		if (waitForTurn)
			co_await waitForTurn();

		// The device may have slept meanwhile, and the services have forgotten the first attempt.
		if (start.Age() > kLongestWait)
			std::rethrow_exception(failure);
	}
}

} // namespace Vessa
