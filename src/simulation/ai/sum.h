#pragma once

#include <cstdint>

// What the value of all elements adds up to.
template <class Range, class Value>
int Sum(const Range& range, Value value)
{
	int64_t sum = 0;
	for (const auto& element : range)
		sum += value(element);
	return static_cast<int>(sum);
}
