#pragma once

// Short ways to send, for the files of this folder.

#include "analytics/events/analytics_manager.h"

namespace AnalyticsManager {

inline void Report(std::string eventName, const AnalyticsPairs& pairs = {})
{
	Send(AnalyticsData(std::move(eventName), pairs));
}

inline void ReportToMarketing(std::string eventName, const AnalyticsPairs& pairs = {})
{
	Send(AnalyticsData(std::move(eventName), pairs), AnalyticsEventGroup::global, AnalyticsServiceFilter::Marketing);
}

// The column that ties an event to its match.
inline AnalyticsPair GameId()
{
	return {"game_id", Context().match_id};
}

} // namespace AnalyticsManager
