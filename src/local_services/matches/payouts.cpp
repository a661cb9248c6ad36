#include "local_services/matches/payouts.h"

#include "common/basics/debug.h"
#include "local_services/accounts/users.h"
#include "local_services/claims.h"
#include "local_services/economy/economy.h"
#include "settings/document/sku.h"

#include <fmt/core.h>

namespace Local {
namespace {

constexpr const char* kEarlyWinClaim = "earlyWin";

} // namespace

std::array<EndGameXp, kSides> Payouts::Pay(FinishedMatch match)
{
	// Streaks and ranks depend on the order.
	PayWhatIsOwed();
	try {
		return Store(match);
	} catch (const DatabaseError& error) {
		QMDebug::LogErrorFormat("The rewards of match {} could not be stored yet: {}", match.id, error.what());
	}
	owed.push_back(std::move(match));
	return kEmptyEndGameXps;
}

void Payouts::Step()
{
	if (Clock::RealTimeSpan() >= nextRetry)
		PayWhatIsOwed();
}

void Payouts::Stop()
{
	PayWhatIsOwed();
	for (const FinishedMatch& match : owed)
		QMDebug::LogErrorFormat("The rewards of match {} are lost", match.id);
}

std::array<EndGameXp, kSides> Payouts::Store(const FinishedMatch& match)
{
	std::array<EndGameXp, kSides> earned;
	Transaction transaction(services.database);
	for (int side = 0; side < kSides; ++side) {
		// An account may have been deleted since the match began.
		if (match.sides[side] && Users::Exists(services.database, match.sides[side]->account) && Counts(match, side))
			earned[side] = GrantMatch(services, match.terms, *match.sides[side]);
	}
	transaction.Commit();
	return earned;
}

bool Payouts::Counts(const FinishedMatch& match, int side)
{
	const Performance& own = *match.sides[side];
	const std::optional<Performance>& opponent = match.sides[1 - side];
	const XpSettings xp = services.Get<Economy>().settings.serverSettings.xpSettings.value_or(XpSettings());
	if (own.result != MatchResult::Win || !opponent || opponent->result != MatchResult::Quit ||
		own.effort.rounds >= xp.roundsBeforeEarningXp)
		return true;
	return Claims::Take(
		services.database, own.account, kEarlyWinClaim, fmt::format("{}:{}", DayOf(services.Now()), opponent->account));
}

void Payouts::PayWhatIsOwed()
{
	nextRetry = Clock::RealTimeSpan() + kRetryPause;
	try {
		for (; !owed.empty(); owed.erase(owed.begin()))
			Store(owed.front());
	} catch (const DatabaseError&) {
		// It was logged the first time. The rest would fail too, and each try may hold the frame up.
	}
}

} // namespace Local
