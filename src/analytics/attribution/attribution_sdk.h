#pragma once

#include "analytics/analytics_data.h"
#include "engine/core/task.h"

class Component;

// The account at the install-attribution service. The key is a setting of the build and must never reach a log.
struct AttributionConfig {
	// These throw std::invalid_argument without a key, or without any app id.
	AttributionConfig(
		std::string devKey, std::string mobileAppId, std::string steamAppId, bool enableTCFDataCollection, bool isDebug = false);
	static AttributionConfig GetMultiPlatformConfig(
		std::string devKey, std::string mobileAppId, std::string steamAppId, bool enableTCFDataCollection, bool isDebug = false);
	static AttributionConfig GetMobileConfig(
		std::string devKey, std::string appId, bool enableTCFDataCollection, bool isDebug = false);
	static AttributionConfig GetSteamConfig(
		std::string devKey, std::string appId, bool enableTCFDataCollection, bool isDebug = false);

	const std::string DevKey;
	const std::string MobileAppId;
	const std::string SteamAppId;

	// Whether the SDK may read what the player consented to.
	const bool EnableTCFDataCollection;
	const bool IsDebug;
};

// What one advertisement earned.
struct AdRevenue {
	std::string country;
	std::string adUnit;
	std::string adType;
	std::string placement;
	std::string mediationNetwork;
	std::string currency;
	double revenue = 0;
};

// A platform's way to the install-attribution service. None of its calls reports an error.
class IAttributionSdk {
public:
	// How a purchase comes to SendEvent. An implementation renames these to what its service expects.
	static constexpr const char* kPurchaseEvent = "purchase";
	static constexpr const char* kCustomerUserId = "customer_user_id";
	static constexpr const char* kContentId = "content_id";
	static constexpr const char* kContent = "content";
	static constexpr const char* kCurrency = "currency";
	static constexpr const char* kRevenue = "revenue";
	static constexpr const char* kQuantity = "quantity";

	virtual ~IAttributionSdk() = default;

	virtual void Init(const std::string& devKey, Component& parentObject) = 0;
	virtual void SetIsDebug(bool shouldEnable) = 0;
	virtual void EnableTCFDataCollection(bool shouldCollectTcfData) = 0;
	virtual Task<> RequestAuthorizationTracking(TimeSpan timeout) = 0;

	virtual void StartSdk() = 0;
	virtual void StopSdk() = 0;

	virtual void SetCustomerId(const std::string& vessaId) = 0;
	virtual void SendEvent(const std::string& eventName, const AnalyticsColumns& eventValues) = 0;
	virtual void LogAdRevenue(const AdRevenue& adRevenue) = 0;
};
