/*
 * Tests the search for an opponent: whom it finds, when it asks again after a failure and how it
 * can be left. Search opens the lobby and returns once the request has gone out. From there the
 * match comes from the local services, with the rival in the other seat where one is needed, or
 * from the listener of UseOwnServer. In the second case AcceptAndSay plays the game server and
 * sends exactly the messages it is given. Counts of requests on the wire tell a retry from a
 * standstill.
 */
#include "local_services/bank/bank.h"
#include "menus/lobby/lobby_test.h"
#include "menus/rewards/hero_displays.h"
#include "settings/document/sku_settings.h"
#include "user/zuv_player.h"

namespace {

constexpr const char* kPlay = "matchmaking/play";
constexpr const char* kCancel = "matchmaking/play/cancel";

class LobbySearch : public LobbyTest {
protected:
	LobbySearch() { BootToMainMenu(); }

	void Search(GameInfo game = GameInfo::RankedDuel)
	{
		// Some tests search more than once, so the wait compares with the count before this search
		// and not with zero.
		const int before = wire->CountOf(kPlay);
		if (game == GameInfo::RankedSeason)
			Open<RankedSeasonLobbyMenuData>(SkuSettings::GetActiveEvent<RankedSeasonEvent>(), game);
		else
			Open<RankedLobbyMenuData>(game);
		WaitUntil([&] { return wire->CountOf(kPlay) > before; });
	}

	Task<Vessa::LobbyModel> RivalSearches(GameInfo game = GameInfo::RankedDuel)
	{
		// C++17 evaluates RivalApi before the arguments of the call, so the account exists by the
		// time its id is read.
		return RivalApi().matchmaking_Quick.Play.Call(
			{.bucket = GameTypeExtensions::GetMatchmakingBucket(game.GameType),
				.maxPlayers = 2,
				.matchmakingVersions = SkuSettings::Current().settings.matchmaking.GetMatchmakingVersions()},
			rivalAccount.id);
	}

	// Takes the next connection and sends the messages in order, numbered from a fresh counter. An
	// empty list gives a server that accepts and stays silent.
	void AcceptAndSay(std::vector<IServerMessage> messages)
	{
		std::shared_ptr<TcpConnection> socket;
		WaitUntil("a connection", [&] { return bool(socket = listener.Accept()); }, 2min);
		connection.emplace(socket, "Test");
		MessageCounter counter;
		for (IServerMessage& message : messages)
			connection->Write(counter.Number(std::move(message)));
		connection->Flush();
	}

	// Kept in the fixture so that the line stays open after AcceptAndSay returns. The next call
	// replaces it.
	std::optional<MessageConnection> connection;
};

} // namespace

TEST_F(LobbySearch, GivesALonePlayerAnOpponent)
{
	Search();
	EXPECT_EQ(LastSent(kPlay)["bucket"], "ranked");
	EXPECT_EQ(LastSent(kPlay)["maxPlayers"], 2);
	WaitUntil("an opponent", [] { return IsShown("opponentSide"); }, 6s);
	PlayToMulligan();
}

TEST_F(LobbySearch, ShowsBothRanksAndGivesTheWinWhenTheOpponentVanishes)
{
	// The account has to exist before its wallets can be filled.
	RivalApi();
	const auto season = SkuSettings::GetActiveEvent<RankedSeasonEvent>();
	Local::AccountWallets wallets = Services().Get<Local::Bank>().WalletsOf(rivalAccount.id);
	wallets.Set("RankSeason", "SeasonId", season->SeasonId());
	wallets.Set("RankSeason", "Tier", 2);
	wallets.Set("RankSeason", "Points", 0);

	// The master's card of a hero who stays at home.
	wallets.Set("Cosmetics", "AltPyrelHeroCard01", 1);
	// SeatRival copies this list into the rival's setup, so it is filled before that call.
	rivalCosmetics = {CosmeticId::AltPyrelHeroCard01};

	Search(GameInfo::RankedSeason);
	SeatRival(WaitFor(RivalSearches(GameInfo::RankedSeason)), GameInfo::RankedSeason);
	WaitForOffer();
	EXPECT_EQ(TextAt("opponentSide/playerName"), "Rival");
	EXPECT_EQ(TextAt("playerSide/rankText"), "0");
	EXPECT_EQ(TextAt("opponentSide/rankText"), "2");
	EXPECT_EQ(Find("opponentSide").FindBelow<HeroCard>()->portrait->sprite.Address(), "pictures/heroes/Harrow/portrait.svg");
	EXPECT_TRUE(IsShown("vetoTimerObject"));

	Press("confirmMap");
	WithRival("the opening hand", [] { return IsShown("confirmHandBtn"); });
	rival.bridge->Stop();
	WaitUntil("the end", [] { return CanPress("exitBtn"); }, 2min);
	EXPECT_TRUE(ShowsText("Your opponent drifted off"));
}

TEST_F(LobbySearch, SearchesAgainWhenTheOpponentNeverComes)
{
	Search();
	// The rival is matched but does not connect, so the player waits at the game server for
	// nobody.
	WaitFor(RivalSearches());
	WaitUntil("a warning", [] { return IsShown("warningText"); }, 75s);
	EXPECT_TRUE(CanPress("backButton"));
	PlayToMulligan();
}

TEST_F(LobbySearch, AsksAgainAtOnceAfterATimeOutAndLaterAfterABrokenLine)
{
	wire->Refuse(kPlay, Local::Matchmaking::kSearchEnded);
	Search();
	WaitForWarning("NoMatchFoundRetry");
	Wait(500ms);
	EXPECT_GT(wire->CountOf(kPlay), 2);
	// The time adds up over the retries: after half a second of refusals the newest request
	// reports more than 400, though it has only just been sent.
	EXPECT_GT(LastSent(kPlay)["timeWaited"], 400);

	wire->Mend();
	wire->Fail(kPlay);
	WaitForWarning("ConnectionLostRetry");
	wire->Mend();
	// Counted after the mend. A broken line holds the next request back for longer than these 4.8
	// s, while a search that timed out was repeated several times in 500 ms.
	const int asked = wire->CountOf(kPlay);
	Wait(4800ms);
	EXPECT_EQ(wire->CountOf(kPlay), asked);
	PlayToMulligan();
}

TEST_F(LobbySearch, CancelsOnceOnBackAndClosesAlsoWhenThatFails)
{
	Search();
	Press("backButton");
	ExpectNothingLeftBehind();
	EXPECT_EQ(wire->CountOf(kCancel), 1);
	EXPECT_EQ(TextAt("replayBtn/gameModeText"), "Duel") << "the way back to the search";

	const LogCapture log;
	wire->Refuse(kCancel, "ERR_BUSY");
	Search();
	PressKey(Key::Escape);
	// A second Escape while the cancelling is under way must not add attempts of its own.
	PressKey(Key::Escape);
	ExpectNothingLeftBehind();
	// One from the first half and three attempts from the second, all of them refused.
	EXPECT_EQ(wire->CountOf(kCancel), 1 + 3);
	EXPECT_EQ(log.Count("Failed cancelling Vessa lobby after 3 attempts"), 1);
}

TEST_F(LobbySearch, EitherLeavesOrPlaysWhenBackCrossesTheMatchThatWasFound)
{
	// Each round lets one more frame pass between the reply and the click on back. The rounds end
	// when the button can no longer be pressed by then, and the match has to be played.
	for (int frames = 0;; ++frames) {
		SCOPED_TRACE(frames);
		wire->Hold(kPlay);
		Search();
		WaitUntil([this] { return Lobbies().Count() > 0 && wire->held > 0; });
		wire->Release();
		Step(frames);
		// Read before the click, because the click itself may change the button.
		const bool isInTime = CanPress("backButton");
		Find<Button>("backButton").Click();
		if (!isInTime) {
			EXPECT_GT(frames, 0);
			return PlayToMulligan();
		}
		ExpectNothingLeftBehind();
	}
}

TEST_F(LobbySearch, AsksWhatToDoWhenTheRankCannotBeHad)
{
	wire->Fail("bank/balances");
	Open<RankedSeasonLobbyMenuData>(SkuSettings::GetActiveEvent<RankedSeasonEvent>(), GameInfo::RankedSeason);
	Press("rightButton");
	Press("leftButton");
	ExpectNothingLeftBehind();
	EXPECT_EQ(wire->CountOf(kPlay), 0);
}

TEST_F(LobbySearch, DoesNotSearchWhileAnotherDeviceIsPlaying)
{
	wire->Answer("user/online/singleSession", TestWire::Signed(R"({"online": {"currentSessionIsActive": false}})"));
	Open<RankedLobbyMenuData>(GameInfo::RankedDuel);
	WaitUntil([] { return MenuPopups::IsPopupActive(); });
	// The session is fine again from here, yet the search has to wait until the popup is answered.
	wire->Mend();
	Wait(5s);
	EXPECT_EQ(wire->CountOf(kPlay), 0);
	Press("rightButton");
	WaitForOffer();
}

TEST_F(LobbySearch, SaysWhatTheGameServerReportsAndStartsOverOnce)
{
	const std::pair<IServerMessage, const char*> reports[] = {{ServerFullMessage{}, "ServerFullRetry"},
		{PlayerDisconnectedMessage{}, "ConnectionLostRetry"}, {TimeoutMessage{}, "ConnectionTimeoutRetry"},
		{VersionMismatchMessage{}, "VersionMissmatchRetry"}, {VersionMismatchMessage{99}, "Update.Required"}};
	UseOwnServer();
	Search();
	int searches = 0;
	for (const auto& [report, warning] : reports) {
		// Each report is sent twice but must lead to one new search. The count is 1 after the
		// first report, as the retry is still pending after 1.8 s, then 2 after the second, and 5
		// after the last.
		AcceptAndSay({report, report});
		WaitForWarning(warning, 1s);
		Wait(1800ms);
		EXPECT_TRUE(CanPress("backButton"));
		EXPECT_EQ(wire->CountOf(kPlay), ++searches);
	}

	// One that is killed, and one that never says a word.
	AcceptAndSay({});
	Wait(1s);
	// Reads what the client has sent, since closing a TCP socket with unread data can reset the
	// connection instead of ending it in order.
	connection->Receive([](const IServerMessage&) {});
	connection->Close();
	WaitForWarning("ConnectionLostRetry", 1s);
	AcceptAndSay({});
	WaitForWarning("ConnectionTimeoutRetry", 75s);
	PressKey(Key::Escape);
	ExpectNothingLeftBehind();
}

TEST_F(LobbySearch, EndsWhenAMatchMayHaveGoneOnWithoutThePlayer)
{
	UseOwnServer();
	Search();
	// The same timeout led to a new search above. Once both players were connected, the match may
	// have been decided, so the lobby stops here.
	AcceptAndSay({ConnectionEstablishedMessage{.bothPlayersConnected = true}, TimeoutMessage{}});
	WaitForWarning("ConnectionLostRanked", 1s);
	Wait(10s);
	EXPECT_EQ(wire->CountOf(kPlay), 1);
	Press("backButton");
	ExpectNothingLeftBehind();
}

TEST_F(LobbySearch, CanBeLeftWhileTheServicesStayDead)
{
	Search();
	WaitForOffer();
	// Set before the restart, so that the services are still out of reach when they are back up.
	wire->offline = true;
	RestartServices();
	WaitForWarning("ConnectionLostRetry", 1s);
	Press("leftButton");
	ExpectNothingLeftBehind();
}

TEST_F(LobbySearch, TriesAgainWhenNobodyListensAtTheGameServer)
{
	UseOwnServer();
	listener = TcpListener();
	Search();
	WaitForWarning("ServerConnectionFailed");
	EXPECT_TRUE(CanPress("backButton"));
	// The seat at the unreachable server is handed back under the id that UseOwnServer gave it.
	EXPECT_EQ(LastSent("matchmaking/remove")["matchID"], "ABCDEF");
	wire->Mend();
	WaitForOffer();
}

TEST_F(LobbySearch, ClosesAfterTellingOfAServerThatFellSilent)
{
	const LogCapture log;
	UseOwnServer();
	Search();
	// One ping and then silence brings up the popup. The second ping takes it away, and the next
	// silence brings it back, which makes two entries in the log.
	AcceptAndSay({PingMessage{1}});
	WaitUntil("the popup", [] { return MenuPopups::IsPopupActive(); }, 11s);
	connection->Write({PingMessage{2}});
	connection->Flush();
	WaitUntil("its end", [] { return !MenuPopups::IsPopupActive(); }, 1s);
	WaitUntil("another", [] { return MenuPopups::IsPopupActive(); }, 11s);
	PressKey(Key::Escape);
	Press("leftButton");
	ExpectNothingLeftBehind();
	EXPECT_EQ(wire->CountOf(kCancel), 0);
	EXPECT_EQ(log.Count("Session Timed out!"), 2);
}

TEST_F(LobbySearch, GivesAPrivateMatchUpOnAServerOfAnotherVersion)
{
	UseOwnServer();
	Open<CreatePrivateLobbyMenuData>(GameInfo::PrivateMatch);
	AcceptAndSay({VersionMismatchMessage{}});
	WaitForWarning("VersionMissmatchRetry");
	Wait(10s);
	EXPECT_FALSE(IsShown("privateCode") || IsShown("searchSign"));
	// Unlike a search, which starts over after this report, a private match is not asked for
	// again.
	EXPECT_EQ(wire->CountOf("matchmaking/create"), 1);
	EXPECT_EQ(LastSent("matchmaking/remove")["matchID"], "ABCDEF");
	PressKey(Key::Escape);
	ExpectNothingLeftBehind();
}
