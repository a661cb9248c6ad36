#pragma once

// Edits of a vector that take an index as a signed number and check it, and sorts that keep equal elements in their order.

#include "spare/tools/comparers.h"

#include <algorithm>
#include <stdexcept>
#include <type_traits>
#include <vector>

namespace ArrayUtilities {

template <class T>
void Insert(std::vector<T>& array, std::type_identity_t<T> element)
{
	array.push_back(std::move(element));
}

template <class T>
void Insert(std::vector<T>& array, int index, std::type_identity_t<T> element)
{
	if (index < 0 || index > std::ssize(array))
		throw std::out_of_range("index: Given insertion index was out of range");
	array.insert(array.begin() + index, std::move(element));
}

// The removals say whether anything was removed.
template <class T>
bool RemoveAt(std::vector<T>& array, int index)
{
	if (index < 0 || index >= std::ssize(array))
		return false;
	array.erase(array.begin() + index);
	return true;
}

template <class T>
bool Remove(std::vector<T>& array, const std::type_identity_t<T>& element)
{
	return RemoveAt(array, static_cast<int>(std::ranges::find(array, element) - array.begin()));
}

template <class T>
bool RemoveAll(std::vector<T>& array, std::predicate<const T&> auto match)
{
	return std::erase_if(array, match) > 0;
}

// The comparer is given the array's element first.
template <class T>
bool RemoveAll(std::vector<T>& array, std::type_identity_t<T> element, std::predicate<const T&, const T&> auto comparer)
{
	return RemoveAll(array, [&](const T& present) { return comparer(present, element); });
}

template <class T>
void Concat(std::vector<T>& array1, std::vector<T> array2)
{
	std::ranges::move(array2, std::back_inserter(array1));
}

// Appends what the first array lacked before the call, so repeats within the second all come along.
template <class T>
void Union(std::vector<T>& array1, std::vector<T> array2, std::predicate<const T&, const T&> auto comparer)
{
	std::erase_if(array2, [&](const T& offered) {
		return std::ranges::any_of(array1, [&](const T& present) { return comparer(present, offered); });
	});
	Concat(array1, std::move(array2));
}

// False, with T{} as the value, for an index outside the array.
template <class T>
bool AtIndex(const std::vector<T>& array, int index, T& value)
{
	const bool inside = index >= 0 && index < std::ssize(array);
	value = inside ? array[index] : T{};
	return inside;
}

template <class T>
void CopyToArray(std::vector<T>& array, const std::ranges::input_range auto& collection)
{
	array = std::vector<T>(std::ranges::begin(collection), std::ranges::end(collection));
}

template <class T>
void StableSort(std::vector<T>& values, std::type_identity_t<Comparison<T>> comparison)
{
	std::ranges::stable_sort(values, FunctionalComparer<T>{std::move(comparison)});
}

// Sorts the first so many, without allocating.
template <class T>
void InsertionSort(std::vector<T>& values, int count, const FunctionalComparer<T>& comparer)
{
	const auto end = std::ranges::next(values.begin(), std::max(count, 0), values.end());
	for (auto next = values.begin(); next != end; ++next)
		std::rotate(std::upper_bound(values.begin(), next, *next, std::cref(comparer)), next, next + 1);
}

} // namespace ArrayUtilities

namespace CollectionExtensions {

using ArrayUtilities::AtIndex;
using ArrayUtilities::StableSort;

// The last element takes the place of the removed one.
template <class T>
bool RemoveUnordered(std::vector<T>& list, const std::type_identity_t<T>& item)
{
	const auto found = std::ranges::find(list, item);
	if (found == list.end())
		return false;
	std::iter_swap(found, list.end() - 1);
	list.pop_back();
	return true;
}

template <class T>
void EnsureCapacity(std::vector<T>& list, int capacity)
{
	list.reserve(std::max(capacity, 0));
}

} // namespace CollectionExtensions
