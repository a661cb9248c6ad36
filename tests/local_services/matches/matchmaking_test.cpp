/*
 * Follows players from the search or the private code to their seats at the host, and checks who
 * is paired, who is refused and who is blamed when somebody does not come. Requests to the service
 * hand out lobbies, whose tickets a client or a bare wire connection then presents to the host.
 * The attendance record links the two: what happens at the host decides whom the next search
 * finds. Many tests therefore start one search, step a few frames so that it is queued, and only
 * then start the other.
 */
#include "local_services/matches/hosting.h"
#include "support/match/wire_peer.h"

#include <gmock/gmock.h>

using Local::Matchmaking;

namespace {

struct Lobby : HostingTest {
	// Asks the service directly and does not wait, so that a test can cancel the search or drop
	// its caller while it runs.
	Task<ServiceReply> BeginSearch(const TestAccount& account, CancellationToken callerGone = {})
	{
		return BeginAsking(account, "matchmaking/play", {{"bucket", "ranked"}}, callerGone);
	}

	// Empty when the join was accepted; the account then holds the guest's place.
	std::string JoinError(const TestAccount& account, const std::string& code)
	{
		return Ask(account, "matchmaking/join", {{"matchID", code}}).error;
	}

	// Only starts the connection. Whether the host accepts it shows later, through IsTurnedAway or
	// the events.
	Client& Sit(const Vessa::LobbyModel& lobby, const TestAccount& account, const GameInfo& game = GameInfo::PrivateMatch)
	{
		return Connect(lobby, game, SetupOf(account));
	}

	// Ada and Bo have found each other, and only Bo has come.
	struct Half {
		// Ada's own ticket, still unused, with which a test can let her come late, badly or not at
		// all.
		Vessa::LobbyModel missed;
		Client& waiting;
	};
	// Ada is queued first and Bo's search finds her. Her result is awaited last, after Bo has
	// begun to connect, and her seat stays empty.
	Half MeetWithoutAda()
	{
		const Task<Vessa::LobbyModel> absent = Search(ada, GameType::RankedDuel);
		StepFrames(3);
		Client& waiting = Sit(Await(Search(bo, GameType::RankedDuel)), bo, GameInfo::RankedDuel);
		return {Await(absent), waiting};
	}

	// The first message of a client, for tests that leave out or delay what a real one would send
	// next. The version is this program's own, so that it is no ground for refusal.
	JoinMatchMessage JoinOfAda(const Vessa::LobbyModel& lobby) const
	{
		const auto [major, minor, buildNumber] = MatchVersion::OfThisProgram();
		return {major, minor, buildNumber, "Ada", ada.id, lobby.id, GameInfo::RankedDuel};
	}

	const TestAccount eve = Equip(SignUp("Eve"));
};

} // namespace

TEST_F(Lobby, TwoWhoSearchMeetOnADrawnMapAndALonePlayerGetsTheAI)
{
	const auto [first, second] = StartPair(ada, bo, GameInfo::RankedDuel);
	EXPECT_EQ(first.bridge->GetPlayerVessaId(1), bo.id);
	EXPECT_TRUE(second.Last<WaitingForMapConfirmationEvent>()->allowVetos);

	const TimeSpan start = Clock::RealTimeSpan();
	const Client& lone = StartAlone(eve, GameInfo::RankedSeason);
	// With nobody else in the queue the search gives up on people after its set wait; the five
	// seconds leave room for the start of the match.
	EXPECT_LT(Clock::RealTimeSpan() - start, Services().options.waitForAPerson + 5s);
	EXPECT_EQ(lone.bridge->GetClientPlayerNumber(), 0);
	EXPECT_EQ(lone.bridge->GetPlayerVessaId(1), PlayerInfo::kAiVessaId);
}

// All four searches run at once, and each differs from the others in one respect that forbids a
// pair: the same account signed in twice, another ladder, another version. One player in the
// result means the AI.
TEST_F(Lobby, NobodyIsPairedWithThemselvesOrAcrossLaddersOrVersions)
{
	const std::vector searches = {Search(ada, GameType::RankedDuel), Search(SignInAgain(ada), GameType::RankedDuel),
		Search(bo, GameType::RankedSeason), Search(eve, GameType::RankedDuel, "another version")};
	for (const Task<Vessa::LobbyModel>& search : searches)
		EXPECT_EQ(Await(search).maxPlayers, 1);
}

TEST_F(Lobby, ASearchThatIsCancelledOrAbandonedEndsAndLeavesTheQueue)
{
	const Task<ServiceReply> cancelled = BeginSearch(ada);
	// Bo is not searching, and his request must not end Ada's search.
	EXPECT_EQ(Ask(bo, "matchmaking/play/cancel", {{"bucket", "ranked"}}).error, Matchmaking::kNothingToCancel);
	EXPECT_EQ(Get(ada, "matchmaking/play/cancel", {{"bucket", "ranked"}})["canceled"], true);

	CancellationSource gone;
	const Task<ServiceReply> abandoned = BeginSearch(bo, gone.Token());
	// Stands for a caller whose connection is gone and who can no longer be told of a match.
	gone.Cancel();
	const Task<ServiceReply> last = BeginSearch(eve);
	StepFrames(3);
	EXPECT_EQ(cancelled.Result().error, Matchmaking::kSearchEnded);
	EXPECT_TRUE(abandoned.IsDone());
	// Eve begins after two others have queued and left. Being given one of them would leave her
	// with an absent opponent.
	EXPECT_EQ(Await(last).data["maxPlayers"], 1);
	EXPECT_EQ(Lobbies().Count(), 1u);
}

// Ada has already been found when she cancels. Bo must learn of it and be free to search again,
// with nothing counted for him.
TEST_F(Lobby, WhoeverIsLeftWaitingByTheirOpponentIsToldSo)
{
	const Client& waiting = MeetWithoutAda().waiting;
	EXPECT_FALSE(IsTurnedAway(waiting));

	Ask(ada, "matchmaking/play/cancel", {{"bucket", "ranked"}});
	EXPECT_TRUE(IsTurnedAway(waiting));
	EXPECT_EQ(WalletsOf(bo).Read(WalletKeys::kStats), Vessa::Wallet());
}

TEST_F(Lobby, WhoeverDoesNotComeToTheirOpponentIsFoundNobodyForAMinute)
{
	// Marks an account as one that has finished a match before; the search treats accounts without
	// any more carefully.
	const auto hasPlayed = [this](const TestAccount& account) { WalletsOf(account).Set(WalletKeys::kStats, "PlayGame", 1); };
	const auto meet = [&] {
		const Task<Vessa::LobbyModel> absent = Search(ada, GameType::RankedDuel);
		StepFrames(3);
		const Vessa::LobbyModel found = Await(Search(bo, GameType::RankedDuel));
		EXPECT_EQ(Await(absent).maxPlayers, found.maxPlayers);
		return found;
	};
	const Client& waiting = Sit(meet(), bo, GameInfo::RankedDuel);
	RunUntil([] { return false; }, 15s);
	EXPECT_TRUE(IsTurnedAway(waiting));
	// Ada did not come the first time, so now she is given the AI although Bo is searching too.
	EXPECT_EQ(meet().maxPlayers, 1);

	// Who was kept waiting is not to blame, and is not to wait for somebody else who never plays.
	EXPECT_EQ(Await(Search(bo, GameType::RankedDuel)).maxPlayers, 1);
	// Eve has never played, and Bo has just waited in vain, so the two are not paired. Once she
	// has a match to her name they are.
	const Task<Vessa::LobbyModel> newcomer = Search(eve, GameType::RankedDuel);
	StepFrames(3);
	EXPECT_EQ(Await(Search(bo, GameType::RankedDuel)).maxPlayers, 1);
	Await(newcomer);
	hasPlayed(eve);
	hasPlayed(ada);
	const Task<Vessa::LobbyModel> third = Search(eve, GameType::RankedDuel);
	StepFrames(3);
	EXPECT_EQ(Await(Search(bo, GameType::RankedDuel)).maxPlayers, 2);
	// Outlasts the wait for a start as well as the minute for which Ada is passed over.
	RunUntil([] { return false; }, Economy().settings.serverSettings.maxStartWaitTime + 1min);
	EXPECT_EQ(meet().maxPlayers, 2);
}

// One wait in vain still lets a person be found, a second one gives the AI. That clears the count,
// so the search after it finds a person again: 2, 1, 2.
TEST_F(Lobby, WhoeverHasWaitedInVainTwiceInARowPlaysTheAI)
{
	const auto playersFoundBy = [this](const TestAccount& account) {
		const Task<Vessa::LobbyModel> other = Search(eve, GameType::RankedDuel);
		StepFrames(3);
		const int players = Await(Search(account, GameType::RankedDuel)).maxPlayers;
		// Takes Eve's search out of the queue before the next round, whether or not she was
		// paired.
		Await(other);
		return players;
	};
	// Without a match played she would be kept from Bo for being new, and the count would not be
	// what is tested.
	WalletsOf(eve).Set(WalletKeys::kStats, "PlayGame", 1);
	Lobbies().attendance.WaitedInVain(bo.id);
	EXPECT_EQ(playersFoundBy(bo), 2);
	Lobbies().attendance.WaitedInVain(bo.id);
	EXPECT_EQ(playersFoundBy(bo), 1);
	EXPECT_EQ(playersFoundBy(bo), 2);
}

// Flo herself has missed nothing; only the address counts against her. The limit is three.
TEST_F(Lobby, AnAddressFromWhichThreeDidNotComeIsFoundNobodyForAWhile)
{
	Local::Attendance& attendance = Lobbies().attendance;
	const auto isPassedOver = [&](const char* address) { return attendance.IsPassedOver({"Flo", address}); };
	for (const char* absent : {"Ada", "Bo", "Cy", "Di"}) {
		EXPECT_FALSE(isPassedOver("10.0.0.1"));
		attendance.Missed({absent, "10.0.0.1"});
		// Ed comes from the same address and makes up for Ada's absence. The misses that remain
		// are those of Bo, Cy and Di; without Ed the check before Di would already fail.
		if (absent == std::string("Ada"))
			attendance.Met({"Ed", "10.0.0.1"});
	}
	EXPECT_TRUE(isPassedOver("10.0.0.1"));
	// An unknown address is not a shared one: the empty text never counts as a place from which
	// people stay away.
	EXPECT_FALSE(isPassedOver("10.0.0.2") || isPassedOver(""));
	StepFor(4min, 1s);
	EXPECT_FALSE(isPassedOver("10.0.0.1"));
}

TEST_F(Lobby, ComingWithoutASetUpIsNotComing)
{
	const auto& [missed, waiting] = MeetWithoutAda();
	WirePeer peer(Lobbies().host.Port());
	peer.Send({JoinOfAda(missed)});
	RunUntil([] { return false; }, 14s);
	// Still connected after 14 seconds, so what follows is due to the missing setup and not to a
	// closed connection.
	EXPECT_TRUE(peer.socket->IsConnected());
	EXPECT_TRUE(IsTurnedAway(waiting));
	EXPECT_TRUE(Lobbies().attendance.IsPassedOver({ada.id}));
	EXPECT_FALSE(Lobbies().attendance.IsPassedOver({bo.id}));
}

TEST_F(Lobby, ComingOnlyToGoAgainIsNotComing)
{
	const auto& [missed, waiting] = MeetWithoutAda();
	WirePeer peer(Lobbies().host.Port());
	peer.Send({JoinOfAda(missed), PlayerInfoMessage{SetupOf(ada)}});
	// Something from the host shows that it has taken in the join and the setup, so the close that
	// follows is a departure and not a failed arrival.
	EXPECT_TRUE(PollUntil([&] { return peer.Read() > 0; }));
	peer.socket->Close();
	EXPECT_TRUE(IsTurnedAway(waiting));
	EXPECT_TRUE(Lobbies().attendance.IsPassedOver({ada.id}));
	EXPECT_FALSE(Lobbies().attendance.IsPassedOver({bo.id}));
}

TEST_F(Lobby, WhoeverFallsSilentAtTheMapSendsTheOtherBackToSearch)
{
	const auto& [missed, waiting] = MeetWithoutAda();
	WirePeer peer(Lobbies().host.Port());
	peer.Send({JoinOfAda(missed), PlayerInfoMessage{SetupOf(ada)}});
	ASSERT_TRUE(PollUntil([&] { return peer.Read() > 0; }));
	// Answers the first ping and no other. The host thus sees a living player who then falls
	// silent, not one who never answered.
	peer.Send({PongMessage{std::get<PingMessage>(peer.received.at(0).message).id}});
	// At most 400 steps of 50 ms, which is 20 seconds. Bo's client is updated by hand in each,
	// since it must go on answering while the peer does not.
	for (int step = 0; step < 400 && !waiting.Last<EndMatchEvent>(); ++step) {
		FrameLoop::Step(50ms);
		StepFrames(3);
		waiting.Update();
	}
	EXPECT_TRUE(waiting.Last<EndMatchEvent>());
	// The match ended at the map, before the game itself, so Bo gets no loss or other record from
	// it.
	EXPECT_EQ(waiting.Last<MoveToInGameEvent>(), nullptr);
	EXPECT_TRUE(Lobbies().attendance.IsPassedOver({ada.id}));
	EXPECT_EQ(WalletsOf(bo).Read(WalletKeys::kStats), Vessa::Wallet());
}

// Bo leaves first, by his own choice, but only after five seconds in which Ada has answered
// nothing. The blame still goes to her.
TEST_F(Lobby, WhoeverLeavesAnOpponentWhoHasFallenSilentIsNotToBlame)
{
	const auto& [missed, waiting] = MeetWithoutAda();
	WirePeer peer(Lobbies().host.Port());
	peer.Send({JoinOfAda(missed), PlayerInfoMessage{SetupOf(ada)}});
	ASSERT_TRUE(PollUntil([&] { return peer.Read() > 0; }));
	const auto pass = [](TimeSpan time) {
		for (const TimeSpan end = Clock::RealTimeSpan() + time; Clock::RealTimeSpan() < end; StepFrames(3))
			FrameLoop::Step(50ms);
	};
	pass(5s);
	waiting.bridge->Stop();
	pass(5s);
	EXPECT_TRUE(Lobbies().attendance.IsPassedOver({ada.id}));
	EXPECT_FALSE(Lobbies().attendance.IsPassedOver({bo.id}));
}

TEST_F(Lobby, WhoeverIsReadyMayLeaveAnOpponentWhoDoesNotLoad)
{
	const auto& [missed, ready] = MeetWithoutAda();
	Sit(missed, ada, GameInfo::RankedDuel).loads = false;
	ASSERT_TRUE(RunUntil([&] { return ready.Last<MoveToInGameEvent>() != nullptr; }));
	// Bo has reported ready and has waited 20 seconds for Ada, who is connected but does not load.
	RunUntil([] { return false; }, 20s);
	ready.bridge->Stop();
	RunUntil([] { return false; }, 1s);
	EXPECT_TRUE(Lobbies().attendance.IsPassedOver({ada.id}));
	EXPECT_FALSE(Lobbies().attendance.IsPassedOver({bo.id}));
}

TEST_F(Lobby, APrivateMatchOutlastsItsLobbyAndEarnsNothing)
{
	const Vessa::LobbyModel created = Create(ada, GameType::PrivateMatch);
	EXPECT_THAT(created.id, testing::MatchesRegex("[A-Z]{6}"));
	Client& creator = Sit(created, ada);
	// The lobby must stay while its creator is connected, however long the guest takes, so here
	// the wait is expected to run out.
	EXPECT_FALSE(RunUntil([&] { return Lobbies().Count() == 0; }, 9min));

	Client& guest = Sit(JoinByCode(bo, created.id), bo);
	ASSERT_FALSE(IsTurnedAway(guest));
	// Removing the lobby after both are seated closes the code to others and leaves the match
	// running.
	EXPECT_EQ(Get(ada, "matchmaking/remove", {{"matchID", created.id}})["removed_match"], true);
	EXPECT_EQ(JoinError(eve, created.id), Matchmaking::kJoinRefused);

	ASSERT_TRUE(RunUntil([&] { return creator.Last<StartTurnEvent>() != nullptr; }));
	const std::string before = DumpDatabase();
	Concede(guest);
	EXPECT_EQ(Rewards(creator), EndGameXp());
	EXPECT_EQ(DumpDatabase(), before);
}

// Until a guest is seated, each accepted join replaces the one before and makes its ticket
// worthless. Once one has come, further joins are refused.
TEST_F(Lobby, APrivateLobbyHasOneGuestWhoIsTheLastToAskUntilSomebodyComes)
{
	const Vessa::LobbyModel created = Create(ada, GameType::PrivateMatch);
	const Client& creator = Sit(created, ada);
	EXPECT_EQ(JoinError(ada, created.id), Matchmaking::kJoinRefused);
	const Vessa::LobbyModel early = JoinByCode(eve, created.id);
	const Vessa::LobbyModel left = JoinByCode(bo, created.id);
	EXPECT_TRUE(IsTurnedAway(Sit(early, eve)));
	EXPECT_EQ(Ask(eve, "matchmaking/remove", {{"matchID", created.id}}).error, Local::kAccessDenied);

	EXPECT_EQ(Get(bo, "matchmaking/leave", {{"matchID", created.id}})["leftMatch"], true);
	EXPECT_TRUE(IsTurnedAway(Sit(left, bo)));
	// Eve takes the place again and stays away beyond the start wait. This must cost neither the
	// creator the seat nor Bo the chance to join.
	JoinByCode(eve, created.id);
	RunUntil([] { return false; }, Economy().settings.serverSettings.maxStartWaitTime + 1s);

	EXPECT_FALSE(IsTurnedAway(Sit(JoinByCode(bo, created.id), bo)));
	EXPECT_EQ(creator.bridge->GetPlayerVessaId(1), bo.id);

	const Vessa::LobbyModel next = Create(ada, GameType::PrivateMatch);
	Sit(JoinByCode(bo, next.id), bo);
	EXPECT_EQ(JoinError(eve, next.id), Matchmaking::kJoinRefused);
}

TEST_F(Lobby, ACodeDiesWithItsCreatorsConnectionAndNeverOpensTheCreatorsSeatAgain)
{
	const Vessa::LobbyModel created = Create(ada, GameType::PrivateMatch);
	const Client& creator = Sit(created, ada);
	// The creator's ticket opens the seat once. A second use is refused while the first connection
	// lasts and also after it has ended.
	EXPECT_TRUE(IsTurnedAway(Sit(created, ada)));

	creator.bridge->Stop();
	EXPECT_TRUE(IsTurnedAway(Sit(created, ada)));
	EXPECT_EQ(JoinError(bo, created.id), Matchmaking::kJoinRefused);
	EXPECT_EQ(Get(ada, "matchmaking/remove", {{"matchID", created.id}})["removed_match"], false);
}

TEST_F(Lobby, GuessingCodesIsSlowedDown)
{
	const std::string code = Create(ada, GameType::PrivateMatch).id;
	// Joins and leaves take turns, so both must draw on the same allowance. The digit keeps the
	// guess from ever being a real code, as those are six capital letters.
	for (int guess = 0; guess < 20; ++guess)
		Ask(eve, guess % 2 ? "matchmaking/join" : "matchmaking/leave", {{"matchID", "ABCDE1"}});
	// Even the right code is refused now, so the answer does not tell Eve that she has found it.
	// Bo's own allowance is untouched.
	EXPECT_EQ(JoinError(eve, code), Local::kTooManyRequests);
	EXPECT_EQ(JoinError(bo, code), "");
}

TEST_F(Lobby, AJoinMustFitItsTicket)
{
	const auto withStep = [](GameInfo game, CampaignId campaign, CampaignStepId step) {
		game.CampaignId = campaign;
		game.CampaignStepId = step;
		return game;
	};
	// Account, type and campaign step each have to agree with what the lobby was created for;
	// every case breaks one of these.
	const std::tuple<const char*, GameType, GameInfo, TestAccount> cases[] = {
		{"another account", GameType::FakeRankedDuel, GameInfo::FakeRankedDuel, bo},
		{"another type", GameType::FakeRankedDuel, GameInfo::BossBattle, ada},
		{"no campaign", GameType::Adventure, {GameType::Adventure}, ada},
		{"a step of another campaign", GameType::Adventure,
			withStep(kAdventure, kAdventure.CampaignId, kBattlegroundFinal.CampaignStepId), ada},
		{"a lesson as an adventure", GameType::Adventure, withStep(kAdventure, kLesson.CampaignId, kLesson.CampaignStepId), ada},
		{"an adventure as a lesson", GameType::Tutorial, withStep(kLesson, kAdventure.CampaignId, kAdventure.CampaignStepId),
			ada},
	};
	for (const auto& [what, type, game, account] : cases)
		EXPECT_TRUE(IsTurnedAway(Sit(Create(ada, type), account, game))) << what;
	EXPECT_EQ(Lobbies().host.MatchCount(), 0u);

	// The match's id is told to both seats.
	Vessa::LobbyModel forged = Create(bo, GameType::PrivateMatch);
	// Knowing the id of a running match does not help: put in place of the lobby's id, it does not
	// make a ticket for that match.
	forged.id = StartAlone(ada, GameInfo::FakeRankedDuel).bridge->GetMatchId();
	EXPECT_TRUE(IsTurnedAway(Sit(forged, ada, GameInfo::FakeRankedDuel)));
}

TEST_F(Lobby, AnAccountHoldsFewLobbiesAndUnusedOnesExpire)
{
	const Vessa::LobbyModel oldest = Create(ada, GameType::FakeRankedDuel);
	for (int count = 0; count < 20; ++count)
		Create(ada, GameType::FakeRankedDuel);
	StepFrames(2);
	// Of the 21 lobbies only the newest remain. An unused one makes room for the next, so creating
	// does not fail.
	EXPECT_EQ(Lobbies().Count(), Local::Lobbies::kMostForAnAccount);
	EXPECT_TRUE(IsTurnedAway(Sit(oldest, ada, GameInfo::FakeRankedDuel)));
	EXPECT_TRUE(RunUntil([&] { return Lobbies().Count() == 0; }));

	// Lobbies with a running match cannot make room in that way, so at the limit the next request
	// is refused.
	for (size_t count = 0; count < Local::Lobbies::kMostForAnAccount; ++count)
		StartAlone(ada, GameInfo::FakeRankedDuel);
	EXPECT_EQ(Ask(ada, "matchmaking/create", {{"bucket", "FakeRankedDuel"}}).error, Local::kTooManyRequests);
}

// Runs once more than the limit. Each guest concedes but stays connected, and if such matches
// still counted for Ada, her last lobby would be refused.
TEST_F(Lobby, OpponentsWhoStayInAMatchThatWasLeftKeepNobodyFromTheNext)
{
	for (size_t count = 0; count <= Local::Lobbies::kMostForAnAccount; ++count) {
		const Vessa::LobbyModel created = Create(ada, GameType::PrivateMatch);
		const Client& creator = Sit(created, ada);
		const TestAccount guest = Equip(SignUp(fmt::format("Guest{}", count)));
		Client& lingering = Sit(JoinByCode(guest, created.id), guest);
		ASSERT_TRUE(RunUntil([&] { return lingering.Last<WaitingForMapConfirmationEvent>() != nullptr; }));
		lingering.bridge->Concede();
		ASSERT_TRUE(RunUntil([&] { return creator.Last<EndMatchEvent>() != nullptr; }));
		creator.bridge->Stop();
	}
}

// The search must end with an error instead of hanging, and the client must notice that its host
// is gone. The unfinished ranked match is no loss here.
TEST_F(Lobby, StoppingTheServicesEndsSearchesAndMatchesAndCountsNothing)
{
	const Client& playing = StartAlone(ada, GameInfo::RankedSeason);
	const Task<ServiceReply> search = BeginSearch(bo);
	const std::string before = DumpDatabase();
	RestartServices();

	EXPECT_TRUE(RunUntil([&] { return search.IsDone() && playing.bridge->HasTimedOut(); }));
	EXPECT_NE(search.Result().error, "");
	EXPECT_EQ(DumpDatabase(), before);
}

// The address to listen on and the one told to clients are separate options, as players may reach
// the host under another name.
TEST(MatchAddresses, AreThoseOfTheOptions)
{
	Local::Options options = TestServices::QuickOptions();
	options.matchBindAddress = "127.0.0.2";
	options.relayAddress = "matches.example.org";
	TestServices services(options);
	const Json relay = services.Get(services.SignUp(), "matchmaking/create", {{"bucket", "Tutorial"}})["metadata"];

	EXPECT_EQ(relay["relay_server_ip"], "matches.example.org");
	EXPECT_NO_THROW(Finish(TcpConnection::Connect("127.0.0.2", relay["relay_server_port"])));
	// A neighbouring loopback address is refused, which shows that the host listens on the given
	// one alone and not on all.
	EXPECT_THROW(Finish(TcpConnection::Connect("127.0.0.3", relay["relay_server_port"])), SocketError);
}
