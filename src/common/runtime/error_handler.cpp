/*
 * Builds crash reports from logged exceptions or from direct calls. While listening, a log entry
 * goes to ReadExceptionsAndForceQuit, which passes its text to DumpCrashLog and then hands the raw
 * text to the exception callback. DumpCrashLog puts the system details in front of the cleaned
 * text, writes the report to the error log and offers it to the clipboard callback. Callbacks,
 * extra details and the listener live in one Handler, which the reset replaces whole, so
 * afterwards nothing listens until StartListeningForExceptions is called again.
 */
#include "common/runtime/error_handler.h"

#include "common/basics/debug.h"
#include "common/basics/exceptions.h"
#include "common/basics/strings.h"
#include "common/text/format.h"
#include "common/text/regex.h"
#include "common/time/timer.h"
#include "engine/core/global_state.h"
#include "engine/core/ordered_map.h"
#include "engine/system/device.h"
#include "engine/system/user_folders.h"

namespace ErrorHandler {
namespace {

struct Handler {
	HandleException handleException;
	CopyToClipboard copyToClipboard;
	OrderedMap<std::string, SystemDetailValue> extraSystemDetails;
	std::shared_ptr<EngineLog::Listener> listener;

	// An exception that a callback logs during a report must not start another.
	bool reporting = false;
};

// Never destroyed: its listener must not outlive the log.
Handler& State()
{
	static Handler& handler = *new Handler;
	return handler;
}

const GlobalState reset([] { State() = {}; }, GlobalState::Stage::Objects);

// A getter that throws gets the text of its exception as its value, so one bad detail does not
// cost the whole report.
std::string ValueOrFailure(const SystemDetailValue& getter)
{
	try {
		return getter();
	} catch (...) {
		return GetTypeAndMessage(std::current_exception());
	}
}

std::string GetSystemDetails()
{
	std::string details = StringFormat("App Id: {0}\nPlatform: {1}\nVersion: {2}\nDevice ID: {3}\nDevice Model: {4}\n",
		AppFacts::kIdentifier, AppFacts::kPlatform, AppFacts::VersionText(), Device::UniqueId(), Device::Model());
	details += StringFormat("OS: {0}\nCPU: {1}\nRAM: {2} MB\nGPU: {3}\nGraphics Info: {4}\n", Device::OperatingSystem(),
		Device::ProcessorType(), Device::MemoryMegabytes(), Device::Graphics().name, Device::Graphics().version);
	// The label tells which clock the time comes from.
	if (TimeUtil::IsUsingServerTime())
		details += StringFormat("ServerTime: {0:yyyy-MM-dd_HH-mm-ss}\n", TimeUtil::OnlineTime());
	else
		details += StringFormat("UtcNow: {0:yyyy-MM-dd_HH-mm-ss}\n", Clock::UtcNow());

	for (const auto& [name, getter] : State().extraSystemDetails)
		details += name + ": " + ValueOrFailure(getter) + "\n";
	return details;
}

// Removes the lines of task machinery, and the placeholders of unknown source positions.
std::string CleanupExceptionStrings(std::string_view text)
{
	// The first four alternatives take a whole line with its line break, so no gap remains. The
	// last two take only the placeholder and leave the rest of the line.
	static const Regex RegexMatchPattern(".*System\\.Threading.*\\n"
										 "|.*System\\.Runtime\\.CompilerServices.*\\n"
										 "|.*System\\.Action\\.Invoke.*\\n"
										 "|.*FrameLoop::RunReady.*\\n"
										 "|(at <00000000000000000000000000000000>:0)"
										 "|\\[0x00000\\] in <00000000000000000000000000000000>:0");
	return Strings::IsBlank(text) ? "" : RegexMatchPattern.Replace(text, "");
}

std::string ToCustomString(std::exception_ptr exception)
{
	// Rethrowing is the way to learn the type behind an exception_ptr.
	try {
		std::rethrow_exception(exception);
	} catch (const AggregateException& aggregate) {
		const std::string separator = "##########################################\n";
		std::string text = "=== Aggregate Exceptions:\n\n" + separator;
		// A separator follows each inner text as well as the heading, so two inner exceptions give
		// three separators.
		for (const std::exception_ptr& inner : aggregate.InnerExceptions)
			text += FullTextOf(inner) + "\n" + separator;
		return text;
	} catch (...) {
		return FullTextOf(exception);
	}
}

void CopyAndWriteCrashLog(const std::string& report)
{
	// Logged before the clipboard is tried, so that a callback that throws cannot lose the report.
	QMDebug::LogError("GAME CRASHED! Dump: \n" + report);
	try {
		if (State().copyToClipboard)
			State().copyToClipboard(report);
	} catch (...) {
		// The log has the report already.
	}
}

void ReadExceptionsAndForceQuit(const LogEntry& entry)
{
	if (entry.severity != LogSeverity::Exception || State().reporting)
		return;

	// An entry without an exception object is reported by its message. The line break keeps the
	// text from ever being empty, so DumpCrashLog does not skip it.
	const std::string text = (entry.exception ? FullTextOf(entry.exception) : entry.message) + "\n" + entry.context;
	State().reporting = true;
	try {
		// The report comes before the callback, which may end the application.
		DumpCrashLog(text);
		// The copy keeps the function alive while it runs, even if it calls Initialise and so
		// replaces the stored one.
		if (const HandleException handleException = State().handleException)
			handleException(text);
	} catch (...) {
		// Whoever logged the exception has no way to deal with another one.
		QMDebug::LogError(FullTextOf(std::current_exception()));
	}
	State().reporting = false;
}

} // namespace

void Initialise(HandleException handleException, CopyToClipboard copyToClipboard)
{
	State().handleException = std::move(handleException);
	State().copyToClipboard = std::move(copyToClipboard);
}

void StartListeningForExceptions()
{
	State().listener = std::make_shared<EngineLog::Listener>(ReadExceptionsAndForceQuit);
}

void StopListeningForExceptions()
{
	State().listener = nullptr;
}

void AddSystemDetail(const std::string& key, SystemDetailValue valueGetter)
{
	// The getter is only stored here. It runs anew for each report, so its value is that of the
	// moment of the crash.
	if (!State().extraSystemDetails.contains(key))
		State().extraSystemDetails[key] = std::move(valueGetter);
}

void DumpCrashLog(std::string_view text)
{
	if (!text.empty())
		CopyAndWriteCrashLog(GetSystemDetails() + "\n" + CleanupExceptionStrings(text));
}

void DumpCrashLog(std::exception_ptr exception)
{
	if (exception)
		DumpCrashLog(ToCustomString(exception));
}

std::string CrashLogRoot()
{
	return UserFolders::Persistent();
}

} // namespace ErrorHandler

std::string ApplicationUtilities::UniqueDeviceId()
{
	return Device::UniqueId();
}
