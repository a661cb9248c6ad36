#pragma once

#include "engine/core/log.h"

#include <fmt/core.h>

// The game's way into the log. A context is the name of the object that a line is about.
//
// Information and warnings exist only where QM_DEBUG is defined. Write them inside QM_VERBOSE, so that
// other builds do not even evaluate the arguments:
//     QM_VERBOSE(QMDebug::LogTag(kTag, Describe(request)));
namespace QMDebug {

void Write(LogSeverity severity, std::string message, std::string_view context = {});
std::string Tagged(std::string_view tag, std::string_view message);

#ifdef QM_DEBUG
constexpr bool kVerbose = true;
#else
constexpr bool kVerbose = false;
#endif

// Unnamed, because two files of one program may differ in QM_DEBUG.
namespace {

inline void Log(std::string message, std::string_view context = {})
{
	if (kVerbose)
		Write(LogSeverity::Information, std::move(message), context);
}

inline void LogWarning(std::string message, std::string_view context = {})
{
	if (kVerbose)
		Write(LogSeverity::Warning, std::move(message), context);
}

inline void LogTag(std::string_view tag, std::string_view message, std::string_view context = {})
{
	Log(Tagged(tag, message), context);
}

inline void LogWarningTag(std::string_view tag, std::string_view message, std::string_view context = {})
{
	LogWarning(Tagged(tag, message), context);
}

template <class... Args>
void LogFormat(fmt::format_string<Args...> format, Args&&... args)
{
	Log(fmt::format(format, std::forward<Args>(args)...));
}

template <class... Args>
void LogWarningFormat(fmt::format_string<Args...> format, Args&&... args)
{
	LogWarning(fmt::format(format, std::forward<Args>(args)...));
}

} // namespace

void LogError(std::string message, std::string_view context = {});
void LogErrorTag(std::string_view tag, std::string_view message, std::string_view context = {});

template <class... Args>
void LogErrorFormat(fmt::format_string<Args...> format, Args&&... args)
{
	LogError(fmt::format(format, std::forward<Args>(args)...));
}

// Starts a crash report.
void LogException(std::exception_ptr exception, std::string_view context = {});

// Assertions are not logged in any build.
inline void LogAssertion(std::string_view, std::string_view = {}) {}

template <class... Args>
void LogAssertionFormat(fmt::format_string<Args...>, Args&&...)
{}

} // namespace QMDebug

#define QM_VERBOSE(call) \
	do { \
		if constexpr (QMDebug::kVerbose) \
			call; \
	} while (false)
