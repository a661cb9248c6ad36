/*
 * Checks every SimEventType value against the Playback registry, naming those missing.
 */
#include "ingame_ui/playback/playback.h"
#include "support/support.h"

TEST(Playback, EveryKindOfRecordHasOne)
{
	for (const SimEventType type : EnumValues<SimEventType>())
		EXPECT_TRUE(Playback::IsRegistered(type)) << ToString(type);
}
