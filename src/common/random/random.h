#pragma once

#include "engine/core/fields.h"

#include <array>
#include <concepts>
#include <cstdint>
#include <span>

// What the random operations on sequences ask of a generator. Upper bounds are exclusive.
template <class Generator>
concept IRandomAdapter = requires(Generator& generator, int32_t bound) {
	{ generator.Next(bound) } -> std::same_as<int32_t>;
	{ generator.Next(bound, bound) } -> std::same_as<int32_t>;
	{ generator.NextDouble() } -> std::same_as<double>;
};

// A complete snapshot of a Random.
struct RandomState {
	int32_t inext = 0;
	int32_t inextp = 21;

	// Entry 0 is never used.
	std::array<int32_t, 56> SeedArray = {};

	bool operator==(const RandomState&) const = default;

	FIELDS(Required(inext), Required(inextp), Required(SeedArray))
};

// Knuth's subtractive generator. Whatever must follow from a seed draws from it, so its arithmetic and the number of
// draws that each operation makes are rules of the game. A refused draw throws std::out_of_range and consumes nothing.
class Random {
public:
	static constexpr int32_t MBIG = 2147483647;

	// The double nearest to 1 / MBIG. Dividing by MBIG instead would round differently.
	static constexpr double kInverse = 4.656612875245797e-10;

	// Differs from run to run, unless a test has seeded the global generator.
	Random();
	explicit Random(int32_t seed);
	explicit Random(const RandomState& snapshot) { RestoreState(snapshot); }

	RandomState MakeState() const { return state; }
	void RestoreState(const RandomState& snapshot);

	// Whether both will draw the same from now on.
	bool operator==(const Random&) const = default;

	// From 0 to MBIG - 1.
	int32_t Next();

	// These draw also when the range is empty, and then return the lower bound.
	int32_t Next(int32_t maxValue);
	int32_t Next(int32_t minValue, int32_t maxValue);

	// In [0, 1).
	double NextDouble() { return Next() * kInverse; }
	float NextFloat() { return static_cast<float>(NextDouble()); }

	void NextBytes(std::span<uint8_t> buffer);
	bool Bool() { return Next() > MBIG / 2; }
	int32_t Range(int32_t min, int32_t max) { return Next(min, max); }
	float Range(float min, float max);

private:
	double LargeRangeFraction();

	RandomState state;
};

// For what need not be repeatable: tips, idle animations, new seeds. Every test starts with the same seed in it.
Random& GlobalRandom();
void SeedGlobalRandom(int32_t seed);

// A Random that shows its next value before it is drawn.
class BufferedRandom {
public:
	explicit BufferedRandom(int32_t seed) : rng(seed), next(rng.Next()) {}

	int32_t PeekNext() const { return next; }
	double PeekNextDouble() const { return next * Random::kInverse; }

	int32_t Next();
	int32_t Next(int32_t maxValue);
	int32_t Next(int32_t minValue, int32_t maxValue);
	double NextDouble() { return Next() * Random::kInverse; }

private:
	Random rng;
	int32_t next;
};
