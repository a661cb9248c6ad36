/*
 * Pays ranked rewards and moves wallets from season to season. The ranked wallet holds the
 * standing of one season, with the highest reward id reached and the id up to which rewards were
 * paid. PayReached pays what lies between the two, on a claim or when EnterSeason leaves an
 * earlier season. ChangeSeason then files the old standing under a wallet named after its season
 * and fetches that of the new one. BringBackDays relies on these filed standings after the clock
 * was wrong.
 */
#include "local_services/game_services/ranked_rewards.h"

#include "local_services/claims.h"
#include "local_services/economy/economy.h"
#include "local_services/economy/rewards.h"
#include "local_services/game_services/claim_reply.h"
#include "local_services/routes.h"
#include "settings/days_ahead.h"

#include <fmt/core.h>

namespace Local {
namespace {

using Keys = Orvel::RankedSeasonSettings::WalletKeys;

// Reward ids count tiers in units of this size, with the points of a step added. If it were 1000,
// the step at 300 points in tier 2 would have id 2300, and completing that tier 3000.
constexpr int64_t kIdsInATier = Orvel::RankedSeasonSettings::kTierRewardIdMultiplier;

} // namespace

RankedRewards::RankedRewards(LocalServices& services)
	: database(services.database), calendar(services.Get<Economy>().calendar), bank(services.Get<Bank>())
{
	services.routes->Add(Service::Game, "ranked/claim", [this](const Call& call) { return Claim(call); });
}

void RankedRewards::BringBackDays(DateTime now)
{
	for (const std::string& account : database.All<std::string>(
			 "SELECT account FROM wallets WHERE account IN (SELECT id FROM accounts) AND wallet = ? AND item = ? AND amount > ?",
			 {Keys::WalletId, Keys::SeasonId, calendar.SeasonAt(now + std::chrono::days(kMostDaysAhead)).LongId()})) {
		AccountWallets wallets = bank.WalletsOf(account);
		// EnterSeason would turn this wallet away as one of a later season, so the season is
		// changed directly and nothing is paid for the one that is left.
		ChangeSeason(wallets, calendar.SeasonAt(now));
	}

	// A clock that was behind has sent these back from the last season that they had entered.
	for (const auto& [account, latest] : database.All<std::string, int64_t>(
			 R"(SELECT account, MAX(amount) FROM wallets
				WHERE account IN (SELECT id FROM accounts) AND wallet GLOB ?4 AND item = ?2 AND amount <= ?3 GROUP BY account
				HAVING MAX(amount) > (SELECT amount FROM wallets AS held WHERE held.account = wallets.account AND wallet = ?1 AND item = ?2))",
			 {Keys::WalletId, Keys::SeasonId, calendar.SeasonAt(now).LongId(), std::string(Keys::WalletId) + ":*"})) {
		AccountWallets wallets = bank.WalletsOf(account);
		// The query lets through only a season later than the one held, so the wallet moves
		// forward here. EnterSeason pays the held season before the filed standing comes back.
		if (const std::optional<Season> season = calendar.FindSeason(latest))
			std::ignore = EnterSeason(wallets, *season);
	}
}

bool RankedRewards::EnterSeason(AccountWallets& wallets, const Season& season)
{
	const int64_t held = wallets.Amount(Keys::WalletId, Keys::SeasonId);
	if (held >= season.LongId())
		return held == season.LongId();

	// The pay must come before the change, which overwrites the reached and paid ids. A held id
	// that the calendar does not know is left without pay.
	if (const std::optional<Season> earlier = calendar.FindSeason(held))
		PayReached(wallets, *earlier);
	ChangeSeason(wallets, season);
	return true;
}

// The standing in a season that was left is kept: only a wrong clock may have ended it, and then it goes on.
void RankedRewards::ChangeSeason(AccountWallets& wallets, const Season& season)
{
	const auto keptIn = [](int64_t seasonId) { return fmt::format("{}:{}", Keys::WalletId, seasonId); };
	// The copy comes before the wallet is overwritten, and it includes the season's id, by which
	// BringBackDays finds it. Returning to a filed season restores its tier, points and paid
	// rewards; a season never held has no filed standing to restore.
	database.Run("INSERT OR REPLACE INTO wallets SELECT account, ?, item, amount FROM wallets WHERE account = ? AND wallet = ?",
		{keptIn(wallets.Amount(Keys::WalletId, Keys::SeasonId)), wallets.account, Keys::WalletId});
	for (const char* key : {Keys::Tier, Keys::Points, Keys::AvailableRewardTier, Keys::ClaimedRewardTier, Keys::WinStreak})
		wallets.Set(Keys::WalletId, key, wallets.Amount(keptIn(season.LongId()), key));
	wallets.Set(Keys::WalletId, Keys::SeasonId, season.LongId());
}

Json RankedRewards::Claim(const Call& call)
{
	const std::string eventId = call.Text("EventId");
	AccountWallets wallets = bank.WalletsOf(call.account);
	const std::optional<Season> season = calendar.FindSeason(wallets.Amount(Keys::WalletId, Keys::SeasonId));
	// The request must name the season that the wallet holds. Any other is refused, even one whose
	// standing is filed.
	const std::optional<Granted> granted = season && season->id == eventId ? PayReached(wallets, *season) : std::nullopt;
	if (!granted)
		throw Refusal(Refusals::kNothingToClaim);
	return ClaimReply(*granted, wallets);
}

std::optional<Granted> RankedRewards::PayReached(AccountWallets& wallets, const Season& season)
{
	const int64_t available = wallets.Amount(Keys::WalletId, Keys::AvailableRewardTier);
	const int64_t claimed = wallets.Amount(Keys::WalletId, Keys::ClaimedRewardTier);

	Wallets due;
	// With 2000 paid and 2300 reached, ids 2001 to 2300 are due. The claim is tried only within
	// that range, so a reward not yet reached is not used up.
	const auto take = [&](int64_t id, const Orvel::RewardLines& lines) {
		if (claimed < id && id <= available &&
			Claims::Take(database, wallets.account, "ranked", fmt::format("{}:{}", season.id, id)))
			AddTo(due, RewardsOf(lines, SeasonReplacements(season.number)));
	};
	for (const auto& [number, tier] : *season.tiers) {
		for (const Orvel::RankedSeasonStepRewards& step : tier.StepRewards)
			take(number * kIdsInATier + step.RequiredPoints, step.Rewards);
		if (tier.CompletionRewards)
			take((number + 1) * kIdsInATier, *tier.CompletionRewards);
	}
	if (due.empty())
		return std::nullopt;
	// Set to the id reached, not to the last one paid, so the next call looks only at what is
	// reached after this.
	wallets.Set(Keys::WalletId, Keys::ClaimedRewardTier, available);
	return bank.Grant(wallets, due);
}

} // namespace Local
