/*
 * Carries out the steps that the lobby tests share: opening the lobby, waiting for what it shows,
 * looking up requests on the wire and running a second player. RivalApi signs the rival up on its
 * first call, so it has to run before SeatRival, which sends that account's id.
 */
#include "menus/lobby/lobby_test.h"

#include "common/localisation/localization_manager.h"
#include "menus/common/navigation.h"
#include "user/game.h"
#include "user/zuv_player.h"

void LobbyTest::OpenWith(MenuDataPtr record)
{
	GoTo(MenuNames::Lobby, std::move(record));
	WaitForScreen(MenuNames::Lobby);
}

SimBridge::PlayerInfo LobbyTest::OwnSetup()
{
	return PlayerWithDeck(Player().Decks().at(0));
}

void LobbyTest::WaitForWarning(std::string_view key, TimeSpan limit)
{
	// A key without a text throws here at once, instead of letting the wait run to its limit.
	const std::string text = LocalizationManager::Instance().TryGetText(key).value();
	WaitUntil(key, [&] { return IsShown("warningText") && TextAt("warningText") == text; }, limit);
}

void LobbyTest::WaitForOffer()
{
	WaitUntil("an offer of a map", [] { return CanPress("confirmMap"); });
}

std::string LobbyTest::WaitForCode()
{
	WaitUntil("a code", [] { return CanPress("copyCodeToClipboardBtn"); });
	return TextAt("privateMatchCodeTxt");
}

Json LobbyTest::LastSent(std::string_view path) const
{
	const auto newestFirst = std::views::reverse(wire->calls);
	const auto found = std::ranges::find(newestFirst, path, &TestWire::Call::path);
	// A path that was not asked for gives a null Json.
	return found == newestFirst.end() ? Json() : Json::parse(found->data);
}

void LobbyTest::UseOwnServer()
{
	// The port is read now, so a listener that is replaced later is not followed by these answers.
	const Json lobby = {{"matchID", "ABCDEF"},
		{"metadata",
			{{"relay_server_ip", "127.0.0.1"}, {"relay_server_port", listener.Port()}, {"relay_server_protocol", "tcp"}}}};
	for (const char* path : {"matchmaking/play", "matchmaking/create"})
		wire->Answer(path, TestWire::Signed(lobby.dump()));
}

void LobbyTest::ExpectNothingLeftBehind()
{
	const auto asked = [this] {
		return wire->CountOf("matchmaking/play") + wire->CountOf("matchmaking/create") + wire->CountOf("matchmaking/join");
	};
	WaitForScreen(MenuNames::MainMenu);
	// Counts only from the main menu on. A retry by any of the three routes within the next 8 s
	// would raise the sum.
	const int askedBefore = asked();
	Wait(8s);
	EXPECT_TRUE(IsOnScreen(MenuNames::MainMenu));
	EXPECT_EQ(asked(), askedBefore);
	EXPECT_FALSE(Game::Instance()->Bridge || Game::Instance()->Server);
	EXPECT_EQ(Lobbies().Count(), 0u);
	EXPECT_EQ(Lobbies().host.MatchCount(), 0u);
}

Vessa::Api& LobbyTest::RivalApi()
{
	if (!rivalApi)
		rivalApi = MakeApi(rivalAccount = SignUp("Rival"));
	return *rivalApi;
}

void LobbyTest::SeatRival(const Vessa::LobbyModel& lobby, GameInfo gameInfo)
{
	rival.bridge->myPlayerInfo = OwnSetup();
	// The setup is a copy of the player's own, so without this id both seats would claim the same
	// account.
	rival.bridge->myPlayerInfo.vessaId = rivalAccount.id;
	rival.bridge->myPlayerInfo.activeCosmetics = rivalCosmetics;
	WaitFor(rival.bridge->ConnectToServer(lobby.RelayInfo->ip, lobby.id, lobby.RelayInfo->port, std::move(gameInfo)));
	rival.bridge->SendPlayerInfo(rival.bridge->myPlayerInfo);
}

void LobbyTest::WithRival(std::string_view what, const std::function<bool()>& condition)
{
	WaitUntil(what, [&] {
		// The rival handles its messages here, once per check of the condition.
		rival.Update();
		return condition();
	});
}
