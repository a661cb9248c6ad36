#pragma once

#include <cstdint>
#include <string>

namespace Orvel {

// One of the players who gave a piece of player content the most accolades.
struct TopContributor {
	bool operator==(const TopContributor&) const = default;

	std::string UserId;
	std::string AccoladeId;
	int32_t Quantity = 0;
};

} // namespace Orvel
