#pragma once

#include "analytics/analytics_service.h"

// The marketing events and their parameters, and what each outside platform calls them.
namespace MarketingNames {

using Overrides = OrderedMap<std::string, std::string>;

namespace Events {
constexpr const char* LevelAchieved = "LevelAchieved";
constexpr const char* Login = "login";
} // namespace Events

namespace Parameters {
constexpr const char* Level = "level";
constexpr const char* Success = "success";
} // namespace Parameters

// The name itself when the table has no other, or an empty one.
std::string GetOverridenValue(const Overrides& overrides, const std::string& name);

} // namespace MarketingNames

// Hands marketing events to the install-attribution SDK, where there is one.
class AttributionAnalytics : public AnalyticsService {
public:
	AttributionAnalytics() { serviceFilter = AnalyticsServiceFilter::Marketing; }

	void SendDataEventWithID(AnalyticsGroupSettings group, const std::string& userId, AnalyticsData& data) override;
	void SendIAPEventWithID(AnalyticsGroupSettings group, const std::string& userId, const AnalyticsPurchase& purchase) override;
};

// A platform's way to a social network's record of app events. None of its calls reports an error.
class ISocialSdk {
public:
	// How a purchase comes to LogPurchase. An implementation renames these to what its service expects.
	static constexpr const char* kContentId = "content_id";
	static constexpr const char* kDescription = "description";

	virtual ~ISocialSdk() = default;

	virtual void Init(std::function<void()> onComplete) = 0;
	virtual bool IsInitialized() const = 0;
	virtual void ActivateApp() = 0;
	virtual void LogAppEvent(const std::string& name, const AnalyticsColumns& parameters) = 0;
	virtual void LogPurchase(float amount, const std::string& currency, const AnalyticsColumns& parameters) = 0;
};

// Hands marketing events to a social network's SDK. They wait while that starts up, and are dropped once the application quits.
class SocialAnalytics : public AnalyticsService {
public:
	// On a phone the SDK also rests while the application is in the background.
	enum class Platform { Desktop, Mobile };

	// Without an SDK, as on Linux, every event is dropped.
	explicit SocialAnalytics(std::unique_ptr<ISocialSdk> sdk = nullptr, Platform platform = Platform::Desktop);

	void AppFocusChanged(bool hasFocus) override;
	void AppWillQuit() override;
	void SendDataEventWithID(AnalyticsGroupSettings group, const std::string& userId, AnalyticsData& data) override;
	void SendIAPEventWithID(AnalyticsGroupSettings group, const std::string& userId, const AnalyticsPurchase& purchase) override;

private:
	enum class State { Initializing, Initialized, Stopped };

	void Activate();
	void WhenInitialized(std::function<void()> call);

	State state = State::Stopped;
	std::vector<std::function<void()>> waiting;
	const Platform platform;
	const std::unique_ptr<ISocialSdk> sdk;
};
