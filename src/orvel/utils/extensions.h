#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <ranges>
#include <string>

namespace Orvel::RandomSeeds {

// In any case. Another character counts as the digit 0; an id too long for 64 bits wraps around.
int64_t DecodeBase36(std::string_view input);

// The seed of what is drawn for an event. Never negative.
int32_t Get(std::string_view eventId);

} // namespace Orvel::RandomSeeds

namespace Orvel::Extensions {

std::string RemoveNonAsciiCharacters(std::string_view source);

// Letters lose their accents and ligatures fall apart; whatever else is not ASCII is dropped.
std::string LatinToAscii(std::string_view source);

// Not-a-number is less than every number.
template <class Key>
bool IsLess(const Key& a, const Key& b)
{
	if constexpr (std::is_floating_point_v<Key>)
		return a < b || (a != a && b == b);
	else
		return a < b;
}

template <class Range, class KeySelector, class IsBeatenBy>
auto FirstBest(const Range& source, KeySelector key, IsBeatenBy isBeatenBy)
{
	std::optional<std::ranges::range_value_t<Range>> best;
	for (const auto& element : source) {
		if constexpr (requires { element == nullptr && !element; }) {
			if (!element)
				continue;
		}
		if (!best || isBeatenBy(std::invoke(key, *best), std::invoke(key, element)))
			best.emplace(element);
	}
	return best;
}

// The first of the elements with the greatest or least key, passing over null pointers; nothing when there is none.
template <class Range, class KeySelector>
auto CustomMaxBy(const Range& source, KeySelector key)
{
	return FirstBest(source, key, [](const auto& best, const auto& other) { return IsLess(best, other); });
}

template <class Range, class KeySelector>
auto CustomMinBy(const Range& source, KeySelector key)
{
	return FirstBest(source, key, [](const auto& best, const auto& other) { return IsLess(other, best); });
}

} // namespace Orvel::Extensions
