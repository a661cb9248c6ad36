/*
 * Runs a match in the player's own process by driving one ServerSession frame by frame. A bridge
 * is given to the session first, then the player's info is filed under that bridge. Start hands
 * the session to an asynchronous loop, which ticks it until it reports that it is shut down.
 */
#include "simbridge/server/single_player_server.h"

#include "common/basics/task_extensions.h"
#include "engine/system/guid.h"
#include "simulation/match/match_simulator.h"

namespace {

// A faulty card should not cost the player the match, so only a failure that the rules call final ends it.
Task<> ProcessServerSession(std::shared_ptr<ServerSession> session)
{
	// The task holds its own shared pointer, so the session lives on until the loop ends, even
	// when the server is gone by then.
	std::string lastReport;
	for (co_await NextFrame(); !session->IsShutdown(); co_await NextFrame()) {
		try {
			session->Tick();
		} catch (const TaskCancelled&) {
		} catch (const MatchError&) {
			session->EndWithError(std::current_exception());
		} catch (...) {
			const std::string report = session->DescribeFailure(std::current_exception());
			session->LogError(report);
			// The exchange stores the new report and yields the previous one, so a card that fails
			// in the same way in frame after frame reaches the clipboard once.
			if (report != std::exchange(lastReport, report))
				session->services->CopyToClipboard(report);
		}
	}
}

} // namespace

SinglePlayerServer::SinglePlayerServer(GameInfo gameInfo, std::shared_ptr<SessionServices> services)
	: serverSession(ServerSession::Create(*this, Guid::NewGuid().ToString(), std::move(gameInfo), std::move(services)))
{}

void SinglePlayerServer::AddPlayer(SimBridge::PlayerInfo playerInfo, const std::shared_ptr<LocalClientBridge>& clientBridge)
{
	const auto bridge = std::make_shared<LocalServerBridge>();
	serverSession->AddBridge(bridge);
	// Both ends are linked before the player's info is added, because the second player's info
	// sets the start-up going.
	bridge->LocalInit(clientBridge);
	clientBridge->LocalInit(bridge);
	serverSession->AddPlayerInfo(std::move(playerInfo), *bridge);
}

void SinglePlayerServer::AddAIPlayer(SimBridge::PlayerInfo playerInfo)
{
	const auto bridge = std::make_shared<EmptyAIBridge>();
	serverSession->AddBridge(bridge);
	serverSession->AddPlayerInfo(std::move(playerInfo), *bridge);
}

void SinglePlayerServer::StartAgainstAI(
	const std::shared_ptr<LocalClientBridge>& clientBridge, SimBridge::PlayerInfo opponent, int playerSeat)
{
	// The rules take the map from the first seat.
	opponent.mapId = clientBridge->myPlayerInfo.mapId;
	// Seats follow the order of the calls, so for seat 1 the AI has to be added before the player.
	if (playerSeat != 0)
		AddAIPlayer(opponent);
	AddPlayer(clientBridge->myPlayerInfo, clientBridge);
	if (playerSeat == 0)
		AddAIPlayer(opponent);
	Start();
}

void SinglePlayerServer::Start()
{
	TaskExtensions::RunAsync(ProcessServerSession(serverSession), TaskExceptionHandling::Throw);
}

Task<> SinglePlayerServer::ShutDown()
{
	serverSession->ShutDown();
	return {};
}
