#pragma once

#include <functional>

// Positive when the first sorts after the second, zero when they are equal, and negative otherwise.
template <class T>
using Comparison = std::function<int(const T&, const T&)>;

// A comparison as the "less" that the standard sorts expect.
template <class T>
struct FunctionalComparer {
	int Compare(const T& x, const T& y) const { return comparer(x, y); }
	bool operator()(const T& x, const T& y) const { return Compare(x, y) < 0; }

	Comparison<T> comparer;
};

template <class T>
using FunctorComparer = FunctionalComparer<T>;
