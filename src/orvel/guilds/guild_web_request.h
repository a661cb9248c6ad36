#pragma once

#include "orvel/guilds/guild_config.h"
#include "orvel/models/responses.h"
#include "orvel/web_requests.h"

namespace Orvel {

// A request's body: one line of JSON, with enumerations as their numbers.
std::string ToRequestJson(FieldView request);

} // namespace Orvel

// The envelope of every request that speaks for the player's guild.
namespace Orvel::GuildWebRequest {

// Forgets what a service holds about its event.
using EventReset = void (*)();

// Throws InvalidOperationException when the guild or its key was lost while the request waited for its turn.
void AddGuildHeaders(WebRequest& request);
void ReactTo(const EndpointResponseBase& response, EventReset resetEvent);

// A refusal comes back in the reply, after the guild or the event was forgotten if the server says that it is gone.
template <class Response, class Request>
Task<Response> Send(std::string endpoint, Request payload, std::string playerId, EventReset resetEvent)
{
	co_await GuildConfig::Validate();
	std::optional<Response> response =
		co_await WebRequests::SendWebRequest<Response>(endpoint, ToRequestJson(payload.Fields()), playerId, AddGuildHeaders);

	// Only a cancelled request has no reply, and nobody can cancel these.
	ReactTo(response.value(), resetEvent);
	co_return std::move(*response);
}

} // namespace Orvel::GuildWebRequest
