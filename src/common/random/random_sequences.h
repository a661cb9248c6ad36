#pragma once

// Random choices over sequences. A seed must mean the same everywhere, so the number and order of the draws are part of
// each operation: std::shuffle and std::sample are no substitutes, and neither is one of these for another.

#include "common/random/random.h"

#include <iterator>
#include <utility>
#include <vector>

// The result of Shuffle and TakeRandom. It draws only while it is walked, once for each element reached; every walk
// copies the source afresh. It refers to the generator, and to the source unless that was a temporary.
template <class Source, IRandomAdapter Generator>
class RandomOrder {
public:
	using value_type = std::iter_value_t<decltype(std::begin(std::declval<const Source&>()))>;

	class Walk {
	public:
		using value_type = RandomOrder::value_type;
		using difference_type = std::ptrdiff_t;

		explicit Walk(const RandomOrder& order) : random(&order.random)
		{
			if (order.count < 1)
				return;
			buffer.assign(std::begin(order.source), std::end(order.source));
			size = static_cast<int32_t>(buffer.size());
			count = order.count < size ? order.count : size;
			Draw();
		}

		const value_type& operator*() const { return buffer[position]; }
		bool operator==(std::default_sentinel_t) const { return position >= count; }
		void operator++(int) { ++*this; }
		Walk& operator++()
		{
			position++;
			Draw();
			return *this;
		}

	private:
		friend RandomOrder;

		void Draw()
		{
			if (position < count)
				std::swap(buffer[position], buffer[random->Next(position, size)]);
		}

		Generator* random;
		std::vector<value_type> buffer;
		int32_t size = 0;
		int32_t count = 0;
		int32_t position = 0;
	};

	RandomOrder(Source&& source, Generator& random, int32_t count)
		: source(std::forward<Source>(source)), random(random), count(count)
	{}

	Walk begin() const { return Walk(*this); }
	std::default_sentinel_t end() const { return {}; }

	// Walks to the end.
	std::vector<value_type> ToList() const
	{
		Walk walk = begin();
		while (walk != end())
			++walk;
		walk.buffer.erase(walk.buffer.begin() + walk.count, walk.buffer.end());
		return std::move(walk.buffer);
	}

	// One draw, or none when there is nothing to take.
	value_type FirstOrDefault() const
	{
		const Walk walk = begin();
		return walk == end() ? value_type{} : *walk;
	}

private:
	Source source;
	Generator& random;
	int32_t count;
};

// Up to count elements in random order.
template <class Source, IRandomAdapter Generator>
[[nodiscard]] RandomOrder<Source, Generator> TakeRandom(Source&& source, Generator& random, int32_t count)
{
	return {std::forward<Source>(source), random, count};
}

// The order that ShuffleInPlace would leave, without changing the source.
template <class Source, IRandomAdapter Generator>
[[nodiscard]] RandomOrder<Source, Generator> Shuffle(Source&& source, Generator& random)
{
	return TakeRandom(std::forward<Source>(source), random, INT32_MAX);
}

// One draw for each element, also for the last, which has nowhere to go.
template <class List>
void ShuffleInPlace(List& source, IRandomAdapter auto& random)
{
	const auto count = static_cast<int32_t>(std::size(source));
	for (int32_t i = 0; i < count; i++)
		std::swap(source[i], source[random.Next(i, count)]);
}

// One draw for each element, unlike TakeRandom(source, random, 1).
template <class Source>
auto RandomElementOrDefault(Source&& source, IRandomAdapter auto& random)
{
	std::iter_value_t<decltype(std::begin(source))> chosen{};
	int32_t seen = 0;
	for (const auto& element : source) {
		if (random.Next(++seen) == 0)
			chosen = element;
	}
	return chosen;
}
