#pragma once

#include "engine/core/task.h"

struct WebRequest;

namespace Vessa {

// What becomes of a request whose reply is lost. SendAgain repeats it as it was. One to Remember also goes out in the place of
// the new one when the player next has the same wish.
enum class WithoutReply { Fail, SendAgain, Remember };

// Calls "send" up to three times, as long as that throws a NetworkException. The wish says who asks for what. Where requests take
// turns, a repetition waits for its own.
Task<> UntilAnswered(std::string wish, WebRequest request, std::function<Task<>(const WebRequest&)> send,
	WithoutReply withoutReply, std::function<Task<>()> waitForTurn = {});

} // namespace Vessa
