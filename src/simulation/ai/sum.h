#pragma once

#include <cstdint>

// What the value of all elements adds up to.
template <class Range, class Value>
int64_t Sum(const Range& range, Value value)
{
	int64_t sum = 0;
	for (const auto& element : range)
		sum += value(element);
	return sum;
}
