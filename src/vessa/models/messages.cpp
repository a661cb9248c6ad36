/*
 * Finishes messages after reading and wraps search documents with their id and creation time.
 */
#include "vessa/models/messages.h"

#include <fmt/core.h>

namespace Vessa {

void PubSubMessageModel::AfterRead(JsonReader&)
{
	// Has to come first, since the next line drops the payload.
	Payload = MessageData["payload"].AsText();
	MessageData = MessageData.Without({"payload"});
}

ESDocument ESDocument::From(const JsonValue& document)
{
	// A null id becomes an empty text.
	return {document["id"].AsText().value_or(""), document.Require("createdAt").As<int64_t>(), document};
}

std::string ESDocument::GetDataURL(int32_t appID, Environments environment, std::string_view index) const
{
	return GetUriForCdn(environment, fmt::format("/appdocs/{}/es/{}/{}", appID, index, ID));
}

} // namespace Vessa
