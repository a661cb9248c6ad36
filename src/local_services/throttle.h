#pragma once

#include "engine/core/clock.h"

#include <string>
#include <unordered_map>

namespace Local {

// Slows down guessing and flooding. Each key, such as an address or an account, has some tries at once and gets one back in
// each interval. It counts in the frame loop's real time and is forgotten at a restart.
class Throttle {
public:
	Throttle(int triesAtOnce, TimeSpan interval) : triesAtOnce(triesAtOnce), interval(interval) {}

	// Refuses with kTooManyRequests when the key has no try left.
	void Spend(const std::string& key);
	bool TrySpend(const std::string& key);

	// For a try that turned out to be honest.
	void Refund(const std::string& key);

private:
	const int triesAtOnce;
	const TimeSpan interval;

	// When each key has all its tries again.
	std::unordered_map<std::string, TimeSpan> restedAt;
	size_t sweepAtSize = 0;
};

} // namespace Local
