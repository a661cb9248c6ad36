/*
 * Builds the wallet that puts a player at a given tier and point count of a ranked season.
 */
#include "support/game/season_standing.h"

#include "settings/document/events.h"

Vessa::Wallets StandingIn(const RankedSeasonEvent& season, int tier, int points)
{
	using Keys = Orvel::RankedSeasonSettings::WalletKeys;
	// Tier is widened first, so the product is not computed in int.
	const int64_t reached = int64_t{tier} * Orvel::RankedSeasonSettings::kTierRewardIdMultiplier + points;
	return {{Keys::WalletId,
		{{Keys::SeasonId, season.SeasonId()}, {Keys::Tier, tier}, {Keys::Points, points}, {Keys::AvailableRewardTier, reached}}}};
}
