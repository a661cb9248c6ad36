#include "local_services/matches/attendance.h"

#include "data/stat_type.h"
#include "local_services/bank/bank.h"

namespace Local {

void Attendance::Missed(const std::string& absent)
{
	Offences& own = offences[absent];
	own = {own.count + 1, Clock::RealTimeSpan() + kPassedOverFor * (1 << std::min(own.count, kMostDoublings)), MatchesOf(absent)};
}

bool Attendance::IsPassedOver(const std::string& account) const
{
	const auto found = offences.find(account);
	return found != offences.end() && Clock::RealTimeSpan() < found->second.until;
}

bool Attendance::MayMeet(const std::string& one, const std::string& other) const
{
	const auto accepts = [this](const std::string& searcher, const std::string& candidate) {
		const auto found = disappointments.find(searcher);
		return found == disappointments.end() || IsReliable(candidate, found->second);
	};
	return accepts(one, other) && accepts(other, one);
}

bool Attendance::IsReliable(const std::string& account, int disappointmentsOfOther) const
{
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
	std::erase_if(offences, [](const auto& entry) { return Clock::RealTimeSpan() >= entry.second.until + kForgottenAfter; });
}

} // namespace Local
