/*
 * Looks through a set-up for numbers that are too large and ids that the game's data does not
 * know, and words the first finding as a reason. FindExcess has each list checked by a helper,
 * which in turn checks the variables of its entries against the record that they override.
 */
#include "local_services/host/setup_limits.h"

#include "data/all_data.h"

#include <fmt/core.h>

using namespace SetupLimits;

namespace {

// The record is the one whose values these replace; null when there is none.
std::string ExcessOf(const VariableMap& variables, const VariableObjectData* record)
{
	for (const auto& [variable, value] : variables) {
		if (!IsDefined(variable))
			return "the unknown variable " + ToString(variable);
		const int64_t usual = record ? record->StartingValue(variable) : 0;
		// With a usual value of 150, up to 1500 passes; with 50 or no record the limit stays at
		// 1000. The value is widened before std::abs, as the lowest 32-bit number has no positive
		// counterpart.
		if (std::abs(int64_t{value}) > std::max(kLargestValue, kLargestFactor * std::abs(usual)))
			return fmt::format("{} {}", ToString(variable), value);
	}
	return {};
}

// Effects or consumables. A negative id means none.
template <class Entry, class Record>
std::string ExcessOf(const std::vector<Entry>& entries, int Entry::* id, const Catalogue<Record>& records, std::string_view what)
{
	if (entries.size() > kMostEntriesInAList)
		return fmt::format("{} {}s", entries.size(), what);
	for (const Entry& entry : entries) {
		const Record* record = records.Find(entry.*id);
		// An unknown id below zero passes, but its variables are still checked, against the fixed
		// limit alone.
		if (!record && entry.*id >= 0)
			return fmt::format("the unknown {} {}", what, entry.*id);
		if (std::string excess = ExcessOf(entry.modifiedVariables, record); !excess.empty())
			return excess;
	}
	return {};
}

} // namespace

std::string SetupLimits::FindExcess(const SimBridge::PlayerInfo& setup)
{
	if (const int cards = setup.deck.GetCardCount(); cards > kMostCards)
		return fmt::format("{} cards", cards);

	const AllData& data = AllData::Get();
	const auto& effects = data.allChildrenData.allChildren;
	// All of these are worked out before the first that is not empty is picked.
	const std::string excesses[] = {
		ExcessOf(setup.matchEffectIds, &MatchEffectId::matchEffectId, effects, "effect"),
		ExcessOf(setup.opponentMatchEffectIds, &MatchEffectId::matchEffectId, effects, "effect"),
		ExcessOf(setup.consumableIds, &ConsumableId::consumableId, data.allConsumableData.allConsumables, "consumable"),
		ExcessOf(setup.heroVariableOverrides, data.allHeroesData.GetHero(setup.deck.heroId)),
	};
	const auto first = std::ranges::find_if_not(excesses, &std::string::empty);
	return first == std::end(excesses) ? "" : *first;
}
