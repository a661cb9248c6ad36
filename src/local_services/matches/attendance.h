#pragma once

#include "local_services/local_services.h"

namespace Local {

// Who looks for an opponent, and from where. The address is empty in process.
struct Searcher {
	std::string account;
	std::string address;
};

// Remembers who did not come to an opponent who was found for them, and who waited in vain. It is forgotten at a restart.
class Attendance {
public:
	// The first offence costs this, and each further one twice as much as the one before. A long time without one clears the
	// name.
	static constexpr TimeSpan kPassedOverFor = 1min;
	static constexpr int kMostDoublings = 10;
	static constexpr TimeSpan kForgottenAfter = 1h;

	explicit Attendance(LocalServices& services) : services(services) {}

	void Missed(const Searcher& absent);
	void WaitedInVain(const std::string& account);

	// Two people have had their match.
	void Met(const Searcher& player);
	void MetTheAI(const std::string& account);

	// Such a one is found nobody: they did not come, or too many others at their address, or they have waited in vain twice in a
	// row and are to have a match now.
	bool IsPassedOver(const Searcher& player) const;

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

	struct Disappointments {
		int count = 0;
		bool isOwedAMatch = false;
	};

	void Charge(const std::string& who, int forgiven, int64_t matches);
	bool IsReliable(const std::string& account, int disappointmentsOfOther) const;
	int64_t MatchesOf(const std::string& account) const;

	LocalServices& services;

	// By account, and by address.
	std::unordered_map<std::string, Offences> offences;
	std::unordered_map<std::string, Disappointments> disappointments;
};

} // namespace Local
