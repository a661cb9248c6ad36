#include "local_services/matches/payouts.h"

#include "common/basics/debug.h"
#include "local_services/accounts/users.h"

namespace Local {

std::array<EndGameXp, kSides> Payouts::Pay(FinishedMatch match)
{
	// Streaks and ranks depend on the order.
	PayWhatIsOwed();
	try {
		if (services.options.servesStrangers)
			fairPlay.Judge(match);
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
		if (match.sides[side] && Users::Exists(services.database, match.sides[side]->account))
			earned[side] = GrantMatch(services, match.terms, *match.sides[side]);
	}
	transaction.Commit();
	return earned;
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
