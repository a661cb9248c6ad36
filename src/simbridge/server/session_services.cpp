/*
 * Numbers the current day in UTC and derives the seeds of a replayable match's AIs from the match
 * seed.
 */
#include "simbridge/server/session_services.h"

#include "common/random/random.h"

int SessionServices::CurrentDailyChallengeId() const
{
	return static_cast<int>(std::chrono::floor<std::chrono::days>(Clock::UtcNow().UnixTime()).count());
}

SeededServices::SeededServices(int seed) : seed(seed) {}

int SeededServices::NextAISeed()
{
	// The first call mixes in 1 << 24 and the second 2 << 24, so two AIs of one match start from
	// different seeds.
	return Random(seed ^ (++aiCount << 24)).Next();
}
