#include "local_services/matches/fitting_opponent.h"

#include "common/random/random.h"
#include "local_services/bank/account_wallets.h"
#include "local_services/matches/match_grant.h"
#include "orvel/models/ranked.h"

#include <algorithm>

namespace Local {
namespace {

using Opponent = MatchTerms::Opponent;
using LadderKeys = Orvel::RankedSeasonSettings::WalletKeys;

// No client asks for this wallet. An account that has none begins at the bottom.
constexpr const char* kWallet = "DuelScale";
constexpr const char* kPlace = "Place";

constexpr Opponent kOpponents[] = {
	Opponent::FriendlyAI, Opponent::FriendlyAI, Opponent::AI, Opponent::AI, Opponent::StrongAI, Opponent::StrongAI};
constexpr int64_t kHighestPlace = std::size(kOpponents) - 1;
constexpr int kStepsForADefeat = 2;

// Every other time it is the AI of the place below, or each second win in a row would bring a defeat, and somebody might notice.
constexpr int kSpread = 2;

// A tier has AIs from so many places. With only one, whoever has climbed as far as they can would lose nearly all their matches.
constexpr int kLadderSpread = 5;

// Whoever gives up sooner, or has not played, may want an easier opponent for the day's quests.
constexpr int kRoundsOfADefeat = 3;

int64_t TierIn(const Season& season, const AccountWallets& wallets)
{
	const bool hasEntered = wallets.Amount(LadderKeys::WalletId, LadderKeys::SeasonId) == season.LongId();
	return hasEntered ? wallets.Amount(LadderKeys::WalletId, LadderKeys::Tier) : 0;
}

} // namespace

Opponent FittingAI(const AccountWallets& wallets, GameType type, const Season& season)
{
	const int64_t place = type == GameType::RankedSeason ? TierIn(season, wallets) + 1 - GlobalRandom().Next(kLadderSpread)
														 : wallets.Amount(kWallet, kPlace) - GlobalRandom().Next(kSpread);
	return kOpponents[std::clamp<int64_t>(place, 0, kHighestPlace)];
}

void NoteDuel(AccountWallets& wallets, GameType type, const Performance& performance)
{
	if (!GameTypeExtensions::IsRanked(type))
		return;
	const int64_t place = wallets.Amount(kWallet, kPlace);
	if (performance.result == MatchResult::Win)
		wallets.Set(kWallet, kPlace, std::min(place + 1, kHighestPlace));
	else if (performance.result != MatchResult::Draw && performance.effort.rounds >= kRoundsOfADefeat &&
		performance.effort.HasPlayed())
		wallets.Set(kWallet, kPlace, place - kStepsForADefeat);
}

} // namespace Local
