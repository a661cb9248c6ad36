/*
 * Turns event values into text and gathers them in a record that refuses a parameter name it
 * already holds.
 */
#include "analytics/analytics_data.h"

#include "common/text/format.h"

std::string AnalyticsToStringConvert::Apply(std::string_view text)
{
	return std::string(text);
}

std::string AnalyticsToStringConvert::Apply(float number)
{
	return FormatValue(number);
}

std::string AnalyticsToStringConvert::Apply(DateTime time)
{
	return FormatValue(time, "yyyy-MM-dd HH:mm:ss");
}

AnalyticsData::AnalyticsData(std::string eventName, const AnalyticsPairs& pairs) : EventName(std::move(eventName))
{
	AddPairs(pairs);
}

AnalyticsData& AnalyticsData::AddPairs(const AnalyticsPairs& pairs)
{
	for (const auto& [name, value] : pairs) {
		// Also catches a name repeated within the list. Pairs ahead of the duplicate stay in the
		// record.
		if (EventData.contains(name))
			throw std::invalid_argument("The event " + EventName + " already has the parameter " + name);
		EventData[name] = value;
	}
	return *this;
}
