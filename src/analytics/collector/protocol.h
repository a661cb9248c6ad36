#pragma once

// What is said to the event collector over HTTP, and what its replies mean.

#include "analytics/collector/settings.h"
#include "common/text/json_forms.h"
#include "engine/net/web.h"

// An event on its way to the collector. The backup of the queue is a list of these.
struct QueuedEvent {
	std::string name;

	// When it was queued, or last put into a request.
	DateTime time;
	int retries = 0;
	std::string path;
	bool persist = true;
	AnalyticsColumns data;

	FIELDS(Required(name), Required(time), retries, Required(path), persist, Required(data))
};

// The signed-in player, as the collector checks it. The session id is a live token and must never reach a log.
struct QMAnalytics_AuthModel {
	// Throws std::invalid_argument for an id below 1 or an empty session.
	QMAnalytics_AuthModel(int appId, int skuId, std::string sessionId);

	int appId;
	int skuId;
	std::string sessionId;
};

namespace CollectorProtocol {

// Who makes a request.
struct Sender {
	std::string userAgent;
	int doNotTrack = 0;
	std::optional<QMAnalytics_AuthModel> authentication;
};

// Both add the time that an event has waited since its last attempt to its column "_delta".
WebRequest SingleRequest(const CollectorSettings& settings, const Sender& sender, QueuedEvent& event);

// The events must agree on whether they persist.
WebRequest BatchRequest(const CollectorSettings& settings, const Sender& sender, std::vector<QueuedEvent>& events);

// The collector's answer about one event.
struct EventReply {
	bool IsAccepted() const;

	// Whether the collector wants no more events of this name.
	bool DisablesName() const;

	int64_t status = 0;
	std::string body;

	FIELDS(Required(status), body)
};

// The answers in the order of the batch's events. Some or all may be missing, and a batch that failed has none.
std::vector<std::optional<EventReply>> RepliesToBatch(const WebResponse& response, size_t eventCount);

} // namespace CollectorProtocol
