#pragma once

// What a finished match does to one player's wallets and to the boards.

#include "local_services/matches/match_terms.h"
#include "simulation/match/match_services.h"
#include "simulation/match/zuv_collection.h"
#include "user/stats/stat_wrapper.h"

#include <deque>

struct XpSettings;

namespace Local {

class AccountWallets;

// To quit is to concede or to drop out, and loses the match.
enum class MatchResult { Win, Draw, Loss, Quit };

struct MatchEffort {
	// Whoever does finds at least one card in two rounds. Only to end one's turns until the match is lost is not to play.
	bool HasPlayed() const { return cardsPlayed >= rounds / 2; }

	int heroDamage = 0;
	int cardsPlayed = 0;
	int rounds = 0;
};

// What one person did in a match. It needs nothing of the match, which may be gone before it is paid for.
struct Performance {
	std::string account;

	// From where it searched for its opponent; empty in process.
	std::string address;
	MatchResult result = MatchResult::Draw;
	HeroId hero = HeroId::None;
	CosmeticId avatar = CosmeticId::NoCosmetic;
	MatchEffort effort;
	int64_t bossScore = 0;
	bool movesOnLadder = true;
	std::deque<IStatWrapper> statistics;
};

struct FinishedMatch {
	std::string id;
	MatchTerms terms;

	// On the host's clock, from the moment at which both sides had come.
	TimeSpan duration = {};

	// Nothing for a side that earns nothing, as the AI does.
	ZuvCollection<std::optional<Performance>> sides;
};

// For any match but a lesson. A draw earns as a loss does.
int ExperienceFor(const XpSettings& settings, const MatchEffort& effort, MatchResult result);

// Whether the account has yet to win the challenge of the match's day.
bool IsChallengeOpen(const AccountWallets& wallets, const MatchTerms& terms);

// A player's place on the ladder of one season.
struct Standing {
	Standing After(MatchResult result, const Season& season, const Orvel::RankedSeasonSettings& settings) const;

	bool operator==(const Standing&) const = default;

	int tier = 0;
	int64_t points = 0;
	int64_t winStreak = 0;
};

// Writes inside the caller's transaction, and says what experience it gave.
EndGameXp GrantMatch(LocalServices& services, const MatchTerms& terms, const Performance& performance);

// A wallet of the bank in the form that the rules read.
inline ::Wallet ForRules(const OrderedMap<std::string, int64_t>& wallet)
{
	return {wallet.begin(), wallet.end()};
}

} // namespace Local
