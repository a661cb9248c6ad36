/*
 * Declares the endpoints for channels, gift codes, time and stored documents. Sending takes a
 * payload and optional PubSubOptions, and gives back the message as the service returns it.
 * Searches return one page at a time, and the page's nextOffset is the offset to ask for next.
 */
#pragma once

#include "vessa/endpoints/endpoint.h"
#include "vessa/models/messages.h"

namespace Vessa {

struct PubSubOptions {
	// Extra entries that travel beside the payload. An entry named "payload" is overwritten by the
	// payload argument.
	OrderedMap<std::string, JsonValue> otherMessageData;
	// Goes out with each message that is sent with these options, as does the type.
	TimeSpan expiresIn = 1h;
	int32_t type = 1000;
};

// Reads a channel of the account or a global one, as its path says.
struct PubSub_Read : EndpointBase {
	Task<PubSubChannelModel> Call(const std::string& channelID, int32_t limit, int64_t lastUpdated = 0) const;

	// Must be set before Call, as it has no default, and must point to text that outlives this
	// object.
	const char* path;
};

struct PubSub_Send : EndpointBase {
	// Without a recipient the message goes to the channels alone.
	Task<PubSubMessageModel> Call(const Texts& channelIDs, const std::string& payload, const MaybeText& recipientVessaID = {},
		const PubSubOptions& options = {}) const;
};

struct PubSub_Global_Send : EndpointBase {
	Task<PubSubMessageModel> Call(const Texts& channelIDs, const std::string& payload, const PubSubOptions& options = {}) const;
};

struct PubSub_Remove : EndpointBase {
	Task<PubSubMessageModel> Call(const std::string& messageID) const;
};

// Both overloads give a list, so a caller can treat one removed message and several alike.
struct PubSub_Global_Remove : EndpointBase {
	Task<std::vector<PubSubMessageModel>> Call(const std::string& messageID) const;
	Task<std::vector<PubSubMessageModel>> Call(const Texts& messageIDs) const;
};

struct PubSub_Global_Wipe : EndpointBase {
	Task<> Call(const std::string& channelID) const;
};

struct Support_GiftCodeRedeem : EndpointBase {
	Task<PubSubMessageModel> Call(const std::string& giftCode, bool alsoRespondToPubSubChannel) const;
};

struct Utils_GetTime : EndpointBase {
	Task<DateTime> Call() const;
};

struct Utils_ESCreate : EndpointBase {
	Task<ESDocument> Call(const std::string& index, const JsonValue& payload, const MaybeText& data = {}) const;
};

struct Utils_ESUpdate : EndpointBase {
	Task<> Call(const std::string& index, const std::string& id, const TextMap& modify, bool skipQueue = false) const;
};

struct Utils_ESSearch : EndpointBase {
	// hint has no default, so a caller without one has to pass an empty value.
	Task<PagedCollection<ESDocument>> Call(const std::string& index, const std::string& query, int32_t limit, int32_t offset,
		const MaybeText& hint, const TextMap& options = {}) const;
};

struct Utils_ESFullSearch : EndpointBase {
	Task<PagedCollection<ESDocument>> Call(const std::string& index, const JsonValue& query, const JsonValue& options,
		int32_t limit, int32_t offset, const MaybeText& hint) const;
};

} // namespace Vessa
