#pragma once

#include "engine/core/clock.h"
#include "engine/core/enum.h"
#include "engine/core/ordered_map.h"

#include <concepts>

// How the values of an event become text. The forms are the same in every language.
namespace AnalyticsToStringConvert {

std::string Apply(std::string_view text);
std::string Apply(float number);

// "2026-03-14 17:45:00"
std::string Apply(DateTime time);

std::string Apply(std::integral auto number)
{
	if constexpr (std::same_as<decltype(number), bool>)
		return number ? "true" : "false";
	else
		return std::to_string(number);
}

// Enumerations, ids, and whatever else has a text of its own.
template <class T>
auto Apply(const T& value) -> decltype(ToString(value))
{
	return ToString(value);
}

template <class T>
auto Apply(const T& value) -> decltype(value.ToString())
{
	return value.ToString();
}

template <class T>
std::string Apply(const std::optional<T>& value)
{
	return value ? Apply(*value) : "";
}

} // namespace AnalyticsToStringConvert

// Names and their texts, in the order in which they are sent.
using AnalyticsColumns = OrderedMap<std::string, std::string>;

// A parameter of an event, with its value already turned into text.
struct AnalyticsPair {
	AnalyticsPair(std::string name, const auto& value) : name(std::move(name)), value(AnalyticsToStringConvert::Apply(value)) {}

	std::string name;
	std::string value;
};

using AnalyticsPairs = std::vector<AnalyticsPair>;

// One event: AnalyticsData("setResolution", {{"width", 1280}, {"fullscreen", true}}).
// A parameter that is added twice throws std::invalid_argument.
struct AnalyticsData {
	explicit AnalyticsData(std::string eventName, const AnalyticsPairs& pairs = {});

	AnalyticsData& AddPairs(const AnalyticsPairs& pairs);
	AnalyticsData& AddPair(std::string parameterName, const auto& parameterValue)
	{
		return AddPairs({AnalyticsPair(std::move(parameterName), parameterValue)});
	}

	std::string EventName;
	AnalyticsColumns EventData;
};
