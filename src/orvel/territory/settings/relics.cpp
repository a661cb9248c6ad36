/*
 * Builds the list of relics that a map can hold on first use, and returns a reference to that same
 * list from then on.
 */
#include "orvel/territory/settings/relics.h"

#include <algorithm>

namespace Orvel::CtRelics {

const std::vector<TerritoryContestRelicType>& BaseRelics()
{
	static const auto relics = [] {
		auto kinds = EnumValues<TerritoryContestRelicType>();
		// Of the 45 kinds besides None, each array removes five, which leaves 35.
		std::erase_if(kinds, [](TerritoryContestRelicType kind) {
			return kind == TerritoryContestRelicType::None || std::ranges::count(TeamStoreOnlyRelics, kind) > 0 ||
				std::ranges::count(RelicBlacklist, kind) > 0;
		});
		return kinds;
	}();
	return relics;
}

} // namespace Orvel::CtRelics
