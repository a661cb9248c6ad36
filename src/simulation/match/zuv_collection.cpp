/*
 * Turns a bad side index into the exception that ZuvCollection promises.
 */
#include "simulation/match/zuv_collection.h"

#include <fmt/core.h>

void ThrowNotASide(int index)
{
	throw std::out_of_range(fmt::format("{} index isn't valid! Must be between 0 to {}!", index, kSides));
}
