#pragma once

#include "local_services/local_services.h"

namespace Local {

// Remembers who did not come to an opponent who was found for them, and who waited in vain. It is forgotten at a restart.
class Attendance {
public:
	// The first offence costs this, and each further one twice as much as the one before. A long time without one clears the
	// name.
	static constexpr TimeSpan kPassedOverFor = 1min;
	static constexpr int kMostDoublings = 10;
	static constexpr TimeSpan kForgottenAfter = 1h;

	explicit Attendance(LocalServices& services) : services(services) {}

	void Missed(const std::string& absent);
	void WaitedInVain(const std::string& account) { ++disappointments[account]; }

	// Two people have had their match.
	void Met(const std::string& account) { disappointments.erase(account); }

	// Such a one is found nobody.
	bool IsPassedOver(const std::string& account) const;

	// Whoever has waited in vain meets only people who have finished matches; and after the second time, only those who have
	// finished one since they last stayed away.
	bool MayMeet(const std::string& one, const std::string& other) const;

	// Now and then.
	void Forget();

private:
	struct Offences {
		int count = 0;
		TimeSpan until = {};
		int64_t matchesBefore = 0;
	};

	bool IsReliable(const std::string& account, int disappointmentsOfOther) const;
	int64_t MatchesOf(const std::string& account) const;

	LocalServices& services;
	std::unordered_map<std::string, Offences> offences;
	std::unordered_map<std::string, int> disappointments;
};

} // namespace Local
