/*
 * Covers publish and subscribe channels, gift codes, the service's time and stored documents. The
 * two send calls build their request in MessageRequest, the global removals share ReadRemoved, and
 * both searches share ReadDocuments, so a change to one of these helpers reaches more than one
 * endpoint. The remaining calls read a single key or a small part of the reply.
 */
#include "vessa/endpoints/messages.h"

namespace Vessa {
namespace {

Request MessageRequest(const Texts& channelIDs, const std::string& payload, const PubSubOptions& options)
{
	// Works on a copy, because options belongs to the caller and may serve for further messages.
	auto messageData = options.otherMessageData;
	// Set after the copy, so the payload argument wins over a "payload" entry in otherMessageData.
	messageData["payload"] = JsonValue::Of(payload);
	// Messages are always marked public here; PubSubOptions offers no way to change that.
	return {{"channels", channelIDs}, {"messageData", messageData}, {"expiresIn", options.expiresIn}, {"isPublic", true},
		{"type", options.type}};
}

// Accepts both reply shapes, one "message" or a list of "messages", so that removing one and
// removing several give the same type.
std::vector<PubSubMessageModel> ReadRemoved(const JsonValue& reply)
{
	// The single message goes first: if it is present, "messages" is not looked at.
	if (!reply["message"].IsNull())
		return {reply["message"].As<PubSubMessageModel>()};
	return reply["messages"].As<std::vector<PubSubMessageModel>>();
}

PagedCollection<ESDocument> ReadDocuments(const JsonValue& reply)
{
	// The next offset is taken from the reply as it is, not computed as for guild members.
	// pageLimit is not set here, so do not rely on it for these pages.
	PagedCollection<ESDocument> page = {.totalItems = reply["total"].As<int32_t>(), .nextOffset = reply["next"].As<int32_t>()};
	for (const JsonValue& document : reply["results"].As<std::vector<JsonValue>>())
		page.Items.push_back(ESDocument::From(document));
	return page;
}

} // namespace

Task<PubSubChannelModel> PubSub_Read::Call(const std::string& channelID, int32_t limit, int64_t lastUpdated) const
{
	return Send<PubSubChannelModel>(path, {{"channel", channelID}, {"limit", limit}, {"lastUpdated", lastUpdated}}, "channel");
}

Task<PubSubMessageModel> PubSub_Send::Call(
	const Texts& channelIDs, const std::string& payload, const MaybeText& recipientVessaID, const PubSubOptions& options) const
{
	Request request = MessageRequest(channelIDs, payload, options);
	// The recipient is the one thing that sets this request apart from a global send; without one,
	// no "to" is sent.
	request.push_back(IfNotNull("to", recipientVessaID));
	return Send<PubSubMessageModel>("/pubsub/user/send", request, "message");
}

Task<PubSubMessageModel> PubSub_Global_Send::Call(
	const Texts& channelIDs, const std::string& payload, const PubSubOptions& options) const
{
	return Send<PubSubMessageModel>("/pubsub/global/send", MessageRequest(channelIDs, payload, options), "message");
}

Task<PubSubMessageModel> PubSub_Remove::Call(const std::string& messageID) const
{
	return Send<PubSubMessageModel>("/pubsub/user/remove", {{"message", messageID}}, "message");
}

Task<std::vector<PubSubMessageModel>> PubSub_Global_Remove::Call(const std::string& messageID) const
{
	return Send<std::vector<PubSubMessageModel>>("/pubsub/global/remove", {{"message", messageID}}, ReadRemoved);
}

Task<std::vector<PubSubMessageModel>> PubSub_Global_Remove::Call(const Texts& messageIDs) const
{
	// Sends the ids in one request to a path of its own, not one request for each id.
	return Send<std::vector<PubSubMessageModel>>("/pubsub/global/remove/multi", {{"messages", messageIDs}}, ReadRemoved);
}

Task<> PubSub_Global_Wipe::Call(const std::string& channelID) const
{
	return Send<bool>("/pubsub/global/wipe", {{"channel", channelID}}, "success");
}

Task<PubSubMessageModel> Support_GiftCodeRedeem::Call(const std::string& giftCode, bool alsoRespondToPubSubChannel) const
{
	// The message is read from "redeemMessage". The flag only asks the service to send a message
	// to the channel as well; the result is returned either way.
	return SendUntilAnswered<PubSubMessageModel>(
		"/support/giftcode/redeem", {{"giftCode", giftCode}, {"sendPubsubMessageOnRedeem", alsoRespondToPubSubChannel}},
		[](const JsonValue& reply) { return reply["redeemMessage"].As<PubSubMessageModel>(); }, WithoutReply::Remember);
}

Task<DateTime> Utils_GetTime::Call() const
{
	// The time sits two levels deep, under "date" and then "time", and counts milliseconds since
	// 1970, so 1000 means one second past the epoch. Reading it as UnixMillisecondsDate applies
	// that unit before it becomes a DateTime.
	return Send<DateTime>("/utility/time", {},
		[](const JsonValue& reply) { return reply.Require("date").Require("time").As<UnixMillisecondsDate>(); });
}

Task<ESDocument> Utils_ESCreate::Call(const std::string& index, const JsonValue& payload, const MaybeText& data) const
{
	return Send<ESDocument>("/utility/es/create", {{"index", index}, {"payload", payload}, IfNotNull("data", data)},
		[](const JsonValue& reply) { return ESDocument::From(reply["document"]); });
}

Task<> Utils_ESUpdate::Call(const std::string& index, const std::string& id, const TextMap& modify, bool skipQueue) const
{
	// No part of a reply is read, so the caller gets no updated document back.
	return Post("/utility/es/update", {{"index", index}, {"id", id}, {"modify", modify}, {"skipQueue", skipQueue}});
}

Task<PagedCollection<ESDocument>> Utils_ESSearch::Call(const std::string& index, const std::string& query, int32_t limit,
	int32_t offset, const MaybeText& hint, const TextMap& options) const
{
	// The hint is listed even when it is not set, unlike "data" in Utils_ESCreate.
	return Send<PagedCollection<ESDocument>>("/utility/es/search",
		{{"index", index}, {"query", query}, {"limit", limit}, {"offset", offset}, {"hint", hint}, {"options", options}},
		ReadDocuments);
}

Task<PagedCollection<ESDocument>> Utils_ESFullSearch::Call(const std::string& index, const JsonValue& query,
	const JsonValue& options, int32_t limit, int32_t offset, const MaybeText& hint) const
{
	// Differs from the plain search in that query and options are JSON values instead of texts;
	// the pages have the same form.
	return Send<PagedCollection<ESDocument>>("/utility/es/search/full",
		{{"index", index}, {"query", query}, {"options", options}, {"limit", limit}, {"offset", offset}, {"hint", hint}},
		ReadDocuments);
}

} // namespace Vessa
