/*
 * Keeps the records by which matchmaking passes over people who stay away and favours those who
 * waited for them. Missed and WaitedInVain add to these records, Met and MetTheAI ease them, and
 * IsPassedOver and MayMeet only read them. Accounts and addresses share one map of offences.
 */
#include "local_services/matches/attendance.h"

#include "data/stat_type.h"
#include "local_services/bank/bank.h"
#include "local_services/economy/content.h"
#include "local_services/economy/economy.h"

namespace Local {

void Attendance::Missed(const Searcher& absent)
{
	Charge(absent.account, 0, MatchesOf(absent.account));
	if (!absent.address.empty())
		Charge(absent.address, services.Get<Economy>().content.strangers.absencesForgiven, 0);
}

void Attendance::Charge(const std::string& who, int forgiven, int64_t matches)
{
	// For an account with none forgiven, the penalties run 1, 2, 4 minutes and so on, up to 1024.
	// A forgiven offence still raises the count, so with three forgiven the fourth costs 8
	// minutes.
	Offences& own = offences[who];
	const TimeSpan penalty = own.count < forgiven ? TimeSpan() : kPassedOverFor * (1 << std::min(own.count, kMostDoublings));
	own = {own.count + 1, Clock::RealTimeSpan() + penalty, matches};
}

void Attendance::WaitedInVain(const std::string& account)
{
	// The first wait leaves the flag false, the second sets it.
	Disappointments& own = disappointments[account];
	own.isOwedAMatch = ++own.count > 1;
}

void Attendance::Met(const Searcher& player)
{
	// Only the count of the address falls; a penalty already running goes on, and the account's
	// own offences stay.
	disappointments.erase(player.account);
	if (const auto shared = offences.find(player.address); shared != offences.end())
		shared->second.count = std::max(0, shared->second.count - 1);
}

void Attendance::MetTheAI(const std::string& account)
{
	// The count stays, so the next wait in vain sets the flag again at once.
	if (const auto found = disappointments.find(account); found != disappointments.end())
		found->second.isOwedAMatch = false;
}

bool Attendance::IsPassedOver(const Searcher& player) const
{
	const auto isBlamed = [this](const std::string& who) {
		const auto found = offences.find(who);
		return found != offences.end() && Clock::RealTimeSpan() < found->second.until;
	};
	const auto found = disappointments.find(player.account);
	return isBlamed(player.account) || isBlamed(player.address) || (found != disappointments.end() && found->second.isOwedAMatch);
}

bool Attendance::MayMeet(const std::string& one, const std::string& other) const
{
	const auto accepts = [this](const std::string& searcher, const std::string& candidate) {
		const auto found = disappointments.find(searcher);
		return found == disappointments.end() || IsReliable(candidate, found->second.count);
	};
	return accepts(one, other) && accepts(other, one);
}

bool Attendance::IsReliable(const std::string& account, int disappointmentsOfOther) const
{
	// Someone who stayed away with 12 matches played needs a 13th to suit an opponent who has
	// waited twice. Otherwise one match is enough.
	const auto found = offences.find(account);
	const bool mustMakeUp = found != offences.end() && disappointmentsOfOther > 1;
	return MatchesOf(account) > (mustMakeUp ? found->second.matchesBefore : 0);
}

int64_t Attendance::MatchesOf(const std::string& account) const
{
	return services.Get<Bank>().WalletsOf(account).Amount(WalletKeys::kStats, ToString(StatType::PlayGame));
}

void Attendance::Forget()
{
	// The hour runs from the end of the penalty, so a first offence of an account lasts 61
	// minutes.
	std::erase_if(offences, [](const auto& entry) { return Clock::RealTimeSpan() >= entry.second.until + kForgottenAfter; });
}

} // namespace Local
