/*
 * Computes the progress of objectives afresh from the player's statistics at each call. The
 * objectives here choose a statistic type and a test for its parameter, and Sum adds up the
 * matching counts. Without a source in playerStats the list is empty and the progress is 0.
 */
#include "user/stats/objectives.h"

#include "data/match_records.h"
#include "engine/core/global_state.h"

#include <algorithm>

namespace {

const GlobalState reset([] { Objective::playerStats = nullptr; });

std::span<const IStatWrapper> PlayerStats()
{
	return Objective::playerStats ? Objective::playerStats() : std::span<const IStatWrapper>();
}

} // namespace

int Objective::Sum(StatType type, const std::function<bool(int)>& counts)
{
	// Adding through the wrapper stops the total at the ends of int instead of overflowing.
	IStatWrapper total(type);
	for (const IStatWrapper& stat : PlayerStats()) {
		if (stat.id.type == type && (!counts || counts(stat.id.parameter)))
			total.Add(stat.count);
	}
	return total.count;
}

// Takes one entry and adds nothing up, so further entries of the type are ignored. Without an
// entry it is 0.
int Objective::First(StatType type)
{
	const auto stats = PlayerStats();
	const auto found = std::ranges::find(stats, type, [](const IStatWrapper& stat) { return stat.id.type; });
	return found == stats.end() ? 0 : found->count;
}

int CraftCardObjective::GetProgress() const
{
	return Sum(StatType::CraftCard,
		[this](int rarity) { return rarityToCheck == Rarity::None || rarity == static_cast<int>(rarityToCheck); });
}

int HeroAbilityUsedObjective::GetProgress() const
{
	if (!abilityIndex)
		return 0;
	return Sum(StatType::UseHeroAbility,
		[this](int index) { return abilityIndex->empty() || std::ranges::count(*abilityIndex, index) > 0; });
}

int PopPlimpWithMonkeyTypeObjective::GetProgress() const
{
	const std::optional<StatType> stat = PopStatOf(typeToCheck);
	return stat ? Sum(*stat) : 0;
}

int WinGameOnMapObjective::GetProgress() const
{
	// Without a map no entry matches and the progress is 0.
	return Sum(StatType::WinGameOnMap, [this](int mapId) { return map && mapId == map->uniqueId; });
}

int WinGameWithHeroObjective::GetProgress() const
{
	return Sum(StatType::WinGameWithHero, [this](int hero) { return hero == static_cast<int>(heroToCheck); });
}

// The pop tracker counts by this same mapping, so a type added here is both counted and measured.
std::optional<StatType> PopStatOf(MonkeyType type)
{
	switch (type) {
	case MonkeyType::Primary:
		return StatType::PopWithPrimaryMonkey;
	case MonkeyType::Military:
		return StatType::PopWithMilitaryMonkey;
	case MonkeyType::Magic:
		return StatType::PopWithMagicMonkey;
	default:
		return std::nullopt;
	}
}
