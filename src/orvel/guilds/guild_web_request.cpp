#include "orvel/guilds/guild_web_request.h"

#include "engine/core/json.h"
#include "engine/net/web.h"
#include "orvel/guilds/error_messages.h"

namespace Orvel {

std::string ToRequestJson(FieldView request)
{
	JsonWriter writer;
	writer.enumsAsNumbers = true;
	Json json = Json::object();
	writer.WriteFields(request, json);
	return json.dump(-1, ' ', false, Json::error_handler_t::replace);
}

void GuildWebRequest::AddGuildHeaders(WebRequest& request)
{
	const GuildConfig& guild = GuildConfig::Current();
	if (guild.GuildId.empty() || !guild.GuildToken || guild.GuildToken->GuildKey.empty())
		throw Vessa::InvalidOperationException("The player has left the guild");
	request.headers.Set("Guild-Id", guild.GuildId);
	request.headers.Set("Ct-Token", guild.GuildToken->GuildKey);
}

void GuildWebRequest::ReactTo(const EndpointResponseBase& response, EventReset resetEvent)
{
	if (response.Error == ErrorMessages::GuildMissmatch.Internal || response.Error == ErrorMessages::PlayerKicked.Internal)
		GuildConfig::Reset();
	else if (response.Error == ErrorMessages::NoActiveSkuEvent.Internal)
		resetEvent();
}

} // namespace Orvel
