#pragma once

#include <algorithm>
#include <stdexcept>
#include <utility>
#include <vector>

namespace ArrayExtensions {

// The first so many, or all when there are fewer, and the rest.
template <class T>
std::pair<std::vector<T>, std::vector<T>> Split(const std::vector<T>& array, int selectionCount)
{
	if (selectionCount < 0)
		throw std::out_of_range("selectionCount: Must be 0, or greater");
	const auto middle = std::ranges::next(array.begin(), selectionCount, array.end());
	return {{array.begin(), middle}, {middle, array.end()}};
}

// Counts round the array, which must not be empty: -1 is its last element.
int WrapIndex(const std::ranges::sized_range auto& array, int index)
{
	const auto size = static_cast<int>(std::ranges::size(array));
	return (index % size + size) % size;
}

} // namespace ArrayExtensions

namespace HashSetExtensions {

// Gives how many of the values were new.
int AddRange(auto& target, const std::ranges::input_range auto& values)
{
	const size_t before = target.size();
	target.insert(std::ranges::begin(values), std::ranges::end(values));
	return static_cast<int>(target.size() - before);
}

} // namespace HashSetExtensions
