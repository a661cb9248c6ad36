#pragma once

#include <concepts>
#include <ranges>
#include <vector>

template <class T>
concept ICloneable = requires(const T& original) {
	{ original.Clone() } -> std::convertible_to<T>;
};

namespace CloneableUtils {

// Clones an element each time it is read. The list must outlive the result.
template <ICloneable T>
auto CloneList(const std::vector<T>& items)
{
	return items | std::views::transform([](const T& item) -> T { return item.Clone(); });
}

template <class T>
void CloneList(const std::vector<T>&&) = delete;

} // namespace CloneableUtils
