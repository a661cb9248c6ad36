#pragma once

#include <exception>
#include <functional>
#include <string>

// Turns every exception that reaches the log into a crash report: details of the system, then the exception's text.
// The report goes to the error log and the clipboard, and nowhere else.
namespace ErrorHandler {

// Is given the raw text of the exception, and decides what becomes of the application.
using HandleException = std::function<void(const std::string& text)>;
using CopyToClipboard = std::function<void(const std::string& report)>;
using SystemDetailValue = std::function<std::string()>;

// Either may be empty.
void Initialise(HandleException handleException, CopyToClipboard copyToClipboard);

void StartListeningForExceptions();
void StopListeningForExceptions();

// Adds a line to every report. A key keeps its first getter.
void AddSystemDetail(const std::string& key, SystemDetailValue valueGetter);

// Report at once, listening or not, and without calling the exception callback.
void DumpCrashLog(std::string_view text);
void DumpCrashLog(std::exception_ptr exception);

std::string CrashLogRoot();

} // namespace ErrorHandler

namespace ApplicationUtilities {

std::string UniqueDeviceId();

} // namespace ApplicationUtilities
