#pragma once

#include "vessa/utils/values.h"

#include <algorithm>

// Merges a newer copy of a record into the one at hand, member by member. Each From says whether it changed the member.
namespace Vessa::Mix {

template <class T>
bool From(T& existing, const T& newValue)
{
	return std::exchange(existing, newValue) != newValue;
}

// What is missing or empty erases nothing.
template <class T>
bool From(std::optional<T>& existing, const std::optional<T>& newValue)
{
	return newValue && std::exchange(existing, newValue) != newValue;
}

inline bool From(std::string& existing, const std::string& newValue)
{
	return !newValue.empty() && std::exchange(existing, newValue) != newValue;
}

inline bool From(MaybeText& existing, const std::string& newValue)
{
	return !newValue.empty() && std::exchange(existing, newValue) != newValue;
}

// Unlike a chain of ||, this merges every member.
inline bool AnyOf(std::initializer_list<bool> changes)
{
	return std::ranges::count(changes, true) > 0;
}

} // namespace Vessa::Mix
