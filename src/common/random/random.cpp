/*
 * Produces repeatable pseudo-random numbers from a table of 55 values and two indices that walk
 * around it. Seeding fills and mixes the table; each plain draw then subtracts one entry from
 * another and stores the result back. Bounded draws scale such a value to their range, so the
 * order and number of calls decide all later results. BufferedRandom stays one draw ahead of its
 * generator.
 */
#include "common/random/random.h"

#include "engine/core/global_state.h"

#include <chrono>
#include <cstdlib>
#include <stdexcept>
#include <utility>

namespace {

constexpr int32_t MSEED = 161803398;
constexpr int kEntries = 55;

// The first round of seeding can overflow, and the sequence depends on its wrapping around.
int32_t Difference(int32_t a, int32_t b)
{
	const auto difference = static_cast<int32_t>(static_cast<uint32_t>(a) - static_cast<uint32_t>(b));
	return difference < 0 ? difference + Random::MBIG : difference;
}

int32_t Advance(int32_t& index)
{
	// Goes from 55 back to 1, never to entry 0.
	return index = index >= kEntries ? 1 : index + 1;
}

const GlobalState reset([] { SeedGlobalRandom(0); }, GlobalState::Stage::Foundation);

} // namespace

// Takes a draw from the global generator, which shifts that one's later values.
Random::Random() : Random(GlobalRandom().Next()) {}

Random::Random(int32_t seed)
{
	auto& entries = state.SeedArray;
	// INT32_MIN has no positive counterpart in 32 bits, so MBIG is used for it. Seeds 5 and -5
	// give the same sequence.
	int32_t mj = MSEED - (seed == INT32_MIN ? MBIG : std::abs(seed));
	int32_t mk = 1;
	entries[kEntries] = mj;
	for (int i = 1; i < kEntries; i++) {
		// 21 and 55 share no factor, so the steps reach each entry from 1 to 54 once; i = 3 gives
		// 63 % 55 = 8.
		entries[21 * i % kEntries] = mk;
		mj = std::exchange(mk, Difference(mj, mk));
	}

	for (int round = 0; round < 4; round++) {
		for (int i = 1; i <= kEntries; i++)
			entries[i] = Difference(entries[i], entries[1 + (i + 30) % kEntries]);
	}
}

void Random::RestoreState(const RandomState& snapshot)
{
	if (snapshot.inext < 0 || snapshot.inextp < 0)
		throw std::out_of_range("A generator's state has a negative index");
	state = snapshot;
}

int32_t Random::Next()
{
	int32_t& entry = state.SeedArray[Advance(state.inext)];
	entry = Difference(entry, state.SeedArray[Advance(state.inextp)]);
	if (entry == MBIG)
		entry--;
	return entry;
}

int32_t Random::Next(int32_t maxValue)
{
	if (maxValue < 0)
		throw std::out_of_range("maxValue must not be negative");
	return static_cast<int32_t>(NextDouble() * maxValue);
}

int32_t Random::Next(int32_t minValue, int32_t maxValue)
{
	if (minValue > maxValue)
		throw std::out_of_range("minValue must not be above maxValue");

	const int64_t range = int64_t{maxValue} - minValue;
	const double fraction = range <= MBIG ? NextDouble() : LargeRangeFraction();
	// Truncating before adding rounds towards minValue: from -3 to 2 with a fraction of 0.5, 2.5
	// becomes 2 and the result is -1, not 0.
	return static_cast<int32_t>(static_cast<int64_t>(fraction * static_cast<double>(range)) + minValue);
}

// One draw has too few values for such a range, so a second one gives it a sign.
double Random::LargeRangeFraction()
{
	const int32_t magnitude = Next();
	const bool negative = Next() % 2 == 0;
	// Shifts -2147483646..2147483646 to 0..4294967292, so the fraction stays below 1.
	return ((negative ? -magnitude : magnitude) + 2147483646.0) / 4294967293.0;
}

void Random::NextBytes(std::span<uint8_t> buffer)
{
	for (uint8_t& byte : buffer)
		byte = static_cast<uint8_t>(Next());
}

float Random::Range(float min, float max)
{
	return (max - min) * NextFloat() + min;
}

Random& GlobalRandom()
{
	static Random generator(static_cast<int32_t>(std::chrono::system_clock::now().time_since_epoch().count()));
	return generator;
}

void SeedGlobalRandom(int32_t seed)
{
	GlobalRandom() = Random(seed);
}

int32_t BufferedRandom::Next()
{
	return std::exchange(next, rng.Next());
}

int32_t BufferedRandom::Next(int32_t maxValue)
{
	if (maxValue < 0)
		throw std::out_of_range("maxValue Must be positive");
	return Next(0, maxValue);
}

int32_t BufferedRandom::Next(int32_t minValue, int32_t maxValue)
{
	if (maxValue < minValue)
		throw std::out_of_range("maxValue must be >= minValue");

	const int64_t range = int64_t{maxValue} - minValue;
	// A range wider than one draw can cover is refused before anything is consumed.
	if (range > Random::MBIG)
		throw std::invalid_argument("The requested range was too large");
	return minValue + static_cast<int32_t>(NextDouble() * static_cast<double>(range));
}
