#pragma once

#include <array>
#include <stdexcept>

constexpr int kSides = 2;

[[noreturn]] void ThrowNotASide(int index);

// One value for each side of a match. Any index but 0 and 1 throws std::out_of_range, so a side that a
// peer names needs no further check.
template <class T>
class ZuvCollection {
public:
	static constexpr int kLength = kSides;

	ZuvCollection() = default;
	ZuvCollection(T first, T second) : elements{std::move(first), std::move(second)} {}

	T& operator[](int index) { return elements[Checked(index)]; }
	const T& operator[](int index) const { return elements[Checked(index)]; }

	// These ask about side 0 first, and about side 1 only when that leaves the answer open.
	bool Any(auto predicate) const { return predicate(elements[0]) || predicate(elements[1]); }
	bool All(auto predicate) const { return predicate(elements[0]) && predicate(elements[1]); }

	// For flags and pointers.
	bool AllSet() const { return elements[0] && elements[1]; }
	bool AnySet() const { return elements[0] || elements[1]; }

	auto begin() { return elements.begin(); }
	auto end() { return elements.end(); }
	auto begin() const { return elements.begin(); }
	auto end() const { return elements.end(); }

private:
	static size_t Checked(int index)
	{
		if (index < 0 || index >= kLength)
			ThrowNotASide(index);
		return static_cast<size_t>(index);
	}

	std::array<T, kLength> elements = {};
};
