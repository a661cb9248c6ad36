/*
 * Formats tagged log lines and hands each to one sink shared by the whole program, within the call
 * that logs it. Setting a sink replaces the former one, and a reset takes it away.
 */
#include "simbridge/protocol/server_logging.h"

#include "common/text/time_text.h"
#include "engine/core/global_state.h"

#include <fmt/core.h>

namespace {

std::function<void(const std::string&)> currentSink;
const GlobalState reset([] { currentSink = nullptr; });

template <class... Args>
void Write(fmt::format_string<Args...> format, Args&&... args)
{
	// Tested before the formatting, so a line that nobody hears costs none.
	if (currentSink)
		currentSink(fmt::format(format, std::forward<Args>(args)...));
}

} // namespace

void ServerLogging::SetSink(std::function<void(const std::string& line)> sink)
{
	currentSink = std::move(sink);
}

std::string ServerLogging::DateString()
{
	return FormatDate(Clock::UtcNow(), "HH:mm:ss dd/MM/yyyy");
}

void ServerLogging::LogError(std::string_view text)
{
	Write("[ERROR] {}", text);
}

void ServerLogging::LogTag(std::string_view tag, std::string_view text)
{
	Write("[{}] {}", tag, text);
}

void ServerLogging::LogErrorTag(std::string_view tag, std::string_view text)
{
	Write("[ERROR] [{}] {}", tag, text);
}
