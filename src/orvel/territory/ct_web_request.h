#pragma once

#include "orvel/guilds/guild_web_request.h"
#include "orvel/territory/ct_config.h"

namespace Orvel::CtWebRequest {

// A guild's request to the territory contest.
template <class Response, class Request>
Task<Response> GetFromCtApi(std::string endpoint, Request payload, std::string playerId)
{
	return GuildWebRequest::Send<Response>(std::move(endpoint), std::move(payload), std::move(playerId), CtConfig::Reset);
}

} // namespace Orvel::CtWebRequest
