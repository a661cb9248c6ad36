#pragma once

#include "engine/core/task.h"
#include "vessa/errors/errors.h"
#include "vessa/transfer/attempts.h"
#include "vessa/utils/values.h"

struct WebRequest;

namespace Vessa::Client {
class PlayerBase;
}

// The one way to the game services: a JSON POST that is signed in its headers.
namespace Orvel::WebRequests {

using Player = Vessa::Client::PlayerBase;
using RequestHook = std::function<void(WebRequest&)>;

using Vessa::WithoutReply;

// Requests start at least half a second apart. Whatever is no JSON object under a good status is a NetworkException; a refusal
// in the reply is for the caller to judge. A cancelled request gives null. One that was sent again in vain is remembered, and
// later calls that ask for the same get its reply.
Task<Vessa::JsonValue> Send(std::string endpoint, std::string payloadJson, std::string playerId, RequestHook prepareWebRequest,
	CancellationToken cancellationToken = {}, WithoutReply withoutReply = WithoutReply::Fail);

std::string UrlOf(std::string_view endpoint);

// Send, with the reply read as a T; one of another shape is an InvalidResponseException.
template <class T>
Task<std::optional<T>> SendWebRequest(std::string endpoint, std::string payloadJson, std::string playerId,
	RequestHook prepareWebRequest, CancellationToken cancellationToken = {}, WithoutReply withoutReply = WithoutReply::Fail)
{
	const std::string url = UrlOf(endpoint);
	const Vessa::JsonValue reply =
		co_await Send(endpoint, payloadJson, playerId, prepareWebRequest, cancellationToken, withoutReply);
	try {
		co_return reply.As<std::optional<T>>();
	} catch (const JsonError& error) {
		throw Vessa::InvalidResponseException(url, error.what());
	}
}

void AddSessionHeaders(WebRequest& request);

// Throws InvalidOperationException for a player without account.
void EnsureVessaAccount(const Player& player);

// 20 decimal digits.
std::string GetRandomNonce();

// The length of a text as the server counts it.
size_t LengthInUtf16(std::string_view text);

// It covers the length of the payload, not its text.
std::string Sign(int32_t appId, std::string_view version, std::string_view nonce, std::string_view payloadJson);

} // namespace Orvel::WebRequests
