#pragma once

#include "local_services/local_services.h"
#include "local_services/matches/match_grant.h"

namespace Local {

struct StrangerRules;

// Decides what a finished match is worth between strangers, so that nobody rises without playing. The rules and their reasons are
// in content/services/economy/strangers.json. All of it is forgotten at a restart.
class FairPlay {
public:
	explicit FairPlay(LocalServices& services) : services(services) {}

	// Takes from each side what it is not to earn.
	void Judge(FinishedMatch& match);

private:
	const StrangerRules& Rules() const;
	void BeginDay();
	bool HaveMetOften(const FinishedMatch& match);
	bool IsQuick(const FinishedMatch& match, const std::string& account) const;
	bool MayWinQuickly(const FinishedMatch& match, int side);
	bool IsPaidOnce(const FinishedMatch& match, const Performance& performance) const;

	LocalServices& services;

	// When each account last earned something in a match. Nobody plays two at once, so the time of a match begins no earlier.
	std::unordered_map<std::string, TimeSpan> earnedAt;

	int64_t today = 0;
	std::unordered_map<std::string, int> meetings;
	std::unordered_map<std::string, int> quickWins;
};

} // namespace Local
