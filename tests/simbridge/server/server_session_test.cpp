/*
 * Runs ServerSession from set-up to parting, mostly with two fake seats whose latency and loss the
 * test decides, and otherwise through a SinglePlayerServer with a scripted client. The Session
 * fixture is itself the server that the session calls back, and its seats store what they are sent
 * and why they were stopped. Begin opens a session and delivers both set-ups; PlayToFirstTurn may
 * follow, since it needs the map chosen by then. Tests move time on in steps, so minutes and hours
 * pass without waiting.
 */
#include "simbridge/model/premade_setups.h"
#include "simbridge/server/single_player_server.h"
#include "support/match/scripted_client.h"
#include "support/match/small_decks.h"
#include "support/server_log.h"
#include "support/support.h"

#include <gmock/gmock.h>

using SimBridge::PlayerInfo;
using testing::ElementsAre;
using testing::HasSubstr;
using Parting = ServerBridge::Parting;

namespace {

// A seat whose connection the test decides.
struct FakeSeat : ServerBridge {
	// Keeps messages in the order of sending, which First and the tests that index into sent rely
	// on.
	void Send(IServerMessage message) override { sent.push_back(std::move(message)); }
	void Stop(Parting why) override { parting = why; }
	// Hands out a task that the test may leave unfinished, to hold the start-up at this point.
	Task<LatencyPackage> GetLatency(bool) override { return latency; }
	bool HasTimedOut() const override { return lost; }

	// The kinds sent since the last call, but for records.
	std::vector<ServerMessageType> TakeNews()
	{
		std::vector<ServerMessageType> types;
		// Empties sent, records included, so a later First or End finds nothing that came before
		// this call.
		for (const IServerMessage& message : std::exchange(sent, {})) {
			if (TypeOf(message) != ServerMessageType::SimEvent)
				types.push_back(TypeOf(message));
		}
		return types;
	}

	// Null for as long as no end of the match was sent, or once sent was emptied after it.
	const EndMatchEvent* End() const { return First<EndMatchEvent>(); }

	template <SimEventRecord T>
	const T* First() const
	{
		// Finds the earliest record of the type. The pointer leads into a stored message, so use
		// it before sent is cleared.
		for (const IServerMessage& message : sent) {
			if (const auto* record = std::get_if<SimEventMessage>(&message); record && record->simEvent->As<T>())
				return record->simEvent->As<T>();
		}
		return nullptr;
	}

	std::vector<IServerMessage> sent;
	// Empty until the session stops this seat.
	std::optional<Parting> parting;
	// By default a seat answers at once and without delay.
	Task<LatencyPackage> latency = TaskFromResult(LatencyPackage{.received = true, .latencySeconds = 0});
	bool lost = false;
};

struct Clipboard : SessionServices {
	void CopyToClipboard(const std::string& text) override { copies.push_back(text); }
	std::vector<std::string> copies;
};

struct SessionTest : testing::Test, SmallDecks {
	static PlayerInfo Machine()
	{
		// An AI set-up differs from a person's in its id and in the flag; the deck stays the same.
		PlayerInfo setup = Person(PlayerInfo::kAiVessaId);
		setup.isAIControlled = true;
		return setup;
	}

	ServerLog log;
};

struct Session : SessionTest, IServer {
	// The session refers back to this object and has to be shut down before the members go.
	// ShutDown uses session unchecked, so a test must have opened one.
	~Session() override { ShutDown(); }
	void Start() override {}
	Task<> ShutDown() override { return session->ShutDown(), Task<>(); }
	bool IsInProcess() const override { return inProcess; }
	void PlayerLatencyUpdated(float secs) override { latencies.push_back(secs); }

	void Open(GameInfo gameInfo)
	{
		// Replaces the previous session, while the seats stay and keep what they recorded.
		session = ServerSession::Create(*this, "match", gameInfo, std::make_shared<SessionServices>());
		// The order of adding gives the seats their numbers, 0 and 1.
		for (const auto& seat : seats)
			session->AddBridge(seat);
	}

	void Begin(GameInfo gameInfo, PlayerInfo first = Person("ada"), PlayerInfo second = Person("bo"))
	{
		Open(gameInfo);
		// The second seat's set-up goes in first, to show that a player's number follows the
		// bridge and not the order of arrival. The match starts with the later call.
		session->AddPlayerInfo(second, *seats[1]);
		session->AddPlayerInfo(first, *seats[0]);
	}

	void PlayToFirstTurn(int seat)
	{
		// The three answers stand in the order in which the match asks for them: map, loading,
		// opening hand. Both seats have to give them before the first turn can start.
		seats[seat]->Relay(PlayerConfirmMapMessage{false, session->matchSimulator->activeMap->uniqueId});
		seats[seat]->Relay(PlayerReadyMessage{});
		seats[seat]->Relay(PlayerConfirmHandMessage{});
	}

	void Tick(TimeSpan time)
	{
		// The clock moves before the session ticks, so the tick already sees the time that passed.
		FrameLoop::Step(time);
		session->Tick();
	}

	ZuvCollection<std::shared_ptr<FakeSeat>> seats = {std::make_shared<FakeSeat>(), std::make_shared<FakeSeat>()};
	std::shared_ptr<ServerSession> session;
	std::vector<float> latencies;
	// What the session is told when it asks whether it shares a process with its player; a test
	// may change it midway.
	bool inProcess = false;
};

struct InProcess : SessionTest {
	void Begin(PlayerInfo mine = Person("ada"))
	{
		server.AddPlayer(mine, client.bridge);
		server.AddAIPlayer(Machine());
		server.Start();
	}

	template <class Record>
	bool PlayUntil()
	{
		// The comma makes the client update before each look, as otherwise it would not answer the
		// server. Gives up after an hour of simulated time.
		return StepUntil([this] { return client.Update(), client.Last<Record>(); }, 1h);
	}

	std::shared_ptr<Clipboard> clipboard = std::make_shared<Clipboard>();
	SinglePlayerServer server{GameInfo::Training, clipboard};
	// A reference rather than a second owner, so that a test can count the owners.
	ServerSession& session = *server.serverSession;
	ScriptedClient<LocalClientBridge> client;
};

} // namespace

TEST_F(Session, TheSecondSetUpStartsTheMatchAndNoThirdGetsIn)
{
	seats[1]->latency = TaskFromResult(LatencyPackage{.received = true, .latencySeconds = 0.25f});
	Open(GameInfo::Training);
	EXPECT_THROW(session->AddBridge(std::make_shared<FakeSeat>()), std::logic_error);
	// Refused with an error in the log, because this seat belongs to no session.
	session->AddPlayerInfo(Person("eve"), FakeSeat());
	session->AddPlayerInfo(Person("bo"), *seats[1]);
	EXPECT_FALSE(session->HasMatchStarted());
	session->AddPlayerInfo(Person("ada"), *seats[0]);
	// Refused as well: seat 0 has its set-up already, and ada must stay.
	session->AddPlayerInfo(Person("eve"), *seats[0]);

	EXPECT_TRUE(session->HasMatchStarted());
	EXPECT_EQ(session->playerInfos[0]->vessaId, "ada");
	EXPECT_EQ(log.Count("[ERROR] [match]"), 2);
	// One figure is passed on for both seats, here 0.25 out of 0 and 0.25.
	EXPECT_THAT(latencies, ElementsAre(0.25f));
	const auto& notice = std::get<ConnectionEstablishedMessage>(seats[1]->sent.at(0));
	EXPECT_EQ(
		std::tie(notice.bothPlayersConnected, notice.clientPlayerNumber, notice.opponentVessaId), std::tuple(true, 1, "ada"));
}

TEST_F(Session, ARankedSetUpLosesItsMapOnlyAfterTheRulesTookIt)
{
	PlayerInfo mine = Person("ada");
	mine.mapId = 5;
	Begin(GameInfo::FakeRankedDuel, mine, Machine());
	// The rules must have read map 5 before the session resets it to -1; resetting first would
	// lose the player's choice.
	EXPECT_EQ(session->matchSimulator->activeMap->uniqueId, 5);
	EXPECT_TRUE(session->playerInfos.All([](const auto& setup) { return setup->mapId == -1; }));
}

TEST_F(Session, TheHumansOpponentEffectsBecomeTheAIsOwn)
{
	PlayerInfo mine = Person("ada");
	mine.opponentMatchEffectIds = {{7}};
	Begin({GameType::Adventure, CampaignId::LunetTheAmazing}, mine, Machine());

	const auto& setups = session->matchSimulator->playerInfos;
	// Effect 7 moves from ada's list for her opponent to the AI's own list, and no list for an
	// opponent stays filled, so it cannot be applied twice.
	EXPECT_THAT(setups[1].matchEffectIds, ElementsAre(MatchEffectId{7}));
	EXPECT_TRUE(setups.All([](const PlayerInfo& setup) { return setup.opponentMatchEffectIds.empty(); }));
}

TEST_F(Session, ARecordReachesOnlyItsRecipient)
{
	Begin(GameInfo::Training);
	// The start of the match has sent messages already, which would spoil the counts below.
	for (const auto& seat : seats)
		seat->sent.clear();
	session->SendSimEventToPlayers(MakeSimEvent(PlayAudioEvent{.sendToPlayerId = 1}));
	session->SendSimEventToPlayers(MakeSimEvent(PlayAudioEvent{.sendToPlayerId = ISimEvent::SendToAllPlayersId}));
	EXPECT_EQ(seats[0]->sent.size(), 1u);
	// Seat 1 gets the record addressed to it and the one for all; seat 0 gets just the latter.
	EXPECT_EQ(seats[1]->sent.size(), 2u);
}

TEST_F(Session, ASeatCanStartTheMatchFromAStoredBoard)
{
	GameState board = {.currentPlayerTurn = 1, .currentRound = 4, .startingPlayer = 0, .fixedMaps = {5}};
	for (PlayerState* side : {&board.playerOneSaveData, &board.playerTwoSaveData}) {
		side->heroSaveStateData.heroDataId = HeroId::Harrow;
		side->deckSaveStateData.cardsInDeck = {{"Puffling"}, {"Puffling"}};
	}
	board.playerOneSaveData.plimpSaveStateDatas = {{"Puffling"}};
	// A seat without a session may be asked too, and the call has to return quietly.
	FakeSeat().LoadTutorialState(board);

	Begin({GameType::Tutorial});
	// Must come before the answers, which confirm the map that is active at that moment.
	seats[0]->LoadTutorialState(board);
	PlayToFirstTurn(0);
	PlayToFirstTurn(1);

	const FakeSeat& other = *seats[1];
	ASSERT_TRUE(other.First<LoadMapEvent>() && other.First<LoadPlimpEvent>() && other.First<StartTurnEvent>());
	EXPECT_EQ(other.First<LoadMapEvent>()->activeMap, 5);
	EXPECT_EQ(other.First<LoadPlimpEvent>()->cardId, CardId::Puffling);
	EXPECT_EQ(other.First<StartTurnEvent>()->playerNumber, 1);
	EXPECT_EQ(other.First<StartTurnEvent>()->currentRound, 4);
	// A stored board continues in round 4 with player 1, so the usual start of a match is not
	// announced.
	EXPECT_EQ(other.First<StartMatchEvent>(), nullptr);
}

TEST_F(Session, PushesOneRestartedTimerAFrameAndTheTotalEverySecond)
{
	using enum ServerMessageType;
	Begin(GameInfo::Training);
	seats[1]->sent.clear();
	// Marks the turn timer as restarted, which puts it in line with the map timer for sending.
	session->matchSimulator->updateTurnTimer = true;

	Tick(250ms);
	EXPECT_THAT(seats[1]->TakeNews(), ElementsAre(TurnTime, TotalTime));
	Tick(250ms);
	// The map timer had to wait a frame to be sent but ran meanwhile: 30 seconds less two ticks of
	// 0.25.
	EXPECT_EQ(std::get<MapTimeMessage>(seats[1]->sent.at(0)).mapTime, 29.5f);
	Tick(250ms);
	// Covers two ticks. The last one added nothing, since the total was sent just half a second
	// earlier.
	EXPECT_THAT(seats[1]->TakeNews(), ElementsAre(MapTime));
	Tick(5s);
	// Five seconds in one tick still bring one total, not five.
	EXPECT_THAT(seats[1]->TakeNews(), ElementsAre(TotalTime));
}

TEST_F(Session, ASeatThatIsDeadAtTheStartEndsIt)
{
	// An empty package stands for a seat that never answered the latency check.
	seats[0]->latency = TaskFromResult(LatencyPackage{});
	seats[0]->lost = true;
	Begin(GameInfo::PrivateMatch);
	// The other seat still gets its notice, but with the connection marked as incomplete, and is
	// then released.
	EXPECT_FALSE(std::get<ConnectionEstablishedMessage>(seats[1]->sent.at(0)).bothPlayersConnected);
	EXPECT_EQ(seats[1]->parting, Parting::MatchLost);
	EXPECT_FALSE(session->HasMatchStarted());
}

TEST_F(Session, ASilentSeatIsGivenUpUnlessTheOtherMayReturnAsWell)
{
	Begin(GameInfo::PrivateMatch);
	// Unanswered probes of both seats. At 4 and 5 both stay, because the other seat is silent too;
	// at 0 and 6 the first second passes without a parting.
	for (const auto& [first, second] : {std::pair(3, 3), {3, 4}, {4, 5}, {0, 6}}) {
		seats[0]->silentProbes = first;
		seats[1]->silentProbes = second;
		StepFor(1s);
		EXPECT_FALSE(seats[0]->parting || seats[1]->parting) << first;
	}
	StepFor(1s);
	EXPECT_FALSE(seats[0]->parting);
	// Another second with the same numbers gives up the silent seat alone.
	EXPECT_EQ(seats[1]->parting, Parting::TimedOut);

	// Seat 1 is gone by now and no longer shields seat 0, so 5 are too many this time.
	seats[0]->silentProbes = 5;
	StepFor(1s);
	EXPECT_EQ(seats[0]->parting, Parting::TimedOut);
}

TEST_F(Session, AShutDownDuringTheStartUpIsFinal)
{
	const TaskCompletionSource<LatencyPackage> answer;
	// Leaves the start-up waiting for seat 1 until the test sets the answer.
	seats[1]->latency = answer.GetTask();
	Begin(GameInfo::PrivateMatch);
	session->ShutDown();
	// Arrives after the shut down. The resumed start-up must notice that and send nothing, not
	// even the notice of the connection.
	answer.SetResult(LatencyPackage{.received = true, .latencySeconds = 1});
	StepFrames(1);
	EXPECT_FALSE(session->HasMatchStarted());
	EXPECT_THAT(seats[0]->TakeNews(), ElementsAre());
}

TEST_F(Session, GivesUpWhenTheStartTakesTooLong)
{
	for (const auto& [gameInfo, limit] : {std::pair(GameInfo::RankedDuel, 1min), {GameInfo::PrivateMatch, 10min}}) {
		// No set-up is delivered, so the session waits until its limit, which depends on the kind
		// of game.
		Open(gameInfo);
		StepFor(limit, 1s);
		EXPECT_FALSE(session->IsShutdown());
		StepFor(2s, 1s);
		// The seats serve both rounds, so the reason is taken out before the next one.
		EXPECT_EQ(std::exchange(seats[0]->parting, {}), Parting::TimedOut);
	}
}

TEST_F(Session, ALostSeatIsAnsweredForUntilItCanConcede)
{
	Begin(GameInfo::PrivateMatch);
	seats[0]->lost = true;
	StepFor(2s);
	// The server has to answer for the lost seat 0, as otherwise the match would never get past
	// the map.
	PlayToFirstTurn(1);
	EXPECT_EQ(seats[1]->End(), nullptr);

	StepFor(2s);
	ASSERT_NE(seats[1]->End(), nullptr);
	EXPECT_EQ(seats[1]->End()->endMatchWinner, EndMatchWinner::Player1);
	EXPECT_TRUE(seats[1]->End()->wasDisconnect);
	EXPECT_EQ(log.Count("P0 has timed out! Setting their health to 0 to end the match. matchStarted True"), 1);
	// The winner may stay to see the result; the session closes when seat 1 is lost too.
	EXPECT_FALSE(session->IsShutdown());

	seats[1]->lost = true;
	StepFor(2s);
	EXPECT_EQ(seats[1]->parting, Parting::MatchOver);
}

TEST_F(Session, OneLostSeatEndsASinglePlayerSession)
{
	Begin(GameInfo::Training, Person("ada"), Machine());
	PlayToFirstTurn(0);
	seats[0]->lost = true;
	StepFor(2s);
	// There is no second person to wait for, so the loss of one seat closes the session, and the
	// AI is recorded as the winner.
	EXPECT_TRUE(session->IsShutdown());
	EXPECT_EQ(seats[1]->End()->endMatchWinner, EndMatchWinner::Player1);
}

TEST_F(Session, AnAIWaitsForAsLongAsItsOpponentIsThere)
{
	Begin(GameInfo::RankedDuel, Person("ada"), Machine());
	for (const auto& answer : {IServerMessage(PlayerConfirmMapMessage{false, session->matchSimulator->activeMap->uniqueId}),
			 {PlayerReadyMessage{}}, {PlayerConfirmHandMessage{}}}) {
		// Eleven minutes at each of the three prompts exceed the limits that end other matches.
		for (int minute = 0; minute < 11; ++minute)
			Tick(1min);
		EXPECT_FALSE(session->HasMatchEnded() || session->IsShutdown());
		seats[0]->Relay(answer);
	}
	for (int minute = 0; minute < 11; ++minute)
		Tick(1min);
	// Even the person's own turn has not run out: it is still round 1 and turn 0.
	EXPECT_EQ(std::pair(session->matchSimulator->currentRound, session->matchSimulator->playerTurn), std::pair(1, 0));
	EXPECT_FALSE(session->HasMatchEnded());
}

TEST_F(Session, AnAIKeepsItsTurnWhileItsOpponentsDeviceSleeps)
{
	Begin(GameInfo::Training, Person("ada"), Machine());
	PlayToFirstTurn(0);
	seats[0]->Relay(PlayerEndTurnMessage{});
	seats[0]->Relay(PlayerTransitionReadyMessage{1, 0});
	ASSERT_EQ(session->matchSimulator->playerTurn, 1);
	// One huge step, as after a device wakes up. Charged in full, it would use up the AI's whole
	// turn at once.
	Tick(8h);
	EXPECT_GT(session->matchSimulator->turnTimer, 0);
}

TEST_F(Session, AStaleMatchIsEndedOnlyOnAServer)
{
	inProcess = true;
	Begin(GameInfo::PrivateMatch);
	StepFor(11min, 1s);
	EXPECT_FALSE(session->IsShutdown());

	// The age has been reached long ago; the next check ends the session as soon as it counts as a
	// server.
	inProcess = false;
	StepFor(2s);
	EXPECT_TRUE(session->IsShutdown());
	EXPECT_EQ(log.Count("Found a stale session, shutting it down | matchStarted False | matchEnded False"), 1);
}

TEST_F(Session, AServerGivesEachSeatFiftySecondsToLoadAndLessIfItIgnoredTheMap)
{
	const auto load = [this](int seconds) {
		// Whole seconds rather than one large step, with a tick after each, so that the limits are
		// met one at a time.
		for (; seconds > 0; --seconds) {
			StepFor(1s, 1s);
			session->Tick();
		}
	};
	Begin(GameInfo::PrivateMatch);
	seats[0]->Relay(PlayerConfirmMapMessage{false, session->matchSimulator->activeMap->uniqueId});
	// Seat 1 never confirms the map. After 30 + 25 = 55 seconds it still has time, after 58 it has
	// none.
	load(30);
	seats[0]->Relay(PlayerReadyMessage{});
	load(25);
	EXPECT_FALSE(session->HasMatchEnded());
	load(3);
	EXPECT_TRUE(session->HasMatchEnded());
	session->ShutDown();
	// Fresh seats, because End would find the record of the match before.
	seats = {std::make_shared<FakeSeat>(), std::make_shared<FakeSeat>()};

	// The number of the seat that reports ready; 2 means neither does.
	for (const int ready : {0, 1, 2}) {
		SCOPED_TRACE(ready);
		Begin(GameInfo::PrivateMatch);
		for (const auto& seat : seats)
			seat->Relay(PlayerConfirmMapMessage{false, session->matchSimulator->activeMap->uniqueId});
		if (ready < kSides)
			seats[ready]->Relay(PlayerReadyMessage{});
		load(50);
		// Here both confirmed the map at once, so the time to load counts from the start: 50
		// seconds are allowed, 53 are not.
		EXPECT_FALSE(session->HasMatchEnded());

		load(3);
		ASSERT_TRUE(seats[0]->End());
		if (ready < kSides)
			EXPECT_EQ(seats[0]->End()->endMatchWinner, ready == 0 ? EndMatchWinner::Player0 : EndMatchWinner::Player1);
		// With one ready seat there is a winner and the session stays open for it; with none it
		// closes.
		EXPECT_EQ(session->IsShutdown(), ready == kSides);
		session->ShutDown();
		seats = {std::make_shared<FakeSeat>(), std::make_shared<FakeSeat>()};
	}
}

TEST_F(InProcess, CommandsReachThePlayerUntilTheBridgeStops)
{
	Begin();
	ASSERT_TRUE(PlayUntil<StartTurnEvent>());
	StepFrames(3);
	EXPECT_EQ(client.bridge->GetTurnTime(), -1);
	EXPECT_EQ(client.bridge->GetMulliganTime(), -1);
	EXPECT_EQ(client.bridge->GetMatchId().size(), 36u);

	Hero& hero = *session.matchSimulator->GetPlayer(0).hero;
	// Starts from 0 so that the first command is visible. The second one comes after Stop and must
	// leave the 1 in place.
	SetVariables(hero, {{VariableId::IsAutoAttacking, 0}});
	client.bridge->ToggleMonkeyAutoAttack(true);
	client.bridge->Stop();
	client.bridge->ToggleMonkeyAutoAttack(false);
	EXPECT_EQ(hero.GetInt(VariableId::IsAutoAttacking), 1);
}

TEST_F(InProcess, TheSessionEndsWithItsServer)
{
	Begin();
	ASSERT_TRUE(PlayUntil<StartTurnEvent>());
	client.bridge->Concede();
	ASSERT_TRUE(PlayUntil<EndMatchRewardsEvent>());

	EXPECT_TRUE(server.ShutDown().IsDone());
	// A command to a session that has ended must do nothing.
	client.bridge->EndTurn();
	StepFor(2s);
	// The server's own pointer is the last one; a task or callback that still held the session
	// would raise the count.
	EXPECT_EQ(server.serverSession.use_count(), 1);
	// A regular end is not to be mistaken for a lost connection.
	EXPECT_FALSE(client.bridge->HasTimedOut());
}

TEST_F(InProcess, AFailedStartUpTellsTheClient)
{
	const LogCapture errors;
	PlayerInfo mine = Person("ada");
	// The start-up fails on this hero, and the failure must reach the client as well as the log.
	mine.deck.heroId = HeroId::Nocturna;
	Begin(mine);
	StepFrames(1);
	EXPECT_TRUE(client.bridge->HasTimedOut());
	EXPECT_EQ(errors.Messages(LogSeverity::Exception).size(), 1u);
}

TEST_F(InProcess, AFailingTickIsReportedAndOnlyAFinalOneEndsTheMatch)
{
	Begin();
	ASSERT_TRUE(PlayUntil<StartTurnEvent>());
	std::exception_ptr failure = std::make_exception_ptr(std::runtime_error("Bad card"));
	// The handler throws whatever failure holds at the time, because it captures it by reference;
	// the test swaps it below.
	client.bridge->OnSimEventReceived.Add([&](const SimEventPtr&) { std::rethrow_exception(failure); });
	const auto failATick = [&] {
		// Gives the AI a turn with a thousandth of a second left, so the next frame ends it and
		// sends a record into the throwing handler.
		session.matchSimulator->playerTurn = 1;
		session.matchSimulator->turnTimer = 0.001f;
		session.matchSimulator->GetPlayer(1).isActive = true;
		StepFrames(1);
	};

	failATick();
	failATick();
	EXPECT_EQ(log.Count("Exception thrown while processing match simulator"), 2);
	// Both failures are logged, but the clipboard is filled once.
	EXPECT_THAT(clipboard->copies, ElementsAre(HasSubstr("Bad card")));
	EXPECT_FALSE(client.bridge->HasTimedOut());

	// Unlike the runtime_error before it, a MatchError is final and disconnects the client.
	failure = std::make_exception_ptr(MatchError("Out of ids"));
	failATick();
	EXPECT_TRUE(client.bridge->HasTimedOut());
}

TEST(RealMatch, APersonPlaysTheAIFromTheSetUpsToTheRewards)
{
	GameData::Shipped().Install();
	const StartingData& starters = AllData::Get().startingData;
	ScriptedClient<LocalClientBridge> client;
	// Lets the scripted client play cards too, which the check for PlayerPlayCardEvent depends on.
	client.plays = true;

	SinglePlayerServer server(GameInfo::FakeRankedDuel);
	// Copies, so that the match does not alter the starter decks of the shared data.
	server.AddPlayer({.vessaId = "ada", .mapId = -1, .deck = MakeCopy(starters.harrowStarterDeck)}, client.bridge);
	server.AddAIPlayer({.vessaId = PlayerInfo::kAiVessaId, .deck = MakeCopy(starters.pyrelStarterDeck), .isAIControlled = true});
	server.Start();

	ASSERT_TRUE(StepUntil([&] { return client.Update(), client.Last<EndMatchRewardsEvent>(); }, 1h));
	EXPECT_NE(client.Last<PlayerPlayCardEvent>(), nullptr);
	EXPECT_NE(client.Last<OpponentPlayCardEvent>(), nullptr);
	EXPECT_FALSE(client.Last<EndMatchEvent>()->wasDisconnect);
}
