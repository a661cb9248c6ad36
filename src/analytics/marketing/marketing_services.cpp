/*
 * Passes marketing events and purchases on to an install-attribution SDK and to a social network's
 * SDK. Both services first check that their group is enabled, then translate event and parameter
 * names through a table of their own and add the user id. Attribution calls go out at once. Social
 * calls pass through a small state machine that runs them, keeps them until the SDK is active, or
 * drops them.
 */
#include "analytics/marketing/marketing_services.h"

#include "analytics/attribution/attribution_manager.h"

#include <utility>

namespace {

using namespace MarketingNames;

constexpr const char* kUserId = "userId";

// What one outside platform calls the events and parameters that it has names of its own for.
struct Vocabulary {
	std::string EventName(const AnalyticsData& data) const { return GetOverridenValue(events, data.EventName); }

	AnalyticsColumns EventValues(const std::string& userId, const AnalyticsData& data) const
	{
		AnalyticsColumns values;
		// A parameter without a name of its own in the table keeps the one it has. For attribution
		// "level" turns into "attribution_level".
		for (const auto& [name, value] : data.EventData)
			values[GetOverridenValue(parameters, name)] = value;
		// An event that brings its own user id keeps it.
		if (!values.contains(kUserId))
			values[kUserId] = userId;
		return values;
	}

	Overrides events;
	Overrides parameters;
};

// A build with an SDK puts that platform's standard names here.
const Vocabulary kAttribution = {
	.events = {{Events::LevelAchieved, "attribution_level_achieved"}, {Events::Login, "attribution_login"}},
	.parameters = {{Parameters::Level, "attribution_level"}, {Parameters::Success, "attribution_success"}},
};

const Vocabulary kSocial = {
	.events = {{Events::LevelAchieved, "social_level_achieved"}},
	.parameters = {{Parameters::Level, "social_level"}, {Parameters::Success, "social_success"}},
};

} // namespace

std::string MarketingNames::GetOverridenValue(const Overrides& overrides, const std::string& name)
{
	// An empty entry counts as no entry, so a name never turns into an empty text.
	const std::string* other = overrides.Find(name);
	return other && !other->empty() ? *other : name;
}

void AttributionAnalytics::SendDataEventWithID(AnalyticsGroupSettings group, const std::string& userId, AnalyticsData& data)
{
	if (group.Enabled)
		AttributionManager::SendEvent(kAttribution.EventName(data), kAttribution.EventValues(userId, data));
}

void AttributionAnalytics::SendIAPEventWithID(
	AnalyticsGroupSettings group, const std::string& userId, const AnalyticsPurchase& purchase)
{
	if (group.Enabled)
		AttributionManager::ReportIapEvent(userId, purchase);
}

SocialAnalytics::SocialAnalytics(std::unique_ptr<ISocialSdk> socialSdk, Platform platform)
	: platform(platform), sdk(std::move(socialSdk))
{
	serviceFilter = AnalyticsServiceFilter::Marketing;
	if (!sdk)
		return;
	// Set before Init, because the callback may run at once. The other way round, this line would
	// undo the Initialized state that Activate has just set.
	state = State::Initializing;
	sdk->Init([this] { Activate(); });
}

void SocialAnalytics::AppFocusChanged(bool hasFocus)
{
	// Before the SDK is ready, the callback given to Init does the activating.
	if (!sdk || !sdk->IsInitialized() || platform == Platform::Desktop)
		return;
	if (hasFocus)
		Activate();
	else
		state = State::Initializing;
}

void SocialAnalytics::AppWillQuit()
{
	// From here on WhenInitialized neither runs nor keeps a call.
	state = State::Stopped;
	waiting.clear();
}

void SocialAnalytics::SendDataEventWithID(AnalyticsGroupSettings group, const std::string& userId, AnalyticsData& data)
{
	if (!group.Enabled)
		return;
	// Name and values are copied into the call, since it may run long after data is gone. Without
	// an SDK the state stays Stopped, so the call never gets to use the null pointer.
	WhenInitialized(
		[this, name = kSocial.EventName(data), values = kSocial.EventValues(userId, data)] { sdk->LogAppEvent(name, values); });
}

void SocialAnalytics::SendIAPEventWithID(
	AnalyticsGroupSettings group, const std::string& userId, const AnalyticsPurchase& purchase)
{
	if (!group.Enabled)
		return;
	WhenInitialized([this, userId, purchase] {
		sdk->LogPurchase(purchase.price, purchase.currency,
			{{kUserId, userId}, {ISocialSdk::kContentId, purchase.productId}, {ISocialSdk::kDescription, purchase.productName}});
	});
}

void SocialAnalytics::Activate()
{
	sdk->ActivateApp();
	state = State::Initialized;
	// The queue is emptied before its calls run, in the order they came. The state is already
	// Initialized, so an event sent by one of them goes out directly and does not change the list
	// being walked.
	for (const auto& call : std::exchange(waiting, {}))
		call();
}

void SocialAnalytics::WhenInitialized(std::function<void()> call)
{
	if (state == State::Initialized)
		call();
	else if (state == State::Initializing)
		waiting.push_back(std::move(call));
}
