/*
 * Derives match counts, hero statistics and the duel rank from the cached statistics wallet. Each
 * new wallet rebuilds the list of typed statistics and marks the cache valid, until a failed
 * refresh takes the mark away. Objectives read that list through a function that the constructor
 * installs and that looks up the signed-in player on each call. The rank itself is plain
 * arithmetic on a record and the settings.
 */
#include "user/wallets/stats_manager.h"

#include "common/basics/debug.h"
#include "common/basics/saturate.h"
#include "settings/document/sku_settings.h"
#include "user/game.h"
#include "user/stats/objectives.h"
#include "user/zuv_player.h"

namespace User {
namespace {

constexpr int32_t kLowestWinningRank = 3;
constexpr int64_t kGamesOfANewcomer = 5;
constexpr int64_t kGamesOfARegular = 20;

int32_t RankByExperience(int64_t games)
{
	if (games > kGamesOfARegular)
		return 2;
	// Up to 5 games give 0, 6 to 20 give 1, and 21 or more give 2.
	return games > kGamesOfANewcomer ? 1 : 0;
}

// A step is the rank at which it begins, and the net wins for each rank within it.
bool IsValidStep(const std::vector<int>& step)
{
	return step.size() == 2 && step[1] > 0;
}

// Needs at least one step and positive wins in each, which DuelRankOf checks first. With steps {3,
// 1} and {5, 2}, 5 net wins buy 2 ranks for 2 wins, then 1 rank for 2 of the remaining 3: 3 ranks
// earned.
int64_t RanksEarned(int64_t netWins, const std::vector<std::vector<int>>& steps)
{
	int64_t earned = 0;
	for (size_t i = 0;; i++) {
		const int64_t winsPerRank = steps[i][1];
		const int64_t affordable = netWins / winsPerRank;
		// The last step has no end, so the loop always returns there at the latest.
		const int64_t ranks = i + 1 < steps.size() ? int64_t{steps[i + 1][0]} - steps[i][0] : INT64_MAX;
		if (affordable < ranks)
			return earned + affordable;
		earned += ranks;
		netWins -= ranks * winsPerRank;
	}
}

std::span<const IStatWrapper> StatsOfSignedInPlayer()
{
	// The span views the manager's own vector, so it must not be kept beyond the next OnReplaced.
	const auto player = Game::PlayerWithWallets();
	if (!player)
		return {};
	return player->PlayerStatsManager->StatWrappers();
}

} // namespace

int32_t DuelRankOf(const RankedRecord& record, const DuelSettings& settings)
{
	// The wider type keeps the difference from overflowing before it is clamped.
	const int64_t netWins = Saturate<int32_t>(__int128{record.wins} - record.losses);
	// 10 wins, 1 draw and 12 losses leave no net wins, so the 23 games decide and give rank 2.
	if (netWins <= 0 || !settings.useScores)
		return RankByExperience(Saturate<int64_t>(__int128{record.wins} + record.draws + record.losses));

	// One bad step rejects them all, since RanksEarned divides by the wins of a step.
	if (settings.scoreSteps.empty() || !std::ranges::all_of(settings.scoreSteps, IsValidStep)) {
		QMDebug::LogError("Invalid score steps @ duel sku settings!");
		return kLowestWinningRank;
	}
	return std::min(settings.maxScore, Saturate<int32_t>(kLowestWinningRank + RanksEarned(netWins, settings.scoreSteps)));
}

PlayerStatsManager::PlayerStatsManager(ZuvPlayer& player) : CachedWallet(player, kStatsWalletId, "Failed refreshing stats! {0}")
{
	// The function holds no pointer to this manager, so it stays usable when the player is
	// replaced.
	Objective::playerStats = StatsOfSignedInPlayer;
}

const Wallet& PlayerStatsManager::CachedServerStats() const
{
	static const Wallet none;
	return Cached() ? *Cached() : none;
}

void PlayerStatsManager::OnReplaced(const Table&)
{
	statWrappers.clear();
	// Reads the cache and not the argument, so the cache must already hold the new table when this
	// is called.
	for (const auto& [key, count] : CachedServerStats()) {
		if (auto wrapper = IStatWrapper::Deserialize(key, Saturate<int32_t>(count)))
			statWrappers.push_back(std::move(*wrapper));
	}
	hasValidCache = true;
}

int64_t PlayerStatsManager::GetCachedStat(StatType statType) const
{
	return Find(ToString(statType)).value_or(0);
}

int64_t PlayerStatsManager::GetFinishedMatches() const
{
	return GetCachedStat(StatType::WinGame) + GetCachedStat(StatType::DrawGame) + GetCachedStat(StatType::LoseGame);
}

int64_t PlayerStatsManager::GetHeroCachedStat(StatType statType, HeroId heroId) const
{
	return Find(IStatWrapper::GetStatKey(statType, {static_cast<int>(heroId)})).value_or(0);
}

Task<int32_t> PlayerStatsManager::GetDuelRank()
{
	// Keeps the player alive while the refresh is awaited, since the rank is read afterwards.
	const auto owner = player.Shared();
	co_await RefreshAllStats();
	co_return GetCachedDuelRank();
}

int32_t PlayerStatsManager::GetCachedDuelRank() const
{
	const RankedRecord record = {
		.wins = GetCachedStat(StatType::RankedWin),
		.draws = GetCachedStat(StatType::RankedDraw),
		.losses = GetCachedStat(StatType::RankedLoss),
	};
	return DuelRankOf(record, SkuSettings::Current().settings.matchmaking.duelSettings);
}

} // namespace User
