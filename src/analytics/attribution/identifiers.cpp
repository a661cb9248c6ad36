/*
 * Derives both identifiers as MD5 digests of the device id, with different prefixes to keep them
 * apart.
 */
#include "analytics/attribution/identifiers.h"

#include "analytics/network_utilities.h"
#include "engine/system/device.h"

std::string QMAttribution::AdId(int appId)
{
	return NetworkUtilities::md5("AD" + std::to_string(appId) + Device::UniqueId());
}

std::string QMAttribution::AttributionId()
{
	return NetworkUtilities::md5("ATTR" + Device::UniqueId());
}
