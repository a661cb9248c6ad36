#pragma once

#include <algorithm>
#include <concepts>
#include <limits>

// A number in a narrower type. One that does not fit stops at the end of the range, where a cast would wrap around.
template <std::signed_integral Narrow, class Wide>
constexpr Narrow Saturate(Wide value)
{
	static_assert(sizeof(Wide) >= sizeof(Narrow));
	return static_cast<Narrow>(std::clamp<Wide>(value, std::numeric_limits<Narrow>::min(), std::numeric_limits<Narrow>::max()));
}
