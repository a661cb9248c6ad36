/*
 * Adds up frame times in milliseconds, counting each frame before it waits for the next.
 */
#include "ingame_ui/animation/task_utils.h"

Task<> TaskUtils::DelayBasedOnGameTime(int milliseconds, bool ignoreTimeScale)
{
	for (float elapsed = 0; elapsed < static_cast<float>(milliseconds);) {
		elapsed += (ignoreTimeScale ? Clock::UnscaledDeltaTime() : Clock::DeltaTime()) * 1000;
		co_await NextFrame();
	}
}
