#pragma once

// Operations on sequences that may hold missing values: null pointers and empty optionals.

#include "common/collections/list_extensions.h"

#include <functional>

template <class T>
bool IsNull([[maybe_unused]] const T& test)
{
	if constexpr (requires { *test, static_cast<bool>(test); })
		return !test;
	else
		return false;
}

template <class T>
bool IsNotNull(const T& test)
{
	return !IsNull(test);
}

// The elements that are not missing; of optionals, their values.
template <class Sequence>
auto WhereNotNull(const Sequence& sequence)
{
	const auto plain = [](const auto& element) {
		if constexpr (requires { element.has_value(); })
			return *element;
		else
			return element;
	};

	std::vector<decltype(plain(*std::begin(sequence)))> present;
	for (const auto& element : sequence) {
		if (IsNotNull(element))
			present.push_back(plain(element));
	}
	return present;
}

// The first element with the greatest key, or the default. Missing elements are skipped.
template <class Sequence, class KeySelector, class Less = std::less<>>
ElementOf<Sequence> MaxOrDefaultBy(const Sequence& source, KeySelector keySelector, Less less = {})
{
	const auto best = std::ranges::max_element(source, [&](const auto& leader, const auto& next) {
		if (IsNull(leader) || IsNull(next))
			return IsNotNull(next);

		// Asked for first, in case the selector draws.
		const auto& leadingKey = std::invoke(keySelector, leader);
		return less(leadingKey, std::invoke(keySelector, next));
	});
	return best == std::end(source) ? ElementOf<Sequence>{} : *best;
}

template <class Sequence, class KeySelector>
ElementOf<Sequence> MinOrDefaultBy(const Sequence& source, KeySelector keySelector)
{
	return MaxOrDefaultBy(source, keySelector, std::greater<>());
}

// As long as the longer input; the shorter one is made up with defaults.
template <class First, class Second>
auto Zip(const First& first, const Second& second)
{
	std::vector<std::pair<ElementOf<First>, ElementOf<Second>>> pairs(std::max(std::size(first), std::size(second)));
	for (auto pair = pairs.begin(); const auto& key : first)
		pair++->first = key;
	for (auto pair = pairs.begin(); const auto& value : second)
		pair++->second = value;
	return pairs;
}

template <class Collection, TestOf<Collection> Predicate>
void AddIf(Collection& collection, const ElementOf<Collection>& item, Predicate predicate)
{
	if (predicate(item))
		collection.insert(collection.end(), item);
}

// Order and repetitions do not matter.
template <class A, class B>
bool IsSubsetOf(const A& a, const B& b)
{
	return All(a, [&](const auto& element) { return Contains(b, element); });
}
