/*
 * Limits tries with a single time per key, which each try pushes one interval further ahead.
 */
#include "local_services/throttle.h"

#include "local_services/call.h"

#include <algorithm>

namespace Local {

void Throttle::Spend(const std::string& key)
{
	if (!TrySpend(key))
		throw Refusal(kTooManyRequests);
}

bool Throttle::TrySpend(const std::string& key)
{
	const TimeSpan now = Clock::RealTimeSpan();
	if (restedAt.size() > sweepAtSize) {
		std::erase_if(restedAt, [now](const auto& entry) { return entry.second <= now; });
		sweepAtSize = 2 * restedAt.size();
	}

	TimeSpan& rested = restedAt[key];
	// With 10 tries and 5s, a rested key's tenth try in a row reaches now + 50s and passes; the
	// eleventh would reach 55s and is refused, leaving the time unchanged.
	const TimeSpan afterThisTry = std::max(rested, now) + interval;
	if (afterThisTry - now > triesAtOnce * interval)
		return false;
	rested = afterThisTry;
	return true;
}

void Throttle::Refund(const std::string& key)
{
	// A key without an entry already has all its tries.
	if (const auto entry = restedAt.find(key); entry != restedAt.end())
		entry->second -= interval;
}

} // namespace Local
