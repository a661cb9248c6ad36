#pragma once

#include <algorithm>
#include <cstdint>
#include <cstring>
#include <memory>
#include <type_traits>
#include <utility>

template <class Range, class T>
concept RangeOf = std::convertible_to<decltype(*std::begin(std::declval<const Range&>())), T>;

// A vector of pointers or other plain values that needs no allocation while it holds no more than kInPlace.
// Unlike those of a vector, its elements move when the list does.
template <class T, size_t kInPlace = 16>
class SmallList {
	static_assert(std::is_trivially_copyable_v<T>);

public:
	using value_type = T;
	using iterator = T*;
	using const_iterator = const T*;

	SmallList() {}
	SmallList(std::initializer_list<T> list) { Append(list); }
	explicit SmallList(const RangeOf<T> auto& range) { Append(range); }
	explicit SmallList(size_t size) { resize(size); }
	SmallList(const SmallList& other)
	{
		if (other.count > kInPlace) [[unlikely]] {
			Append(other);
			return;
		}
		CopyPlaces(other.values);
		count = other.count;
	}
	SmallList(SmallList&& other) noexcept { TakeFrom(other); }
	~SmallList() { Release(); }

	SmallList& operator=(const SmallList& other) { return *this = SmallList(other); }
	SmallList& operator=(SmallList&& other) noexcept
	{
		if (this != &other) {
			Release();
			TakeFrom(other);
		}
		return *this;
	}

	bool operator==(const RangeOf<T> auto& other) const { return std::ranges::equal(*this, other); }

	size_t size() const { return count; }
	bool empty() const { return count == 0; }
	T* data() { return values; }
	const T* data() const { return values; }
	T* begin() { return values; }
	const T* begin() const { return values; }
	T* end() { return values + count; }
	const T* end() const { return values + count; }
	T& operator[](size_t index) { return values[index]; }
	const T& operator[](size_t index) const { return values[index]; }
	const T& front() const { return values[0]; }
	const T& back() const { return values[count - 1]; }

	void push_back(T value)
	{
		if (count == capacity) [[unlikely]]
			Grow();
		std::construct_at(values + count++, value);
	}

	void resize(size_t size)
	{
		while (count < size)
			push_back(T{});
		count = static_cast<uint32_t>(size);
	}

	void clear() { count = 0; }

	// Not for the list itself.
	void Append(const RangeOf<T> auto& range)
	{
		const size_t total = count + std::size(range);
		while (capacity < total)
			Grow();
		std::copy(std::begin(range), std::end(range), end());
		count = static_cast<uint32_t>(total);
	}

	void EraseIf(auto predicate) { count = static_cast<uint32_t>(std::remove_if(begin(), end(), predicate) - begin()); }
	void Erase(T value) { count = static_cast<uint32_t>(std::remove(begin(), end(), value) - begin()); }

	// Lowest key first; equal keys keep their order. Unlike std::stable_sort it never allocates, and of a list that is in order
	// already it asks each key once.
	void StableSortBy(auto keyOf)
	{
		if (count < 2)
			return;
		auto highest = keyOf(values[0]);
		for (size_t next = 1; next < count; ++next) {
			const T value = values[next];
			const auto key = keyOf(value);
			if (!(key < highest)) {
				highest = key;
				continue;
			}
			size_t place = next;
			for (; place > 0 && key < keyOf(values[place - 1]); --place)
				values[place] = values[place - 1];
			values[place] = value;
		}
	}

private:
	// Kept apart, so that push_back is small enough to be inlined.
	[[gnu::noinline]] void Grow()
	{
		T* larger = std::allocator<T>().allocate(2 * capacity);
		std::uninitialized_copy_n(values, count, larger);
		Release();
		values = larger;
		capacity *= 2;
	}

	void Release()
	{
		if (capacity > kInPlace)
			std::allocator<T>().deallocate(values, capacity);
	}

	void TakeFrom(SmallList& other)
	{
		count = std::exchange(other.count, 0);
		capacity = std::exchange(other.capacity, kInPlace);
		values = std::exchange(other.values, other.inPlace);
		if (capacity == kInPlace) {
			CopyPlaces(other.inPlace);
			values = inPlace;
		}
	}

	// All the places, used or not: a copy of fixed size takes a few instructions, and no loop.
	void CopyPlaces(const T* from) { std::memcpy(inPlace, from, sizeof inPlace); }

	T* values = inPlace;
	uint32_t count = 0;
	uint32_t capacity = kInPlace;

	// In a union, so that the unused places are not initialised.
	union {
		T inPlace[kInPlace];
	};
};
