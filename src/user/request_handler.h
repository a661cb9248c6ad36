#pragma once

#include "engine/core/task.h"

#include <string>

// Turns the failures that a request to the services is expected to have into outcomes for a screen. Any other reaches the caller.
//     const auto ranks = co_await VessaRequestHandler::Request(call, {.errorMessage = "No ranks! "});
namespace VessaRequestHandler {

struct OnFailure {
	// When given, it is logged in front of a refusal or a lost connection.
	std::string errorMessage;
	std::function<void()> catchNetwork;

	// Gets the service's code.
	std::function<void(const std::string&)> catchInvalidRequest;
};

template <class T>
struct VessaResponse {
	bool success = false;
	T result = {};
};

// True when the request completed. An invalid session logs the player out.
Task<bool> Request(Task<> request, OnFailure onFailure = {});

template <class T>
	requires(!std::is_void_v<T>)
Task<VessaResponse<T>> Request(Task<T> request, OnFailure onFailure = {})
{
	if (!co_await Request(Task<>(request), std::move(onFailure)))
		co_return {};
	co_return {.success = true, .result = request.Result()};
}

// Ends when the player has been told. Does nothing while the game is restarting.
Task<> OnInvalidSession();

} // namespace VessaRequestHandler
