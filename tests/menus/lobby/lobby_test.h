#pragma once

#include "engine/net/sockets.h"
#include "local_services/matches/matchmaking.h"
#include "menus/framework/menu_names.h"
#include "menus/lobby/lobby.h"
#include "simbridge/client/remote_client_bridge.h"
#include "support/game/game_test.h"
#include "support/match/scripted_client.h"
#include "vessa/api.h"

// The whole game, about to open its lobby, and a second account that can sit down opposite.
class LobbyTest : public GameTest {
protected:
	// With the first deck of the player.
	template <class Record, class... Rest>
	void Open(Rest... rest)
	{
		OpenWith(std::make_shared<Record>(OwnSetup(), std::move(rest)...));
	}

	void OpenWith(MenuDataPtr record);
	static SimBridge::PlayerInfo OwnSetup();

	static bool CanPress(std::string_view path) { return IsShown(path) && Find<Button>(path).IsInteractable(); }
	static std::string TextAt(std::string_view path) { return Find<Text>(path).GetText(); }
	void WaitForWarning(std::string_view key, TimeSpan limit = 60s);
	void WaitForOffer();
	std::string WaitForCode();

	// The newest request for the path.
	Json LastSent(std::string_view path) const;
	Local::Lobbies& Lobbies() const { return Services().Get<Local::Matchmaking>().lobbies; }

	// Every lobby names a game server of the test's own, which says what it is told to and nothing else.
	void UseOwnServer();

	// Waits for the main menu. Then there must be no bridge, lobby or match, and nobody may ask for one again.
	void ExpectNothingLeftBehind();

	// The other player answers only while the test waits through WithRival.
	Vessa::Api& RivalApi();
	void SeatRival(const Vessa::LobbyModel& lobby, GameInfo gameInfo);
	void WithRival(std::string_view what, const std::function<bool()>& condition);

	TcpListener listener{0, "127.0.0.1"};
	TestAccount rivalAccount;
	std::vector<CosmeticId> rivalCosmetics;
	ScriptedClient<RemoteClientBridge> rival;

private:
	std::shared_ptr<Vessa::Api> rivalApi;
};
