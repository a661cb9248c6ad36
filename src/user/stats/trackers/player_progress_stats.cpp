/*
 * Keeps one side's match statistics in a list and turns them into changes for the stored wallet.
 * The constructor starts the trackers, which find or append entries through GetOrCreate while
 * events arrive. StatUpdates::Of then compares each entry with its stored value and sorts it into
 * additions or replacements.
 */
#include "user/stats/trackers/player_progress_stats.h"

#include "user/stats/trackers/stat_tracker.h"

#include <algorithm>

namespace {

bool IsTutorialStep(StatType type)
{
	return type == StatType::CompleteTutorialOneStep || type == StatType::CompleteTutorialTwoStep;
}

} // namespace

PlayerProgressStats::PlayerProgressStats(MatchSimulator& sim, Simulation::Player& player) : sim(sim), player(player)
{
	StartPlayTrackers(*this);
	StartResultTrackers(*this);
}

IStatWrapper& PlayerProgressStats::GetOrCreate(StatId id, int count)
{
	// Entries go at the end of a deque, so references handed out earlier stay valid. The count is
	// ignored when the id exists.
	const auto found = std::ranges::find(StatWrappers, id, &IStatWrapper::id);
	return found != StatWrappers.end() ? *found : StatWrappers.emplace_back(id, count);
}

StatUpdates PlayerProgressStats::CalculateStatUpdates(const GameInfo& gameInfo, const Wallet& storedStats) const
{
	return StatUpdates::Of(StatWrappers, gameInfo, storedStats);
}

StatUpdates StatUpdates::Of(const std::deque<IStatWrapper>& counted, const GameInfo& gameInfo, const Wallet& storedStats)
{
	StatUpdates updates;
	for (const IStatWrapper& stat : counted) {
		if (gameInfo.IsTutorial() && !IsTutorialStep(stat.id.type))
			continue;
		const auto [key, count] = stat.Serialize();
		const auto entry = storedStats.find(key);
		const int64_t stored = entry == storedStats.end() ? 0 : entry->second;

		// With a stored streak of 4, a count of 1 gives 5 and a count of 0 gives 0. A target of 7
		// is sent over a stored 6, but not over a stored 7.
		if (stat.IsCommonTypeStat() && count != 0)
			updates.incremental[key] += count;
		else if (stat.IsTargetTypeStat() && stored < count)
			updates.targets[key] = count;
		else if (stat.IsStreakTypeStat() && (count > 0 || stored != 0))
			updates.targets[key] = count > 0 ? stored + count : 0;
	}
	return updates;
}

int PlayerProgressStats::Total(StatType type) const
{
	IStatWrapper total(type);
	for (const IStatWrapper& stat : StatWrappers) {
		if (stat.id.type == type)
			total.Add(stat.count);
	}
	return total.count;
}

std::vector<std::string> PlayerProgressStats::KeysOf(StatType type) const
{
	std::vector<std::string> keys;
	for (const IStatWrapper& stat : StatWrappers) {
		if (stat.id.type == type)
			keys.push_back(stat.count > 0 ? stat.StatKey() : "");
	}
	return keys;
}
