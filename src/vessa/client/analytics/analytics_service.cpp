/*
 * Builds reports about damaged or unreadable files and posts them as forms to the data health
 * collector. Send filters the events and adds the facts about the app, then leaves the request to
 * Post. The two are tied together by disabledNames: a reply seen in Post can silence an event name
 * for later calls of Send.
 */
#include "vessa/client/analytics/analytics_service.h"

#include "common/basics/version.h"
#include "common/text/time_text.h"
#include "engine/core/global_state.h"
#include "engine/net/web.h"
#include "engine/system/device.h"
#include "vessa/deployment.h"
#include "vessa/utils/hash.h"

#include <set>

namespace Vessa::Client::Analytics {

AnalyticsEvent DataCorruptionEvent(const std::string& fileName, const std::string& extension)
{
	return {"corvexreadfile", {{"filename", fileName}, {"filetype", extension}}};
}

AnalyticsEvent IgnoreFailedReadEvent(const std::string& fileName)
{
	return {"ignorefailedread", {{"filename", fileName}}};
}

AnalyticsEvent IndexFileRegenEvent(bool success)
{
	return {"corvexregenindexfile", {{"outcome", success ? "success" : "fail"}}};
}

namespace AnalyticsService {

bool isDisabled = false;
std::string noVessaID;
MaybeText salt;

namespace {

constexpr TimeSpan kTimeout = 60s;

// The events that the collector has asked not to hear of again.
std::set<std::string> disabledNames;

const GlobalState reset([] {
	isDisabled = false;
	noVessaID.clear();
	salt.reset();
	disabledNames.clear();
});

Task<> Post(AnalyticsEvent event)
{
	// The event's name is the end of the path, as in "/vessa/mobile/ignorefailedread".
	WebRequest request = {.method = "POST",
		.url = WithPath(Deployment::Current().dataHealthCollector, "/vessa/mobile/" + event.Name),
		.headers = {{"Content-Type", "application/x-www-form-urlencoded"}},
		.body = Web::EncodeForm(event.form),
		.timeout = kTimeout};
	// The hash covers the salt followed by the encoded body, so the body must be final before it
	// is signed.
	if (salt)
		request.headers.Set("signature", Hash::HexMD5(*salt + request.body));

	const WebResponse response = co_await Web::Send(std::move(request));
	try {
		// Only the text "disabled" silences the name; any other error leaves it in use.
		if (JsonValue::Parse(response.body)["error"].AsText() == "disabled")
			disabledNames.insert(event.Name);
	} catch (const JsonError&) {
		// An error page, or no reply at all, asks for nothing.
	}
}

} // namespace

void Send(AnalyticsEvent event)
{
	// An empty collector address switches the reports off.
	if (isDisabled || disabledNames.contains(event.Name) || Deployment::Current().dataHealthCollector.empty())
		return;

	event.form["created_at"] = FormatDate(Clock::UtcNow(), "yyyy-MM-dd HH:mm:ss");
	event.form["platform"] = AppFacts::kPlatform;
	event.form["app"] = AppFacts::kProductName;
	// Only the major number is sent: "7" for version 7.12.3.
	event.form["version"] = std::to_string(Version::FromVersionString(AppFacts::VersionText()).Major);
	if (!noVessaID.empty())
		event.form["userId"] = noVessaID;
	// Nobody awaits the task. Post takes the event by value, so the event does not depend on this
	// call's parameter.
	Post(std::move(event));
}

} // namespace AnalyticsService
} // namespace Vessa::Client::Analytics
