/*
 * Hands the game's messages to EngineLog. Errors pass through Write, tagged ones after Tagged has
 * put "tag: " in front, while LogException builds its own entry because that also carries the
 * exception.
 */
#include "common/basics/debug.h"

void QMDebug::Write(LogSeverity severity, std::string message, std::string_view context)
{
	EngineLog::Write({severity, std::move(message), std::string(context)});
}

std::string QMDebug::Tagged(std::string_view tag, std::string_view message)
{
	return fmt::format("{}: {}", tag, message);
}

void QMDebug::LogError(std::string message, std::string_view context)
{
	Write(LogSeverity::Error, std::move(message), context);
}

void QMDebug::LogErrorTag(std::string_view tag, std::string_view message, std::string_view context)
{
	LogError(Tagged(tag, message), context);
}

void QMDebug::LogException(std::exception_ptr exception, std::string_view context)
{
	EngineLog::Write({LogSeverity::Exception, MessageOf(exception), std::string(context), exception});
}
