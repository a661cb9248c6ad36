/*
 * Checks that each byte of a control character is logged as a question mark, while line breaks,
 * tabs and letters beyond ASCII stay.
 */
#include "engine/core/log.h"
#include "support/support.h"

TEST(Log, QuotesNoControlCharacters)
{
	const LogCapture log;
	EngineLog::Error("\x1b[2J\x07 für\n\tno\xC2\x9B");
	EXPECT_EQ(log.entries[0].message, "?[2J? für\n\tno??");
}
