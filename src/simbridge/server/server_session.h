#pragma once

#include "simbridge/server/server_bridge.h"
#include "simbridge/server/session_services.h"
#include "simulation/match/zuv_collection.h"

class ServerSession;

// What a session sees of its host. A host shuts its sessions down before it goes away.
class IServer {
public:
	virtual ~IServer() = default;

	virtual void Start() = 0;
	virtual Task<> ShutDown() = 0;
	virtual void PlayerLatencyUpdated(float /*secs*/) {}
	virtual void OnSessionShutdown(ServerSession&) {}

	// A player on their own device may think for as long as they like.
	virtual bool IsInProcess() const = 0;
};

namespace ServerLauncher {

// The start of a dedicated game server, which this program is not: it always throws std::logic_error.
Task<std::shared_ptr<IServer>> LoadDedicatedServerAsync();

} // namespace ServerLauncher

// Whether the side has loaded its match screen and is still there: the rules answer for one that has dropped out.
bool IsReadyToPlay(const MatchSimulator& match, int side);

// One match on the host's side, in a player's process or on a server. It starts the rules once both seats have a
// bridge and a set-up, tells each seat what it may see, and watches for seats that are lost. There is no
// reconnection: a player who is lost concedes.
class ServerSession final : public KeptByTasks {
public:
	// The session's watchdog runs from here until it is shut down.
	static std::shared_ptr<ServerSession> Create(
		IServer& parentServer, std::string matchId, GameInfo gameInfo, std::shared_ptr<SessionServices> services);

	// Gives the bridge the first free seat, or the one named. Throws std::logic_error when that is taken.
	void AddBridge(std::shared_ptr<ServerBridge> playerBridge);
	void AddBridge(std::shared_ptr<ServerBridge> playerBridge, int seat);

	// The second set-up starts the match.
	void AddPlayerInfo(SimBridge::PlayerInfo playerInfo, const ServerBridge& playerBridge);

	// Frees a seat again. Once both set-ups are in, the seats are fixed and this does nothing.
	void RemovePlayer(int playerIndex);

	bool IsFull() const { return playerBridges.AllSet(); }
	bool HasPlayerJoined() const { return playerBridges.AnySet(); }
	bool HasBothPlayerInfos() const { return playerInfos.AllSet(); }
	bool HasBridgeAvailable() const;
	bool CanAcceptNewPlayer() const { return !IsFull() && !isShutdown && HasBridgeAvailable(); }
	bool HasMatchStarted() const { return hasMatchStarted; }
	bool HasMatchEnded() const;
	bool IsShutdown() const { return isShutdown; }

	// One frame of the match. It does nothing before the start, after the shut-down, and in a frame without time.
	void Tick();

	void SendSimEventToPlayers(const SimEventPtr& simEvent);
	void ShutDown();

	// The one place where a failure ends a match.
	void EndWithError(std::exception_ptr failure);

	// What failed, and what the rules were doing.
	std::string DescribeFailure(std::exception_ptr failure) const;

	void Log(std::string_view message) const;
	void LogError(std::string_view message) const;

	const std::string matchId;
	const GameInfo gameInfo;
	const std::shared_ptr<SessionServices> services;
	ZuvCollection<std::shared_ptr<ServerBridge>> playerBridges;
	ZuvCollection<std::optional<SimBridge::PlayerInfo>> playerInfos;

	// Null until both set-ups are in, and again after the shut-down.
	std::shared_ptr<MatchSimulator> matchSimulator;

private:
	ServerSession(IServer& parentServer, std::string matchId, GameInfo gameInfo, std::shared_ptr<SessionServices> services);

	Task<> EndOnFailure(Task<> task);
	void TellBoth(void (ServerBridge::*onTimeChanged)(float), float seconds);

	Task<> BothPlayersAdded();
	Task<bool> AreBothConnected();
	Task<ZuvCollection<bool>> AskBoth(bool mayBeAsleep);
	void SettleSetups();
	void SeatPlayers(bool bothPlayersConnected);

	void PushRestartedTimer();
	void PushTotalGameTime();

	Task<> CheckForDeadSession();
	Task<> CheckSeats();
	void NoteDropped(int seat);
	void ReportLatency(const LatencyPackage& latency);
	void CheckStartLimit();
	void CheckLoadingLimit();
	void EndDeadSession(bool stale);
	void ConcedeForLostSeat(int seat);
	void ShutDown(ServerBridge::Parting parting);

	IServer& parentServer;
	const TimeSpan creationTime = Clock::RealTimeSpan();
	bool hasMatchStarted = false;
	bool isShutdown = false;
	ZuvCollection<bool> hasDropped;

	// For how many questions in a row neither seat has been heard.
	int commonSilence = 0;

	// On the listening clock, by anybody.
	TimeSpan lastAnswer = Clock::ListeningTimeSpan();

	// Seconds towards the next push of the total time; the first tick pushes at once.
	float sendTurnTimer = 1;
};
