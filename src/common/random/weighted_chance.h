/*
 * Chooses from a list with a chance proportional to each entry's weight, then returns the chosen
 * value or runs the chosen function. The shared generator is used when the caller gives none.
 */
#pragma once

#include "common/random/random.h"

#include <functional>
#include <vector>

template <class Entry>
concept IWeightedChance = requires(const Entry& entry) { double{entry.Ratio}; };

template <class T>
struct WeightedChanceValue {
	double Ratio = 0;
	T Value = {};
};

struct WeightedChanceFunc {
	double Ratio = 0;
	std::function<void()> Func;
};

// Picks one entry by weight. Every choice takes exactly one fraction, also from an empty list.
namespace WeightedChance {

// Null when nothing is chosen.
template <IWeightedChance Entry>
const Entry* ChooseParam(IRandomAdapter auto& rng, const std::vector<Entry>& parameters)
{
	double total = 0;
	for (const Entry& entry : parameters)
		total += entry.Ratio;

	// With weights 1 and 3 and a fraction of 0.5, remaining starts at 2, falls to 1 and then to
	// -2, so the second entry is chosen.
	double remaining = total * rng.NextDouble();
	for (const Entry& entry : parameters) {
		remaining -= entry.Ratio;
		if (remaining <= 0)
			return &entry;
	}
	return nullptr;
}

template <class T>
T Execute(IRandomAdapter auto& rng, const std::vector<WeightedChanceValue<T>>& parameters)
{
	const auto* chosen = ChooseParam(rng, parameters);
	return chosen ? chosen->Value : T{};
}

void Execute(IRandomAdapter auto& rng, const std::vector<WeightedChanceFunc>& parameters)
{
	// The draw is taken even when the chosen entry has no function; calling an empty one would
	// throw.
	if (const auto* chosen = ChooseParam(rng, parameters); chosen && chosen->Func)
		chosen->Func();
}

template <IWeightedChance Entry>
auto Execute(const std::vector<Entry>& parameters)
{
	return Execute(GlobalRandom(), parameters);
}

} // namespace WeightedChance
