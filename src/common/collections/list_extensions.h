#pragma once

// Short names for the everyday questions about a list. An element's default is T{}: null, zero or empty.

#include <algorithm>
#include <stdexcept>
#include <vector>

template <class List>
using ElementOf = std::iter_value_t<decltype(std::begin(std::declval<const List&>()))>;

// clang-format off
template <class Match, class List>
concept TestOf = std::predicate<Match&, const ElementOf<List>&>;
// clang-format on

template <class List>
bool Any(const List& list)
{
	return !std::empty(list);
}

template <class List, TestOf<List> Match = std::identity>
bool All(const List& list, Match match = {})
{
	return std::ranges::all_of(list, match);
}

template <class List>
bool Contains(const List& list, const ElementOf<List>& item)
{
	return std::ranges::find(list, item) != std::end(list);
}

template <class List, TestOf<List> Match>
bool Contains(const List& list, Match match)
{
	return std::ranges::any_of(list, match);
}

// -1 when no element from the start index on matches.
template <class List, TestOf<List> Match>
int FindIndex(const List& source, int startIndex, Match match)
{
	if (startIndex < 0)
		throw std::out_of_range("startIndex must not be negative");
	const auto from = std::ranges::next(std::begin(source), startIndex, std::end(source));
	const auto found = std::find_if(from, std::end(source), match);
	return found == std::end(source) ? -1 : static_cast<int>(found - std::begin(source));
}

template <class List, TestOf<List> Match>
int FindIndex(const List& source, Match match)
{
	return FindIndex(source, 0, match);
}

template <class List>
int IndexOf(const List& source, const ElementOf<List>& item)
{
	return FindIndex(source, [&](const auto& element) { return element == item; });
}

template <class List, TestOf<List> Match>
ElementOf<List> FirstOrDefault(const List& list, Match match)
{
	const auto found = std::ranges::find_if(list, match);
	return found == std::end(list) ? ElementOf<List>{} : *found;
}

template <class List>
ElementOf<List> FirstOrDefault(const List& list)
{
	return Any(list) ? *std::begin(list) : ElementOf<List>{};
}

// Removes the last element and returns it.
template <class List>
ElementOf<List> Pop(List& list)
{
	if (list.empty())
		throw std::out_of_range("An empty list has no last element");
	ElementOf<List> last = std::move(list.back());
	list.pop_back();
	return last;
}

template <class List>
void Resize(List& list, int size, const ElementOf<List>& value)
{
	if (size < 0)
		throw std::out_of_range("size must not be negative");
	list.resize(size, value);
}

// Groups of the size given, the last holding the rest. A size below 1 gives no group.
template <class T>
std::vector<std::vector<T>> Split(const std::vector<T>& list, int size)
{
	std::vector<std::vector<T>> groups;
	for (auto start = list.begin(); size > 0 && start != list.end(); start += groups.back().size())
		groups.emplace_back(start, std::ranges::next(start, size, list.end()));
	return groups;
}
