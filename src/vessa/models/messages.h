#pragma once

#include "vessa/deployment.h"
#include "vessa/utils/values.h"

namespace Vessa {

struct PubSubMessageModel {
	// Moves the payload out of the message's data.
	void AfterRead(JsonReader& reader);

	std::string id;
	std::string sender;
	UnixMillisecondsDate createdAt;
	UnixMillisecondsDate expiresAt;
	MillisecondsSpan expiresIn;
	bool isPublic = false;
	int32_t type = 0;
	JsonValue MessageData;
	MaybeText Payload;

	FIELDS(id, sender, createdAt, expiresAt, expiresIn, isPublic, type, Named("messageData", MessageData))
};

struct PubSubChannelModel {
	std::string channel;
	int32_t accessLevelRequired = 0;
	std::vector<PubSubMessageModel> messages;
	int64_t latestMessageCreatedAt = 0;
	int64_t serverTime = 0;
	int32_t messagesHiddenByLimit = 0;

	FIELDS(channel, accessLevelRequired, messages, latestMessageCreatedAt, serverTime, messagesHiddenByLimit)
};

// One document of a searchable index.
struct ESDocument {
	static ESDocument From(const JsonValue& document);

	// Where the content network has the document's data.
	std::string GetDataURL(int32_t appID, Environments environment, std::string_view index) const;

	std::string ID;
	int64_t CreatedAt = 0;
	JsonValue Document;
};

} // namespace Vessa
