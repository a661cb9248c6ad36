/*
 * Holds the account settings for the attribution service and refuses incomplete ones. The named
 * functions all end in the one constructor, so its checks apply to them too.
 */
#include "analytics/attribution/attribution_sdk.h"

AttributionConfig::AttributionConfig(
	std::string devKey, std::string mobileAppId, std::string steamAppId, bool enableTCFDataCollection, bool isDebug)
	: DevKey(std::move(devKey)), MobileAppId(std::move(mobileAppId)), SteamAppId(std::move(steamAppId)),
	  EnableTCFDataCollection(enableTCFDataCollection), IsDebug(isDebug)
{
	// Tests the members, because the parameters have been moved from by now.
	if (DevKey.empty())
		throw std::invalid_argument("devKey can't be empty");
	// One id is enough; it throws only when both are empty, so a single-platform config passes.
	if (MobileAppId.empty() && SteamAppId.empty())
		throw std::invalid_argument("App ID can't be empty");
}

AttributionConfig AttributionConfig::GetMultiPlatformConfig(
	std::string devKey, std::string mobileAppId, std::string steamAppId, bool enableTCFDataCollection, bool isDebug)
{
	return {std::move(devKey), std::move(mobileAppId), std::move(steamAppId), enableTCFDataCollection, isDebug};
}

AttributionConfig AttributionConfig::GetMobileConfig(
	std::string devKey, std::string appId, bool enableTCFDataCollection, bool isDebug)
{
	return {std::move(devKey), std::move(appId), "", enableTCFDataCollection, isDebug};
}

AttributionConfig AttributionConfig::GetSteamConfig(
	std::string devKey, std::string appId, bool enableTCFDataCollection, bool isDebug)
{
	return {std::move(devKey), "", std::move(appId), enableTCFDataCollection, isDebug};
}
