#pragma once

#include "local_services/host/match_host.h"
#include "local_services/matches/attendance.h"
#include "local_services/matches/match_terms.h"
#include "local_services/throttle.h"

#include <list>

namespace Local {

// Keeps seats for accounts, from the reply of the matchmaking to the end of the match, and lets their holders into the host.
//
// A connection proves nothing about who made it, so each seat has a secret ticket, which is good for one join. Only the creator
// of a private match has a ticket that others may learn: it is the match's code. The session opens at the first join, since
// only that names the campaign and the step.
class Lobbies {
public:
	// Waiting or playing. One more makes the oldest that has not started give way.
	static constexpr size_t kMostForAnAccount = 4;
	static constexpr size_t kCodeLength = 6;

	// What a player is told.
	struct Reservation {
		std::string ticket;
		int seat = 0;
		int playerCount = 1;
		int maxPlayers = 1;
	};

	enum class Withdrawal { Done, NoSuchLobby, NotAMember };

	explicit Lobbies(LocalServices& services);

	// Refuses with kTooManyRequests when all of the account's lobbies are playing.
	void MakeRoomFor(const std::string& account);

	Reservation ReserveAgainstAI(GameType type, const std::string& account);
	ZuvCollection<Reservation> ReservePair(GameType type, const Searcher& first, const Searcher& second);
	Reservation ReservePrivate(const std::string& creator);

	// Nothing for an unknown code, for the creator, and when another guest has come. Until then the seat is for the latest who
	// asks: anybody may know the code.
	std::optional<Reservation> ReserveGuest(const std::string& code, const std::string& guest);

	// By a ticket of the lobby, used or not. A match that has started goes on; of one that has not, a private guest gives up
	// the seat, and anybody else ends it.
	Withdrawal Withdraw(const std::string& ticket, const std::string& account);

	// Ends the lobbies of that type at which the account is still expected.
	void WithdrawUnused(GameType type, const std::string& account);

	// Once in a frame: lets go of those who did not come or went away before the start, and of finished matches.
	void Sweep();

	// The first seat of each gives up, as one does that drops out.
	void ConcedeRunningMatches();

	size_t Count() const { return lobbies.size(); }

	// Of those who were found an opponent.
	Attendance attendance;

	// What is told of an account's forbidden set-ups. A stranger can send them without end.
	Throttle setupReports{1, 10min};

	MatchHost host;

private:
	struct Seat {
		enum class State { Free, Expected, Taken };

		State state = State::Free;
		std::string account;

		// Only of those who were found an opponent.
		std::string address;
		std::string ticket;
		TimeSpan reservedAt = {};
	};

	struct Lobby {
		bool HasStarted() const { return session && session->HasBothPlayerInfos(); }
		bool IsOver() const { return isClosed || (session && session->IsShutdown()); }
		bool HasMember(const std::string& account) const { return seats[0].account == account || seats[1].account == account; }

		// A match that the account has left may go on for as long as its opponent likes.
		bool Occupies(const std::string& account) const;
		bool HasFoundOpponents() const { return !isAgainstAI && type != GameType::PrivateMatch; }

		// With a set-up.
		bool HasCome(int seat) const { return seats[seat].state == Seat::State::Taken && session->playerInfos[seat]; }

		// Its player has not come for that long.
		bool IsAwaited(int seat, TimeSpan patience) const;
		bool IsLost(int seat) const { return seats[seat].state == Seat::State::Taken && !session->playerBridges[seat]; }
		void Vacate(int seat);

		GameType type = GameType::None;
		bool isAgainstAI = false;
		ZuvCollection<Seat> seats;
		bool isClosed = false;

		// Both from the first join on.
		std::shared_ptr<ServerSession> session;
		decltype(SeatBooking::settleSetup) settleSetup;
	};

	Reservation Reserve(Lobby& lobby, int seat, const Searcher& holder, std::string ticket);
	void Leave(Lobby& lobby, int seat);
	Lobby* Find(const std::string& ticket);
	std::optional<Admission> Admit(const JoinMatchMessage& join);
	MatchTerms::Opponent OpponentOf(const Lobby& lobby) const;
	bool Open(Lobby& lobby, const GameInfo& asked);

	LocalServices& services;
	std::list<Lobby> lobbies;
};

} // namespace Local
