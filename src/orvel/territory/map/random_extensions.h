#pragma once

// Picks that every client must repeat from the same seed. Each makes exactly one draw, and none when it refuses its arguments
// with std::invalid_argument. Candidates are visited in the order given; those whose chance is not above 0 take no part.

#include "common/random/random.h"
#include "engine/core/ordered_map.h"

#include <algorithm>
#include <fmt/format.h>
#include <ranges>

namespace Orvel::Extensions::RandomExtensions {

// A sequence of pairs of an item and its chance.
template <class Range>
concept ItemChances = std::same_as<typename std::ranges::range_value_t<Range>::second_type, float>;

namespace Detail {

// Rounded to single precision.
float SumOfChances(const ItemChances auto& itemChances)
{
	double sum = 0;
	for (const auto& [item, chance] : itemChances) {
		if (chance > 0)
			sum += chance;
	}
	return static_cast<float>(sum);
}

template <class Item>
struct Draw {
	Item item;

	// The draw lay beyond all the chances; the item is then the last candidate.
	bool overshot = false;
};

auto DrawItem(Random& random, const ItemChances auto& itemChances, double totalProbability)
{
	auto last = std::ranges::find_if(itemChances, [](const auto& entry) { return entry.second > 0; });
	if (last == itemChances.end())
		throw std::invalid_argument("itemChances must contain at least one element with a picking chance bigger than 0!");
	if (totalProbability <= 0)
		throw std::invalid_argument("totalProbability must be higher than 0!");

	double remaining = random.NextDouble() * totalProbability;
	for (auto entry = last; entry != itemChances.end(); ++entry) {
		if (!(entry->second > 0))
			continue;
		remaining -= entry->second;
		if (remaining <= 0)
			return Draw{entry->first, false};
		last = entry;
	}
	return Draw{last->first, true};
}

} // namespace Detail

// For a caller that keeps the total itself. Throws std::runtime_error when a total that is too large lets the draw miss every
// item.
auto GetRandomItem(Random& random, const ItemChances auto& itemChances, double totalProbability)
{
	const auto draw = Detail::DrawItem(random, itemChances, totalProbability);
	if (draw.overshot) {
		throw std::runtime_error(fmt::format("No item found? totalProbability: {0} | actualTotalProbability: {1}",
			totalProbability, Detail::SumOfChances(itemChances)));
	}
	return draw.item;
}

// Rounding can make the total a little larger than the chances' sum. That sliver belongs to the last candidate.
auto GetRandomItem(Random& random, const ItemChances auto& itemChances)
{
	return Detail::DrawItem(random, itemChances, Detail::SumOfChances(itemChances)).item;
}

// An item without a chance is never picked.
template <std::ranges::input_range Items, class Item>
Item GetRandomItem(Random& random, const Items& items, const OrderedMap<Item, float>& selectionChances)
{
	std::vector<std::pair<Item, float>> itemChances;
	for (const auto& item : items) {
		const float* chance = selectionChances.Find(item);
		itemChances.emplace_back(item, chance ? *chance : 0);
	}
	return GetRandomItem(random, itemChances);
}

// Every item is as likely as any other.
template <std::ranges::random_access_range Items>
	requires(!ItemChances<Items>)
auto GetRandomItem(Random& random, const Items& items)
{
	if (std::ranges::empty(items))
		throw std::invalid_argument("items can't be empty!");
	return items[random.Next(0, static_cast<int32_t>(std::ranges::size(items)))];
}

} // namespace Orvel::Extensions::RandomExtensions
