#pragma once

#include "engine/core/event.h"
#include "engine/core/task.h"
#include "menus/lobby/lobby_plan.h"

class RemoteClientBridge;
class ZuvPlayer;

namespace Vessa {
struct LobbyModel;
struct QuickMatch;
} // namespace Vessa

// Gets the player a seat at a game server, and another whenever that is lost before the match begins. It is one loop, so there
// is never more than one attempt, one seat and one connection. Own it with a shared_ptr.
class MatchFinder : public KeptByTasks {
public:
	enum class Outcome {
		// By HandOver or Leave.
		Stopped,

		// The player was asked whether to try again, and would not.
		GivenUp,

		// The last setback stands: another attempt would end the same way.
		Refused,

		// A lesson does not need the server that let it down.
		PlayInProcess,
	};

	MatchFinder(LobbyPlan plan, std::shared_ptr<ZuvPlayer> player) : plan(std::move(plan)), player(std::move(player)) {}

	// Goes on while the players choose their map. Fails with whatever is no trouble of the network.
	Task<Outcome> Find();

	// The match begins, and the connection is no longer this one's.
	void HandOver() { isStopped = true; }

	// The match ended before it began, and another takes its place.
	void OpponentLeft();

	// Hangs up and gives back the seat, also one that is still on its way. Ends when the queue is left, and never fails.
	Task<> Leave();

	// What the player is searched for with; -1 without a search.
	int Rank() const { return rank; }

	// The bridge is about to connect.
	Event<const std::shared_ptr<RemoteClientBridge>&> onSeatFound;

	// With the id of the seat, which for a private host is the code.
	Event<const std::string&> onConnected;

	// With the key of the text that says what went wrong. The bridge has stopped.
	Event<const std::string&> onSetback;

private:
	struct Setback {
		// Start is Again, but from the rank and the play session on.
		enum class Then { Again, Start, Stop };

		std::string warningKey;
		TimeSpan pause = {};
		Then then = Then::Again;
	};

	Task<bool> Prepare();
	Task<> FetchRank();
	Task<> ClaimPlaySession();

	Task<Setback> Attempt();
	Task<Vessa::LobbyModel> GetVessaMatchmakingLobby();
	Task<Setback> KeepSeat(Vessa::LobbyModel lobby);
	void ListenToServer();
	Setback LossOfServer(std::string warningKey) const;
	Setback SetbackOf(std::exception_ptr failure) const;
	Vessa::QuickMatch Search() const;

	void HangUp();
	void GiveBackSeat();
	Task<> LeaveQueue();

	const LobbyPlan plan;
	const std::shared_ptr<ZuvPlayer> player;
	int rank = -1;
	std::optional<TimeSpan> firstMatchmakingSearchTime;
	bool isSearching = false;
	bool isStopped = false;

	// Those of the present attempt.
	std::string seatId;
	std::shared_ptr<RemoteClientBridge> bridge;
	std::optional<Setback> serverReport;
	bool hasOpponent = false;
};
