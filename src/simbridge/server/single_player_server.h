#pragma once

#include "simbridge/server/local_bridges.h"
#include "simbridge/server/server_session.h"

// Hosts one match in the player's own process:
//
//     SinglePlayerServer server(GameInfo::Training);
//     server.AddPlayer(mine, clientBridge);
//     server.AddAIPlayer(theirs);
//     server.Start();
class SinglePlayerServer final : public IServer {
public:
	explicit SinglePlayerServer(
		GameInfo gameInfo, std::shared_ptr<SessionServices> services = std::make_shared<SessionServices>());
	SinglePlayerServer(const SinglePlayerServer&) = delete;
	~SinglePlayerServer() override { ShutDown(); }

	// Seats are taken in the order of these calls. The second starts the session's start-up.
	void AddPlayer(SimBridge::PlayerInfo playerInfo, const std::shared_ptr<LocalClientBridge>& clientBridge);
	void AddAIPlayer(SimBridge::PlayerInfo playerInfo);

	// All of the above at once. The bridge's own set-up is the player's.
	void StartAgainstAI(
		const std::shared_ptr<LocalClientBridge>& clientBridge, SimBridge::PlayerInfo opponent, int playerSeat = 0);

	// Ticks the session in every frame from the next one on.
	void Start() override;
	Task<> ShutDown() override;
	bool IsInProcess() const override { return true; }

	const std::shared_ptr<ServerSession> serverSession;
};
