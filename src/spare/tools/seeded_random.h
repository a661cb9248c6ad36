#pragma once

#include <array>
#include <cstdint>

// The small Park-Miller generator. It refuses nothing: reversed bounds are put in order. Seeded with 0 it stays 0.
class SeededRandom {
public:
	explicit SeededRandom(int64_t seed) { SetSeed(seed); }
	explicit SeededRandom(int32_t seed) : currentSeed(seed < 0 && seed != INT32_MIN ? -seed : seed) {}

	void SetSeed(uint32_t seed) { currentSeed = seed; }
	void SetSeed(int64_t seed) { currentSeed = seed < 0 && seed != INT64_MIN ? -seed : seed; }
	int64_t CurrentSeed() const { return currentSeed; }

	int32_t Next();
	int32_t Next(int32_t maxValue) { return Range(0, maxValue); }
	int32_t Next(int32_t minValue, int32_t maxValue) { return Range(minValue, maxValue); }

	// In [0, 1], with 1 included.
	double NextDouble();
	float NextFloat();

	// Draws nothing when the bounds are equal.
	int32_t Range(int32_t min, int32_t max);
	float Range(float min, float max);

	// -1 or 1.
	int sign();

	// The x and y of a point in the unit square.
	std::array<float, 2> point();

	// Normally distributed around 0.5 with a deviation of 0.125, clamped to [0, 1].
	float NextNormal();
	float NormalRange(float min, float max);
	int32_t NormalRange(int32_t min, int32_t max);

private:
	int64_t currentSeed;
};
