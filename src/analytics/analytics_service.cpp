/*
 * Keeps a service's basic state and matches its filter.
 */
#include "analytics/analytics_service.h"

void AnalyticsService::Reset()
{
	initialised = false;
	enabled = false;
	DoNotTrack = 0;
}

void AnalyticsService::Init(std::shared_ptr<IFileIO>, const std::string&)
{
	initialised = true;
}

bool AnalyticsService::PassFilter(AnalyticsServiceFilter filter) const
{
	// One shared bit is enough: Base (1) passes All (3) but not Marketing (2).
	return (static_cast<int>(filter) & static_cast<int>(serviceFilter)) != 0;
}
