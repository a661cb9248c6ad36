/*
 * Draws a repeatable sequence from a single number of state. Every draw goes through Next, so the
 * same seed and order of calls give the same results, and an added or dropped draw shifts those
 * that follow.
 */
#include "spare/tools/seeded_random.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr uint64_t Multiplier = 16807;
constexpr int64_t Modulus = 2147483647;
constexpr float twopi = 6.2831855f;

} // namespace

int32_t SeededRandom::Next()
{
	// Unsigned, because the product of a large seed wraps around.
	const auto product = static_cast<int64_t>(static_cast<uint64_t>(currentSeed) * Multiplier);
	// The remainder is negative when the product has wrapped to a negative number, hence abs. Seed
	// 1 gives 16807, then 282475249.
	currentSeed = std::abs(product % Modulus);
	return static_cast<int32_t>(currentSeed);
}

double SeededRandom::NextDouble()
{
	return Next() / static_cast<double>(Modulus - 1);
}

float SeededRandom::NextFloat()
{
	// The largest results round up to 2^31 as floats, so 1 can occur.
	return static_cast<float>(Next()) * 0x1p-31f;
}

int32_t SeededRandom::Range(int32_t min, int32_t max)
{
	const auto [low, high] = std::minmax(min, max);
	const auto difference = static_cast<int32_t>(int64_t{high} - low);
	// Range(2, 5) adds a remainder of 0 to 2 and gives 2 to 4, never the upper bound.
	return difference == 0 ? high : low + Next() % difference;
}

float SeededRandom::Range(float min, float max)
{
	const auto [low, high] = std::minmax(min, max);
	return low + (high - low) * NextFloat();
}

int SeededRandom::sign()
{
	return NextFloat() < 0.5f ? -1 : 1;
}

std::array<float, 2> SeededRandom::point()
{
	return {NextFloat(), NextFloat()};
}

float SeededRandom::NextNormal()
{
	const auto [u1, u2] = point();
	// The Box-Muller transform, which uses two draws. A u1 of 0 gives an infinity, which the clamp
	// turns into 0 or 1.
	const double standard = std::sqrt(-2 * std::log(double{u1})) * std::cos(double{u2 * twopi});
	return std::clamp(static_cast<float>(standard) * 0.125f + 0.5f, 0.0f, 1.0f);
}

float SeededRandom::NormalRange(float min, float max)
{
	return (max - min) * NextNormal() + min;
}

int32_t SeededRandom::NormalRange(int32_t min, int32_t max)
{
	// The cast cuts towards zero, so 5.8 gives 5.
	return static_cast<int32_t>(NormalRange(static_cast<float>(min), static_cast<float>(max)));
}
