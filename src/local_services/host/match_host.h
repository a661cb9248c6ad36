#pragma once

#include "engine/net/sockets.h"
#include "simbridge/client/client_bridge.h"
#include "simbridge/server/server_session.h"

#include <map>

class RemoteServerBridge;

// A seat that is kept for one account. What a client says of itself changes neither field.
struct SeatBooking {
	std::string vessaId;
	bool isAIControlled = false;

	// With a set-up, the AI takes the seat and no client is expected.
	std::optional<SimBridge::PlayerInfo> aiSetup;

	// Turns what the client sent into what is played; nothing refuses it. Without this, it is played as sent.
	std::function<std::optional<SimBridge::PlayerInfo>(SimBridge::PlayerInfo)> settleSetup;

	static SeatBooking ForAI(SimBridge::PlayerInfo setup) { return {setup.vessaId, true, setup}; }
};

// A match that the host is to expect. Clients can only join one; they cannot make one.
struct MatchBooking {
	std::string matchId;
	GameInfo gameInfo;
	ZuvCollection<SeatBooking> seats;
	std::shared_ptr<SessionServices> services = std::make_shared<SessionServices>();
};

// A seat of an open match, and who is to have it from now on.
struct Admission {
	std::string matchId;
	int seat = 0;
	SeatBooking booking;
};

// Serves matches over TCP, all on the main thread.
//
// A client that asks for a seat hears VersionMismatch, ServerFull (no such match or seat, or somebody sits there),
// or PlayerDisconnected (it lost that seat after the start, or misbehaved). Before the start, a seat that was left is free again.
class MatchHost final : public IServer {
public:
	// A connection that has not asked for a seat by then is closed.
	static constexpr TimeSpan kJoinTimeout = 10s;

	// So is one that has sent more than any join takes, and the oldest of more than so many.
	static constexpr size_t kMostBytesBeforeJoin = 2048;
	static constexpr size_t kMostWaiting = 256;

	// Port 0 takes any free one. Throws SocketError.
	explicit MatchHost(uint16_t port = 0, const std::string& bindAddress = "127.0.0.1");
	MatchHost(const MatchHost&) = delete;
	~MatchHost() override { ShutDown(); }

	// Throws std::invalid_argument when the match id is in use.
	std::shared_ptr<ServerSession> OpenMatch(MatchBooking booking);

	// Serves in every frame from the next one on.
	void Start() override;
	Task<> ShutDown() override;
	bool IsInProcess() const override { return isInProcess; }

	// Null for a match that is not open.
	std::shared_ptr<ServerSession> FindMatch(const std::string& matchId) const;

	uint16_t Port() const { return port; }
	size_t MatchCount() const { return matches.size(); }

	// Whoever steps the clock faster than the wall's should let no time pass while this holds.
	bool IsAwaitingPongs() const;

	// Whether the one who plays here runs it.
	bool isInProcess = false;

	// Decides every join, and may open the match first. Without it, a join names its match and gets the seat of the account
	// that it claims to be, which proves nothing.
	std::function<std::optional<Admission>(const JoinMatchMessage&)> doorkeeper;

private:
	struct Match {
		bool HasClient() const;

		std::shared_ptr<ServerSession> session;
		ZuvCollection<SeatBooking> seats;
	};

	// One open connection, and the seat that it got.
	struct Guest {
		std::shared_ptr<RemoteServerBridge> bridge;
		TimeSpan arrival = Clock::RealTimeSpan();
		size_t bytesReceived = 0;
		std::shared_ptr<Match> match;
		int seat = 0;
		bool isReported = false;
	};

	Task<> Serve(CancellationToken token);
	void ServeFrame();
	void AcceptGuests();
	void Listen(Guest& guest);
	static void Report(const Guest& guest, const std::string& what);
	void MakeRoomToWait();
	std::optional<Admission> AdmitByAccount(const JoinMatchMessage& join) const;
	void Join(Guest& guest, const JoinMatchMessage& join);
	void HandleSeated(const Guest& guest, const IServerMessage& message);
	void TakeSetup(const Guest& guest, const SimBridge::PlayerInfo& setup);
	void ForgetLostGuests();

	std::optional<TcpListener> listener;
	const uint16_t port;
	const MatchVersion version = MatchVersion::OfThisProgram();
	CancellationSource serving;
	std::map<std::string, std::shared_ptr<Match>> matches;
	std::vector<Guest> guests;
};
