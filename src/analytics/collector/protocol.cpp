/*
 * Turns queued events into signed POST requests and the collector's responses into one reply for
 * each event. Both request builders take an event through BuildPayload, which brings its waiting
 * time up to date and signs its text, and then through Post, which adds the headers. Building
 * changes the event itself, so one that is kept for another attempt carries the delay it has
 * gathered so far.
 */
#include "analytics/collector/protocol.h"

#include "analytics/network_utilities.h"
#include "common/basics/strings.h"

QMAnalytics_AuthModel::QMAnalytics_AuthModel(int appId, int skuId, std::string sessionId)
	: appId(appId), skuId(skuId), sessionId(std::move(sessionId))
{
	if (appId < 1)
		throw std::invalid_argument("'appId' cannot be smaller than 1.");
	if (skuId < 1)
		throw std::invalid_argument("'skuId' cannot be smaller than 1.");
	// Checks the member, because the parameter of the same name has already been moved from.
	if (this->sessionId.empty())
		throw std::invalid_argument("'sessionId' cannot be null or empty.");
}

namespace CollectorProtocol {
namespace {

constexpr int kSuccessResponseCode = 204;
constexpr const char* kKeyDelta = "_delta";

constexpr const char* kHeader_DNT = "donottrack";
constexpr const char* kHeader_Signature = "signature";
constexpr const char* kHeader_Persistence = "x-persistence";
constexpr const char* kHeader_VessaAuth_AppId = "qm-appid";
constexpr const char* kHeader_VessaAuth_SessionId = "qm-sessionid";
constexpr const char* kHeader_VessaAuth_SkuId = "qm-skuid";

// The data stays text, also inside a batch, because the signature covers its very bytes.
struct EventPayload {
	// Inside a batch this still tells where the event belongs, as the request itself goes to the
	// multi endpoint.
	std::string path;
	std::string signature;
	std::string data;

	FIELDS(path, signature, data)
};

struct MultiEventPayload {
	std::vector<EventPayload> events;

	FIELDS(events)
};

// With these defaults an unreadable body gives an empty error, and so disables nothing.
struct Verdict {
	bool send = false;
	std::string error;

	FIELDS(send, error)
};

struct BatchReply {
	std::vector<std::optional<EventReply>> responses;

	FIELDS(responses)
};

EventPayload BuildPayload(QueuedEvent& event, const std::string& salt)
{
	// Moving the event's time to now makes the next attempt add only the wait since this one.
	// Queued at 0 s, sent at 2 s and again at 5 s, an event reports 2000 and then 2000 + 3000 =
	// 5000. A column that holds no number counts as 0.
	const DateTime now = Clock::UtcNow();
	const auto waited = std::chrono::duration_cast<std::chrono::milliseconds>(now - std::exchange(event.time, now));
	std::string& delta = event.data[kKeyDelta];
	delta = std::to_string(Strings::Parse<int64_t>(delta).value_or(0) + waited.count());

	// Must follow the change of the delta, so that the signature covers it. The same string is
	// signed and sent.
	const std::string body = ToJsonText(event.data);
	return {event.path, NetworkUtilities::Signature(salt, body), body};
}

// A batch has no signature of its own.
WebRequest Post(const CollectorSettings& settings, const Sender& sender, const EventPayload& payload, bool persist)
{
	HttpHeaders headers = {
		{NetworkUtilities::kHeader_UserAgent, sender.userAgent},
		{kHeader_DNT, std::to_string(sender.doNotTrack)},
		{NetworkUtilities::kHeader_ContentType, NetworkUtilities::kContentTypeJson},
	};
	if (!payload.signature.empty())
		headers.Set(kHeader_Signature, payload.signature);
	if (!persist)
		headers.Set(kHeader_Persistence, "skip");
	if (const auto& authentication = sender.authentication) {
		headers.Set(kHeader_VessaAuth_AppId, std::to_string(authentication->appId));
		headers.Set(kHeader_VessaAuth_SessionId, authentication->sessionId);
		headers.Set(kHeader_VessaAuth_SkuId, std::to_string(authentication->skuId));
	}
	return {"POST", settings.host + "/" + payload.path, headers, payload.data, std::chrono::seconds(settings.requestTimeout)};
}

// A reply that cannot be read says nothing. The events have arrived all the same.
template <class Reply>
Reply Read(std::string_view body)
{
	try {
		return FromJsonText<Reply>(body, JsonReader("reply", JsonReader::Mode::Lenient));
	} catch (const JsonError&) {
		return {};
	}
}

} // namespace

WebRequest SingleRequest(const CollectorSettings& settings, const Sender& sender, QueuedEvent& event)
{
	return Post(settings, sender, BuildPayload(event, settings.salt), event.persist);
}

WebRequest BatchRequest(const CollectorSettings& settings, const Sender& sender, std::vector<QueuedEvent>& events)
{
	MultiEventPayload batch;
	for (QueuedEvent& event : events)
		batch.events.push_back(BuildPayload(event, settings.salt));
	// The list must not be empty: the first event's flag decides for the whole request.
	return Post(settings, sender, {.path = settings.multiEndpoint, .data = ToJsonText(batch)}, events.front().persist);
}

bool EventReply::IsAccepted() const
{
	return NetworkUtilities::IsHTTPSuccess(status);
}

bool EventReply::DisablesName() const
{
	// Only a success other than 204 has its body read, so a refusal never disables a name.
	if (!IsAccepted() || status == kSuccessResponseCode)
		return false;
	const auto verdict = Read<Verdict>(body);
	return !verdict.send && verdict.error == "disabled";
}

std::vector<std::optional<EventReply>> RepliesToBatch(const WebResponse& response, size_t eventCount)
{
	std::vector<std::optional<EventReply>> replies;
	// An empty 204 accepts the whole batch at once.
	if (response.status == kSuccessResponseCode && response.body.empty())
		replies.assign(eventCount, EventReply{kSuccessResponseCode});
	else if (response.IsSuccess())
		replies = Read<BatchReply>(response.body).responses;
	// Keeps one slot for each event: for 3 events and 2 replies the third slot is empty, and
	// surplus replies are cut off. After a failed request all slots are empty.
	replies.resize(eventCount);
	return replies;
}

} // namespace CollectorProtocol
