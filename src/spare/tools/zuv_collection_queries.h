#pragma once

#include "simulation/match/zuv_collection.h"

#include <algorithm>
#include <iterator>
#include <type_traits>

// Questions to the two sides of a match that the rules never ask.

// Whether a value is an object that is missing. Flags and numbers are always there.
template <class T>
bool IsMissing(const T& element)
{
	if constexpr (std::is_arithmetic_v<T> || std::is_enum_v<T> || !requires { element == nullptr; })
		return false;
	else
		return element == nullptr;
}

template <class T>
bool AllNull(const ZuvCollection<T>& sides)
{
	return sides.All(IsMissing<T>);
}

template <class T>
bool AnyNull(const ZuvCollection<T>& sides)
{
	return sides.Any(IsMissing<T>);
}

template <class T>
T FirstOrDefault(const ZuvCollection<T>& sides)
{
	return *sides.begin();
}

template <class T>
T LastOrDefault(const ZuvCollection<T>& sides)
{
	return *std::prev(sides.end());
}

template <class T>
T FirstOrDefault(const ZuvCollection<T>& sides, auto predicate)
{
	const auto found = std::find_if(sides.begin(), sides.end(), predicate);
	return found == sides.end() ? T{} : *found;
}

// These throw std::logic_error where there is nothing to give.
template <class T>
T First(const ZuvCollection<T>& sides)
{
	return IsMissing(*sides.begin()) ? throw std::logic_error("Sequence contains no elements") : FirstOrDefault(sides);
}

template <class T>
T Last(const ZuvCollection<T>& sides)
{
	return IsMissing(*std::prev(sides.end())) ? throw std::logic_error("Sequence contains no elements") : LastOrDefault(sides);
}

template <class T>
T First(const ZuvCollection<T>& sides, auto predicate)
{
	const auto found = std::find_if(sides.begin(), sides.end(), predicate);
	return found == sides.end() ? throw std::logic_error("No element satisfies the condition in predicate") : *found;
}
