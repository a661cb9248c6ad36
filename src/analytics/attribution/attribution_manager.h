#pragma once

#include "analytics/analytics_service.h"
#include "analytics/attribution/attribution_sdk.h"
#include "engine/scene/component.h"

// Owns the install-attribution SDK across scene loads, and passes the game's calls on to it. Where there is no SDK, as on
// Linux, the manager removes itself at once and every call does nothing.
class AttributionManager : public Component {
public:
	// A platform that has an SDK says here how it is made, before Instantiate.
	using SdkFactory = std::function<std::unique_ptr<IAttributionSdk>(const AttributionConfig&)>;
	static void SetSdkFactory(SdkFactory factory);

	// Throws std::logic_error while there is a manager.
	static void Instantiate(const AttributionConfig& config);
	static AttributionManager* Instance();

	// Gives the player a minute to answer.
	static Task<> RequestAuthorizationTracking();

	static void StartSdk();
	static void StopSdk();
	static bool IsSdkStarted();

	static void SetPlayerId(const std::string& vessaId);
	static void SendEvent(const std::string& eventName, const AnalyticsColumns& eventValues = {});
	static void ReportIapEvent(const std::string& userId, const AnalyticsPurchase& purchase, int quantity = 1);
	static void LogAdRevenue(const AdRevenue& adRevenue);

private:
	// Null without a manager.
	static IAttributionSdk* Sdk();

	void OnCreate() override;
	void OnDestroy() override;

	std::unique_ptr<IAttributionSdk> sdk;
	bool isSdkStarted = false;
};
