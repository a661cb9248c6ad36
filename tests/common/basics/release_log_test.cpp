// This file is compiled the way a shipped client is.
#undef QM_DEBUG

#include "common/basics/debug.h"
#include "support/support.h"

TEST(QMDebug, AShippedClientLogsOnlyErrorsAndEvaluatesNothingElse)
{
	const LogCapture log;
	int evaluated = 0;
	QM_VERBOSE(QMDebug::LogFormat("{}", ++evaluated));
	QMDebug::LogWarningTag("[Tag]", "a warning");
	QMDebug::LogErrorTag("[Tag]", "an error");

	EXPECT_EQ(evaluated, 0);
	ASSERT_EQ(log.entries.size(), 1u);
	EXPECT_EQ(log.entries[0].message, "[Tag]: an error");
}
