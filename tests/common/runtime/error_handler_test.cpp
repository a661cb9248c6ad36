/*
 * Checks the crash report from the logged exception to its text, and the cleaning of exception
 * details. The fixture installs two callbacks, one for the error text and one for the full report,
 * and then starts listening; from there a logged exception sets off a report. LogCapture shows
 * what was logged on the way. The last tests call the formatting directly and need no handler.
 */
#include "common/basics/debug.h"
#include "common/runtime/error_handler.h"
#include "common/runtime/exception_extensions.h"
#include "common/time/timer.h"
#include "support/support.h"

#include <gmock/gmock.h>

using testing::ElementsAre;
using testing::EndsWith;
using testing::HasSubstr;

namespace {

std::exception_ptr Failure(const std::string& message)
{
	return std::make_exception_ptr(std::range_error(message));
}

class CrashReports : public testing::Test {
protected:
	CrashReports()
	{
		// Both callbacks write into this fixture, so a test can see which of them ran and how
		// often.
		ErrorHandler::Initialise([this](const std::string& text) { handled.push_back(text); },
			[this](const std::string& report) { copied.push_back(report); });
		ErrorHandler::StartListeningForExceptions();
	}

	LogCapture log;
	std::vector<std::string> handled;
	std::vector<std::string> copied;
};

TEST_F(CrashReports, OnlyAnExceptionStartsOne)
{
	ErrorHandler::AddSystemDetail("Store", [] { return "first"; });
	// A name that is already registered keeps its first getter.
	ErrorHandler::AddSystemDetail("Store", [] { return "second"; });
	QMDebug::LogError("no crash");
	QMDebug::LogException(Failure("broken"));

	// The plain error has started no report.
	ASSERT_EQ(copied.size(), 1u);
	EXPECT_THAT(copied[0],
		testing::MatchesRegex("App Id: .+\nPlatform: LinuxPlayer\nVersion: [0-9.]+\nDevice ID: [0-9a-f]{32}\nDevice Model: .+\n"
							  "OS: Linux .+\nCPU: .+\nRAM: [1-9][0-9]+ MB\nGPU: .+\nGraphics Info: .+\n"
							  "UtcNow: 2026-03-14_00-00-00\nStore: first\n\nrange_error: broken\n"));
	// The report is itself logged as an error, and that must not start another one.
	EXPECT_THAT(log.Messages(LogSeverity::Error), ElementsAre("no crash", "GAME CRASHED! Dump: \n" + copied[0]));
	EXPECT_THAT(handled, ElementsAre("range_error: broken\n"));
}

TEST_F(CrashReports, SurviveFailingGettersAndClipboards)
{
	ErrorHandler::AddSystemDetail("Account", []() -> std::string { throw std::logic_error("signed out"); });
	// Logs an exception while the report is being built; it must not start a report within the
	// report.
	ErrorHandler::AddSystemDetail("Build", [] { return QMDebug::LogException(Failure("again")), "7"; });
	// Replaces the callbacks but keeps the details added above.
	ErrorHandler::Initialise(
		[this](const std::string& text) {
			// Stops listening from inside the callback, so the second exception below is ignored.
			ErrorHandler::StopListeningForExceptions();
			handled.push_back(text);
		},
		[](const std::string&) { throw std::runtime_error("no clipboard"); });
	QMDebug::LogException(Failure("broken"));
	QMDebug::LogException(Failure("on the way out"));

	// The failing getter leaves its error as the value, and the later details still follow.
	EXPECT_THAT(log.Messages(LogSeverity::Error), ElementsAre(HasSubstr("Account: logic_error: signed out\nBuild: 7\n")));
	EXPECT_EQ(handled.size(), 1u);
}

TEST_F(CrashReports, ListBundledFailuresAndDropTheMachinery)
{
	// Once the server's time is known, the report gains a ServerTime line.
	QMTimer::ServerTimeSuccess(kTestStart + 90min);
	// An empty text produces no report, so one copy is expected below.
	ErrorHandler::DumpCrashLog("");
	ErrorHandler::DumpCrashLog(std::make_exception_ptr(AggregateException(
		{Failure("one\n in FrameLoop::RunReady()\nlast"), Failure("two (at <00000000000000000000000000000000>:0)")})));

	const std::string rule = std::string(42, '#') + "\n";
	EXPECT_THAT(copied,
		ElementsAre(EndsWith("ServerTime: 2026-03-14_01-30-00\n\n=== Aggregate Exceptions:\n\n" + rule +
			"range_error: one\nlast\n" + rule + "range_error: two ()\n" + rule)));
	// A direct dump copies the report without calling the error callback.
	EXPECT_TRUE(handled.empty());
}

TEST(ExceptionDetails, CleanTheLinesAfterTheFirst)
{
	using enum ExceptionCleanOptions;
	const std::string unknown = "  at Menu.Open () [0x00000] in <00000000000000000000000000000000>:0";
	// The limit of 3 includes the first line. Lines removed by an option do not count, so a and b
	// both fit after "[x]", whereas a blank line that is kept takes a place and pushes b out.
	const std::tuple<std::string, ExceptionCleanOptions, std::string> cases[] = {
		{"Menu:Open() (at C:\\proj\\Assets\\Scripts\\menu.cpp:12)", All, "- Menu:Open() Scripts/menu.cpp:12\n"},
		{"in /Users/me/proj/Library/PackageCache/a.cpp", FullFilePath, "- in Package:/a.cpp\n"},
		{unknown, LeadingAt, "- Menu.Open ()\n"},
		{unknown, All, "- Menu.Open ()  in <00000000000000000000000000000000>:0\n"},
		{" \na\nb", None, "- \n- a\n"},
		{" \n[x]\na\nb\nc", EmptyLines | SquareBrackets, "- a\n- b\n"},
	};
	for (const auto& [lines, options, expected] : cases)
		EXPECT_EQ(GetExceptionDetails(Failure("[top]\n" + lines), 3, {}, options), "range_error: [top]\n" + expected);
	// A limit of zero leaves out even the message.
	EXPECT_EQ(GetExceptionDetails(Failure("top"), 0, {}, All), "");
}

TEST(ExceptionDetails, ShowCausesWithReplacementsInOrder)
{
	try {
		try {
			std::rethrow_exception(Failure("Shop.Menu"));
		} catch (...) {
			// Has to run inside the catch block, because it attaches the exception being handled
			// as the cause.
			std::throw_with_nested(std::runtime_error("Shop.Till"));
		}
	} catch (...) {
		// Replacements apply in the given order: with "Shop" first, the cause would read S.Menu
		// instead of SM.
		EXPECT_EQ(
			GetExceptionDetails(std::current_exception(), 9, {{"Shop.Menu", "SM"}, {"Shop", "S"}}, ExceptionCleanOptions::All),
			"runtime_error: S.Till\n- range_error: SM\n");
	}
}

} // namespace
