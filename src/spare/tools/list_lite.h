#pragma once

#include "spare/tools/comparers.h"

#include <algorithm>
#include <iterator>
#include <span>
#include <stdexcept>
#include <vector>

// A vector that grows by half instead of doubling. It trusts its callers: indices and ranges must lie inside the list.
// The searches give -1 when they find nothing.
template <class T>
class ListLite {
public:
	// Goes by position, so a walk survives the list's growing or shrinking, and meets what is added on the way.
	struct Enumerator {
		const T& operator*() const { return (*list)[index]; }
		bool operator==(std::default_sentinel_t) const { return index >= list->Count(); }

		Enumerator& operator++()
		{
			index++;
			return *this;
		}

		const ListLite* list;
		int index = 0;
	};

	explicit ListLite(int capacity = kDefaultCapacity) { items.reserve(capacity); }

	int Count() const { return static_cast<int>(items.size()); }
	int Capacity() const { return static_cast<int>(items.capacity()); }

	// A capacity below the count is ignored.
	void SetCapacity(int value)
	{
		if (value < Count() || value == Capacity())
			return;
		std::vector<T> resized;
		resized.reserve(value);
		std::ranges::move(items, std::back_inserter(resized));
		items = std::move(resized);
	}

	void TrimExcess() { SetCapacity(Count()); }

	std::span<T> Data() { return items; }
	T& operator[](int index) { return items[index]; }
	const T& operator[](int index) const { return items[index]; }
	Enumerator begin() const { return {this}; }
	std::default_sentinel_t end() const { return {}; }

	void Add(T item) { Insert(Count(), std::move(item)); }

	// Throws std::out_of_range when the range leaves the source.
	void Add(std::span<const T> source, int sourceIndex, int length)
	{
		if (length < 1)
			return;
		if (sourceIndex < 0 || length > std::ssize(source) - sourceIndex)
			throw std::out_of_range("The range to add leaves its source");

		// Copied before growing, because the source may be this list.
		std::vector<T> added(source.begin() + sourceIndex, source.begin() + sourceIndex + length);
		EnsureCapacity(Count() + length);
		std::ranges::move(added, std::back_inserter(items));
	}

	void Insert(int index, T item)
	{
		EnsureCapacity(Count() + 1);
		items.insert(items.begin() + index, std::move(item));
	}

	bool Remove(const T& item)
	{
		const int index = IndexOf(item);
		if (index >= 0)
			RemoveAt(index);
		return index >= 0;
	}

	// Gives how many it removed.
	int RemoveAll(std::predicate<const T&> auto match) { return static_cast<int>(std::erase_if(items, match)); }

	void RemoveAt(int index) { items.erase(items.begin() + index); }
	void Clear() { items.clear(); }

	void RemoveRange(int index, int count)
	{
		if (count > 0)
			items.erase(items.begin() + index, items.begin() + index + count);
	}

	bool Contains(const T& item) const { return IndexOf(item) >= 0; }
	bool Exists(std::predicate<const T&> auto match) const { return FindIndex(match) >= 0; }

	// T{} when nothing matches.
	T Find(std::predicate<const T&> auto match) const
	{
		const int index = FindIndex(match);
		return index >= 0 ? items[index] : T{};
	}

	int FindIndex(std::predicate<const T&> auto match) const { return FindIndex(0, match); }
	int FindIndex(int startIndex, std::predicate<const T&> auto match) const
	{
		return FindIndex(startIndex, Count() - startIndex, match);
	}

	int FindIndex(int startIndex, int count, std::predicate<const T&> auto match) const
	{
		const auto last = items.begin() + startIndex + count;
		const auto found = std::find_if(items.begin() + startIndex, last, match);
		return found == last ? -1 : static_cast<int>(found - items.begin());
	}

	int IndexOf(const T& item, int index = 0) const { return IndexOf(item, index, Count() - index); }
	int IndexOf(const T& item, int index, int count) const
	{
		return FindIndex(index, count, [&](const T& element) { return element == item; });
	}

	// Equal elements may change their order.
	void Sort() { std::ranges::sort(items); }
	void Sort(Comparison<T> comparison) { Sort(0, Count(), {std::move(comparison)}); }
	void Sort(int index, int count, const FunctorComparer<T>& comparer)
	{
		std::ranges::sort(Data().subspan(index, count), std::cref(comparer));
	}

	// A comparer is also a function that answers yes or no, and must not be taken for a comparison.
	void Sort(const FunctorComparer<T>& comparer) { Sort(0, Count(), comparer); }

	std::vector<T> ToArray() const { return items; }

	void CopyTo(std::span<T> array, int arrayIndex) const
	{
		if (arrayIndex < 0)
			throw std::out_of_range("The starting array index cannot be negative.");
		if (std::ssize(array) - arrayIndex < Count())
			throw std::invalid_argument("The destination array has fewer elements than the collection.");
		std::ranges::copy(items, array.begin() + arrayIndex);
	}

private:
	static constexpr int kDefaultCapacity = 4;
	static constexpr size_t kMaxArrayLength = 2'146'435'071;

	void EnsureCapacity(int min)
	{
		if (Capacity() >= min)
			return;
		const size_t grown = Capacity() == 0 ? kDefaultCapacity : std::min(items.capacity() * 3 / 2, kMaxArrayLength);
		SetCapacity(std::max(static_cast<int>(grown), min));
	}

	std::vector<T> items;
};

// A ListLite whose Add keeps it in order. Equal elements are in no particular order.
template <class T>
class SortedListLite : public ListLite<T> {
public:
	using SortFunction = Comparison<T>;

	SortedListLite(SortFunction sortFunction, int size) : ListLite<T>(size), sortFunction(std::move(sortFunction)) {}

	void Add(T item)
	{
		const int index = SortedInsert(item);
		ListLite<T>::Insert(index, std::move(item));
	}

	void Insert(int index, T item) = delete;

	// The list keeps its own order.
	void Sort(const Comparison<T>&) {}

private:
	// The search stops at the first equal element that it meets.
	int SortedInsert(const T& item) const
	{
		int low = 0, high = this->Count();
		while (low < high) {
			const int middle = low + (high - low) / 2;
			const int order = sortFunction((*this)[middle], item);
			if (order == 0)
				return middle;
			if (high - low == 1)
				return order > 0 ? low : high;
			(order > 0 ? high : low) = middle;
		}
		return low;
	}

	SortFunction sortFunction;
};
