/*
 * Gathers sent analytics events through the global send hook, for tests to look up by name.
 */
#pragma once

#include "analytics/analytics.h"

// The analytics events that the game sends from now until it quits.
class SentEvents {
public:
	SentEvents()
	{
		// The hook owns a share of the list, so it can still be called after this object is gone.
		QMAnalytics::SetSendHook([events = events](const AnalyticsData& event) { events->push_back(event); });
	}

	std::vector<AnalyticsColumns> Named(std::string_view name) const
	{
		std::vector<AnalyticsColumns> found;
		for (const AnalyticsData& event : *events) {
			if (event.EventName == name)
				found.push_back(event.EventData);
		}
		return found;
	}

	size_t CountOf(std::string_view name) const { return Named(name).size(); }

private:
	const std::shared_ptr<std::vector<AnalyticsData>> events = std::make_shared<std::vector<AnalyticsData>>();
};
