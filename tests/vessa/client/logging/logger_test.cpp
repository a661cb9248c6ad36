/*
 * Checks that a logger holds a limited number of entries, hands them to its parent and from there
 * to each subscriber by level.
 */
#include "support/support.h"
#include "vessa/client/logging/logger.h"

using namespace Vessa::Client;

TEST(ClientLogger, KeepsItsLatestEntriesUntilSomebodyHearsThem)
{
	Clock::SetUtcNow(DateTime::FromDate(std::chrono::year(2026) / 3 / 5) + 9h + 7min + 3s);
	// Holds two entries, so the third one that passes its level pushes out the first.
	Logger child(LogLevel::DEBUG, 2);
	child.Log(LogLevel::INFO, "pushed out");
	child.Log(LogLevel::INFO, "one {0}", 1);
	// Without arguments the text is not formatted, and the braces stay.
	child.Log(LogLevel::DEBUG, "two {}");
	child.Log(LogLevel::TRACE, "too fine");

	const auto root = std::make_shared<MultiLevelLogger>();
	child.SetParent(root);
	// Too fine for the child to hold by itself, yet passed on now that it has a parent.
	child.Log(LogLevel::TRACE, "passed up");

	std::string info, trace;
	root->info.Subscribe([&](const std::string& lines) { info += lines; });
	// A later subscriber still gets the entries already delivered to the other one, along with the
	// finer ones.
	root->trace.Subscribe([&](const std::string& lines) { trace += lines; });
	EXPECT_EQ(info, "2026-Mar-05 9:07:03 - one 1\n");
	EXPECT_EQ(trace, info + "2026-Mar-05 9:07:03 - two {}\n2026-Mar-05 9:07:03 - passed up\n");
}
