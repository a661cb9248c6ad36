#pragma once

#include "local_services/call.h"
#include "local_services/matches/lobbies.h"
#include "local_services/throttle.h"

namespace Local {

// The paths that lead to a match: lobbies against the AI, private ones by their code, and the search for a ranked opponent.
// It needs the Payouts.
class Matchmaking final : public Module {
public:
	static constexpr const char* kJoinRefused = "ERR_MATCHMAKING_ADD_PLAYER";
	static constexpr const char* kSearchEnded = "ERR_MATCHMAKING_QUICKMATCH_TIMEOUT";
	static constexpr const char* kNothingToCancel = "ERR_MATCHMAKING_CANT_REMOVE_MATCH";

	explicit Matchmaking(LocalServices& services);

	void Step() override { lobbies.Sweep(); }
	void Stop() override;

	Lobbies lobbies;

private:
	// A request for a ranked match that is held open.
	struct Search {
		bool IsOpen() const { return !found && !isCancelled && !call.IsAbandoned(); }
		bool Suits(const Search& other) const;
		Searcher Player() const { return {call.account, call.peer}; }

		Call call;
		GameType type = GameType::None;
		Vessa::Texts versions;
		std::optional<Lobbies::Reservation> found;
		bool isCancelled = false;

		// It is found nobody for now.
		bool isPassedOver = false;
	};

	Json Create(const Call& call);
	Json Join(const Call& call);
	bool Withdraw(const Call& call);
	Task<Json> Play(Call call);
	std::shared_ptr<Search> BeginSearch(const Call& call);
	void FindPartner(Search& search);
	Json Cancel(const Call& call);
	Json LobbyReply(const Lobbies::Reservation& reservation, const Call& call) const;

	const Options& options;
	std::vector<std::shared_ptr<Search>> searches;

	// A code is short enough to be guessed.
	Throttle codeGuesses{10, 5s};
};

} // namespace Local
