#pragma once

#include <functional>
#include <string>
#include <string_view>

// The log of matches and their connections. Its lines go nowhere unless somebody sets a sink.
namespace ServerLogging {

void SetSink(std::function<void(const std::string& line)> sink);

// The time for a sink to put before its lines: "13:05:09 24/12/2026", in UTC.
std::string DateString();

void LogError(std::string_view text);
void LogTag(std::string_view tag, std::string_view text);
void LogErrorTag(std::string_view tag, std::string_view text);

} // namespace ServerLogging
